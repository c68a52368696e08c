#include "features/events/event_rules.h"

#include "core/time_clock.h"
#include "data/tables/RechargeProduct.h"
#include "proto/quests.sproto.h"
#include "state/terms.h"

namespace features::events {

using core::TimeUtility;

int FirstCalendarRow(int loginDay) { return std::clamp((loginDay - 1) / CalendarDays, 0, 2) * CalendarDays; }

DayState CalendarState(int row, int loginDay, bool available) {
  if (row + 1 > loginDay) return DayState::Ahead;
  return row + 1 == loginDay && available ? DayState::Claimable : DayState::Claimed;
}

// How many days of the week have passed before today.
static int64_t PastDays(const state::wire::ContinuousLogin& week) {
  constexpr int64_t Days = 7;
  return std::clamp<int64_t>(week.totalDays, 1, Days + 1) - 1;
}

DayState WeekState(int index, const state::wire::ContinuousLogin& week) {
  if (index < week.rewaredDay) return DayState::Claimed;
  if (index < week.continueDays) return DayState::Claimable;
  return week.stopped && index < PastDays(week) ? DayState::Missed : DayState::Ahead;
}

int MakeUpCost(const state::wire::ContinuousLogin& week) {
  const int64_t past = PastDays(week);
  return int((past - std::clamp<int64_t>(week.continueDays, 0, past)) * state::terms::StonesOfMissedDay);
}

PurchaseState GiftState(bool earned, bool claimed) {
  if (!earned) return PurchaseState::PURCHASE;
  return claimed ? PurchaseState::DISABLE : PurchaseState::GET;
}

int GemsOfProduct(int64_t product) {
  for (const auto& row : data::RechargeProductCsvData::Data)
    if (row.Product == product) return row.Gems;
  return 0;
}

int FirstRechargeGems() {
  for (const auto& row : data::RechargeProductCsvData::Data)
    if (row.EarnsFirstReward) return row.Gems;
  return 0;
}

static core::DateTime InDeviceZone(int64_t serverTime) {
  return core::TimeClock::OnWall(TimeUtility::ClampToClientTime(serverTime));
}

std::string GetTimeInfo(int64_t serverTime) {
  return TimeUtility::Format(InDeviceZone(serverTime), "%Y-%m-%d %H:%M:%S");
}

int64_t LocalDay(int64_t serverTime) {
  return std::chrono::floor<std::chrono::days>(InDeviceZone(serverTime)).time_since_epoch().count();
}

}  // namespace features::events
