// Fills a shop without a server.
#pragma once
#include "data/tables/Item.h"
#include "data/tables/Shop.h"
#include "features/shops/base/shop_rules.h"
#include "proto/shared.sproto.h"
#include "state/game_data.h"
#include "state/shops/shop_data.h"

namespace features {

// The shop has just appeared and restocks tomorrow. Slots without an index are numbered from 1.
inline state::wire::Shop& Stock(int shopId, const std::vector<state::wire::ShopItem>& slots) {
  const int64_t now = core::TimeUtility::ToServerTime(core::TimeClock::Now());
  auto shop = proto::Make(state::wire::Shop{.id = shopId, .nextRefreshTime = now + 86400, .createTime = now});
  for (state::wire::ShopItem slot : slots) {
    if (!slot.index.Has()) slot.index = std::ssize(shop->items) + 1;
    shop->items.push_back(proto::Make(slot));
  }
  state::GameData::ShopData.UpdateShop(shop);
  return *shop;
}

}  // namespace features
