#include "features/events/pages/gift_pages.h"

#include "data/tables/GiftPackages.h"
#include "engine/widgets/interface.h"
#include "features/events/pages/gains.h"
#include "features/home/hud/home_hud.h"
#include "features/quests/quest_common.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using events::PurchaseState;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetPageFirstPurchaseReward, engine::Component)
COMPONENT(features::WidgetPageFirst50Recharge, engine::Component)
VIEW(features::ViewFirstPurchaseTip, ui::View, "View/Events/ViewFirstPurchaseTip")

static const bool giftTipProvided = Screens::Provide<screen::FirstPurchaseTip>(
    [](const screen::FirstPurchaseTip&) { return &ui::ViewManager::Show<ViewFirstPurchaseTip>(); });

static QuestRewards ItemsOfGift(int packageId) {
  const auto& row = data::GiftPackagesCsvData::At(packageId);
  QuestRewards items;
  for (size_t i = 0; i < row.Item.size(); ++i) items.push_back({.id = row.Item[i], .count = row.ItemNum.at(i)});
  return items;
}

// `hint` tells how to come by the gift.
static void ShowGiftState(engine::Label& hint, engine::Button& buy, engine::Button& get, PurchaseState state) {
  hint.Show(state == PurchaseState::PURCHASE);
  buy.Show(state == PurchaseState::PURCHASE);
  get.Show(state != PurchaseState::PURCHASE);
  get.SetEnabled(state == PurchaseState::GET);
  get.face->GetObject().GetBelow<engine::Label>()->text =
      Loc::Str(state == PurchaseState::DISABLE ? LOC_ALREADY_CLAIMED : LOC_CLAIM);
}

void WidgetPageFirstPurchaseReward::Started() {
  buttonFirstPurchaseBuy->click.Set(this, &WidgetPageFirstPurchaseReward::GotoRechargeShop);
  buttonMonthCardBuy->click.Set(this, &WidgetPageFirstPurchaseReward::GotoRechargeShop);
  buttonFirstPurchaseGet->click.Set(this, [this] { Run(SendGiftPackage(FIRST_PAY)); });
  buttonMonthCardGet->click.Set(this, [this] { Run(SendGiftPackage(FIRST_MONTH_CARD)); });
  UpdateItemInfo();
}

void WidgetPageFirstPurchaseReward::UpdateItemInfo() {
  firstPurchaseReward.at(0)->SetHeroInfo(data::GiftPackagesCsvData::At(FIRST_PAY).Hero.at(0), 0, 0, heroBreak, 0);
  firstPurchaseReward[0]->labelNum->Show(false);  // she has no level yet
  FillRewardSlots({firstPurchaseReward.begin() + 1, firstPurchaseReward.end()}, ItemsOfGift(FIRST_PAY));
  FillRewardSlots(monthCardReward, ItemsOfGift(FIRST_MONTH_CARD));
}

void WidgetPageFirstPurchaseReward::UpdateButtonState() {
  ShowGiftState(*firstPurchaseHint, *buttonFirstPurchaseBuy, *buttonFirstPurchaseGet,
                events::GiftState(GameData::CanGetFirstPurchaseGiftPackage(), GameData::HadFirstPurchaseGiftPackage()));
  ShowGiftState(*monthCardHint, *buttonMonthCardBuy, *buttonMonthCardGet,
                events::GiftState(GameData::CanGetMonthCardGiftPackage(), GameData::HadMonthCardGiftPackage()));
}

// The view goes without its close events: they would bring the HUD back under the shop.
void WidgetPageFirstPurchaseReward::GotoRechargeShop() {
  engine::Interface::ViewOf(GetObject()).Destroy();
  if (HomeHUD* hud = HomeHUD::Find()) hud->OnTapGemPlus();
}

engine::Routine<> WidgetPageFirstPurchaseReward::SendGiftPackage(int packageId) {
  const engine::Callback<> showPower = events::PowerFromNow();
  const auto answer = co_await state::Ask<state::wire::ReceiveGiftPackage>({.id = packageId});
  if (!answer) co_return;
  if (reportsGems && packageId == FIRST_PAY) events::ReportGems(answer->rewards, "Reward_FirstPurchase");
  if (!answer->rewards.empty()) ViewRewardHelper::ShowReward(answer.before, answer->rewards, {}, showPower);
  UpdateButtonState();
}

void WidgetPageFirst50Recharge::Started() {
  btnGetReward->click.Add(this, &WidgetPageFirst50Recharge::OnTapReceiveReward);
  btnGoRecharge->click.Add([] { Screens::Open(screen::RechargeShop{}); });
  GetObject().GetAbove<ui::View>()->afterUncovered.Add(this, &WidgetPageFirst50Recharge::SetUI);
  item->SetItemInfo(ITEM_TREASURE_EXCHANGE_TICKET);
  package->SetItemInfo(ITEM_FIRST_RECHARGE_PACKAGE);
  SetUI();
}

void WidgetPageFirst50Recharge::SetUI() {
  const bool taken = GameData::ReceivedFirst50RechargeReward(), earned = GameData::CanGetFirst50RechargeReward();
  hint->Show(!taken && !earned);
  btnGoRecharge->Show(!taken && !earned);
  btnGetReward->Show(!taken && earned);
  received->SetActive(taken);
  labelDescr->text =
      Loc::Str(LOC_FIRST_FIFTY_RECHARGE_TITLE, events::FirstRechargeGems(), Loc::Str(LOC_COUNTING_UNIT_CRYSTAL));
}

engine::Routine<> WidgetPageFirst50Recharge::OnTapReceiveReward() {
  const auto answer = co_await state::Ask<state::wire::ReceiveFirst50RechargeReward>({});
  if (!answer) co_return;
  if (!answer->rewards.empty()) ViewRewardHelper::ShowReward(answer.before, answer->rewards);
  SetUI();
}

}  // namespace features
