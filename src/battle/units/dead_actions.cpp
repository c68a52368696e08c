/*
 * Moves or fades the bodies of dead units and tells the view what to show. Unit drives these
 * actions: ChangeDeadAction calls Enter, then UpdateDeath steps the action, asks IsFinished after
 * the step, and calls Exit once that is true. Timed deaths count mDuration down in their shared
 * base, while the helix ends by height. An override calls its base first, so it sees the time
 * already lowered for this step.
 */
#include "battle/units/dead_actions.h"

#include <algorithm>
#include <cmath>

#include "battle/map/map_settings.h"
#include "battle/units/unit.h"
#include "battle/units/unit_helper.h"
#include "core/random.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"

namespace battle {
namespace {

constexpr FInt DeathStep = core::TimeClock::DeltaTime;

// The body stays opaque while `left` is at least `span`, and is gone when it is 0.
void FadeBody(const Unit& unit, FInt left, FInt span) {
  if (left < span) Show(cue::BodyFades{&unit, std::max(0.0f, (left / span).ToFloat())});
}

}  // namespace

void UnitTimedDeadAction::ActionUpdate() {
  UnitDeadAction::ActionUpdate();
  mDuration -= DeathStep;
}

void UnitDead3dAction::Enter() {
  UnitTimedDeadAction::Enter();
  Show(cue::Clip{&mUnit, "Dead"});
}

void HeroDead3dAction::ActionUpdate() {
  UnitDead3dAction::ActionUpdate();
  // The base has just lowered mDuration, so with the default 2.2 seconds this passes after about
  // 1.7. The flag keeps later steps from sending the cue again.
  if (mIsDissolving || mDuration > FInt::_0_5) return;
  mIsDissolving = true;
  Show(cue::BodyDissolves{.object = &mUnit, .effectRid = data::ERId::EFFECT_HERO_DEAD, .height = 2});
}

UnitDeadAnimationAction::UnitDeadAnimationAction(Unit& unit, const IDamageSource& damageSource)
    : UnitTimedDeadAction(unit, 2.5_fi), mKiller(dynamic_cast<const Unit*>(&damageSource)) {}

void UnitDeadAnimationAction::Enter() {
  UnitTimedDeadAction::Enter();
  const int rid = mUnit.RID;
  if (rid == chara::MaceKnight || rid == chara::HeavyWarrior || rid == chara::HolyKnight) {
    Show(cue::BodyFalls{&mUnit, std::nullopt});
  } else if (mKiller) {
    FVector2 away = mUnit.MapPos() - mKiller->MapPos();
    // A killer who stands almost on the body gives no direction to fall in. The zero vector leaves
    // the facing alone, as ChangeDirection ignores vectors that short.
    if (away.SqrMagnitude() <= FInt::_0_0_0_1) away = {};
    mUnit.ChangeDirection(-away);
    Show(cue::BodyFalls{&mUnit, away});
  } else {
    Show(cue::BodyFalls{&mUnit, -mUnit.Direction});
  }
  Show(cue::Clip{&mUnit, "Dead"});
}

UnitDeadBlowAwayAction::UnitDeadBlowAwayAction(Unit& unit, FVector2 forcePos)
    : UnitTimedDeadAction(unit, 0),
      mVelocity((unit.MapPos() - forcePos).Normalize(1).Normalize(6)),
      mZSpeed(core::SyncRandom::Sync.Range(5, 15)) {
  // The rise takes mZSpeed / Gravity seconds and the fall as long again. The base was given 0
  // because the speed is drawn after the base is built.
  mDuration = 2 * mZSpeed / MapSettings::Gravity;  // until it lands again
  mFadeDuration = mDuration / 4;
  unit.ChangeDirection(-mVelocity);
  Show(cue::Clip{&unit, "Blow"});
  Show(cue::Shadow{&unit, true});
}

void UnitDeadBlowAwayAction::ActionUpdate() {
  UnitTimedDeadAction::ActionUpdate();
  mUnit.AirHeight += mZSpeed * DeathStep;
  mUnit.SetMapPos(mUnit.MapPos() + mVelocity * DeathStep);
  mZSpeed -= MapSettings::Gravity * DeathStep;
  FadeBody(mUnit, mDuration, mFadeDuration);
}

void UnitDeadBlowAwayAction::Exit() {
  UnitTimedDeadAction::Exit();
  Show(cue::Shadow{&mUnit, false});
}

UnitDeadBlowHelixAction::UnitDeadBlowHelixAction(Unit& unit, FVector2 center, const Whirl& whirl)
    : UnitDeadAction(unit), mWhirl(whirl), mCenter(center) {
  const FVector2 offset = unit.MapPos() - center;
  mRadius = offset.Magnitude();
  // In double precision and rounded once, so that all builds agree.
  mAngle = FInt(static_cast<float>(std::atan2(double{offset.Y.ToFloat()}, double{offset.X.ToFloat()})));
  mFlyUpTime = core::SyncRandom::Sync.Range(whirl.minFlyUpTime, whirl.maxFlyUpTime);
  // The height at which the lift ends: Light with 0.5 seconds gives 20 * 0.25 / 2 = 2.5. The body
  // coasts higher on the speed it has left, and the fade starts when it sinks below this height.
  mMaxHeight = whirl.lift * mFlyUpTime * mFlyUpTime * FInt::_0_5;
  Show(cue::Shadow{&unit, true});
  Show(cue::Clip{&unit, "Blow"});
}

void UnitDeadBlowHelixAction::ActionUpdate() {
  constexpr FInt DropGravity = 40;
  UnitDeadAction::ActionUpdate();
  if (mFlyUpTime > 0) return FlyUp();
  mZSpeed -= DropGravity * DeathStep;
  mUnit.AirHeight += mZSpeed * DeathStep;
  mUnit.SetMapPos(mUnit.MapPos() + mVelocity * DeathStep);
  if (mWhirl.fades) FadeBody(mUnit, mUnit.AirHeight, mMaxHeight);
}

void UnitDeadBlowHelixAction::FlyUp() {
  constexpr FInt AngularSpeed = FInt::PI * 3;
  constexpr FInt RadiusGrowth = 10;
  constexpr FInt MaxRadius = 3;
  constexpr FInt MaxFlingSpeed = 10;
  mZSpeed += mWhirl.lift * DeathStep;
  mUnit.AirHeight += mZSpeed * DeathStep;
  mRadius = FInt::Min(mRadius + RadiusGrowth * DeathStep, MaxRadius);
  mAngle += AngularSpeed * DeathStep;
  const FVector2 offset{mRadius * FInt::Cos(mAngle), mRadius * FInt::Sin(mAngle)};
  mUnit.SetMapPos(mCenter + offset);
  mFlyUpTime -= DeathStep;
  // The last step of the rise sets the fling, along the tangent in the direction of rotation. At a
  // radius of 3 the orbital speed is about 28, so the cap of 10 applies.
  if (mFlyUpTime <= 0)
    mVelocity = FVector2{-offset.Y, offset.X}.Normalize(FInt::Min(AngularSpeed * mRadius, MaxFlingSpeed));
}

void UnitDeadBlowHelixAction::Exit() {
  UnitDeadAction::Exit();
  mUnit.AirHeight = 0;
  mUnit.PlayIdleAnimation();
}

// A body still on the ground at the start does not end the action, since UpdateDeath asks only
// after a step, and the first step lifts it.
bool UnitDeadBlowHelixAction::IsFinished() const { return mUnit.AirHeight <= 0; }

void UnitDeadBlowUpAction::ActionUpdate() {
  UnitTimedDeadAction::ActionUpdate();
  // Starting at 30, the body peaks near 7.5 after half a second and is down after one. Lowering
  // the speed first leaves it slightly below 0, so Exit resets the height.
  mZSpeed -= Gravity * DeathStep;
  mUnit.AirHeight += mZSpeed * DeathStep;
}

void UnitDeadBlowUpAction::Exit() {
  UnitTimedDeadAction::Exit();
  mUnit.AirHeight = 0;
}

void UnitDeadFlyToCameraAction::Enter() {
  UnitTimedDeadAction::Enter();
  Show(cue::Clip{&mUnit, "Blow"});
  Show(cue::BodyFliesToCamera{&mUnit});
}

}  // namespace battle
