// What the shops compute from the tables and the player's state, without any screen.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/time_clock.h"
#include "state/wire.h"

namespace features {

// A slot of a shop: the record of the client's state itself, so a purchase shows wherever it is held.
using ShopSlot = std::shared_ptr<state::wire::ShopItem>;

namespace shop_rules {

struct Price {
  int currency = 0;  // row of Item
  int64_t amount = 0;
};

constexpr int MaxDailyRefresh = 30;  // in the normal and the travelling shop

// The slots to show, as the server ordered them. Those with an unknown item or currency are logged and left out.
std::vector<ShopSlot> SlotsOf(int shopId);
int PurchasesLeft(const state::wire::ShopItem& slot);
bool CanPay(Price price);

int GetIndex(int shopId, int pos);     // index of the position in the Shop row; 0 if it is not listed
int GetVipLimit(int shopId, int pos);  // 0: for everybody
// The price of new goods, after `refreshesToday` purchases of new goods today. Throws for a shop that sells none.
Price RefreshPrice(int shopId, int64_t refreshesToday);

bool TravelShopStays();                      // the player's VIP level keeps it for good
core::TimeSpan TravelShopLeaves();           // in this time, for all others; 0 when it has gone
std::string Countdown(core::TimeSpan left);  // "00:09:05"

}  // namespace shop_rules

}  // namespace features
