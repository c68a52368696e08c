/*
 * Sells gold for gems in a dialog that stays open from one purchase to the next. UpdateInfo reads
 * the player's data and ShowOffer works out the purchases left and the price of the next one.
 * OnTapConfirm checks a tap against those shown numbers, asks the server, draws the dialog again
 * and adds a row to the results. The numbers must therefore be renewed after each answer, or the
 * next tap would be judged by an old price.
 */
#include "features/shops/premium/view_buy_gold.h"

#include "data/localisation.h"
#include "data/tables/Buy.h"
#include "data/tables/BuyGold.h"
#include "data/tables/Localization.h"
#include "data/tables/VIP.h"
#include "engine/widgets/input_lock.h"
#include "features/home/screens.h"
#include "features/shops/base/shop_widgets.h"
#include "features/shops/premium/view_recharge_shop.h"
#include "proto/shops.sproto.h"
#include "state/ask.h"
#include "state/data_helper.h"
#include "state/screen_port.h"
#include "ui/boxes/message_box.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetBuyGoldResultUnit, engine::Component)
COMPONENT(features::WidgetBuyGoldResult, engine::Component)
VIEW(features::ViewBuyGold, ui::View, "View/Shop/ViewBuyGold")

static const bool buyGoldProvided =
    Screens::Provide<screen::BuyGold>([](const screen::BuyGold&) { return &ViewManager::Show<ViewBuyGold>(); });

void WidgetBuyGoldResultUnit::SetInfo(int level, int64_t count) {
  labelLevel->text = Loc::Str(LOC_BUY_GOLD_LEVEL, level);
  if (level > 1) labelLevel->colour = ui::UIHelper::RED_COLOR;
  labelCount->text = std::to_string(count);
}

// The total is summed while the rows are filled, so Fill has to call the function for each entry
// before it returns. After gains of 2000 and then 500 the rows read 500, 2000 and the total 2500.
void WidgetBuyGoldResult::Add(int level, int64_t count) {
  mEntries.insert(mEntries.begin(), {level, count});
  int64_t total = 0;
  entries->Fill<WidgetBuyGoldResultUnit>(mEntries, [&](WidgetBuyGoldResultUnit& row, const Entry& entry) {
    row.SetInfo(entry.level, entry.count);
    total += entry.count;
  });
  labelTotal->text = std::to_string(total);
  if (mEntries.size() == 1) Run(Appear());
  entries->Rows<WidgetBuyGoldResultUnit>().front()->playTween->Play(300);
}

// The lock lives as long as the routine, so the player can't tap until the panel has finished its
// entrance.
engine::Routine<> WidgetBuyGoldResult::Appear() {
  const engine::InputLock lock;
  GetObject().SetActive(true);
  playTween->Play(101);
  co_await engine::Until([this] { return !playTween->Playing(); });
}

// The bounds are inclusive and ascend, and the first match wins: 11 takes the first colour, 12 the
// second, 99 the last. For -1 or 100 nothing matches, and UpdateInfo keeps the colour that the
// label has.
std::optional<engine::Colour> ViewBuyGold::LuckColour(int percent) {
  constexpr std::pair<int, const char*> UpTo[] = {{11, "#0F3E0D"}, {21, "#0000FF"}, {31, "#AE33E7"}, {99, "#F67C10"}};
  for (const auto& [most, colour] : UpTo)
    if (percent >= 0 && percent <= most) return engine::Colour::Parse(colour);
  return {};
}

void ViewBuyGold::OnStart() {
  buttonBuy->click.Set(this, &ViewBuyGold::OnTapConfirm);
  UpdateInfo();
}

void ViewBuyGold::UpdateInfo() {
  const int vip = VipStanding::OfPlayer().level, luck = GameData::GetBuyGoldCritProb();
  labelVip->text = std::to_string(vip);
  labelMaxCritRate->text = Loc::Str(LOC_MOST_GOLD_BONUS, data::BuyGoldCsvData::Crit_Max(vip));
  labelCritProb->text = Loc::Str(LOC_CRIT_RATE, luck);
  labelCritProb->colour = LuckColour(luck).value_or(labelCritProb->colour);
  mEverBuyTimes = GameData::GetBuyGold();
  ShowOffer();
}

// The offer is that of the next purchase, hence the + 1. With 5 allowed and 3 made, the label
// reads 2/5 and the price is that of the 4th. A count above the allowance shows 0, not a negative
// number.
void ViewBuyGold::ShowOffer() {
  const int allowed = data::VIPCsvData::Gold(VipStanding::OfPlayer().level);
  mLeftBuyTimes = std::max(0, allowed - mEverBuyTimes);
  labelTimes->text = fmt::format("{}/{}", mLeftBuyTimes, allowed);
  const auto offer = state::DataHelper::FindBuyInfoBuyData(BUY_GOLD, mEverBuyTimes + 1);
  mCurrentConsumeGemNum = offer.Price;
  ShowPrice(*labelConsumeGemNum, offer.Price, GameData::Player.Gem >= offer.Price);
  labelGetGoldNum->text = std::to_string(offer.Count);
  getGoldFree->text = Loc::Str(mEverBuyTimes == 0 ? LOC_FREE_BUY_GOLD : LOC_TXT_BUY_GOLD);
}

// Each reward must have its multiplier.
static bool IsWholeGoldAnswer(const state::wire::BuyGold::response& response) {
  // Equal sizes and a first reward together mean that success has a first entry too, so
  // OnTapConfirm can call front() on both.
  return !response.rewards.empty() && response.rewards.front() && response.rewards.size() == response.success.size();
}

engine::Routine<> ViewBuyGold::OnTapConfirm() {
  if (!mBuyEnable || IsClosing()) co_return;
  // Gems are checked before the purchases left, so a player who lacks both is sent to the gem
  // shop.
  if (GameData::Player.Gem < mCurrentConsumeGemNum) co_return OfferGemShop();
  if (mLeftBuyTimes < 1) co_return ViewManager::RedMessage(Loc::Str(LOC_BUY_TIMES_USEOUT_MSG));
  // Not awaited: the half second runs from the tap, beside the request.
  Run(RestButton());
  const auto answer =
      co_await state::Ask<state::wire::BuyGold>({.count = 1}, [](const state::wire::BuyGold::response& response) {
        if (IsWholeGoldAnswer(response)) GameData::Update(response);
      });
  if (!answer) co_return;
  if (!IsWholeGoldAnswer(*answer)) {
    // GameData has not taken in this answer, so the count is raised here. UpdateInfo would
    // overwrite it with the count from GameData, which is why only ShowOffer follows.
    ++mEverBuyTimes;  // the server has counted it, and asks the next price
    ShowOffer();
    co_return state::Ports::screen->ShowServerError({.code = 0, .msg = "Index Not Match"});
  }
  UpdateInfo();
  const int multiplier = int(answer->success.front());
  hint->SetActive(false);
  widgetBuyGoldResult->Add(multiplier, answer->rewards.front()->count);
  if (multiplier > 1) msgBonus->Play(multiplier, *buttonBuy);
}

// The second half of a double tap would buy again, at a price that the player has had no time to read.
engine::Routine<> ViewBuyGold::RestButton() {
  mBuyEnable = false;
  co_await engine::Seconds(0.5f);
  mBuyEnable = true;
}

void ViewBuyGold::OfferGemShop() {
  const auto leave = [this] {
    ViewManager::Show<ViewRechargeShop>();
    Close();
  };
  ViewManager::ShowMsgBox(Loc::Str(LOC_DRAW_POPUP_NEED_MORE_CRYSTAL), {this, leave})
      .SetOkText(Loc::Str(LOC_BUTTON_TEXT_PURCHASE));
}

}  // namespace features
