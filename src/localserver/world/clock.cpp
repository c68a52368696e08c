#include "localserver/world/clock.h"

#include "engine/base/clock.h"

namespace localserver {

using engine::Time;

static constexpr int64_t DayTurnsAt = 5 * SecondsOfHour;

int64_t Now() { return (Time::DeviceTicks() - Time::UnixEpochTicks) / Time::TicksPerSecond; }
int64_t ZoneOffset() { return Time::DeviceZone(Time::DeviceTicks()); }
int64_t SecondOfDay() { return (Now() + ZoneOffset()) % SecondsOfDay; }

int64_t DayOf(int64_t time) { return (time + ZoneOffset() - DayTurnsAt) / SecondsOfDay; }
int64_t StartOfDay(int64_t day) { return day * SecondsOfDay + DayTurnsAt - ZoneOffset(); }

}  // namespace localserver
