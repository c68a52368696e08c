/*
 * Sells goods for the guild arena's coins: a view with three tabs of goods, and a dialog that buys
 * some number of one item. The goods are fetched once for all tabs and again when they have
 * expired. View and dialog share the arena record and the slot, so what a purchase writes there is
 * what UpdateInfo later draws. The dialog also gets a copy of the freshness, by which it refuses
 * to buy from an outdated list.
 */
#include "features/guild/shop/view_guild_shop.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Shop.h"
#include "data/tables/texts_shops.h"
#include "features/guild/main/guild_errors.h"
#include "proto/shops.sproto.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using ui::ViewManager;
using namespace data::ERId;
namespace wire = state::wire;

VIEW(features::ViewGuildShop, ui::View, "View/Guild/ViewGuildShop")
VIEW(features::ViewGuildItemBuy, features::ViewItemCount, "View/Guild/ViewGuildItemBuy")

// The server sells nothing to a client that names another number of coins than its own.
static bool OnlyCorrectsCoins(const wire::GuildShopBuyItem::response& response) {
  // Such an answer carries a coin number and neither a purchase count nor rewards, which tells it
  // from a real purchase.
  return response.newCoinNum.Has() && !response.buyCount.Has() && response.rewards.empty();
}

void ViewGuildShop::SetInfo(GuildArenaInfo arena) {
  mGuildArenaInfo = std::move(arena);
  labelMaxArenaPoint->text = std::to_string(+mGuildArenaInfo->arenaPointMax);
  shop->SetCoins(mGuildArenaInfo->myCoin);
}

void ViewGuildShop::OnStart() {
  using enum GuildShopGoodsType;
  for (const auto& [toggle, type] :
       {std::pair(toggleInfantry, Infantry), std::pair(toggleArcher, Archer), std::pair(toggleKnight, Knight)})
    toggle->changed.Set(this, [this, tab = type](bool on) {
      // A toggle also reports being switched off, and the tab that is left must not be drawn.
      if (on) OnTapTab(tab);
    });
  btnHelp->click.Set(this, [this] { scriptHelpPage->SetInfo({}); });
  shop->chosen.Set(this, &ViewGuildShop::OnTapSlot);
}

// The first tab reports itself as the view starts. After a fetch that failed, the next tab asks again.
void ViewGuildShop::OnTapTab(GuildShopGoodsType type) {
  // Stored before the fetch, because Fetch draws whichever tab is current when the answer arrives,
  // not the one that started it.
  mTab = type;
  if (mHasGoods)
    shop->Init(mTab);
  else
    Run(Fetch());
}

engine::Routine<> ViewGuildShop::Fetch() {
  const auto answer = co_await guild::Ask<wire::ShopRefresh>({.shopId = SHOP_CLUB_ARENA});
  mHasGoods = bool(answer);
  if (!answer) co_return;
  // Noted only on success, so the age of the goods is counted from an answer that really came.
  mFreshness.Note(SHOP_CLUB_ARENA);
  shop->Init(mTab);
}

void ViewGuildShop::OnTapSlot(ShopSlot slot) {
  if (shop_rules::PurchasesLeft(*slot) == 0) return ViewManager::RedMessage(Loc::Str(LOC_NO_MORE_BUY_TIMES));
  ViewManager::Show<ViewGuildItemBuy>().SetInfo(std::move(slot), mGuildArenaInfo, mFreshness);
}

void ViewGuildShop::UpdateInfo() {
  // Coins are drawn in either case. The goods are redrawn from the slots while fresh, and fetched
  // anew after they expire.
  shop->SetCoins(mGuildArenaInfo->myCoin);
  if (mFreshness.HasExpired())
    Run(Fetch());
  else
    shop->UpdateShopInfo();
}

void ViewGuildItemBuy::SetInfo(ShopSlot data, GuildArenaInfo arena, purchase::Freshness freshness) {
  mItem = std::move(data);
  mGuildArenaInfo = std::move(arena);
  mFreshness = freshness;
  SetOffer(mItem->id, mItem->count, shop_rules::PurchasesLeft(*mItem), {int(mItem->currency), mItem->price});
}

engine::Routine<> ViewGuildItemBuy::OnTapConfirm() {
  if (!IsAffordable()) co_return ViewManager::RedMessage(Loc::Str(LOC_PAN_GUILD_BATTLE_SHOP_COIN_NOT_ENOUGH));
  // Prices and stock may no longer be those on show, so the dialog closes without buying.
  if (mFreshness.HasExpired()) {
    ViewManager::WhiteMessage(Loc::Str(LOC_SHOP_GOODS_CHANGED));
    co_return Close();
  }
  const auto apply = [](const wire::GuildShopBuyItem::response& response, const GuildArenaInfo& arena,
                        const ShopSlot& slot) {
    // The coins are taken over even from a mere correction. The early return then leaves the
    // slot's purchase count alone, as that answer has none.
    arena->myCoin = response.newCoinNum;
    if (OnlyCorrectsCoins(response)) return;
    slot->buyCount = response.buyCount;
    state::GameData::UpdateAddRewards(response.rewards);
  };
  // The coin number is what the client believes it owns. If it sends 500 and the server knows of
  // 450, the answer brings just 450: nothing is bought, and the next confirmation sends 450.
  const wire::GuildShopBuyItem::request request{
      .itemIndex = mItem->index, .count = Count(), .coinNum = mGuildArenaInfo->myCoin};
  const auto answer = co_await guild::AskArena<wire::GuildShopBuyItem>(request, apply, mGuildArenaInfo, mItem);
  if (!answer) co_return;
  if (OnlyCorrectsCoins(*answer)) {
    ViewManager::RedMessage(Loc::Str(LOC_PAN_GUILD_BATTLE_CURRENCY_CHANGE));
    // The dialog stays open and redraws the offer against the corrected coins, so the player can
    // confirm again or choose fewer.
    co_return ShowCount();
  }
  purchase::ShowGoods(answer.before, answer->rewards);
  Close();
}

}  // namespace features
