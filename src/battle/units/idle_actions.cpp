/*
 * Lets a unit stand still, for a time or without end. Entering stops the velocity and plays the
 * idle clip.
 */
#include "battle/units/idle_actions.h"

#include "battle/actions/action_events.h"
#include "battle/state_walk.h"
#include "battle/units/unit.h"
#include "core/time_clock.h"

namespace battle {

void UnitIdleAction::Enter() {
  UnitAction::Enter();
  mUnit.Velocity = {};
  mUnit.PlayIdleAnimation();
}

void UnitIdleAction::ActionUpdate() {
  UnitAction::ActionUpdate();
  if (!mTiming) return;
  mTime -= core::TimeClock::DeltaTime;
  // The test is strict, as in IsCommandComplete: at exactly 0 the idle goes on for another step.
  if (mTime < 0) SendActionEventUpwards(UEActionComplete{});
}

void UnitIdleAction::Walk(StateWalk& walk) const { walk("idle", mTime); }

void UnitIdleStaticAction::Enter() {
  UnitIdleAction::Enter();
  mUnit.MovingState = EUnitMovingState::Static;
  mUnit.AiMovment = true;
}

void UnitIdleStaticAction::Exit() {
  UnitIdleAction::Exit();
  mUnit.AiMovment = false;
  mUnit.MovingState = EUnitMovingState::None;
}

void UnitDefaultAction::Enter() {
  UnitAction::Enter();
  // With a time of 0 the child does not count down, so it never reports completion.
  ChangeAction(Make<UnitIdleAction>(mUnit, 0, this));
}

}  // namespace battle
