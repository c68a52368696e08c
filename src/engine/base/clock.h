// The clocks of everything. Only Engine::Step moves the frame clocks, so tests step time as they like.
#pragma once
#include <cstdint>
#include <functional>

namespace engine {

struct Time {
  static inline double now = 0;       // game seconds since start, scaled
  static inline float delta = 0;      // game seconds of this frame, at most 1/3
  static inline double realNow = 0;   // unscaled seconds since start
  static inline float realDelta = 0;  // unscaled seconds of this frame
  static inline float scale = 1;      // game seconds per real second
  static inline int64_t frame = 0;
  static inline int64_t step = 0;  // fixed steps so far, the running one included
  static constexpr float FixedStep = 0.04f;
  // How far the game time has come from the last fixed step to the next, 0 to 1. What moves in steps is drawn that far
  // between its last two places, or 25 steps shown in 30 frames would judder.
  static inline float stepShare = 0;

  // The device's clock in UTC: steps of 100 ns since 0001-01-01. Replaceable in tests.
  static int64_t DeviceTicks();
  // How many seconds the local time is ahead of UTC at that moment.
  static int DeviceZone(int64_t utcTicks);
  static inline std::function<int64_t()> deviceTicks;             // replaces the device's clock when set
  static inline std::function<int(int64_t utcTicks)> deviceZone;  // replaces the device's zone when set

  static constexpr int64_t TicksPerSecond = 10'000'000;
  static constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000;
};

}  // namespace engine
