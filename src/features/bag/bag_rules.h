// What the bag lists and what can be done with each item, without any screen.
#pragma once
#include <vector>

#include "features/shops/base/shop_rules.h"
#include "state/shops/item_data.h"

namespace features::bag_rules {

using state::ItemData;

// The items that a tab of the bag lists, sorted. Category `None` is the tab for all items; EquipmentEvolveResource
// lists the troops' kit, too.
std::vector<ItemData> ItemsOf(ItemData::Category tab);

enum class Action { Open, Pick, Sell, Keep };  // Keep: nobody buys it
Action ActionOf(int itemId);
bool WaitsToBeOpened(int itemId);  // its cell has a red dot
bool CanBeLookedFor(int itemId);   // a guide tells where to find more
int OpenedAtOnce(int itemId);      // how many of the player's pieces one tap opens
// What selling or exchanging one piece brings. A purse of gold or valour brings its contents, other items gold.
shop_rules::Price Proceeds(int itemId);

std::vector<ItemData> Choices(int packageItemId);  // what the player may pick from it, in bag order

// The purses of valour and gold that the player holds, and what is in them.
struct Exchange {
  std::vector<ItemData> items;
  int64_t battleSoul = 0, gold = 0;
};
Exchange ExchangeOffer();

}  // namespace features::bag_rules
