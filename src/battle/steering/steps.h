#pragma once
#include "battle/core/kinds.h"
#include "core/time_clock.h"

namespace battle {

// Returns the number of whole battle steps in a time: 25 for one second.
constexpr int StepsIn(FInt seconds) { return (seconds / core::TimeClock::DeltaTime).ToInt(); }

// The square of the distance that one step covers at this speed.
constexpr FInt SqrRunOfOneStep(FInt speed) {
  const FInt run = speed * core::TimeClock::DeltaTime;
  return run * run;
}

}  // namespace battle
