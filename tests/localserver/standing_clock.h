// A device's clock that stands until somebody lets time pass.
#pragma once
#include "engine/base/clock.h"

namespace localserver {

struct StandingClock {
  StandingClock() {
    engine::Time::deviceTicks = [this] { return ticks; };
    engine::Time::deviceZone = [](int64_t) { return 0; };
  }
  StandingClock(const StandingClock&) = delete;
  ~StandingClock() {
    engine::Time::deviceTicks = {};
    engine::Time::deviceZone = {};
  }
  void Pass(int64_t seconds) { ticks += seconds * engine::Time::TicksPerSecond; }

  int64_t ticks = engine::Time::UnixEpochTicks + 20'000LL * 86400 * engine::Time::TicksPerSecond;  // a midnight
};

}  // namespace localserver
