/*
 * Fills the cell and the popups that stand between a shelf and a purchase. A cell decides at
 * filling time whether its tap reaches the shop, so it must be filled again after a change of
 * state. A popup is shown, given its contents and an action by SetInfo(), and closes itself after
 * running that action. Opening and closing share one routine slot, so the later of the two wins.
 */
#include "features/shops/base/shop_widgets.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "engine/widgets/input_lock.h"
#include "proto/shared.sproto.h"
#include "state/game_data.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::ItemCsvData;
using data::Loc;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetShopUnit, engine::Component)
COMPONENT(features::WidgetShopMessage, engine::Component)
COMPONENT(features::WidgetShopItemDetail, features::WidgetShopMessage)
COMPONENT(features::WidgetShopRefreshTip, features::WidgetShopMessage)

void ShowPrice(engine::Label& label, int64_t amount, bool affordable) {
  label.text = std::to_string(amount);
  label.colour = ui::UIHelper::ColorFromHex(affordable ? "#F4EAD6" : "#FF9A85");
}

void WidgetShopUnit::SetInfo(ShopSlot data, Tap onTap, int shopId) {
  labelName->text = Loc::Str(ItemCsvData::NameKey(data->id));
  labelPrice->text = std::to_string(+data->price);
  spriteCurrencyIcon->name = PriceIcon(data->currency);
  itemInfo->SetItemInfo(data->id, data->count);

  const bool isSoldOut = shop_rules::PurchasesLeft(*data) == 0;
  spriteBg->name = isSoldOut ? "ui_Shop_IconBg2" : "ui_Shop_IconBg1";
  spriteMask->Show(isSoldOut);
  spriteSellOut->Show(isSoldOut);
  // Sold out switches the button off, whereas a missing VIP level leaves it on, so that a tap can
  // tell the level needed.
  buttonUnit->SetEnabled(!isSoldOut);

  const int limit = shop_rules::GetVipLimit(shopId, data->index);
  const bool mayBuy = GameData::Player.VIP >= limit;
  vipLimit->SetActive(!mayBuy);
  labelVipLimit->text = Loc::Str(LOC_VIP_LEVEL, limit);
  // `mayBuy` is copied into the handler: a VIP level gained later takes effect with the next
  // SetInfo().
  buttonUnit->click.Set(this, [=] {
    if (mayBuy) return onTap(data->index, data);
    ui::ViewManager::RedMessage(Loc::Str(LOC_VIP_LEVEL_LIMIT, limit));
  });
}

// NOLINTNEXTLINE(bugprone-virtual-near-miss): not the hook Shown()
void WidgetShopMessage::Show() {
  GetObject().SetActive(true);
  if (buttonClose) buttonClose->click.Set(this, &WidgetShopMessage::Close);
  // A closing still under way would otherwise end by hiding the popup that has just been shown.
  mMoving.Stop();
  mMoving = Run(Move(300, true));
}

void WidgetShopMessage::Close() {
  // Done before the early return, so that a hidden popup does not hold on to an action either.
  mAction = {};
  // Shops close their popups at each opening; a hidden one must not play its tween and lock the
  // input for it.
  if (!GetObject().Active()) return;
  mMoving.Stop();
  mMoving = Run(Move(400, false));
}

engine::Routine<> WidgetShopMessage::Move(int group, bool shownAfter) {
  const engine::InputLock lock;
  playTween->Play(group);
  co_await engine::Until([this] { return !playTween->Playing(); });
  // After a closing, the object may be hidden only now, when the tween has played to its end.
  GetObject().SetActive(shownAfter);
}

void WidgetShopMessage::Offer(engine::Button& button, engine::Callback<> action) {
  mAction = std::move(action);
  button.click.Set(this, [this] {
    // The action is taken out before it runs, so a second tap during the closing finds an empty
    // one. Close() has to come after it, because it clears mAction and the purchase would be lost.
    std::exchange(mAction, {})();
    Close();
  });
}

void WidgetShopItemDetail::SetInfo(const state::wire::ShopItem& data, engine::Callback<> buy) {
  labelItemName->text = Loc::Str(ItemCsvData::NameKey(data.id));
  labelCurrentNum->text = std::to_string(GameData::ItemCount(data.id));
  labelDes->text = Loc::Str(ItemCsvData::DesKey(data.id));
  // This affects the colour alone. Whether the player can pay is checked again when the purchase
  // starts.
  ShowPrice(*labelConsumeNum, data.price, shop_rules::CanPay({int(data.currency), data.price}));
  spriteConsumeIcon->name = PriceIcon(data.currency);
  widgetInfo->SetItemInfo(data.id, data.count);
  Offer(*buttonBuy, std::move(buy));
}

void WidgetShopRefreshTip::SetInfo(shop_rules::Price price, engine::Callback<> confirm) {
  ShowPrice(*labelConsumeNum, price.amount, shop_rules::CanPay(price));
  spriteIcon->name = PriceIcon(price.currency);
  Offer(*buttonConfirm, std::move(confirm));
}

}  // namespace features
