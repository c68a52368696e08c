/*
 * Walks a group to a goal by counting steps instead of measuring the distance left. Entering works
 * out the number of steps and sets the velocity, each update moves the group, and the subclass
 * decides through OnSetOff and OnComplete what goes with it.
 */
#include "battle/tactics/start_move.h"

#include "battle/groups/unit_group.h"
#include "battle/rules/battle_config.h"
#include "battle/steering/move/slot_keeping.h"
#include "battle/tactics/army_actions.h"
#include "core/time_clock.h"

namespace battle {

void StraightMoveAction::Enter() {
  UnitGroupAction::Enter();
  if (CheckIsMoveAtGoalPosition()) return OnComplete();
  mTickLeft = ((mGoal - mGroup.MapPos()).Magnitude() / mSpeed * core::TimeClock::Framerate).ToInt();
  // The velocity follows the group's heading, not the goal, so the goal must lie straight ahead or
  // the last step jumps sideways.
  mGroup.SetVelocity(mGroup.Direction().Normalize(mSpeed));
  OnSetOff();
}

void StraightMoveAction::Exit() {
  UnitGroupAction::Exit();
  mDust.Stop();
}

bool StraightMoveAction::CheckIsMoveAtGoalPosition() const { return mGroup.MapPos() == mGoal; }

void StraightMoveAction::ActionUpdate() {
  UnitGroupAction::ActionUpdate();
  if (CheckIsMoveAtGoalPosition()) return OnComplete();
  // The last step sets the goal itself, because the completion test asks for exact equality, which
  // summed steps could miss. A count of 3 moves twice and lands in the third step.
  mGroup.SetMapPos(--mTickLeft < 1 ? mGoal : mGroup.MapPos() + mGroup.Velocity() * core::TimeClock::DeltaTime);
}

UnitGroupBattleStartMoveAction::UnitGroupBattleStartMoveAction(UnitGroup& group, BattleGroupData groupData,
                                                               UnitGroupAction* parent)
    : StraightMoveAction(group, group.MapPos() + group.Direction() * BattleConfig::BattleStartGroupBackDistance, 2,
                         parent),
      mGroupData(std::move(groupData)) {}

void UnitGroupBattleStartMoveAction::OnSetOff() {
  mDust.Raise(mGroup);
  for (Unit* unit : mGroup.UnitList()) unit->ChangeAction(Make<SBUnitGroupMoveAction>(*unit));
}

void UnitGroupBattleStartMoveAction::OnComplete() {
  mGroup.ChangeAction(CreateDefaultBattleGroupAction(mGroup, mGroupData));
}

}  // namespace battle
