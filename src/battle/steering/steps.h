#pragma once
#include "battle/core/kinds.h"
#include "core/time_clock.h"

namespace battle {

// The whole battle steps in a time. One second gives 25.
constexpr int StepsIn(FInt seconds) { return (seconds / core::TimeClock::DeltaTime).ToInt(); }

}  // namespace battle
