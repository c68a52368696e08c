// The cell that shows a slot of any shop, and the two popups behind it. Their templates lie in Widget/Shop.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/play_tween.h"
#include "features/shops/base/purse.h"
#include "features/shops/base/shop_rules.h"
#include "ui/items/item_slots.h"

namespace features {

// The cell of one slot. Its template is Widget/Shop/Unit.
class WidgetShopUnit : public engine::Component {
 public:
  using Tap = engine::Callback<int, ShopSlot>;  // the slot's own index, and the slot

  PART(engine::Label, labelName, labelPrice, labelVipLimit);
  PART(engine::Sprite, spriteCurrencyIcon, spriteBg, spriteMask, spriteSellOut);
  PART(engine::Button, buttonUnit);
  PART(ui::WidgetItemInfo, itemInfo);
  PART(engine::Object, vipLimit);

  // A slot that is sold out, or needs a higher VIP level, never calls `onTap`.
  virtual void SetInfo(ShopSlot data, Tap onTap, int shopId);
};

// A popup inside a screen. Input is locked while it comes (tween group 300) and goes (400).
class WidgetShopMessage : public engine::Component {
 public:
  OPTIONAL_PART(engine::Button, buttonClose);
  PART(engine::PlayTween, playTween);

  // NOLINTNEXTLINE(bugprone-virtual-near-miss): not the hook Shown()
  void Show();
  void Close();  // also forgets what its button would have done

 protected:
  // The first tap on the button runs the action and closes the popup; further ones do nothing.
  void Offer(engine::Button& button, engine::Callback<> action);

 private:
  engine::Routine<> Move(int group, bool shownAfter);

  engine::Callback<> mAction;
  engine::RoutineRef mMoving;
};

// The details of a slot's item, with the button that buys it. Its template is Widget/Shop/ItemDetail.
class WidgetShopItemDetail : public WidgetShopMessage {
 public:
  PART(engine::Label, labelItemName, labelCurrentNum, labelDes, labelConsumeNum);
  PART(engine::Sprite, spriteConsumeIcon);
  PART(engine::Button, buttonBuy);
  PART(ui::WidgetItemInfo, widgetInfo);

  void SetInfo(const state::wire::ShopItem& data, engine::Callback<> buy);
};

// Asks before new goods are bought. Its template is Widget/Shop/RefreshTip.
class WidgetShopRefreshTip : public WidgetShopMessage {
 public:
  PART(engine::Label, labelConsumeNum);
  PART(engine::Sprite, spriteIcon);
  PART(engine::Button, buttonConfirm);

  void SetInfo(shop_rules::Price price, engine::Callback<> confirm);
};

// Writes an amount in the colour of a price that the player can pay, or cannot. For labels on a dark ground.
void ShowPrice(engine::Label& label, int64_t amount, bool affordable);

}  // namespace features
