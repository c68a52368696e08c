/*
 * Keeps the latest record of each shop by its id and answers questions about its times. A full
 * update empties the map before filling it again, while a single one replaces just its own shop.
 * Lookups hand out the stored pointer, so a caller shares the record with the map.
 */
#include "state/shops/shop_data.h"

#include "core/time_clock.h"
#include "data/tables/Shop.h"
#include "proto/shops.sproto.h"
#include "state/each.h"

namespace state {

using core::TimeClock, core::TimeUtility;
using Shop = std::shared_ptr<wire::Shop>;

void ShopData::Update(const wire::ShopsInfo& shops) {
  Clear();
  Each("shops", shops.shops, [this](const Shop& shop) { UpdateShop(shop); });
}

void ShopData::UpdateShop(Shop shop) {
  // Read before the move, because the order in which a call's arguments are evaluated is not
  // fixed.
  int id = shop->id;
  mShops.insert_or_assign(id, std::move(shop));
}

Shop ShopData::GetShop(int shopId) const {
  auto shop = mShops.find(shopId);
  return shop == mShops.end() ? nullptr : shop->second;
}

Shop ShopData::GetNormalShop() const { return GetShop(data::ERId::SHOP_NORMAL); }
Shop ShopData::GetNormalTravel() const { return GetShop(data::ERId::SHOP_TRAVEL); }
Shop ShopData::GetHighGradeShop() const { return GetShop(data::ERId::SHOP_SPAR); }

bool ShopData::CanRefresh(int shopId) const {
  Shop shop = GetShop(shopId);
  return !shop || TimeUtility::ClampToClientTime(shop->nextRefreshTime) <= TimeClock::Now();
}

bool ShopData::HasTravelShopBeforeVipSix() const {
  Shop shop = GetNormalTravel();
  // A shop created at 12:00 gives true until just before 13:00; without the shop the answer is
  // false.
  return shop && TimeUtility::ClampToClientTime(shop->createTime) + std::chrono::hours(1) > TimeClock::Now();
}

}  // namespace state
