// The gifts for a player's first purchases. Until one is earned, its button leads to the gem shop.
#pragma once
#include "features/events/event_rules.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

// The first-purchase gift and the month card's: a page of the events screen, and the content of ViewFirstPurchaseTip.
// Its template is Widget/Events/Gifts.
class WidgetPageFirstPurchaseReward : public engine::Component {
 public:
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(firstPurchaseReward), FIELD(monthCardReward);
  PART(engine::Button, buttonFirstPurchaseBuy, buttonFirstPurchaseGet, buttonMonthCardBuy, buttonMonthCardGet);
  PART(engine::Label, firstPurchaseHint, monthCardHint);
  int FIELD(heroBreak, 6);        // gives the hero's frame its colour
  bool FIELD(reportsGems, true);  // reports the gems of the first-purchase gift to the analytics

  void Started() override;
  void Shown() override { UpdateButtonState(); }

 private:
  void UpdateItemInfo();
  void UpdateButtonState();
  void GotoRechargeShop();
  engine::Routine<> SendGiftPackage(int packageId);
};

// The home HUD opens it once a day while a gift waits.
class ViewFirstPurchaseTip : public ui::View {};

// The thanks for one large purchase.
class WidgetPageFirst50Recharge : public engine::Component {
 public:
  PART(engine::Button, btnGoRecharge, btnGetReward);
  PART(ui::WidgetItemInfo, item, package);
  PART(engine::Label, labelDescr, hint);
  PART(engine::Object, received);

  void Started() override;

 private:
  void SetUI();
  engine::Routine<> OnTapReceiveReward();
};

}  // namespace features
