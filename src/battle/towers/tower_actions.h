// What towers do. The start of the battle gives a tower's group the TowerGroupBattleAction, which wakes the tower. From
// then on its TowerBattleAction changes between a search and attacks on the unit that was found.
#pragma once
#include <string_view>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

class Tower;
class TowerGroup;

// The events of tower actions. All four travel upwards.
struct TEAttackTargetFound {
  Unit* foundTarget;
};
struct TEAttackTargetLost {
  Unit* lostTarget;
};
struct TEAttackTargetDestroy {
  Unit* destroyedTarget;
};
struct TAAnimationEndEvent {
  std::string_view animationName;
};

class TowerAction : public ChainAction<TowerAction> {
 public:
  explicit TowerAction(Tower& tower, TowerAction* parent = nullptr) : ChainAction(parent), mTower(tower) {}
  Tower& Target() const { return mTower; }

 protected:
  Tower& mTower;
};

// The base of the actions of a tower's group. Used as it is, it does nothing.
class TowerGroupAction : public ChainAction<TowerGroupAction> {
 public:
  explicit TowerGroupAction(TowerGroup& group, TowerGroupAction* parent = nullptr)
      : ChainAction(parent), mGroup(group) {}
  TowerGroup& Target() const { return mGroup; }

 protected:
  TowerGroup& mGroup;
};

// Wakes the group's towers after `delay` seconds, and no sooner than in its first step.
class TowerGroupBattleAction final : public TowerGroupAction {
 public:
  TowerGroupBattleAction(TowerGroup& group, FInt delay, TowerGroupAction* parent = nullptr);

 private:
  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;

  int mDelayTick;
};

// The root action of a tower in the fight.
class TowerBattleAction : public TowerAction {
 public:
  using TowerAction::TowerAction;
  void Enter() override;

 protected:
  void HandleActionEvent(ActionEvent& event) override;
  virtual TowerAction* NewSearch(int startTick);
  virtual TowerAction* NewAttack(Unit& target);
};

// The root action of a tower that begins to fight when its clip "Close" has ended. It uses the plain search and attack
// whatever its record is.
class TowerFortBattleAction final : public TowerBattleAction {
 public:
  using TowerBattleAction::TowerBattleAction;
  void Enter() override { TowerAction::Enter(); }

 private:
  void HandleActionEvent(ActionEvent& event) override;
  TowerAction* NewSearch(int startTick) override;
  TowerAction* NewAttack(Unit& target) override;
};

// Looks for the nearest enemy in the tower's ring in step number `startTick`, and then in every eighth step.
class TowerFindTargetAction : public TowerAction {
 public:
  TowerFindTargetAction(Tower& tower, int startTick, TowerAction* parent = nullptr)
      : TowerAction(tower, parent), mIntervalTick(startTick) {}

 protected:
  virtual Unit* FindTarget() const;

 private:
  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;

  int mIntervalTick;
};

// With nobody in the ring, this search takes the nearest archer who shoots at the tower.
class TowerArrowFindTargetAction final : public TowerFindTargetAction {
 public:
  using TowerFindTargetAction::TowerFindTargetAction;

 private:
  Unit* FindTarget() const override;
};

// Attacks one unit again and again. Only at the end of each attack does it notice that the unit is dead, out of range
// or has had its turn.
class TowerStartAttackAction : public TowerAction {
 public:
  TowerStartAttackAction(Tower& tower, Unit& attackTarget, TowerAction* parent = nullptr);
  void Enter() override;

 protected:
  virtual void Attack();  // called in each step, after the counters have been lowered
  void Shoot();
  void EndCycle();

  Unit& mTarget;
  int mDoAttackTick = 0;     // steps until the shot
  int mTotalAttackTick = 0;  // steps until the next attack
  bool mHasAttacked = false;

 private:
  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;
  void StartCycle();

  int mTickToChangeTarget;
  bool mIsTargetGone = false;
};

// Attacks like TowerStartAttackAction, but each shot and the end of each attack wait until the gun points at the
// target.
class TowerCannonStartAttackAction final : public TowerStartAttackAction {
 public:
  using TowerStartAttackAction::TowerStartAttackAction;

 private:
  void Attack() override;
  bool TurnGun();  // true when the gun is aimed
};

// Plays a clip, and reports TAAnimationEndEvent in every step once `time` seconds have passed. The name must outlive
// the battle, as a literal does.
class TowerPlayAnimationAction final : public TowerAction {
 public:
  TowerPlayAnimationAction(Tower& tower, std::string_view animation, FInt time, TowerAction* parent = nullptr)
      : TowerAction(tower, parent), mAnimationName(animation), mAnimationTime(time) {}
  void Enter() override;

 private:
  void ActionUpdate() override;

  std::string_view mAnimationName;
  FInt mAnimationTime;
};

}  // namespace battle
