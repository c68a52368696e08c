/*
 * Supplies the steps that shop screens string together around a sale: fetch goods that are due,
 * check the purse, send the order, show the rewards. Slots are shared records of the client's
 * state, so the count that comes back with an order is written where the cells read it. Freshness
 * stands apart from these calls: a screen notes the restock time after a fetch and asks about it
 * before it buys.
 */
#include "features/shops/base/purchase.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Shop.h"
#include "data/tables/texts_shops.h"
#include "engine/widgets/input_lock.h"
#include "features/home/screens.h"
#include "features/rewards/view_rewards.h"
#include "proto/shops.sproto.h"
#include "state/shops/shop_data.h"
#include "ui/boxes/message_box.h"
#include "ui/view_manager.h"

namespace features::purchase {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;
namespace wire = state::wire;

static void TellLack(const std::string& text, int button = LOC_OK, engine::Callback<> remedy = {}) {
  ViewManager::ShowMsgBox(text, std::move(remedy)).SetOkText(Loc::Str(button));
}

// Gold and crystals come with a way to get more, two coins have texts of their own, and any other
// currency has its item name put into a general text. The box is opened from here, so a caller
// just stops on false.
bool Affords(shop_rules::Price price) {
  if (shop_rules::CanPay(price)) return true;
  if (price.currency == ITEM_CRYSTAL)
    TellLack(Loc::Str(LOC_DRAW_POPUP_NEED_MORE_CRYSTAL), LOC_BUTTON_TEXT_PURCHASE,
             [] { Screens::Open(screen::RechargeShop{}); });
  else if (price.currency == ITEM_GOLD)
    TellLack(Loc::Str(LOC_DRAW_POPUP_NEED_MORE_GOLD), LOC_BUTTON_TEXT_BUYGOLD,
             [] { Screens::Open(screen::BuyGold{}); });
  else if (price.currency == ITEM_ARENA_COIN)
    TellLack(Loc::Str(LOC_ARENA_COIN_USE_OUT));
  else if (price.currency == ITEM_CRUSADE_COIN)
    TellLack(Loc::Str(LOC_CRUSADE_COIN_USE_OUT));
  else
    TellLack(Loc::Str(LOC_SHOP_NO_CURRENCY, Loc::Str(data::ItemCsvData::NameKey(price.currency))));
  return false;
}

engine::Routine<> HoldInput(float seconds) {
  // The lock is a local of the coroutine and so lives in its frame until the wait is over.
  const engine::InputLock lock;
  co_await engine::Seconds(seconds);
}

engine::Routine<bool> RefreshWhenDue(int shopId) {
  // True without a request when nothing is due, so true means that the goods are current, not that
  // they were fetched.
  if (!GameData::ShopData.CanRefresh(shopId)) co_return true;
  const auto answer = co_await state::Ask<wire::ShopRefresh>({.shopId = shopId});
  co_return bool(answer);
}

static void ReportPurchase(int shopId, const wire::ShopItem& slot) {
  // Item 12 in a pile of 5 gives "12-5", which ends the event name, as in
  // "Consume_BuySparItem12-5". Sales that match none of the branches below are not reported.
  const std::string goods = fmt::format("{}-{}", +slot.id, +slot.count);
  const bool isMarket = shopId == SHOP_NORMAL || shopId == SHOP_TRAVEL;
  if (shopId == SHOP_SPAR)
    app::AnalyticsMgr::ItemPurchase("Consume_BuySparItem" + goods, 1, double(slot.price));
  else if (isMarket && slot.currency == ITEM_CRYSTAL)
    app::AnalyticsMgr::ItemPurchase("Consume_NormalTravelShop" + goods, 1, double(slot.price));
  else if (isMarket && slot.currency == ITEM_GOLD)
    app::AnalyticsMgr::ItemUse("Consume_Gold_NormalTravelShop" + goods, slot.price);
}

state::Asking<wire::ShopBuyItem> Buy(int shopId, const ShopSlot& slot, int count) {
  // Captures nothing: shop and slot travel with the request as arguments, so no screen has to
  // outlive it.
  const auto apply = [](const wire::ShopBuyItem::response& response, int shop, const ShopSlot& bought) {
    GameData::Update(response);
    // The server's total replaces the old count; adding `count` here would drift if the two ever
    // differed.
    bought->buyCount = response.buyCount;
    ReportPurchase(shop, *bought);
  };
  return state::Ask<wire::ShopBuyItem>({.shopId = shopId, .itemIndex = slot->index, .count = count}, apply, shopId,
                                       slot);
}

void ShowGoods(const state::PlayerData& before, const proto::Records<wire::Reward>& rewards) {
  Items items;
  for (const auto& reward : rewards)
    if (reward) items.push_back({.id = reward->id, .count = reward->count});
  ViewManager::Show<ViewRewards>().SetInfo(items, before);
}

void Freshness::Note(int shopId) {
  // A shop that is due right after it was fetched has no restock time to go by.
  mUntil = GameData::ShopData.CanRefresh(shopId)
               ? core::DateTime::max()
               : core::TimeUtility::ClampToClientTime(GameData::ShopData.GetShop(shopId)->nextRefreshTime);
}

}  // namespace features::purchase
