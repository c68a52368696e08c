/*
 * Group actions that idle, with or without a watch for enemies, and a unit action that cheers.
 * Idling is ordered once, on entry, and the searching variant merely reports an enemy upwards, so
 * the reaction belongs to whatever handles the event.
 */
#include "battle/tactics/standing.h"

#include "battle/actions/action_events.h"
#include "battle/core/battle_helper.h"
#include "battle/groups/unit_group.h"
#include "core/time_clock.h"

namespace battle {

void UnitGroupStaticIdleAction::Enter() {
  UnitGroupAction::Enter();
  mGroup.RunCommandToAllUnits(Make<StartIdleCommand>());
}

void UnitGroupIdleAction::ActionUpdate() {
  UnitGroupStaticIdleAction::ActionUpdate();
  if (BattleGroup* const enemy = BattleHelper::FindNearestEnemyInDetectionRange(mGroup))
    SendActionEventUpwards(GEAttackTargetDetected{enemy});
}

void UnitCheerAction::Enter() {
  UnitAction::Enter();
  if (mWait <= 0) Cheer();
}

void UnitCheerAction::ActionUpdate() {
  UnitAction::ActionUpdate();
  if (mWait > 0) {
    mWait -= core::TimeClock::DeltaTime;
    // The outer test needs a wait above zero, so the countdown crosses zero, and the unit cheers,
    // only once.
    if (mWait <= 0) Cheer();
  }
  if (!mTiming) return;
  mTime -= core::TimeClock::DeltaTime;
  if (mTime < 0) SendActionEventUpwards(UEActionComplete{});
}

void UnitCheerAction::Cheer() {
  mUnit.MovingState = EUnitMovingState::Static;
  mUnit.Velocity = FVector2::Zero;
  mUnit.PlayCheerAnimation();
}

}  // namespace battle
