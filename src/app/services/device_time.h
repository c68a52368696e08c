// The device's own clock and zone: pauses, reminders and what the player has seen today go by it.
#pragma once
#include "core/time_clock.h"
#include "engine/base/clock.h"

namespace app {

struct DeviceTime {
  // UTC as a wall clock beside the device shows it.
  static core::DateTime ToLocal(core::DateTime time) {
    const int64_t ticks = time.time_since_epoch().count() + engine::Time::UnixEpochTicks;
    return time + std::chrono::seconds(engine::Time::DeviceZone(ticks));
  }
  static core::DateTime Now() {
    return ToLocal(core::DateTime(core::TimeSpan(engine::Time::DeviceTicks() - engine::Time::UnixEpochTicks)));
  }
  // The number of the game's day: it begins at 05:00.
  static int64_t GameDay(core::DateTime local) {
    return std::chrono::floor<std::chrono::days>(local - std::chrono::hours(5)).time_since_epoch().count();
  }
};

}  // namespace app
