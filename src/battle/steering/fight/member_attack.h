// How the members of an attacking group choose whom to fight. Each has a chase or a strike (start_attack.h) as its
// child, and idles when the enemy group has nobody left.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

class BattleObject;

// The base of the three kinds below. The first choice comes a few steps late, so that the members do not all move at
// once.
class MemberAttackAction : public UnitAction {
 public:
  void Enter() override;  // draws the delay
  void Exit() override;
  std::string DebugInfo() const override;

 protected:
  enum class Doing { Nothing, Chase, Strike, Block };

  // The delay is from 2 up to, not including, `delayLimit`.
  MemberAttackAction(Unit& unit, UnitAction* parent, int delayLimit)
      : UnitAction(unit, parent), mDelayLimit(delayLimit) {}

  virtual BattleObject* FindFirstTarget() const = 0;
  virtual void OnTargetDestroyed() = 0;
  virtual void Reconsider() {}  // called once a second after the first choice
  void HandleActionEvent(ActionEvent& event) override;

  void Engage(BattleObject* target);  // makes it the target, and strikes or chases it; idles for null
  void Chase();
  void Strike(BattleObject& victim);
  void Block(FInt seconds);
  // Whether it chases, and has done so for that many seconds, one enemy after the other, without a blow or headway.
  bool RunsInVain(int seconds) const;
  // Lets whoever has run in vain for a while reach further, and strike an enemy of any group or else step aside.
  void GetAround();

  BattleObject* mTarget = nullptr;
  Doing mDoing = Doing::Nothing;

 private:
  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;
  void CountHeadway();

  int mDelayLimit;
  int mDelay = 0;               // steps until the first choice
  int mUntilReconsidering = 0;  // steps, counted from the first choice on
  bool mHasChosen = false;
};

// A foot soldier or rider goes for the nearest enemy. On the way he turns on whoever strikes him, and when he is stuck
// in a crowd he reaches further until his target has fallen.
class SBUnitActionAttack final : public MemberAttackAction {
 public:
  explicit SBUnitActionAttack(Unit& unit, UnitAction* parent = nullptr) : MemberAttackAction(unit, parent, 5) {}

 private:
  BattleObject* FindFirstTarget() const override;
  void OnTargetDestroyed() override;
  void Reconsider() override;
  void HandleActionEvent(ActionEvent& event) override;
  void OnCrowd();
  void TurnToNearest();
  bool IsBehindTheFirstRank() const;  // so close to its target that it may wait for a gap
};

// A hero takes the best target, a hero above all, and keeps to it until it is dead. When other heroes bar his
// way, he goes for the nearest enemy, or for another side of the same one, and at last for whoever strikes him.
class SBUnitActionHeroAttack final : public MemberAttackAction {
 public:
  explicit SBUnitActionHeroAttack(Unit& unit, UnitAction* parent = nullptr) : MemberAttackAction(unit, parent, 4) {}

 private:
  BattleObject* FindFirstTarget() const override;
  void OnTargetDestroyed() override { Engage(FindFirstTarget()); }
  void HandleActionEvent(ActionEvent& event) override;
};

// A shooter begins with the best target, which spreads the fire of a troop, and then takes the nearest.
class SBUnitActionRangeUnitAttack final : public MemberAttackAction {
 public:
  explicit SBUnitActionRangeUnitAttack(Unit& unit, UnitAction* parent = nullptr)
      : MemberAttackAction(unit, parent, 25) {}

 private:
  BattleObject* FindFirstTarget() const override;
  void OnTargetDestroyed() override;
  void Reconsider() override;
};

}  // namespace battle
