// How the groups that a level begins with walk onto the field before the battle.
#pragma once
#include "battle/tactics/start_move.h"

namespace battle {

// Waits for ten steps, walks to `marchingPos` and stands there. Set the group back before you make this action: a boss
// does not walk, but is put on its place and marked at once.
class UnitGroupPreparationAction final : public UnitGroupAction {
 public:
  UnitGroupPreparationAction(UnitGroup& group, FVector2 marchingPos, UnitGroupAction* parent = nullptr);

  void Exit() override;
  // Whether the group has this action and is on its way.
  static bool IsWalking(const UnitGroup& group);

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;

  FVector2 mGoalPos;
  int mWaitTick = 10;
  EffectId mBossMarker = EffectId::None;
};

// The walk to the place. It reports GEActionComplete in every step after it has arrived.
class UnitGroupPreparationStartMoveAction final : public StraightMoveAction {
 public:
  UnitGroupPreparationStartMoveAction(UnitGroup& group, FVector2 goal, UnitGroupAction* parent = nullptr);

 private:
  void ActionUpdate() override;
  void OnComplete() override;

  int mWaitDustTick;  // random in each run, and affects nothing but the dust
};

}  // namespace battle
