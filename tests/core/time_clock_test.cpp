/*
 * Tests the clock that follows the device until the server's time is known, and the conversions
 * between dates and server seconds. The fixture replaces the device clock with mDevice, so a test
 * lets time pass by adding to it. The synchronized time is global state, which the destructor
 * resets together with the hook.
 */
#include "core/time_clock.h"

#include <gtest/gtest.h>

#include "core/log.h"
#include "engine/base/clock.h"

namespace core {
namespace {

using namespace std::chrono_literals;
using engine::Time;

// 2026-01-02 03:04:05.5 on the device.
class Clock : public testing::Test {
 protected:
  Clock() {
    // The hook reads mDevice on each call and captures the fixture, so it must be removed before
    // the fixture is gone.
    Time::deviceTicks = [this] { return Time::UnixEpochTicks + mDevice.time_since_epoch().count(); };
  }
  ~Clock() override {
    Time::deviceTicks = nullptr;
    TimeClock::Restart();
  }
  DateTime mDevice = TimeUtility::ToClientTime(1'767'323'045) + 500ms;
};

TEST_F(Clock, FollowsTheServer) {
  EXPECT_FALSE(TimeClock::IsSync());
  EXPECT_EQ(TimeClock::Now(), mDevice);
  EXPECT_EQ(TimeClock::CurrentDateString(), "20260102");

  TimeClock::SyncTime(82800, 7200);
  mDevice += 10s;
  EXPECT_TRUE(TimeClock::IsSync());
  EXPECT_EQ(TimeClock::Now(), TimeUtility::EPOCH + 23h + 10s);
  EXPECT_EQ(TimeClock::LocalNow(), TimeUtility::EPOCH + 25h + 10s);
  // The date follows server time: it is 23:00:10 there, though LocalNow is already past midnight
  // on the next day.
  EXPECT_EQ(TimeClock::CurrentDateString(), "19700101");
  EXPECT_EQ(TimeClock::YesterdayDateString(), "19691231");

  // A time out of range is ignored and the last good one runs on; 253402300800 is the first second
  // of the year 10000.
  for (const std::int64_t time : {INT64_MAX, INT64_MIN, 253'402'300'800L}) {
    EXPECT_NO_THROW(TimeClock::SyncTime(time, 7200));
    EXPECT_EQ(TimeClock::Now(), TimeUtility::EPOCH + 23h + 10s);
  }
  for (const std::int64_t offset : {INT64_MAX, INT64_MIN, 28'800'000L}) {  // the last in milliseconds
    // 82810 equals the time already reached, so only the bad offset could change LocalNow, and the
    // old 7200 stays.
    EXPECT_NO_THROW(TimeClock::SyncTime(82810, offset));
    EXPECT_EQ(TimeClock::LocalNow(), TimeUtility::EPOCH + 25h + 10s);
  }
}

TEST_F(Clock, ServerTimeIsWholeSeconds) {
  const DateTime epoch = TimeUtility::EPOCH;
  EXPECT_EQ(TimeUtility::ToServerTime(epoch + 1s - TimeSpan(1)), 0);
  // Fractions are cut toward zero, so half a second before the epoch gives 0 and not -1.
  EXPECT_EQ(TimeUtility::ToServerTime(epoch - 500ms), 0);
  EXPECT_EQ(TimeUtility::ToServerTime(epoch + 24h), 86400);
  EXPECT_EQ(TimeUtility::CeilToServerTime(epoch + 5s + 1ms), epoch + 6s);
  // Anything below a millisecond is dropped before rounding up.
  EXPECT_EQ(TimeUtility::CeilToServerTime(epoch + 5s + 999us), epoch + 5s);
  for (std::int64_t time : {-62'135'596'800, 0L, 1'767'323'045L, 253'402'300'799}) {
    EXPECT_EQ(TimeUtility::ToServerTime(TimeUtility::ToClientTime(time)), time);
  }
}

TEST_F(Clock, BattleStepsComeToALittleLessThanASecond) {
  // The step is cut to a raw unit, so a second's worth of steps falls 11 raw units short of 65536.
  EXPECT_EQ((TimeClock::DeltaTime * TimeClock::Framerate).RawValue, 65525);
}

TEST_F(Clock, DatesAreTheSameInEveryZone) {
  // Copied into a string, because setenv may invalidate the pointer from getenv.
  const std::string before = getenv("TZ") ? getenv("TZ") : "";
  // In POSIX notation the sign is reversed: CST-8 is eight hours ahead of UTC.
  setenv("TZ", "CST-8", 1);
  tzset();
  TimeClock::SyncTime(82800, 7200);
  EXPECT_EQ(TimeClock::CurrentDateString(), "19700101");
  // Log stamps use the device's clock even after a sync: 03:04:05 plus eight hours.
  EXPECT_EQ(Log::TimeStamp(), "[2026-01-02 11:04:05]") << "the device's zone is added once";
  before.empty() ? unsetenv("TZ") : setenv("TZ", before.c_str(), 1);
  tzset();
}

}  // namespace
}  // namespace core
