// The server's time. Days turn at five in the morning on the device's clocks, and weeks on Mondays.
#pragma once
#include <cstdint>

namespace localserver {

inline constexpr int64_t SecondsOfHour = 3600, SecondsOfDay = 24 * SecondsOfHour;

// The seconds by which the world is ahead of the device's clock. A date from before the game's release is known to be
// wrong: a phone without a battery shows one until it finds a network, and some devices stay there for good. Such dates
// have an offset of their own, and the other stays as it was meanwhile. Theirs is forgotten once the date is right, as
// nobody knows where the phone's next start begins.
struct Offsets {
  int64_t ofDates = 0, ofWrongDates = 0;
  bool operator==(const Offsets&) const = default;
};

// Sets Now(), which only goes forward, whatever the device's clock does. It is the device's time, if that isn't behind
// what the world has `seen`. Else the world goes on from there, with what has passed on the device's clock. Takes the
// offsets that the world had when it was last changed, and returns those from here on.
Offsets FollowDevice(int64_t seen, Offsets ahead);

int64_t Now();          // seconds since 1970, UTC
int64_t ZoneOffset();   // seconds that local clocks are ahead of that
int64_t SecondOfDay();  // since local midnight

int64_t DayOf(int64_t time);
int64_t StartOfDay(int64_t day);
inline int64_t WeekOf(int64_t day) { return (day + 3) / 7; }  // day 0 was a Thursday
inline int64_t StartOfWeek(int64_t week) { return StartOfDay(week * 7 - 3); }

}  // namespace localserver
