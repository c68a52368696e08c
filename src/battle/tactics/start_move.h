// The short straight walks with which groups come onto the field and open the battle.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "battle/setup/replay_data.h"
#include "battle/steering/move/rear_dust.h"

namespace battle {

// Walks along the group's heading for as many steps as the way to the goal takes, puts the group on the goal, and
// completes in the next step. A group that is there already completes on entering.
class StraightMoveAction : public UnitGroupAction {
 public:
  void Enter() override;
  void Exit() override;
  bool CheckIsMoveAtGoalPosition() const;

 protected:
  StraightMoveAction(UnitGroup& group, FVector2 goal, FInt speed, UnitGroupAction* parent)
      : UnitGroupAction(group, parent), mGoal(goal), mSpeed(speed) {}

  void ActionUpdate() override;
  virtual void OnSetOff() {}
  virtual void OnComplete() = 0;

  RearDust mDust;

 private:
  FVector2 mGoal;
  FInt mSpeed;
  int mTickLeft = 0;
};

// The first action of every troop in a battle, which has been set back from its place for it. At the end it makes way
// for the troop's battle behaviour (army_actions.h).
class UnitGroupBattleStartMoveAction final : public StraightMoveAction {
 public:
  UnitGroupBattleStartMoveAction(UnitGroup& group, BattleGroupData groupData, UnitGroupAction* parent = nullptr);

 private:
  void OnSetOff() override;
  void OnComplete() override;

  BattleGroupData mGroupData;
};

}  // namespace battle
