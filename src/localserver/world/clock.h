// The server's time. Days turn at five in the morning on the device's clocks, and weeks on Mondays.
#pragma once
#include <cstdint>

namespace localserver {

inline constexpr int64_t SecondsOfHour = 3600, SecondsOfDay = 24 * SecondsOfHour;

// Sets Now(), which only goes forward, whatever the device's clock does. The world has `seen` this time, and was
// `ahead` of the device's clock by so many seconds. Returns by how many it is so from here on.
int64_t FollowDevice(int64_t seen, int64_t ahead);

int64_t Now();          // seconds since 1970, UTC
int64_t ZoneOffset();   // seconds that local clocks are ahead of that
int64_t SecondOfDay();  // since local midnight

int64_t DayOf(int64_t time);
int64_t StartOfDay(int64_t day);
inline int64_t WeekOf(int64_t day) { return (day + 3) / 7; }  // day 0 was a Thursday
inline int64_t StartOfWeek(int64_t week) { return StartOfDay(week * 7 - 3); }

}  // namespace localserver
