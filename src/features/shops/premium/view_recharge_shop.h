// The gem shop: packages of great seals, each sold once, and supplies with a daily limit.
#pragma once
#include "engine/widgets/list.h"
#include "features/shops/base/purchase.h"
#include "features/shops/premium/vip_progress.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

// One offer of either page. Its template is Widget/Shop/Offer.
class WidgetShopItem : public engine::Component {
 public:
  PART(engine::Label, labelItemName, labelGetItemCount, labelBuyRuneStonePrice, labelPurchedNum);
  PART(engine::Sprite, spriteItemIcon, spriteBuyRuneStoneIcon);
  PART(engine::Button, buttonBuyRuneStone);
  PART(engine::Object, itemShopPurchedNumRoot, packageRoot);
  PART(ui::WidgetItemInfo, itemInfo);

  void InitBuyRuneStone(int id);  // row of RunePrice
  void InitShopItem(const state::wire::ShopItem& slot);
};

class ViewRechargeShop : public ui::View {
 public:
  enum PageType { RUNE = 2, ITEM = 3 };

  PART(WidgetVipProgress, vipProgress);
  PART(engine::List, goodsGrid);
  PART(engine::Button, btnVIP);
  PART(engine::Toggle, toggleRuneStone, toggleItemShop);
  PART(engine::Label, labelRuneNull);

  void SetStartPage(int page) { mStartPage = page == ITEM ? ITEM : RUNE; }  // right after Show()
  void OnVipOpen();

  void OnStart() override;

 private:
  void UpdateRuneStoneWidgets();
  engine::Routine<> OpenItemPage();
  engine::Routine<> BuyRuneStone(engine::Ref<WidgetShopItem> cell, int id);
  engine::Routine<> BuyShopItem(engine::Ref<WidgetShopItem> cell, ShopSlot slot);
  void ShowPurchase(const state::PlayerData& before, const proto::Records<state::wire::Reward>& rewards);

  PageType mStartPage = RUNE;
  purchase::Freshness mFreshness;
};

}  // namespace features
