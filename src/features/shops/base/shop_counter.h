// The whole of a shop that sells single slots and new goods: shelf, popups, calls and the checks before them. The
// normal, travelling, arena and crusade shop are each one of these; a screen only places it and names the shop:
//
//   { "name": "counter", "use": "@Widget/Shop/Counter" }      760 x 470 units, without a card of its own
//   counter->TryRefresh(SHOP_CRUSADE);
#pragma once
#include "engine/widgets/list.h"
#include "features/shops/base/purchase.h"
#include "features/shops/base/shop_widgets.h"

namespace features {

class ShopCounter : public engine::Component {
 public:
  PART(engine::List, shopGrid);
  PART(engine::PlayTween, refreshTween);  // group 120 takes the goods away, 110 brings them
  PART(engine::Object, footer);           // hidden until there are goods
  PART(engine::Button, buttonRefresh);
  PART(engine::Label, labelConsumeNum);  // the price of new goods
  PART(engine::Sprite, spriteCurrencyIcon);
  PART(WidgetPurse, purse);  // in the currency of that price

  // Shows that shop, after asking the server when its restock time has come. When that fails, the shop before stays.
  engine::Routine<bool> Open(int shopId);
  void TryRefresh(int shopId) { Run(Open(shopId)); }
  int ShopId() const { return mShopId; }  // whose goods are on the shelf; 0: none yet
  void UpdateShopInfo();
  void ClosePopups();

  void OnTapItem(int shopId, ShopSlot slot);
  void OnTapRefresh();

  void Created() override;

 private:
  engine::Routine<> Buy(int shopId, ShopSlot slot);
  engine::Routine<> BuyNewGoods(int shopId, shop_rules::Price price);
  engine::Routine<> Restock();
  engine::Routine<> SwapGoods();
  template <class Popup>
  Popup& ShowPopup(engine::Ref<Popup>& popup, const char* path);

  int mShopId = 0;
  int mOpenings = 0;  // only the latest Open() shows its shop
  purchase::Freshness mFreshness;
  engine::Ref<WidgetShopItemDetail> mDetail;
  engine::Ref<WidgetShopRefreshTip> mRefreshTip;
};

}  // namespace features
