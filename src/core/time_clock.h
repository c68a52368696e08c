#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

#include "core/fint.h"

namespace core {

// Steps of 100 ns, as the device's clock counts them.
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
using DateTime = std::chrono::sys_time<TimeSpan>;  // UTC

// Server time, here and in every record: whole seconds since 1970-01-01 00:00:00 UTC.
struct TimeUtility {
  static constexpr DateTime EPOCH{};

  static std::int64_t ToServerTime(DateTime time);  // cut towards 1970
  // std::out_of_range outside the years 1 to 9999.
  static DateTime ToClientTime(std::int64_t serverTime);
  // For times that the server sent: one outside those years is logged and becomes the nearest valid time.
  static DateTime ClampToClientTime(std::int64_t serverTime);
  // Prints the time with a strftime pattern, such as "%Y%m%d". The device's zone is never applied.
  static std::string Format(DateTime time, std::string_view pattern);
  static DateTime RoundToServerTime(DateTime time) { return ToClientTime(ToServerTime(time)); }
  static DateTime CeilToServerTime(DateTime time);  // up to the next whole second, from a millisecond on
};

// The server's time, and the time step of battles.
struct TimeClock {
  // One step of a battle, in seconds. 25 of them come to a little less than a second.
  static constexpr FInt DeltaTime = 0.04_fi;
  static constexpr float DeltaTimeF = 0.04f;
  static constexpr std::int32_t Framerate = 25;

  // The server's time in UTC; before the first SyncTime() the device's time. A change of the device's clock shifts it
  // until the next SyncTime().
  static DateTime Now();
  // Now() in the server's time zone.
  static DateTime LocalNow() { return Now() + mLocalTimeOffset; }
  // What a clock on the wall beside the device shows at that time, when the server's time is `now`. Where the device's
  // date is wrong, its summer time is too, and the player lives by it.
  static DateTime OnWall(DateTime time, DateTime now = Now());

  // Both in seconds, as the server sends them. One that makes no sense is logged, and its old value stays.
  static void SyncTime(std::int64_t serverTime, std::int64_t localTimeOffset);
  static bool IsSync() { return mIsSync; }
  static void Restart();  // back to the device's clock

  static std::string CurrentDateString();  // "yyyyMMdd" of Now()
  static std::string YesterdayDateString();

 private:
  static inline TimeSpan mAhead{};  // of the device's clock
  static inline TimeSpan mLocalTimeOffset{};
  static inline bool mIsSync = false;
};

}  // namespace core
