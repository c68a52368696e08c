/*
 * Switches one counter between the normal shop and the travelling one, and dresses the screen to
 * match. A toggle's change runs OpenTab(), which shows the tab at once, waits for the counter and
 * falls back if that fails. mTab is set before the wait, so it also tells a late answer that the
 * player has moved on. Update() counts down the pedlar's time and sends the player back when it is
 * over.
 */
#include "features/shops/base/view_shop.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Shop.h"
#include "data/tables/texts_shops.h"
#include "features/home/screens.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetShopKeeper, engine::Component)
VIEW(features::ViewShop, ui::View, "View/Shop/ViewShop")

static const bool shopProvided = Screens::Provide<screen::Shop>([](const screen::Shop& asked) {
  auto& view = ViewManager::Show<ViewShop>();
  if (asked.travelShop) view.TapTravelShop();
  return &view;
});

static bool IsPedlarHere() { return shop_rules::TravelShopStays() || shop_rules::TravelShopLeaves().count() > 0; }

void ViewShop::TapTravelShop() {
  if (!IsPedlarHere()) return;
  // mTab is 0 until OnStart() opens the first tab, so an early wish is stored for it. Later the
  // toggle's own handler opens the shop.
  if (mTab == 0)
    mStartsWithTravelShop = true;
  else
    buttonTravelShop->SetOn(true);
}

void ViewShop::OnStart() {
  for (const auto& [tab, shop] : {std::pair{buttonShop.Get(), +SHOP_NORMAL}, {buttonTravelShop.Get(), +SHOP_TRAVEL}})
    tab->changed.Set(this, [this, shopId = shop](bool on) {
      // ShowTab() sets mTab before it sets the toggle, so a change made by the code itself is not
      // taken for a tap and does not open the shop again.
      if (on && mTab != shopId) Run(OpenTab(shopId));
    });
  buttonTravelShop->Show(IsPedlarHere());
  Run(OpenTab(mStartsWithTravelShop ? SHOP_TRAVEL : SHOP_NORMAL));
}

engine::Routine<> ViewShop::OpenTab(int shopId) {
  ShowTab(shopId);
  const bool opened = co_await counter->Open(shopId);
  // If the tab has changed during the wait, a newer OpenTab() is in charge and this one must not
  // switch back.
  if (opened || mTab != shopId) co_return;
  // After a failure the shop still on the shelf is shown again, unless it is the pedlar's and he
  // has left. Otherwise a failed travelling shop tries the normal one. A failed normal shop never
  // tries the other, so the chain ends.
  if (counter->ShopId() != 0 && (counter->ShopId() == SHOP_NORMAL || IsPedlarHere()))
    ShowTab(counter->ShopId());
  else if (shopId == SHOP_TRAVEL)
    Run(OpenTab(SHOP_NORMAL));
  else
    Close();  // there is nothing left to sell
}

void ViewShop::ShowTab(int shopId) {
  mTab = shopId;
  // `counts` picks the label: the countdown is for players whom the pedlar leaves, the fixed text
  // for all other cases.
  const bool isTravel = shopId == SHOP_TRAVEL, counts = isTravel && !shop_rules::TravelShopStays();
  (isTravel ? buttonTravelShop : buttonShop)->SetOn(true);
  keeper->pose->SetPath(isTravel ? "Portrait/Merchant" : "Portrait/Uleule");
  keeper->awning->name = isTravel ? "ShopAwningTeal" : "ShopAwningRed";
  keeper->words->text = Loc::Str(isTravel ? LOC_PAN_SHOP_TIP_2 : LOC_PAN_SHOP_TIP_1);
  labelNormalDes->text = Loc::Str(isTravel ? LOC_TRAVELING_SHOP_TIME : LOC_SHOP_TIME);
  labelNormalDes->Show(!counts);
  labelTravelDes->Show(counts);
}

void ViewShop::Update() {
  if (!buttonTravelShop->GetObject().Active() || shop_rules::TravelShopStays()) return;
  const core::TimeSpan left = shop_rules::TravelShopLeaves();
  labelTravelDes->text = Loc::Str(LOC_SHOP_TRAVELLER_LEAVES, shop_rules::Countdown(left));
  // The countdown rounds down, so with less than a second left it already reads zero.
  if (left >= std::chrono::seconds(1)) return;
  // Read before the toggle is set, whose handler moves mTab to the normal shop. Hiding the
  // pedlar's toggle then makes the next Update() return early, so the message comes once.
  if (mTab == SHOP_TRAVEL) ViewManager::WhiteMessage(Loc::Str(LOC_SHOP_TRAVELLER_GONE));
  buttonShop->SetOn(true);
  buttonTravelShop->Show(false);
}

}  // namespace features
