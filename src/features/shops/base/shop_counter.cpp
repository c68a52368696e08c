/*
 * Runs a shop from opening to sale. Open() fetches due goods, notes their restock time and fills
 * the shelf; taps lead to a popup, whose button starts Buy() or BuyNewGoods(). Both first ask
 * whether the restock time has passed, and if so fetch the new goods instead of charging for old
 * ones. mShopId names the shop on the shelf and changes only after a successful opening, while
 * popups and cells carry the shop they were made for.
 */
#include "features/shops/base/shop_counter.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Shop.h"
#include "data/tables/texts_shops.h"
#include "engine/widgets/input_lock.h"
#include "proto/shops.sproto.h"
#include "state/shops/shop_data.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::ShopCounter, engine::Component)

static bool IsMarket(int shopId) { return shopId == SHOP_NORMAL || shopId == SHOP_TRAVEL; }

static int64_t RefreshesToday(int shopId) {
  const auto shop = GameData::ShopData.GetShop(shopId);
  // A shop that is not in the state counts as one without refreshes, which gives the first price.
  return shop ? +shop->dailyRefresh : 0;
}

void ShopCounter::Created() { buttonRefresh->click.Set(this, &ShopCounter::OnTapRefresh); }

engine::Routine<bool> ShopCounter::Open(int shopId) {
  ClosePopups();
  const int opening = ++mOpenings;
  const bool isFresh = co_await purchase::RefreshWhenDue(shopId);
  // If a second Open() starts during the wait, the first holds 1 while mOpenings is 2, so it
  // leaves without touching the shelf.
  if (!isFresh || opening != mOpenings) co_return false;
  // Opening the same shop again keeps the list where it was; a different one resets it.
  const bool isOther = std::exchange(mShopId, shopId) != shopId;
  mFreshness.Note(shopId);
  UpdateShopInfo();
  if (isOther) shopGrid->view->Reset();
  co_return true;
}

void ShopCounter::UpdateShopInfo() {
  if (mShopId == 0) return;
  // A cell keeps the shop that it was filled from, whatever the counter shows by the time it is tapped.
  const WidgetShopUnit::Tap tap{this, [this, shop = mShopId](int, ShopSlot slot) { OnTapItem(shop, slot); }};
  shopGrid->Refill<WidgetShopUnit>(shop_rules::SlotsOf(mShopId), [&](WidgetShopUnit& cell, const ShopSlot& slot) {
    cell.SetInfo(slot, tap, mShopId);
  });
  // RefreshPrice() throws for a shop without a row of refresh prices, so such a shop cannot be
  // shown by this counter.
  const shop_rules::Price price = shop_rules::RefreshPrice(mShopId, RefreshesToday(mShopId));
  labelConsumeNum->text = std::to_string(price.amount);
  spriteCurrencyIcon->name = PriceIcon(price.currency);
  // SetItem() ends a running roll and drops a preview. Calling it with an unchanged currency would
  // make the amount jump after a purchase instead of rolling.
  if (purse->item != price.currency) purse->SetItem(price.currency);
  footer->SetActive(true);
}

// The popups are the last children of the screen, so that they cover all of it.
template <class Popup>
Popup& ShopCounter::ShowPopup(engine::Ref<Popup>& popup, const char* path) {
  // Made at the first need and then reused. The parent is the nearest object above that has a
  // View, or the topmost one if none has.
  if (!popup) {
    engine::Object* screen = &GetObject();
    while (!screen->Get<ui::View>() && screen->Parent()) screen = screen->Parent();
    popup = &engine::Templates::Make<Popup>(path, screen);
  }
  popup->Show();
  return *popup;
}

void ShopCounter::ClosePopups() {
  if (mDetail) mDetail->Close();
  if (mRefreshTip) mRefreshTip->Close();
}

void ShopCounter::OnTapItem(int shopId, ShopSlot slot) {
  // Shop and slot are captured by value, because the button is tapped long after this call has
  // returned, and the shared pointer keeps the record alive until then.
  ShowPopup(mDetail, "Widget/Shop/ItemDetail").SetInfo(*slot, {this, [=, this] { return Buy(shopId, slot); }});
}

engine::Routine<> ShopCounter::Buy(int shopId, ShopSlot slot) {
  // Checked here and not at the tap on the cell, since the popup may stay open past the restock
  // time.
  if (mFreshness.HasExpired()) co_return co_await Restock();
  if (!purchase::Affords({int(slot->currency), slot->price})) co_return;
  const auto answer = co_await purchase::Buy(shopId, slot, 1);
  UpdateShopInfo();
  if (answer) purchase::ShowGoods(answer.before, answer->rewards);
}

void ShopCounter::OnTapRefresh() {
  if (mShopId == 0) return;
  if (mFreshness.HasExpired()) return void(Run(Restock()));
  const int64_t made = RefreshesToday(mShopId);
  // With 29 refreshes made the popup still comes; with 30 the box does. Shops other than the two
  // markets have no limit here.
  if (IsMarket(mShopId) && made >= shop_rules::MaxDailyRefresh)
    return void(ViewManager::ShowMsgBox(Loc::Str(LOC_SHOP_TIMES_LIMIT, shop_rules::MaxDailyRefresh), {}));
  const shop_rules::Price price = shop_rules::RefreshPrice(mShopId, made);
  // The price is fixed at the tap, so the amount shown in the popup is also the one checked and
  // reported.
  const auto confirm = [this, price, shop = mShopId] { return BuyNewGoods(shop, price); };
  ShowPopup(mRefreshTip, "Widget/Shop/RefreshTip").SetInfo(price, {this, confirm});
}

engine::Routine<> ShopCounter::BuyNewGoods(int shopId, shop_rules::Price price) {
  if (mFreshness.HasExpired()) co_return co_await Restock();
  if (!purchase::Affords(price)) co_return;
  // `force` asks for new goods before they are due; the request in RefreshWhenDue() leaves it out.
  const auto answer = co_await state::Ask<state::wire::ShopRefresh>({.shopId = shopId, .force = true});
  if (!answer) co_return;
  if (IsMarket(shopId))
    app::AnalyticsMgr::ItemPurchase(app::GemDealEventType::Consume_NormalTravelShopRefresh, 1, double(price.amount));
  co_await SwapGoods();
}

// Takes the place of a purchase when the restock time has passed with the shop open. It costs nothing.
engine::Routine<> ShopCounter::Restock() {
  if (!co_await purchase::RefreshWhenDue(mShopId)) co_return;
  ViewManager::WhiteMessage(Loc::Str(LOC_SHOP_GOODS_CHANGED));
  co_await SwapGoods();
}

engine::Routine<> ShopCounter::SwapGoods() {
  // Held across both tweens and the refill, so no cell can be tapped while its goods are changing.
  const engine::InputLock lock;
  const auto hasEnded = [this] { return !refreshTween->Playing(); };
  refreshTween->Play(120);
  co_await engine::Until(hasEnded);
  // Without a new time, HasExpired() would stay true after a restock and the next purchase would
  // restock again.
  mFreshness.Note(mShopId);
  UpdateShopInfo();
  shopGrid->view->Reset();
  refreshTween->Play(110);
  co_await engine::Until(hasEnded);
}

}  // namespace features
