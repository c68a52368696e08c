/*
 * Plays a boss's skill as a script of counted steps and tells the routine above it when the skill
 * is over. ActionUpdate advances the one counter, mStep, and calls the hooks that a skill
 * overrides when the script reaches their step. A stun or push can cut this short: OnResume then
 * moves the script's end to the present or the next step. Leaps and casts are skills with some
 * hooks already filled in, and the blasts are tools to call from DoDamage.
 */
#include "battle/bosses/skill_action.h"

#include <utility>

#include "battle/actions/action_events.h"
#include "battle/core/battle_object_manager.h"
#include "battle/state_walk.h"
#include "battle/states/knockback.h"
#include "battle/units/hero.h"
#include "core/time_clock.h"
#include "core/utils.h"
#include "data/tables/Sfx.h"

namespace battle {

void BossSkillAction::Enter() {
  UnitAction::Enter();
  mBoss.MovingState = EUnitMovingState::Static;
  mBoss.AnimationType = EAnimationType::Skill;
  mBoss.Velocity = FVector2::Zero;
  // Comes last, so that what a skill sets in OnStart isn't overwritten by the standing pose above.
  OnStart();
}

void BossSkillAction::Exit() {
  UnitAction::Exit();
  mBoss.MovingState = EUnitMovingState::None;
  OnStop();
}

void BossSkillAction::ActionUpdate() {
  UnitAction::ActionUpdate();
  ++mStep;
  // In a script without a blow this comparison is never true.
  if (!mIsBrokenOff && mStep == mScript.blow) DoDamage();
  // DoDamage can lead to Exit, and a skill that has been left must not act any more.
  if (!mIsBrokenOff && !IsExited()) OnStep(mStep);
  // This also holds for a broken-off skill, which OnResume ends by moving this step.
  if (mStep == mScript.end) SendActionEventUpwards(UEActionComplete{});
}

void BossSkillAction::OnResume() {
  // From its end on, the skill has already reported, and a second report would make the routine
  // choose a target again.
  if (mScript.afterStun == AfterStun::GoesOn || mStep >= mScript.end) return;
  mIsBrokenOff = true;
  // A routine that was given to a stunned boss hears nothing before its first step, so a report now would be lost.
  if (mScript.afterStun == AfterStun::EndsInNextStep || mStep == 0) {
    mScript.end = mStep + 1;
    return;
  }
  // If the boss recovers at step 12, the next update counts 13 and misses this end, so the report
  // below stays the only one.
  mScript.end = mStep;
  SendActionEventUpwards(UEActionComplete{});
}

void BossSkillAction::Walk(StateWalk& walk) const { walk("skillStep", mStep); }

void BossSkillAction::BlastAround(FInt radius, FInt searchRadius, int damagePoint) {
  const core::Circle area{mBoss.MapPos(), radius};
  BattleObjectManager::FindAllUnit(area.Center, 0, searchRadius, mBoss.EnemySide, EUnitFlag::All, [&](Unit& victim) {
    if (!victim.IsInColliderRange(area)) return;
    victim.MadeDamage(BossBlastDamageSource(mBoss), damagePoint, false, true);
    PushAway(victim, 30);
  });
}

void BossSkillAction::BlastAt(FVector2 center, FInt radius, int damagePoint, FInt pushSpeed) {
  BattleObjectManager::FindAllBattleObjectUsingCollider(center, 0, radius, mBoss.EnemySide, [&](BattleObject& victim) {
    victim.MadeDamage(BossBlastDamageSource(mBoss), damagePoint, false, true);
    PushAway(victim, pushSpeed);
  });
}

void BossSkillAction::PushAway(BattleObject& victim, FInt speed) {
  // The blasts push after they damage, so the victim may just have died. IsUnit makes the cast
  // below valid.
  if (victim.IsDead() || !victim.IsUnit()) return;
  Unit& unit = static_cast<Unit&>(victim);
  unit.AddAbnormalState(Make<SBUnitStateKnockback>(unit, 0.2_fi, (unit.MapPos() - mBoss.MapPos()).Normalize(speed)));
}

void BossSkillAction::TouchGround() const {
  Show(cue::Sound{data::ERId::SFX_DRAGON_TOUCH_GROUND});
  Show(cue::Camera{cue::CameraJolt::Punch});
}

std::vector<Hero*> BossSkillAction::RandomEnemyHeroes(int most) {
  std::vector<Hero*> heroes = BattleObjectManager::FindHero(mBoss.EnemySide);
  std::erase_if(heroes, [](const Hero* hero) { return hero->IsDead(); });
  // Shuffled before the cut, so that each living hero can be among those who stay.
  core::Utils::Shuffle_Sync(heroes);
  if (std::ssize(heroes) > most) heroes.resize(most);
  return heroes;
}

void BossLeapAction::OnStart() {
  // Distance divided by flight time: with take-off at step 10 and the blow at 30, the boss has 20
  // steps for the way. The blow must exist and come after the take-off, or there is no time to
  // divide by.
  mJumpSpeed = (mTargetPos - mBoss.MapPos()).Magnitude() / ((BlowStep() - mTakeOff) * core::TimeClock::DeltaTime);
  mBoss.CrossFadePlay("Jump");
}

void BossLeapAction::OnStep(int step) {
  // An override of OnStep has to call this one, or the boss never leaves the ground.
  if (step == mTakeOff) mBoss.Velocity = (mTargetPos - mBoss.MapPos()).Normalize(mJumpSpeed);
}

void BossLeapAction::DoDamage() {
  mBoss.Velocity = FVector2::Zero;
  TouchGround();
  OnLand();
}

void BossCastAction::OnStart() {
  mBoss.CrossFadePlay("Idle");
  PlayEffect({.rid = mWindUp.effect, .mapPos = mBoss.MapPos()});
}

void BossCastAction::OnStep(int step) {
  if (step == mWindUp.clipStep) mBoss.CrossFadePlay(mWindUp.clip);
  // With a blow at step 40 the strip is a quarter full at step 10, full at 40 and gone at 41.
  if (step > BlowStep()) return HideStrip();
  mIsStripShown = true;
  Show(cue::CastStrip{&mBoss, mWindUp.caption, static_cast<float>(step) / BlowStep()});
}

void BossCastAction::HideStrip() {
  // Called repeatedly after the blow and again when the skill stops, but only the first call after
  // a strip was shown sends the cue.
  if (std::exchange(mIsStripShown, false)) Show(cue::EndCastStrip{&mBoss});
}

}  // namespace battle
