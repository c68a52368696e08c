#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <string>

namespace ui {

// Countdowns as labels show them. Time that has run out reads as zero.

// "04:59"; the minutes go on past 59.
inline std::string MinutesText(std::int64_t seconds) {
  seconds = std::max<std::int64_t>(0, seconds);
  return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

// "00:09:05"; whole days are left out.
inline std::string HoursText(std::int64_t seconds) {
  seconds = std::max<std::int64_t>(0, seconds);
  return fmt::format("{:02}:{}", seconds / 3600 % 24, MinutesText(seconds % 3600));
}

// How long ago a time of the server lies: "3 hours 5 minutes ago", and "just now" within its first minute.
std::string SinceText(std::int64_t serverTime);

}  // namespace ui
