#include "features/events/event_rules.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "features/events/lovehero/rub_measure.h"
#include "proto/quests.sproto.h"

namespace features::events {
namespace {

TEST(EventRules, TheCalendarTurnsTwiceAndThenStays) {
  for (const auto [day, first] : {std::pair{0, 0}, {1, 0}, {30, 0}, {31, 30}, {61, 60}, {91, 60}, {4000, 60}})
    EXPECT_EQ(FirstCalendarRow(day), first) << day;
  EXPECT_EQ(CalendarState(0, 0, true), DayState::Ahead);
  EXPECT_EQ(CalendarState(29, 31, true), DayState::Claimed);
  EXPECT_EQ(CalendarState(30, 31, true), DayState::Claimable);
  EXPECT_EQ(CalendarState(30, 31, false), DayState::Claimed);
  EXPECT_EQ(CalendarState(89, 91, true), DayState::Claimed);
}

TEST(EventRules, MissedDaysOfTheWeekAreMarkedAndPriced) {
  struct Case {
    int total, inRow, taken;
    bool stopped;
    std::string days;  // . ahead, ! claimable, v claimed, x missed
    int cost;
  };
  for (const Case& c :
       {Case{1, 1, 0, false, "!......", 0}, Case{5, 2, 2, true, "vvxx...", 200}, Case{10, 7, 6, false, "vvvvvv!", 0},
        Case{30, 1, 0, true, "!xxxxxx", 600}, Case{0, 0, 0, false, ".......", 0}}) {
    state::wire::ContinuousLogin week;
    week.totalDays = c.total;
    week.continueDays = c.inRow;
    week.rewaredDay = c.taken;
    week.stopped = c.stopped;
    std::string days;
    for (int index = 0; index < 7; ++index) days += ".!vx"[int(WeekState(index, week))];
    EXPECT_EQ(days, c.days);
    EXPECT_EQ(MakeUpCost(week), c.cost) << c.days;
  }
}

TEST(EventRules, TimesAreThoseOfTheDevice) {
  engine::Time::deviceZone = [](int64_t) { return 8 * 3600; };
  EXPECT_EQ(GetTimeInfo(17 * 3600), "1970-01-02 01:00:00");
  EXPECT_EQ(LocalDay(16 * 3600 - 1), 0);
  EXPECT_EQ(LocalDay(16 * 3600), 1);
  engine::Time::deviceZone = {};
}

TEST(RubMeasure, ARestingFingerStopsAtTheFourteenthStepAndOneBesideHerAtOnce) {
  RubMeasure rub;
  rub.Start({5, 5});
  int steps = 0;
  for (; rub.Rubs() && steps < 99; ++steps) rub.Step({5, 5}, true);
  EXPECT_EQ(steps, 14);
  rub.Step({25, 5}, true);
  EXPECT_TRUE(rub.Rubs());
  rub.Step({500, 5}, false);
  EXPECT_FALSE(rub.Rubs());
}

}  // namespace
}  // namespace features::events
