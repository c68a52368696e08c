/*
 * Turns the device's clock into the server's time: SyncTime() stores how far the server is ahead,
 * and Now() adds that to the device's reading. The conversions from server seconds share one range
 * check, and a time outside it is refused, clamped or ignored with a warning, depending on the
 * method. The offset and the zone are static state, shared by all callers.
 */
#include "core/time_clock.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/log.h"

namespace core {

using std::chrono::seconds;

static DateTime DeviceNow() { return DateTime(TimeSpan(engine::Time::DeviceTicks() - engine::Time::UnixEpochTicks)); }

constexpr std::int64_t FirstServerTime = -62'135'596'800, LastServerTime = 253'402'300'799;  // the years 1 to 9999
static bool IsPossible(std::int64_t serverTime) {
  return FirstServerTime <= serverTime && serverTime <= LastServerTime;
}

std::int64_t TimeUtility::ToServerTime(DateTime time) {
  return std::chrono::duration_cast<seconds>(time.time_since_epoch()).count();
}

DateTime TimeUtility::ToClientTime(std::int64_t serverTime) {
  // The check also keeps the step to 100 ns units from overflowing: the last valid second is about
  // 2.5e18 of them, below the 9.2e18 that 64 bits hold.
  if (!IsPossible(serverTime)) throw std::out_of_range(fmt::format("No such time: {}", serverTime));
  return DateTime(seconds(serverTime));
}

DateTime TimeUtility::ClampToClientTime(std::int64_t serverTime) {
  const std::int64_t nearest = std::clamp(serverTime, FirstServerTime, LastServerTime);
  static std::int64_t lastLogged = 0;  // countdowns convert the same time in every frame
  if (nearest != serverTime && std::exchange(lastLogged, serverTime) != serverTime) {
    engine::Log::Warning("The time {} is outside the years 1 to 9999", serverTime);
  }
  return ToClientTime(nearest);
}

// fmt would shift a time point into the device's zone, so it gets calendar fields. From version 10 on it wants the
// pattern to begin with a '%'.
std::string TimeUtility::Format(DateTime time, std::string_view pattern) {
  // Rounding down, not towards zero, keeps half a second before 1970 at 23:59:59.
  const std::time_t whole = std::chrono::floor<seconds>(time).time_since_epoch().count();
  return fmt::format(fmt::runtime(fmt::format("{{:{}}}", pattern)), fmt::gmtime(whole));
}

DateTime TimeUtility::CeilToServerTime(DateTime time) {
  // Parts below a millisecond are dropped first: 10.0004 s gives 10, 10.001 s gives 11.
  return std::chrono::ceil<seconds>(std::chrono::floor<std::chrono::milliseconds>(time));
}

DateTime TimeClock::Now() { return DeviceNow() + mAhead; }

DateTime TimeClock::OnWall(DateTime time, DateTime now) {
  // The zone is looked up at the device's own reading for `time`: if that is two hours after
  // `now`, the difference is negative and two hours are added to the ticks.
  return time + seconds(engine::Time::DeviceZone(engine::Time::DeviceTicks() - (now - time).count()));
}

void TimeClock::SyncTime(std::int64_t serverTime, std::int64_t localTimeOffset) {
  if (IsPossible(serverTime)) {
    mAhead = TimeUtility::ToClientTime(serverTime) - DeviceNow();
    mIsSync = true;
  } else {
    engine::Log::Warning("The server's time {} is outside the years 1 to 9999; the clock stays as it is", serverTime);
  }
  constexpr seconds FarthestZone = std::chrono::days(1);
  if (-FarthestZone <= seconds(localTimeOffset) && seconds(localTimeOffset) <= FarthestZone)
    mLocalTimeOffset = seconds(localTimeOffset);
  else
    engine::Log::Warning("No time zone is {} seconds from UTC; the old one stays", localTimeOffset);
}

// The zone offset is kept, so LocalNow() still applies the last one.
void TimeClock::Restart() {
  mAhead = {};
  mIsSync = false;
}

std::string TimeClock::CurrentDateString() { return TimeUtility::Format(Now(), "%Y%m%d"); }
std::string TimeClock::YesterdayDateString() { return TimeUtility::Format(Now() - std::chrono::days(1), "%Y%m%d"); }

}  // namespace core
