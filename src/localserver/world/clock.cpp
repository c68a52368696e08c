#include "localserver/world/clock.h"

#include <algorithm>

#include "engine/base/clock.h"

namespace localserver {

using engine::Time;

static constexpr int64_t DayTurnsAt = 5 * SecondsOfHour;
static constexpr int64_t LongestPause = 900;  // seconds; while the game runs, the world changes more often

static int64_t secondsAhead = 0;  // of the device's clock

static int64_t DeviceTime() { return (Time::DeviceTicks() - Time::UnixEpochTicks) / Time::TicksPerSecond; }

// It is the device's time, if that isn't behind what the world has seen. Else the world goes on from there, with what
// has passed on the device's clock. After a leap back, or on by more than a month, nobody knows how much that is.
//
// A world that is still ahead after a pause is so by whole days from then on, as meals go by the hour.
int64_t FollowDevice(int64_t seen, int64_t ahead) {
  constexpr int64_t LongestPassed = 30 * SecondsOfDay;
  const int64_t behind = seen - DeviceTime(), passed = ahead - behind;
  if (passed < 0 || passed > LongestPassed) ahead = behind;
  if (passed > LongestPause) {
    const int64_t wholeDays = (ahead - LongestPause + SecondsOfDay - 1) / SecondsOfDay * SecondsOfDay;
    ahead = behind > 0 ? std::max(behind, wholeDays) : 0;
  }
  return secondsAhead = ahead;
}

int64_t Now() { return DeviceTime() + secondsAhead; }
int64_t ZoneOffset() { return Time::DeviceZone(Now() * Time::TicksPerSecond + Time::UnixEpochTicks); }
int64_t SecondOfDay() { return (Now() + ZoneOffset()) % SecondsOfDay; }

int64_t DayOf(int64_t time) { return (time + ZoneOffset() - DayTurnsAt) / SecondsOfDay; }
int64_t StartOfDay(int64_t day) { return day * SecondsOfDay + DayTurnsAt - ZoneOffset(); }

}  // namespace localserver
