#include "localserver/world/clock.h"

#include "engine/base/clock.h"

namespace localserver {

using engine::Time;

static constexpr int64_t DayTurnsAt = 5 * SecondsOfHour;

static int64_t ticksAhead = 0;

void SetDaysAhead(int64_t days) { ticksAhead = days * SecondsOfDay * Time::TicksPerSecond; }

static int64_t Ticks() { return Time::DeviceTicks() + ticksAhead; }

int64_t Now() { return (Ticks() - Time::UnixEpochTicks) / Time::TicksPerSecond; }
int64_t ZoneOffset() { return Time::DeviceZone(Ticks()); }
int64_t SecondOfDay() { return (Now() + ZoneOffset()) % SecondsOfDay; }

int64_t DayOf(int64_t time) { return (time + ZoneOffset() - DayTurnsAt) / SecondsOfDay; }
int64_t StartOfDay(int64_t day) { return day * SecondsOfDay + DayTurnsAt - ZoneOffset(); }

}  // namespace localserver
