#include "core/time_clock.h"

#include <fmt/chrono.h>

#include "engine/base/clock.h"

namespace core {

using std::chrono::seconds;

static DateTime DeviceNow() { return DateTime(TimeSpan(engine::Time::DeviceTicks() - engine::Time::UnixEpochTicks)); }

static std::string DateString(DateTime time) { return fmt::format("{:%Y%m%d}", std::chrono::floor<seconds>(time)); }

std::int64_t TimeUtility::ToServerTime(DateTime time) {
  return std::chrono::duration_cast<seconds>(time.time_since_epoch()).count();
}

DateTime TimeUtility::ToClientTime(std::int64_t serverTime) {
  constexpr std::int64_t First = -62'135'596'800, Last = 253'402'300'799;
  if (serverTime < First || serverTime > Last) throw std::out_of_range(fmt::format("No such time: {}", serverTime));
  return DateTime(seconds(serverTime));
}

DateTime TimeUtility::CeilToServerTime(DateTime time) {
  return std::chrono::ceil<seconds>(std::chrono::floor<std::chrono::milliseconds>(time));
}

DateTime TimeClock::Now() { return DeviceNow() + mAhead; }

void TimeClock::SyncTime(std::int64_t serverTime, std::int64_t localTimeOffset) {
  TimeSpan ahead = TimeUtility::ToClientTime(serverTime) - DeviceNow();
  mLocalTimeOffset = TimeUtility::ToClientTime(localTimeOffset) - TimeUtility::EPOCH;  // with its check of the range
  mAhead = ahead;
  mIsSync = true;
}

void TimeClock::Restart() {
  mAhead = {};
  mIsSync = false;
}

std::string TimeClock::CurrentDateString() { return DateString(Now()); }
std::string TimeClock::YesterdayDateString() { return DateString(Now() - std::chrono::days(1)); }

}  // namespace core
