#pragma once
#include <memory>

#include "core/ordered_map.h"
#include "state/wire.h"

namespace state {

// The shops as the server last sent them. Screens count purchases in the records themselves.
class ShopData {
 public:
  bool HasShowTravelShopFromBattle = false;  // a battle revealed the travelling shop; the player has not been told yet

  void Update(const wire::ShopsInfo& shops);
  void UpdateShop(std::shared_ptr<wire::Shop> shop);
  void Clear() { mShops.clear(); }

  std::shared_ptr<wire::Shop> GetShop(int shopId) const;  // null: ask the server
  std::shared_ptr<wire::Shop> GetNormalShop() const;
  std::shared_ptr<wire::Shop> GetNormalTravel() const;
  std::shared_ptr<wire::Shop> GetHighGradeShop() const;
  bool CanRefresh(int shopId) const;       // it restocks, or was never seen
  bool HasTravelShopBeforeVipSix() const;  // within an hour of its appearance

 private:
  core::OrderedMap<int, std::shared_ptr<wire::Shop>> mShops;
};

}  // namespace state
