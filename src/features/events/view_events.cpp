/*
 * Drives the events screen, where a toggle opens a page and a red point on it tells that a present
 * waits. Seven toggles have fixed pages, while five follow events of the server and share one
 * page, which is told the event type. Pages change through ShowPage, which hides the one before. A
 * request for a certain page is kept in mAskedFor, and OnStart picks the daily page only when no
 * request stands or its toggle is hidden.
 */
#include "features/events/view_events.h"

#include "features/events/lovehero/love_hero_page.h"
#include "features/events/pages/server_event_page.h"
#include "features/home/screens.h"
#include "proto/quests.sproto.h"
#include "state/quests/activity_info.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetEventToggle, engine::Toggle)
VIEW(features::ViewEvents, ui::View, "View/Events/ViewEvents")

static const bool eventsProvided = Screens::Provide<screen::Events>([](const screen::Events& asked) {
  auto& view = ui::ViewManager::Show<ViewEvents>();
  if (asked.page == screen::Events::Page::FirstPurchase) view.TapFirstPurchase();
  if (asked.page == screen::Events::Page::First50Recharge) view.GotoFirst50Recharge();
  return &view;
});

void ViewEvents::OnStart() {
  // Visibility of these two is settled here. CheckHints later changes their red points only.
  toggleLoveHeroReward->Show(!WidgetPageLoveHeroReward::IsComplete());
  toggleFst50Recharge->Show(!GameData::ReceivedFirst50RechargeReward());
  GameData::ActivityInfo.Init({this, &ViewEvents::InitRechargeConsumeToggle});

  const std::pair<WidgetEventToggle*, engine::Ref<engine::Object>> fixedPages[] = {
      {toggleDailyReward.Get(), pageDailyReward},     {toggleLoveHeroReward.Get(), pageLoveHeroReward},
      {toggleSevenReward.Get(), pageSevenReward},     {levelReward.Get(), pageLevelReward},
      {toggleFirstPurchase.Get(), pageFirstPurchase}, {toggleGetEnergy.Get(), pageGetEnergy},
      {toggleFst50Recharge.Get(), pageFst50Recharge}};
  // The handlers outlive this local array, so they capture the page by value.
  for (const auto& [toggle, page] : fixedPages) {
    toggle->changed.Set(this, [this, page](bool on) {
      // A toggle going off needs no work, since ShowPage hides the old page when another one goes
      // on.
      if (on) ShowPage(*page, Loc::Str(LOC_PAN_EVENT_TIPS_1), Loc::Str(LOC_PAN_EVENT_TIPS_2));
    });
  }
  // The capture takes the incremented counter, so the first toggle opens type 1 and the fifth type
  // 5.
  for (int type = 0; WidgetEventToggle * toggle : ServerToggles()) {
    toggle->changed.Set(this, [this, type = ++type](bool on) {
      if (on) OpenRechargeConsumePage(type);
    });
  }

  CheckHints();
  Every(1, 1, {this, &ViewEvents::CheckHints});
  if (!mAskedFor || !mAskedFor->GetObject().Active()) toggleDailyReward->SetOn(true);
}

void ViewEvents::SelectOnce(WidgetEventToggle& toggle) {
  if (mAskedFor) return;
  // Stored before the toggle goes on, so that later requests are refused and OnStart can see the
  // choice.
  mAskedFor = &toggle;
  toggle.SetOn(true);
}

void ViewEvents::CheckHints() {
  const std::pair<WidgetEventToggle*, bool> hints[] = {
      {toggleDailyReward.Get(), GameData::IsLoginRewardAvailable()},
      {toggleLoveHeroReward.Get(), GameData::CanLoveHero() || WidgetPageLoveHeroReward::HasReward()},
      {toggleSevenReward.Get(), GameData::IsLoginSevenRewardAvailable()},
      {levelReward.Get(), GameData::HasLevelupReward()},
      {toggleFirstPurchase.Get(), GameData::HasFirstPurchaseReward()},
      {toggleGetEnergy.Get(), GameData::HasFreeEnergyAvailable()},
      {toggleFst50Recharge.Get(), GameData::HasFirst50RechargeReward()}};
  for (const auto& [toggle, waits] : hints) toggle->IMG_Red_Point->SetActive(waits);
  for (int type = 0; WidgetEventToggle * toggle : ServerToggles())
    toggle->IMG_Red_Point->SetActive(GameData::ActivityInfo.CheckHasRewardInActivityInfo(++type));
}

// The order is the contract: three loops number these toggles by position, so swapping two entries
// would tie them to each other's events.
std::array<WidgetEventToggle*, 5> ViewEvents::ServerToggles() const {
  return {toggleRechargeDaily.Get(), toggleRechargeAll.Get(), toggleConsumeDaily.Get(), toggleConsumeAll.Get(),
          toggleSingleRecharge.Get()};
}

// A toggle shows only while its type has an event, and takes its name from it. The red points
// follow at once instead of waiting for the next second.
void ViewEvents::InitRechargeConsumeToggle() {
  for (int type = 0; WidgetEventToggle * toggle : ServerToggles()) {
    const auto event = GameData::ActivityInfo.GetActivityInfoByType(++type);
    toggle->Show(event != nullptr);
    if (event) toggle->label->text = event->name;
  }
  CheckHints();
}

void ViewEvents::OpenRechargeConsumePage(int type) {
  const auto event = GameData::ActivityInfo.GetActivityInfoByType(type);
  // Without an event the page shown before stays as it is.
  if (!event) return;
  ShowPage(*pageRechargeConsume, event->describer1, event->describer2);
  pageRechargeConsume->Get<WidgetPageRechargeConsumeReward>()->InitPage(type);
}

// Asked again for the page already shown, as when the shared one changes its type, this switches
// it off and on again.
void ViewEvents::ShowPage(engine::Object& page, const std::string& first, const std::string& second) {
  if (mCurrentPage) mCurrentPage->SetActive(false);
  mCurrentPage = &page;
  describe1->text = first;
  describe2->text = second;
  page.SetActive(true);
}

}  // namespace features
