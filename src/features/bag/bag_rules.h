// What the bag lists and what can be done with each item, without any screen.
#pragma once
#include <vector>

#include "features/shops/base/shop_rules.h"
#include "state/shops/item_data.h"

namespace features::bag_rules {

using state::ItemData;

// The held items of a tab in their order. None is the tab of all; kit has the troops' kit with it.
std::vector<ItemData> ItemsOf(ItemData::Category tab);

enum class Action { Open, Pick, Sell, Keep };  // Keep: nobody buys it
Action ActionOf(int itemId);
bool WaitsToBeOpened(int itemId);  // its cell has a red dot
bool CanBeLookedFor(int itemId);   // a guide tells where to find more
int OpenedAtOnce(int itemId);      // of those that the player holds
// What one piece brings. The server gives a purse's contents for it, whether it is sold or exchanged.
shop_rules::Price Proceeds(int itemId);

std::vector<ItemData> Choices(int packageItemId);  // of a package that lets the player pick one, in bag order

// The purses of valour and gold that the player holds, and what is in them.
struct Exchange {
  std::vector<ItemData> items;
  int64_t battleSoul = 0, gold = 0;
};
Exchange ExchangeOffer();

}  // namespace features::bag_rules
