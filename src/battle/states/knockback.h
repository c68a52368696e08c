#pragma once
#include "battle/states/abnormal_state.h"

namespace battle {

// The unit slides at `velocity` for `duration` seconds, and then stands for half a second.
class SBUnitStateKnockback : public SBUnitAbnormalState {
 public:
  SBUnitStateKnockback(Unit& unit, FInt duration, FVector2 velocity);

 protected:
  FInt mDeltaSlow = 1;  // the share of its speed that the unit keeps after each step

 private:
  void ActionUpdate() override;

  FVector2 mVelocity;
};

// Like SBUnitStateKnockback, but the slide slows to about a third of its first speed.
class SBUnitStateKnockback2 final : public SBUnitStateKnockback {
 public:
  SBUnitStateKnockback2(Unit& unit, FInt duration, FVector2 velocity);
};

}  // namespace battle
