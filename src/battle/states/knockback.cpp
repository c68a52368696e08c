/*
 * Slides a unit along a velocity that may shrink by a fixed share each step, then holds it still
 * for the rest of the state's time.
 */
#include "battle/states/knockback.h"

#include "battle/units/unit.h"
#include "core/time_clock.h"

namespace battle {

constexpr FInt StandAfterKnockback = 0.5_fi;  // seconds

SBUnitStateKnockback::SBUnitStateKnockback(Unit& unit, FInt duration, FVector2 velocity)
    : SBUnitAbnormalState(unit, EUnitAbnormalStateKind::Knockback, duration + StandAfterKnockback),
      mVelocity(velocity) {
  if (!unit.IsDead()) unit.PlayIdleAnimation();
}

void SBUnitStateKnockback::ActionUpdate() {
  SBUnitAbnormalState::ActionUpdate();
  if (Duration < StandAfterKnockback) return;
  Slide(mVelocity);
  mVelocity *= mDeltaSlow;
}

SBUnitStateKnockback2::SBUnitStateKnockback2(Unit& unit, FInt duration, FVector2 velocity)
    : SBUnitStateKnockback(unit, duration, velocity) {
  // A slide of 20 steps keeps 0.95 of its speed each step, which leaves about 0.36 at the end.
  if (duration > 0) mDeltaSlow = 1 - 1 / (duration * core::TimeClock::Framerate);
}

}  // namespace battle
