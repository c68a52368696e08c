// The device's own clock and zone: pauses, reminders and what the player has seen today go by it.
#pragma once
#include "core/time_clock.h"
#include "engine/base/clock.h"

namespace app {

struct DeviceTime {
  static core::DateTime Now() {
    const core::DateTime utc(core::TimeSpan(engine::Time::DeviceTicks() - engine::Time::UnixEpochTicks));
    return core::TimeClock::OnWall(utc, utc);
  }
  // The number of the game's day: it begins at 05:00.
  static int64_t GameDay(core::DateTime local) {
    return std::chrono::floor<std::chrono::days>(local - std::chrono::hours(5)).time_since_epoch().count();
  }
};

}  // namespace app
