#include "localserver/world/clock.h"

#include <algorithm>

#include "engine/base/clock.h"

namespace localserver {

using engine::Time;

static constexpr int64_t DayTurnsAt = 5 * SecondsOfHour;
static constexpr int64_t LongestPause = 900;         // seconds; while the game runs, the world changes more often
static constexpr int64_t EarliestTime = 1577836800;  // 2020 begins; any earlier date is known to be wrong

static int64_t secondsAhead = 0;  // of the device's clock

static int64_t DeviceTime() { return (Time::DeviceTicks() - Time::UnixEpochTicks) / Time::TicksPerSecond; }

// It is the device's time, if that isn't behind what the world has seen. Else the world goes on from there, with what
// has passed on the device's clock. After a pause it is ahead by whole days, as meals go by the hour.
//
// A phone without a battery begins in the year 2000 until it finds a network. Then only the minutes of play pass, and
// `ahead` stays as it was.
int64_t FollowDevice(int64_t seen, int64_t ahead) {
  const int64_t behind = std::max(seen, EarliestTime) - DeviceTime(), passed = ahead - behind;
  if (DeviceTime() < EarliestTime) {
    secondsAhead = std::clamp(secondsAhead, behind, behind + LongestPause);
    return ahead;
  }
  if (passed < 0) ahead = behind;
  if (passed > LongestPause) {
    const int64_t wholeDays = (ahead - LongestPause + SecondsOfDay - 1) / SecondsOfDay * SecondsOfDay;
    ahead = behind > 0 ? wholeDays : 0;
  }
  return secondsAhead = ahead;
}

int64_t Now() { return DeviceTime() + secondsAhead; }
int64_t ZoneOffset() { return Time::DeviceZone(Time::DeviceTicks()); }
int64_t SecondOfDay() { return (Now() + ZoneOffset()) % SecondsOfDay; }

int64_t DayOf(int64_t time) { return (time + ZoneOffset() - DayTurnsAt) / SecondsOfDay; }
int64_t StartOfDay(int64_t day) { return day * SecondsOfDay + DayTurnsAt - ZoneOffset(); }

}  // namespace localserver
