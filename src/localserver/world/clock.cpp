#include "localserver/world/clock.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "net/version.h"

namespace localserver {

using engine::Time;

static constexpr int64_t DayTurnsAt = 5 * SecondsOfHour;
static constexpr int64_t LongestPause = 900;  // seconds; while the game runs, the world changes more often
static constexpr int64_t EarliestTime = net::Version::EarliestDate.time_since_epoch().count();

static int64_t secondsAhead = 0;  // of the device's clock

static int64_t DeviceTime() { return (Time::DeviceTicks() - Time::UnixEpochTicks) / Time::TicksPerSecond; }

// After a pause the world is ahead by whole days, as meals go by the hour.
static int64_t Follow(int64_t seen, int64_t ahead) {
  const int64_t behind = seen - DeviceTime(), passed = ahead - behind;
  if (passed < 0) return behind;
  if (passed <= LongestPause) return ahead;
  return behind > 0 ? (ahead - LongestPause + SecondsOfDay - 1) / SecondsOfDay * SecondsOfDay : 0;
}

Offsets FollowDevice(int64_t seen, Offsets ahead) {
  if (DeviceTime() < EarliestTime) {
    const int64_t earliest = EarliestTime + DeviceTime() % SecondsOfDay;  // a new world begins at the device's hour
    secondsAhead = ahead.ofWrongDates = Follow(std::max(seen, earliest), ahead.ofWrongDates);
  } else {
    secondsAhead = ahead.ofDates = Follow(seen, ahead.ofDates);
    ahead.ofWrongDates = 0;
  }
  return ahead;
}

int64_t Now() { return DeviceTime() + secondsAhead; }
int64_t ZoneOffset() { return Time::DeviceZone(Time::DeviceTicks()); }
int64_t SecondOfDay() { return (Now() + ZoneOffset()) % SecondsOfDay; }

int64_t DayOf(int64_t time) { return (time + ZoneOffset() - DayTurnsAt) / SecondsOfDay; }
int64_t StartOfDay(int64_t day) { return day * SecondsOfDay + DayTurnsAt - ZoneOffset(); }

}  // namespace localserver
