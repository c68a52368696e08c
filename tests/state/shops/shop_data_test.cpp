#include "state/shops/shop_data.h"

#include <gtest/gtest.h>

#include "core/time_clock.h"
#include "proto/shared.sproto.h"
#include "proto/shops.sproto.h"

namespace state {
namespace {

using proto::Make;

TEST(Shops, AreAskedForWhenTheyRestock) {
  const std::int64_t now = core::TimeUtility::ToServerTime(core::TimeClock::Now());
  ShopData shops;
  EXPECT_TRUE(shops.CanRefresh(1));
  EXPECT_FALSE(shops.HasTravelShopBeforeVipSix());
  shops.Update({.shops = {Make<wire::Shop>({.id = 1, .nextRefreshTime = now + 60}),
                          Make<wire::Shop>({.id = 2, .nextRefreshTime = now, .createTime = now - 3500})}});
  EXPECT_FALSE(shops.CanRefresh(1));
  EXPECT_TRUE(shops.CanRefresh(2));
  EXPECT_TRUE(shops.HasTravelShopBeforeVipSix());
  shops.UpdateShop(Make<wire::Shop>({.id = 2, .createTime = now - 3600}));
  EXPECT_FALSE(shops.HasTravelShopBeforeVipSix());
  shops.Update({});
  EXPECT_EQ(shops.GetNormalShop(), nullptr);
}

}  // namespace
}  // namespace state
