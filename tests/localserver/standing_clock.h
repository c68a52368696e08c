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

  // Since 1970: a Friday of 2030. It must lie behind net::Version::EarliestDate.
  static constexpr int64_t FirstDay = 22'002;
  int64_t ticks = engine::Time::UnixEpochTicks + FirstDay * 86400 * engine::Time::TicksPerSecond;
};

}  // namespace localserver
