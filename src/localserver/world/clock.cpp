#include "localserver/world/clock.h"

#include "engine/base/clock.h"

namespace localserver {

using engine::Time;

static constexpr int64_t DayTurnsAt = 5 * SecondsOfHour;
static constexpr int64_t LongestPause = 900;  // seconds; while the game runs, the world changes more often

static int64_t secondsAhead = 0;  // of the device's clock

static int64_t DeviceTime() { return (Time::DeviceTicks() - Time::UnixEpochTicks) / Time::TicksPerSecond; }

// Meals go by the hour, so a world that is ahead for days is so by whole ones. A clock that is years behind has just
// been started, and finds its time within minutes.
static int64_t LastingLead(int64_t seconds) {
  const int64_t hours = seconds % SecondsOfDay;
  const bool lasts = SecondsOfDay / 2 <= seconds && seconds < 500 * SecondsOfDay;
  return lasts && hours > LongestPause ? seconds - hours + SecondsOfDay : seconds;
}

// It is the device's time, if that isn't behind what the world has seen. Else the world goes on from there, with what
// has passed on the device's clock. After a leap back, or on by more than a month, nobody knows how much that is.
int64_t FollowDevice(int64_t seen, int64_t ahead) {
  const int64_t behind = seen - DeviceTime(), passed = ahead - behind;
  if (behind <= 0 && passed > LongestPause)
    ahead = 0;
  else if (passed < 0 || passed > 30 * SecondsOfDay)
    ahead = LastingLead(behind);
  return secondsAhead = ahead;
}

int64_t Now() { return DeviceTime() + secondsAhead; }
int64_t ZoneOffset() { return Time::DeviceZone(Now() * Time::TicksPerSecond + Time::UnixEpochTicks); }
int64_t SecondOfDay() { return (Now() + ZoneOffset()) % SecondsOfDay; }

int64_t DayOf(int64_t time) { return (time + ZoneOffset() - DayTurnsAt) / SecondsOfDay; }
int64_t StartOfDay(int64_t day) { return day * SecondsOfDay + DayTurnsAt - ZoneOffset(); }

}  // namespace localserver
