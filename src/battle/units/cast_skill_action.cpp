/*
 * Runs a cast on one rising step counter. Entering copies the clip's length and firing tick from
 * the unit, updates compare the counter with them, and firing pushes the end back to make room for
 * the chant. An interruption pulls the end to the present step instead.
 */
#include "battle/units/cast_skill_action.h"

#include "battle/skills/base_skill.h"
#include "battle/state_walk.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

constexpr int CastTailTicks = 5;
constexpr int NeverFired = -1;
constexpr float SlowMotionSpeed = 0.125f;

}  // namespace

void UnitCastSkillAction::Enter() {
  UnitAction::Enter();
  mCurrentTick = 0;
  mTotalTick = mUnit.CastTicks.Total;
  mFireTick = mUnit.CastTicks.Fire;
  mUnit.IsCasting = true;
  mUnit.Velocity = {};
  mUnit.PlaySkillAnimation();
}

void UnitCastSkillAction::Exit() {
  UnitAction::Exit();
  mUnit.IsCasting = false;
  // Restores the speed for a cast that ends between its slow ticks, where IsSlowEnd never gets to
  // do it.
  Show(cue::ClipSpeed{&mUnit, "Skill", 1});
}

void UnitCastSkillAction::ActionUpdate() {
  UnitAction::ActionUpdate();
  // Raised before the comparisons, so the first step is tick 1 and a tick of 0 is never met.
  ++mCurrentTick;
  if (mCurrentTick == mUnit.CastTicks.NexusEffect && mUnit.SkillType > 0) PlayNexusEffect();
  if (mCurrentTick == mFireTick) Fire();
}

void UnitCastSkillAction::PlayNexusEffect() const {
  const int effect = data::SkillCsvData::NexusEffect(mUnit.SkillType);
  if (effect == 0) return;
  const FVector2 direction = data::EffectsCsvData::HasDirection(effect) ? mUnit.Direction : FVector2();
  PlayEffect({.rid = effect, .mapPos = mUnit.MapPos(), .direction = direction});
}

void UnitCastSkillAction::Fire() {
  mIsFired = true;
  mSkill = mUnit.FireSkill();
  // With a total of 40 and a chant of 20 steps, the cast ends at 40 + 20 + 5 = 65. A negative
  // chant time adds nothing.
  if (mSkill && mSkill->ChantTime >= 0) mTotalTick += (mSkill->ChantTime / core::TimeClock::DeltaTime).ToInt();
  mTotalTick += CastTailTicks;
}

void UnitCastSkillAction::Interrupt() {
  mTotalTick = mCurrentTick;
  if (mSkill)
    mSkill->Interrupt();
  else
    mFireTick = NeverFired;
}

bool UnitCastSkillAction::SlowPlayAnimationIfAtSlowTick() const {
  if (mCurrentTick != mUnit.CastTicks.BeginSlow) return false;
  Show(cue::ClipSpeed{&mUnit, "Skill", SlowMotionSpeed});
  return true;
}

bool UnitCastSkillAction::IsSlowEnd() const {
  if (mCurrentTick != mUnit.CastTicks.EndSlow) return false;
  Show(cue::ClipSpeed{&mUnit, "Skill", 1});
  return true;
}

void UnitCastSkillAction::Walk(StateWalk& walk) const {
  walk("castTick", mCurrentTick);
  walk("castEnd", mTotalTick);
}

}  // namespace battle
