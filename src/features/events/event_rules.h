// What the pages of the events screen show, as plain functions of the player's records.
#pragma once
#include <string>

#include "state/wire.h"

namespace features::events {

enum class DayState { Ahead, Claimable, Claimed, Missed };

// The login calendar shows one of three blocks of 30 rows of DailyRewards. Days count from 1, rows from 0.
constexpr int CalendarDays = 30;
int FirstCalendarRow(int loginDay);
DayState CalendarState(int row, int loginDay, bool available);

DayState WeekState(int index, const state::wire::ContinuousLogin& week);  // from 0
int MakeUpCost(const state::wire::ContinuousLogin& week);                 // whetstones; 0: no day was missed

enum class PurchaseState { PURCHASE = 1, GET, DISABLE };  // not earned, earned, claimed
PurchaseState GiftState(bool earned, bool claimed);

int GemsOfProduct(int64_t product);  // 0 for a product that RechargeProduct lacks
int FirstRechargeGems();             // gems of the product that earns the first-recharge reward

// Server times in the device's zone.
std::string GetTimeInfo(int64_t serverTime);  // "2026-12-26 05:00:00"
int64_t LocalDay(int64_t serverTime);         // days since 1970

}  // namespace features::events
