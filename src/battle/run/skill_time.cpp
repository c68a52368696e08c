/*
 * Keeps a list of casters and one countdown that they share. Add() starts the skill time or joins
 * it and can only lengthen the countdown, Step() runs the casters for one tick and ends the skill
 * time when the countdown is used up. Step() also sets the number of updates to leave out, which
 * SkipsBeat() counts down. A caster list that is not empty is what counts as running.
 */
#include "battle/run/skill_time.h"

#include <algorithm>

#include "battle/core/hero_soul.h"
#include "battle/state_walk.h"
#include "battle/units/cast_skill_action.h"
#include "core/time_clock.h"

namespace battle {

void SkillTime::Add(Unit& caster) {
  // A later caster can lengthen the time but never shorten it: with 2 seconds left, one who needs
  // 1.5 leaves it at 2.
  mSecondsLeft = std::max(mSecondsLeft, caster.CastTicks.Fire * core::TimeClock::DeltaTime);
  mCasters.push_back(&caster);
  if (mCasters.size() == 1)
    OnStart.Raise();
  else
    OnJoin.Raise(caster);
}

void SkillTime::Step() {
  for (std::size_t i = 0; i < mCasters.size(); ++i) {
    const UnitCastSkillAction* const cast = mCasters[i]->CastAction();
    if (!cast) continue;
    if (cast->SlowPlayAnimationIfAtSlowTick()) mSkipFrame = 7;
    // Clearing the count as well ends the slow motion at once, without waiting for the updates
    // still to be left out.
    if (cast->IsSlowEnd()) mSkipFrame = mSkipFrameCount = 0;
    if (!cast->IsCastSkill()) mCasters[i]->GameUpdate();
  }
  mSecondsLeft -= core::TimeClock::DeltaTime;
  if (mSecondsLeft <= 0) End();
  HeroSoulManager::GameUpdate();
}

void SkillTime::End() {
  // The list is emptied before OnEnd is raised, so listeners already find IsRunning() false.
  mCasters.clear();
  mSecondsLeft = 0;
  mSkipFrame = 0;
  OnEnd.Raise();
}

void SkillTime::Clear() {
  mCasters.clear();
  mSecondsLeft = 0;
  mSkipFrame = mSkipFrameCount = 0;
}

bool SkillTime::SkipsBeat() {
  const bool skips = mSkipFrameCount > 0;
  // With mSkipFrame at 7, one call returns false and loads the count, the next seven return true,
  // and then it starts again.
  mSkipFrameCount = skips ? mSkipFrameCount - 1 : mSkipFrame;
  return skips;
}

// The slow motion is not part of the state: it only skips updates, and changes no step.
void SkillTime::Walk(StateWalk& walk) {
  walk.Begin("skillTime", static_cast<int>(mCasters.size()));
  walk("secondsLeft", mSecondsLeft);
  for (const Unit* caster : mCasters) walk("caster", caster->Id);
}

}  // namespace battle
