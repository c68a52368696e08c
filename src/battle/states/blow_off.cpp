/*
 * Moves units that are thrown into the air. The height comes from a ThrowArc or, in the helix,
 * from a vertical speed of its own; the place on the map comes from Slide or from a circle around
 * a centre. Each ActionUpdate first lets the base class count Duration down and then acts by its
 * phase. A state may end in mid-flight, so each Exit leaves the unit with an AirHeight of 0. The
 * constructors draw from SyncRandom::Sync, and the number and order of these draws must stay as
 * they are for replays to agree.
 */
#include "battle/states/blow_off.h"

#include <cmath>

#include "battle/units/unit.h"
#include "core/random.h"
#include "core/time_clock.h"

namespace battle {
namespace {

using core::SyncRandom;
using core::TimeClock;

constexpr FInt ThrowGravity = 20;
constexpr FInt WhirlSpeed = FInt::PI * 5;  // radians a second

void ShowTakeOff(const Unit& unit, std::string_view clip) {
  Show(cue::Clip{&unit, clip});
  Show(cue::Shadow{&unit, true});
}

void ShowLanding(Unit& unit) {
  Show(cue::Shadow{&unit, false});
  unit.PlayIdleAnimation();
}

// In single precision, but computed in double and rounded once, so that every maths library gives the same bits.
FInt WhirlAngle(FVector2 offset) {
  return FInt(static_cast<float>(std::atan2(double{offset.Y.ToFloat()}, double{offset.X.ToFloat()})));
}

}  // namespace

// The start speed is what gravity takes away in half the flight, so the unit rises for one half
// and falls for the other: duration 1 and gravity 20 start at 10 and reach 0 after 0.5 seconds.
ThrowArc::ThrowArc(FInt duration, FInt gravity)
    : mZSpeed(duration / 2 * gravity), mFallPerStep(gravity * TimeClock::DeltaTime) {}

FInt ThrowArc::Step() {
  // The speed drops before it is used, so a full arc ends a little below its start. With duration
  // 1, gravity 20 and steps of 0.1 the speeds run 8, 6, down to -10, and the heights add up to -1.
  // The states therefore set AirHeight to 0 themselves.
  mZSpeed -= mFallPerStep;
  return mZSpeed * TimeClock::DeltaTime;
}

SBUnitStateBlowOff::SBUnitStateBlowOff(Unit& unit, FVector2 velocity, FInt duration)
    : SBUnitAbnormalState(unit, EUnitAbnormalStateKind::BlowOff, duration),
      mArc(duration, ThrowGravity),
      mVelocity(velocity) {}

void SBUnitStateBlowOff::ActionUpdate() {
  SBUnitAbnormalState::ActionUpdate();
  mUnit.AirHeight += mArc.Step();
  Slide(mVelocity);
}

void SBUnitStateBlowOff::Exit() {
  SBUnitAbnormalState::Exit();
  mUnit.AirHeight = 0;
}

SBUnitStateBlowOffAndStepBack::SBUnitStateBlowOffAndStepBack(Unit& unit, FVector2 velocity, FInt duration)
    : SBUnitAbnormalState(unit, EUnitAbnormalStateKind::BlowAndStepBack, duration),
      mArc(duration, ThrowGravity),
      mVelocity(velocity),
      mSlowPerStep(velocity * TimeClock::DeltaTime) {
  mIsStandStepBack = SyncRandom::Sync.Range(0, 2) == 0;
  mStopDuration = mIsStandStepBack ? FInt() : 0.3_fi;
  // Turned against the flight, so that the unit travels backwards.
  unit.ChangeDirection(-velocity);
  mStepBackDuration = SyncRandom::Sync.Range(0.1_fi, 0.4_fi);
  // Duration now covers all three phases: flight 1, step back 0.2 and stop 0.3 make 1.5, and the
  // flight lasts while more than 0.5 is left.
  Duration += mStepBackDuration + mStopDuration;
}

void SBUnitStateBlowOffAndStepBack::Enter() {
  SBUnitAbnormalState::Enter();
  ShowTakeOff(mUnit, "Float");
}

void SBUnitStateBlowOffAndStepBack::ActionUpdate() {
  SBUnitAbnormalState::ActionUpdate();
  if (mPhase == Phase::Flight && Duration > mStepBackDuration + mStopDuration) {
    mUnit.AirHeight += mArc.Step();
    Slide(mVelocity);
  } else if (mPhase == Phase::Flight) {
    mPhase = Phase::StepBack;
    if (mIsStandStepBack) mUnit.PlayIdleAnimation();
  } else if (mPhase == Phase::StepBack) {
    // Each step takes off the start velocity times DeltaTime, which would use it up in one second.
    // After 0.4 seconds of stepping back about 60% is left, and the slide then ends at once.
    mVelocity -= mSlowPerStep;
    Slide(mVelocity);
    // Without a stop time this lets the unit through only when Duration has reached 0, and the
    // state is finished by then as well.
    if (Duration > mStopDuration) return;
    mPhase = Phase::Stop;
    mUnit.PlayIdleAnimation();
  }
}

void SBUnitStateBlowOffAndStepBack::Exit() {
  SBUnitAbnormalState::Exit();
  mUnit.AirHeight = 0;
  ShowLanding(mUnit);
}

// Three times the gravity over the same time throws the unit three times as high: 0.5 seconds
// start at a speed of 15 instead of 5.
SBUnitStateBlowOffAndStun::SBUnitStateBlowOffAndStun(Unit& unit, FInt blowOffDuration, FInt stunDuration)
    : SBUnitAbnormalState(unit, EUnitAbnormalStateKind::BlowOffAndStun, blowOffDuration + stunDuration),
      mArc(blowOffDuration, 3 * ThrowGravity),
      mBlowOffDuration(blowOffDuration) {}

void SBUnitStateBlowOffAndStun::Enter() {
  SBUnitAbnormalState::Enter();
  ShowTakeOff(mUnit, "Float");
}

void SBUnitStateBlowOffAndStun::ActionUpdate() {
  SBUnitAbnormalState::ActionUpdate();
  if (mIsStun) return;
  mUnit.AirHeight += mArc.Step();
  mBlowOffDuration -= TimeClock::DeltaTime;
  if (mBlowOffDuration >= 0) return;
  Land();
  mEffect = PlayStunEffect();
}

void SBUnitStateBlowOffAndStun::Land() {
  mIsStun = true;
  mUnit.AirHeight = 0;
  ShowLanding(mUnit);
}

void SBUnitStateBlowOffAndStun::Exit() {
  SBUnitAbnormalState::Exit();
  if (!mIsStun) Land();  // a unit that is killed in the air must not stay there
  Show(cue::StopEffect{mEffect, true});
}

// Radius and angle are taken from where the unit stands, so the whirl begins at its own place
// without a jump.
SBUnitStateBlowOffHelix::SBUnitStateBlowOffHelix(Unit& unit, FVector2 center, FInt duration)
    : SBUnitAbnormalState(unit, EUnitAbnormalStateKind::BlowHelix, duration + 1),
      mCenterPos(center),
      mRadius((center - unit.MapPos()).Magnitude()),
      mAngle(WhirlAngle(unit.MapPos() - center)),
      mFlyUpTime(SyncRandom::Sync.Range(0.8_fi, 1.2_fi)) {}

void SBUnitStateBlowOffHelix::Enter() {
  SBUnitAbnormalState::Enter();
  ShowTakeOff(mUnit, "Blow");
}

void SBUnitStateBlowOffHelix::ActionUpdate() {
  SBUnitAbnormalState::ActionUpdate();
  switch (mMode) {
    case Mode::FlyUp:
      return UpdateFlyUp();
    case Mode::Drop:
      return UpdateDrop();
    case Mode::Idle:
      return UpdateIdle();
  }
}

void SBUnitStateBlowOffHelix::UpdateFlyUp() {
  mZSpeed += ThrowGravity * TimeClock::DeltaTime;
  mUnit.AirHeight += mZSpeed * TimeClock::DeltaTime;
  mAngle += WhirlSpeed * TimeClock::DeltaTime;
  const FInt cos = FInt::Cos(mAngle);
  const FInt sin = FInt::Sin(mAngle);
  mUnit.SetMapPos(mCenterPos + FVector2(cos, sin) * mRadius);
  mFlyUpTime -= TimeClock::DeltaTime;
  if (mFlyUpTime > 0) return;
  mMode = Mode::Drop;
  // (-sin, cos) is the tangent of the circle, so the unit flies off the way it was whirling. The
  // speed is that of the whirl, at most 10, a limit reached from a radius of about 0.64.
  mVelocity = (FVector2(-sin, cos) * mRadius).Normalize(FInt::Min(WhirlSpeed * mRadius, 10));
}

void SBUnitStateBlowOffHelix::UpdateDrop() {
  // The unit still has its upward speed here and climbs on before it falls: a speed of 20 loses 40
  // a second and lasts another 0.5 seconds.
  mZSpeed -= 2 * ThrowGravity * TimeClock::DeltaTime;
  const FInt height = mUnit.AirHeight + mZSpeed * TimeClock::DeltaTime;
  Slide(mVelocity);
  if (height > 0) {
    mUnit.AirHeight = height;
    return;
  }
  mMode = Mode::Idle;
  mVelocity *= 0.5_fi;
  ShowLanding(mUnit);
}

void SBUnitStateBlowOffHelix::UpdateIdle() {
  // Slides on at the velocity halved on landing until 0.5 seconds of idle time are left, and then
  // stands.
  if (mIdleTime > 0.5_fi) Slide(mVelocity);
  mUnit.AirHeight = 0;
  mIdleTime -= TimeClock::DeltaTime;
}

void SBUnitStateBlowOffHelix::Exit() {
  SBUnitAbnormalState::Exit();
  mUnit.AirHeight = 0;
  ShowLanding(mUnit);
}

}  // namespace battle
