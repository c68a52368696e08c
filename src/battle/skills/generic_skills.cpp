/*
 * Times the strikes of a repeating skill and builds the area of a sector skill from its caster.
 */
#include "battle/skills/generic_skills.h"

#include "battle/state_walk.h"
#include "battle/units/unit.h"

namespace battle {

void RepeateDamageSkill::OnUpdate() {
  if (!mIsRepeatStart || mRepeatCount <= 0) return;
  if (mRepeatTick == 0) {
    // The decrement below counts this step too, so an interval of 3 strikes in steps 1, 4 and 7.
    mRepeatTick = mRepeatInterval;
    OnRepeat();
    --mRepeatCount;
  }
  --mRepeatTick;
}

void RepeateDamageSkill::Walk(StateWalk& walk) const {
  BaseSkill::Walk(walk);
  walk("repeats", mRepeatCount);
}

core::Sector OnceSectorDamageSkill::GeneraterDamageArea() const {
  return {Caller.MapPos(), mDamageAreaRadius, mDamageAreaTheta, Caller.Direction};
}

}  // namespace battle
