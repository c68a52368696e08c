// Archers shoot together. Their arrows fall in the shape of their own formation, laid over the enemy's centre.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "battle/steering/fight/swing.h"

namespace battle {

class BattleGroup;

// Halts the archers, and orders a volley after `untilVolley` steps and then at their attack speed. It reports
// GEAttackTargetDestroyed when the enemy is dead and GERangedAttackTargetLost when he is out of sight, but not in the
// second after a volley.
class SBUnitGroupUnitRangedAttack final : public UnitGroupAction {
 public:
  static constexpr int UntilFirstVolley = 10;

  SBUnitGroupUnitRangedAttack(UnitGroup& group, BattleGroup& target, UnitGroupAction* parent, int untilVolley)
      : UnitGroupAction(group, parent), mTarget(target), mStartAttackTimer(untilVolley) {}

  void Enter() override;
  std::string DebugInfo() const override;
  // Steps to wait at the next halt if the enemy is lost at this one. A wait that brought no volley counts: else an
  // enemy who walks along the edge of their sight makes the archers halt and follow in turn, and they never shoot.
  int UntilVolleyAtNextHalt() const;

 private:
  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;
  void OrderVolley();

  BattleGroup& mTarget;
  int mStartAttackTimer;         // steps until the next volley
  int mCheckGroupDeadTimer = 0;  // steps in which the enemy is not looked at
  bool mHasShot = false;
};

// The attack of a troop of archers: they shoot while the enemy is in sight and follow it while it is not. Their hero
// fights on his own. It reports GEAttackTargetDestroyed in every step in which the enemy is dead.
class SBUnitGroupRangedAttack final : public UnitGroupAction {
 public:
  SBUnitGroupRangedAttack(UnitGroup& group, BattleGroup& target, UnitGroupAction* parent = nullptr)
      : UnitGroupAction(group, parent), mTarget(target) {}

  void Enter() override;
  void Exit() override;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void Walk(StateWalk& walk) const override;
  void Shoot();
  void Follow();

  BattleGroup& mTarget;
  int mUntilVolley = SBUnitGroupUnitRangedAttack::UntilFirstVolley;
};

// The root action of an archer who waits for volleys.
class SBUnitActionVolley final : public UnitAction {
 public:
  using UnitAction::UnitAction;

  void Enter() override;

 private:
  void HandleActionEvent(ActionEvent& event) override;
};

// Shoots once for each GEStartShoot, up to nine steps late, from wherever the archer stands.
class SBUnitActionVolleyAttack final : public UnitAction {
 public:
  explicit SBUnitActionVolleyAttack(Unit& unit, UnitAction* parent = nullptr);  // draws a target

  void Enter() override;
  void Exit() override;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void Walk(StateWalk& walk) const override { mSwing.Walk(walk); }
  bool HasLivingTarget() const;
  void PickTarget();
  void StartAttack();
  void Shoot();

  BattleObject* mAttackTarget = nullptr;
  Swing mSwing;
  int mTotalAttackFrame = 0;  // the attack interval in steps, as it was on entering
};

}  // namespace battle
