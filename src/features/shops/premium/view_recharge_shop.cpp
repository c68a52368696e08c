/*
 * Fills one list with either of two pages: the seal packages, which come from a data table, or the
 * supplies, which the server must send first. The two toggles choose the page, and each change to
 * on fills the list anew. Both kinds of purchase check the price, ask the server, redraw the
 * tapped cell with the function that first filled it and then show the rewards. The supplies also
 * carry an age in mFreshness, noted with each fetch and tested before each purchase.
 */
#include "features/shops/premium/view_recharge_shop.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/RunePrice.h"
#include "data/tables/Shop.h"
#include "data/tables/texts_shops.h"
#include "features/home/screens.h"
#include "features/rewards/view_reward_helper.h"
#include "features/shops/base/shop_widgets.h"
#include "proto/shops.sproto.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetShopItem, engine::Component)
VIEW(features::ViewRechargeShop, ui::View, "View/Shop/ViewRechargeShop")

static const bool gemShopProvided = Screens::Provide<screen::RechargeShop>(
    [](const screen::RechargeShop&) { return &ViewManager::Show<ViewRechargeShop>(); });

void WidgetShopItem::InitBuyRuneStone(int id) {
  const data::RunePriceRecord& row = data::RunePriceCsvData::At(id);
  labelItemName->text = Loc::Str(row.NameKey);
  packageRoot->SetActive(true);
  spriteItemIcon->name = row.UISprite;
  labelGetItemCount->text = std::to_string(row.GetCount);
  itemInfo->Show(false);
  itemShopPurchedNumRoot->SetActive(false);

  // The VIP limit outranks the purchase in the price label. With VIP 2 and a limit of 3 the cell
  // shows the text of the limit, whether or not the package was bought; the price appears only
  // when neither applies.
  const bool isLocked = GameData::Player.VIP < row.VipLimit, isBought = GameData::IsPurchasedRunePackage(id);
  buttonBuyRuneStone->SetEnabled(!isLocked && !isBought);
  spriteBuyRuneStoneIcon->Show(!isLocked && !isBought);
  labelBuyRuneStonePrice->text = isLocked   ? Loc::Str(row.VipLimitDes)
                                 : isBought ? Loc::Str(LOC_ALREADY_BOUGHT)
                                            : std::to_string(row.Price);
}

void WidgetShopItem::InitShopItem(const state::wire::ShopItem& slot) {
  labelItemName->text = Loc::Str(data::ItemCsvData::NameKey(slot.id));
  packageRoot->SetActive(false);
  itemInfo->SetItemInfo(slot.id, slot.count);
  itemShopPurchedNumRoot->SetActive(true);
  labelPurchedNum->text = fmt::format("{}/{}", shop_rules::PurchasesLeft(slot), +slot.maxBuyNum);
  spriteBuyRuneStoneIcon->name = PriceIcon(slot.currency);
  labelBuyRuneStonePrice->text = std::to_string(+slot.price);
  // Greyed and not disabled, unlike a package: BuyShopItem has its own answer for a tap on a slot
  // that is used up.
  buttonBuyRuneStone->GetObject().Get<engine::Widget>()->grey = shop_rules::PurchasesLeft(slot) == 0;
}

void ViewRechargeShop::OnStart() {
  vipProgress->SetInfo(VipStanding::OfPlayer());
  btnVIP->click.Set(this, &ViewRechargeShop::OnVipOpen);
  // The handlers have to be in place before SetOn below, because it is the change of the toggle
  // that fills the first page.
  toggleRuneStone->changed.Set(this, [this](bool on) {
    if (on) UpdateRuneStoneWidgets();
  });
  toggleItemShop->changed.Set(this, [this](bool on) {
    if (on) Run(OpenItemPage());
  });
  (mStartPage == ITEM ? toggleItemShop : toggleRuneStone)->SetOn(true);
}

void ViewRechargeShop::OnVipOpen() {
  Screens::Open(screen::Vip{});
  Close();
}

// Packages already bought are left out here. One bought while the page is open keeps its cell,
// which BuyRuneStone redraws, until the page is filled again.
void ViewRechargeShop::UpdateRuneStoneWidgets() {
  std::vector<int> packages;
  for (const auto& [id, row] : data::RunePriceCsvData::Data)
    if (!GameData::IsPurchasedRunePackage(id)) packages.push_back(id);
  labelRuneNull->Show(packages.empty());
  goodsGrid->Fill<WidgetShopItem>(packages, [this](WidgetShopItem& cell, int id) {
    cell.InitBuyRuneStone(id);
    cell.buttonBuyRuneStone->click.Set(this, [this, &cell, id] { return BuyRuneStone(&cell, id); });
  });
}

engine::Routine<> ViewRechargeShop::OpenItemPage() {
  const auto answer = co_await state::Ask<state::wire::ShopRefresh>({.shopId = SHOP_SPAR});
  // The player may have gone back to the other tab during the wait; filling the list now would put
  // supplies under the seals tab.
  if (!toggleItemShop->On()) co_return;
  if (!answer) co_return toggleRuneStone->SetOn(true);  // the next tap on the tab asks again
  mFreshness.Note(SHOP_SPAR);
  labelRuneNull->Show(false);
  goodsGrid->Fill<WidgetShopItem>(shop_rules::SlotsOf(SHOP_SPAR), [this](WidgetShopItem& cell, const ShopSlot& slot) {
    cell.InitShopItem(*slot);
    cell.buttonBuyRuneStone->click.Set(this, [this, &cell, slot] { return BuyShopItem(&cell, slot); });
  });
}

// The usual box about missing gems would lead to this very screen.
static bool AffordsInGemShop(shop_rules::Price price) {
  // Only a gem price that the player can't pay gets the box below. Other currencies, and gems in
  // sufficient number, go through the common check.
  if (price.currency != ITEM_CRYSTAL || shop_rules::CanPay(price)) return purchase::Affords(price);
  ViewManager::ShowMsgBox(Loc::Str(LOC_SHOP_NO_GEMS), {});
  return false;
}

engine::Routine<> ViewRechargeShop::BuyRuneStone(engine::Ref<WidgetShopItem> cell, int id) {
  if (!AffordsInGemShop({ITEM_CRYSTAL, data::RunePriceCsvData::Price(id)})) co_return;
  const auto answer = co_await state::Ask<state::wire::BuyRunePackage>({.id = id}, id);
  if (!answer) co_return;
  // The cell is held by a Ref because it may be gone by the time the answer arrives. The rewards
  // are shown in either case.
  if (cell) cell->InitBuyRuneStone(id);
  ShowPurchase(answer.before, answer->rewards);
}

engine::Routine<> ViewRechargeShop::BuyShopItem(engine::Ref<WidgetShopItem> cell, ShopSlot slot) {
  // Age comes first, since the price and the limit of an old slot may no longer hold. The tap buys
  // nothing then: the page is fetched again and the player has to choose anew.
  if (mFreshness.HasExpired()) {
    ViewManager::WhiteMessage(Loc::Str(LOC_SHOP_GOODS_CHANGED));
    co_return co_await OpenItemPage();
  }
  if (shop_rules::PurchasesLeft(*slot) == 0) co_return void(ViewManager::ShowMsgBox(Loc::Str(LOC_BUY_TIMES_MAX), {}));
  if (!AffordsInGemShop({int(slot->currency), slot->price})) co_return;
  const auto answer = co_await purchase::Buy(SHOP_SPAR, slot, 1);
  if (!answer) co_return;
  if (cell) cell->InitShopItem(*slot);
  ShowPurchase(answer.before, answer->rewards);
}

void ViewRechargeShop::ShowPurchase(const state::PlayerData& before,
                                    const proto::Records<state::wire::Reward>& rewards) {
  ViewRewardHelper::ShowReward(before, rewards);
}

}  // namespace features
