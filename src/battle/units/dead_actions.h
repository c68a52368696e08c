// How a body leaves the field. A unit's dying hook makes one of these, and the unit steps it until IsFinished. Times
// are seconds. Constructors already turn the unit and draw their random numbers.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

class IDamageSource;

class UnitDeadAction : public UnitAction {
 public:
  explicit UnitDeadAction(Unit& unit) : UnitAction(unit) {}
  virtual bool IsFinished() const { return false; }
};

// A death that takes a fixed time.
class UnitTimedDeadAction : public UnitDeadAction {
 public:
  UnitTimedDeadAction(Unit& unit, FInt duration) : UnitDeadAction(unit), mDuration(duration) {}
  bool IsFinished() const final { return mDuration <= 0; }

 protected:
  void ActionUpdate() override;

  FInt mDuration;  // seconds left
};

// The body plays its death clip and lies where it fell: war machines, monsters and, for far longer, bosses.
class UnitDead3dAction : public UnitTimedDeadAction {
 public:
  // A second more than the longest death clip of a hero or a character.
  static constexpr FInt DefaultDuration = 2.2_fi;

  explicit UnitDead3dAction(Unit& unit, FInt duration = DefaultDuration) : UnitTimedDeadAction(unit, duration) {}
  void Enter() override;
};

// A hero's death: like UnitDead3dAction, but the body dissolves in its last half second.
class HeroDead3dAction final : public UnitDead3dAction {
 public:
  using UnitDead3dAction::UnitDead3dAction;

 private:
  void ActionUpdate() override;

  bool mIsDissolving = false;
};

// A soldier's usual death: he faces his killer and is knocked back. Only the view moves. The heavy ones fall in place.
class UnitDeadAnimationAction final : public UnitTimedDeadAction {
 public:
  UnitDeadAnimationAction(Unit& unit, const IDamageSource& damageSource);
  void Enter() override;

 private:
  const Unit* mKiller;  // null unless the unit was killed by another unit in melee
};

// The body is thrown away from a blast in an arc. Draws one random number.
class UnitDeadBlowAwayAction final : public UnitTimedDeadAction {
 public:
  UnitDeadBlowAwayAction(Unit& unit, FVector2 forcePos);
  void Exit() override;

 private:
  void ActionUpdate() override;

  FVector2 mVelocity;
  FInt mZSpeed;
  FInt mFadeDuration;
};

// The body is whirled up around a centre, then flung off along the tangent until it hits the ground. Draws one random
// number.
class UnitDeadBlowHelixAction final : public UnitDeadAction {
 public:
  struct Whirl {
    FInt lift;  // map units a second, each second
    FInt minFlyUpTime, maxFlyUpTime;
    bool fades;  // the body fades while it drops
  };
  static constexpr Whirl Light{20, 0.5_fi, 0.8_fi, true};
  static constexpr Whirl Heavy{10, 0.8_fi, 1.2_fi, false};

  UnitDeadBlowHelixAction(Unit& unit, FVector2 center, const Whirl& whirl);
  void Exit() override;
  bool IsFinished() const override;

 private:
  void ActionUpdate() override;
  void FlyUp();

  Whirl mWhirl;
  FVector2 mCenter;
  FInt mRadius;
  FInt mAngle;
  FInt mFlyUpTime;  // seconds left; at 0 or below the body drops
  FInt mMaxHeight;
  FInt mZSpeed;
  FVector2 mVelocity;
};

// The body is thrown straight up for a second.
class UnitDeadBlowUpAction final : public UnitTimedDeadAction {
 public:
  explicit UnitDeadBlowUpAction(Unit& unit) : UnitTimedDeadAction(unit, 1) {}
  void Exit() override;

 private:
  static constexpr FInt Gravity = 60;
  void ActionUpdate() override;

  FInt mZSpeed = Gravity / 2;
};

// The body flies at the viewer. The view does all of it; the unit stays where it is.
class UnitDeadFlyToCameraAction final : public UnitTimedDeadAction {
 public:
  explicit UnitDeadFlyToCameraAction(Unit& unit) : UnitTimedDeadAction(unit, 1.5_fi) {}
  void Enter() override;
};

}  // namespace battle
