// The abnormal states that throw a unit into the air. They move its AirHeight, which falls below 0 when a later throw
// lengthens one whose speed was set for a shorter time.
#pragma once
#include "battle/states/abnormal_state.h"

namespace battle {

// A rise and fall that takes `duration` seconds under `gravity`.
class ThrowArc {
 public:
  ThrowArc(FInt duration, FInt gravity);
  FInt Step();  // returns the height that this step adds

 private:
  FInt mZSpeed;
  FInt mFallPerStep;
};

// The unit flies along `velocity` and lands after `duration` seconds.
class SBUnitStateBlowOff final : public SBUnitAbnormalState {
 public:
  SBUnitStateBlowOff(Unit& unit, FVector2 velocity, FInt duration);
  void Exit() override;

 private:
  void ActionUpdate() override;

  ThrowArc mArc;
  FVector2 mVelocity;
};

// The unit flies backwards, lands and slides on for a moment. Every second one then stands dazed. Draws twice.
class SBUnitStateBlowOffAndStepBack final : public SBUnitAbnormalState {
 public:
  SBUnitStateBlowOffAndStepBack(Unit& unit, FVector2 velocity, FInt duration);
  void Enter() override;
  void Exit() override;

 private:
  enum class Phase { Flight, StepBack, Stop };
  void ActionUpdate() override;

  Phase mPhase = Phase::Flight;
  ThrowArc mArc;
  FVector2 mVelocity;
  FVector2 mSlowPerStep;
  bool mIsStandStepBack;  // the unit slides on its feet, and does not stand dazed afterwards
  FInt mStopDuration;
  FInt mStepBackDuration;
};

// The unit is thrown straight up, and is stunned where it lands.
class SBUnitStateBlowOffAndStun final : public SBUnitAbnormalState {
 public:
  SBUnitStateBlowOffAndStun(Unit& unit, FInt blowOffDuration, FInt stunDuration);
  void Enter() override;
  void Exit() override;

 private:
  void ActionUpdate() override;
  void Land();

  ThrowArc mArc;
  FInt mBlowOffDuration;  // seconds left in the air
  bool mIsStun = false;
  EffectId mEffect = EffectId::None;
};

// The unit is whirled upwards about `center` for about a second, flung off and dropped. The state ends a second after
// the landing; `duration` only counts when two such states meet. Draws once.
class SBUnitStateBlowOffHelix final : public SBUnitAbnormalState {
 public:
  SBUnitStateBlowOffHelix(Unit& unit, FVector2 center, FInt duration);
  void Enter() override;
  void Exit() override;
  bool IsFinished() const override { return mIdleTime <= 0; }

 private:
  enum class Mode { FlyUp, Drop, Idle };
  void ActionUpdate() override;
  void UpdateFlyUp();
  void UpdateDrop();
  void UpdateIdle();

  Mode mMode = Mode::FlyUp;
  FVector2 mCenterPos;
  FInt mRadius;
  FInt mAngle;  // radians
  FInt mFlyUpTime;
  FInt mZSpeed;
  FVector2 mVelocity;
  FInt mIdleTime = 1;
};

}  // namespace battle
