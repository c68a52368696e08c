/*
 * Runs the corps trials' screen: chapter tabs, the cards and boxes of one chapter, the daily
 * medals and the shop. SetInfo comes first, as it refreshes the state, fills the tabs and wires
 * the buttons. Tabs and jumps from elsewhere both end in UpdateWidgets, which refills the cards
 * for a chapter, and mChapter remembers which one is shown. LastBattleCorps outlives the view and
 * decides the chapter it opens at.
 */
#include "features/challenges/corps/view_corps.h"

#include "app/landing/landing.h"
#include "engine/scene/tween.h"
#include "features/challenges/corps/view_corps_detail.h"
#include "features/home/screens.h"
#include "features/rewards/view_reward_helper.h"
#include "features/shops/modes/mode_shops.h"
#include "proto/battles.sproto.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;

VIEW(features::ViewCorps, ui::View, "View/Challenges/ViewCorps")

[[maybe_unused]] static const bool corpsProvided = [] {
  // The value is static, so without this reset the screen would open at the chapter of a battle
  // from before the landing.
  app::Landing::started.Add([] { ViewCorps::LastBattleCorps = 0; });
  return Screens::Provide<screen::Corps>([](const screen::Corps& asked) {
    auto& view = ui::ViewManager::Show<ViewCorps>();
    view.SetInfo();
    // Has to follow SetInfo, which wires the shop's toggle and itself turns to the challenges.
    if (asked.shop) view.OpenShop();
    if (asked.level != 0) view.OpenLevel(asked.level);
    return &view;
  });
}();

void ViewCorps::SetInfo() {
  state::CorpsBattleData& corps = GameData::GetCorpsBattleData();
  corps.UpdateState();
  ChallengeCount->text = std::to_string(corps.ChallengeCount);
  UpdateDailyBonus();
  ToggleTags->Refill<WidgetCorpsTab>(corps.ChapterLevels, [this](WidgetCorpsTab& tab, const auto& entry) {
    const int chapter = entry.first;
    tab.Init(chapter);
    tab.toggle->changed.Set(this, [this, chapter](bool on) {
      if (on) UpdateWidgets(chapter);
    });
  });
  BtnReceiveAchievement->click.Set(this, &ViewCorps::ClaimDailyBonus);
  BtnHelp->click.Set(this, [this] { Rule->SetInfo({}); });
  ToggleShop->changed.Set(this, &ViewCorps::ShowShop);
  OpenChallenge();
  GotoChapter(CurrentCorpsChapter(corps, LastBattleCorps));
}

void ViewCorps::GotoChapter(int chapter) {
  const std::vector<WidgetCorpsTab*> tabs = ToggleTags->Rows<WidgetCorpsTab>();
  // Tabs are found by position, so chapter 1 is row 0. This relies on chapters numbered from 1
  // without gaps; a number outside the list is ignored.
  if (chapter < 1 || chapter > std::ssize(tabs)) return;
  // A locked tab is disabled by its Init, so it is enabled before it is turned on.
  tabs[chapter - 1]->ShowUnlocked(true);
  tabs[chapter - 1]->toggle->SetOn(true);
  // Called directly as well, in case the tab was already on and reports no change. If the handler
  // has filled the widgets, this second call returns at once.
  UpdateWidgets(chapter);
  Run(ScrollToTab(tabs[chapter - 1]));
}

engine::Routine<> ViewCorps::ScrollToTab(engine::Ref<WidgetCorpsTab> tab) {
  co_await engine::EndOfFrame(2);  // the list has been laid out by then
  // The tab may have gone during the wait, so the reference is tested first.
  if (tab) ToggleTags->view->CentreOn(tab->GetObject(), 30);
}

void ViewCorps::GotoLevel(int chapter, int index) {
  GotoChapter(chapter);
  if (index >= 0 && index < std::ssize(WidgetCrops))
    engine::ScaleTo(WidgetCrops[index]->GetObject(), 1.05f, 0.2f)
        .From(engine::Vec3(1))
        .Loop(4, engine::Loop::BackAndForth);
}

void ViewCorps::OpenLevel(int corpsBattleId) {
  const std::shared_ptr<CorpsLevel> level = GameData::GetCorpsBattleData().LevelsData.at(corpsBattleId);
  GotoLevel(level->Chapter, level->ChapterOrder);
  // The handler holds the shared pointer, so the level stays alive until the view has started.
  if (level->Unlocked) afterStart.Add(this, [this, level] { WidgetCropsLevelOnClickEvent(level); });
}

void ViewCorps::UpdateWidgets(int chapter) {
  // Stores the new chapter and compares the old one in a single step. mChapter starts at 0, so the
  // first real chapter is filled.
  if (std::exchange(mChapter, chapter) == chapter) return;
  const state::CorpsBattleData& corps = GameData::GetCorpsBattleData();
  const auto& levels = corps.ChapterLevels.at(chapter);
  for (size_t i = 0; i < WidgetCrops.size(); ++i) {
    // `at` throws if the chapter has fewer levels than there are cards, which also makes levels[i]
    // on the next line valid.
    WidgetCrops[i]->Init(levels.at(i));
    WidgetBoxs.at(i)->Init(levels[i], false);
  }
  WidgetBoxs.back()->Init(levels.back(), true);
  SpriteProgressValue->SetValue(CorpsProgress(corps, chapter));
}

void ViewCorps::UpdateDailyBonus() {
  const state::CorpsBattleData& corps = GameData::GetCorpsBattleData();
  const int medals = CalculateDailyBonusNum(corps);
  // With no medals nothing counts as claimed: the button stays visible but disabled. With medals
  // it is enabled until they are claimed, then gives way to the other object.
  const bool claimed = medals != 0 && !corps.CanReceiveMedal;
  TotalAchievementNum->text = fmt::format("x{}", medals);
  BtnReceiveAchievement->Show(!claimed);
  BtnReceiveAchievement->SetEnabled(medals != 0);
  BtnNotReceiveAchievement->SetActive(claimed);
}

void ViewCorps::ShowShop(bool shown) {
  ChallengeView->SetActive(!shown);
  ShopView->SetActive(shown);
  if (!shown) return;
  // The shop is made once and kept, while its Init runs each time the player turns to it.
  if (!mShop) mShop = &shop.Make<CorpsBattleShop>(ShopView.Get());
  mShop->Init();
}

void ViewCorps::WidgetCropsLevelOnClickEvent(std::shared_ptr<CorpsLevel> level) {
  ui::ViewManager::Show<ViewCorpsDetail>().SetInfo(std::move(level));
}

engine::Routine<> ViewCorps::ClaimDailyBonus() {
  const auto answer = co_await state::Ask<state::wire::CorpsChallengeClaimDailyBonus>({});
  if (!answer) co_return;
  // Comes after the answer because it reads CanReceiveMedal from the state again.
  UpdateDailyBonus();
  ViewRewardHelper::ShowReward(answer.before, answer->rewards);
}

}  // namespace features
