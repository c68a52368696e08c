/*
 * Runs the inn as one screen with several pages, of which one is current. SwitchTo changes the
 * page together with the title, the character and the backdrop, while mPage and mCurrentPage
 * remember where the player is. The pages ask for a change by raising events that are bound in
 * OnCreate. Going back from an inner page reopens the home page, and going back from the home page
 * closes the screen.
 */
#include "features/explore/view_explore_treasure.h"

#include "data/localisation.h"
#include "data/tables/BGM.h"
#include "data/tables/Localization.h"
#include "data/tables/VIP.h"
#include "features/guides/view_goto_get.h"
#include "features/home/screens.h"
#include "features/shops/base/purchase.h"
#include "ui/items/icons.h"
#include "ui/sound/bgm_manager.h"
#include "ui/sound/quiet_music.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::BGMManager;
using ui::ViewManager;
using namespace data::ERId;

VIEW(features::ViewExploreTreasure, ui::View, "View/Explore/ViewExploreTreasure", (), (OnTapBack))

[[maybe_unused]] static const bool innProvided =
    Screens::Provide<screen::ExploreTreasure>([](const screen::ExploreTreasure& asked) {
      auto& view = ViewManager::Show<ViewExploreTreasure>();
      // InitEnter puts up the home page, so the meal has to be entered after it or it would be
      // replaced.
      if (asked.meal) view.afterStartTween.Add(&view, &ViewExploreTreasure::EnterMeal);
      return &view;
    });

void ViewExploreTreasure::OnCreate() {
  // Kept before SwitchTo first tints the mask, since this is the colour every home page returns
  // to.
  mHomeMask = spriteBgMask->colour;
  // Both home layouts are bound, not just the one in use, because HomePage chooses between them
  // again each time.
  for (auto* home : GetObject().AllBelow<WidgetExploreTreasureNormal>(true)) {
    home->explored.Add(this, &ViewExploreTreasure::OnTapExplore);
    home->sparAsked.Add(this, &ViewExploreTreasure::OnTapSpar);
  }
  widgetExploreTreasureVip->mealAsked.Add(this, &ViewExploreTreasure::EnterMeal);
  // A finished or expired treasure leaves by the same road as a tap on the back button, with the
  // same guards.
  widgetExploreTreasure->ended.Add(this, &ViewExploreTreasure::OnTapBack);
}

void ViewExploreTreasure::OnStart() {
  // Counted before InitEnter, so the first visit hands 1 to the home page.
  ++TotalEnter;
  InitEnter();
  buttonBack->click.Set(this, &ViewExploreTreasure::OnTapBack);
  buttonBattleSoulPlus->click.Set(this, [this] {
    auto& guide = ViewManager::Show<ViewGotoGetBattleSoul>();
    guide.SetInfo();
    explore::HideWhileOpen(objFxUiSmoke.Get(), &guide);
  });
  buttonGoldPlus->click.Set(this,
                            [this] { explore::HideWhileOpen(objFxUiSmoke.Get(), Screens::Open(screen::BuyGold{})); });
  buttonGemPlus->click.Set(
      this, [this] { explore::HideWhileOpen(objFxUiSmoke.Get(), Screens::Open(screen::RechargeShop{})); });
  ui::HushMusicFor(*this);
}

void ViewExploreTreasure::OnStartTweenFinished() { BGMManager::Instance().PlayOtherChannel(BGM_TAVERN); }
void ViewExploreTreasure::OnClose() { BGMManager::Instance().StopOtherChannel(); }

void ViewExploreTreasure::UpdateInfo() {
  if (mPage) mPage->UpdateInfo();
}

// Asked afresh on every call, so a VIP level gained while the screen is open changes the layout at
// the next return home.
WidgetExploreTreasureNormal& ViewExploreTreasure::HomePage() const {
  if (data::VIPCsvData::SoulBox(GameData::Player.VIP) != 0) return *widgetExploreTreasureVip;
  return *widgetExploreTreasureNormal;
}

void ViewExploreTreasure::SwitchTo(ExploreTreasurePage which, ExplorePage& page, int title) {
  const bool isHome = which == ExploreTreasurePage::NORMAL || which == ExploreTreasurePage::VIP;
  // Opening an inner page closes the one before it. On the way home nothing is closed here, as
  // GoBack has already closed the page.
  if (mPage && !isHome) mPage->Close();
  mCurrentPage = which;
  mPage = &page;
  labelName->text = Loc::Str(title);
  textureBgCharacter->SetActive(isHome);
  engine::ColourTo(*spriteBgMask, isHome ? mHomeMask : ui::UIHelper::ColorFromHex("#04012AC8"), 0.2f);
}

void ViewExploreTreasure::InitEnter() {
  WidgetExploreTreasureNormal& home = HomePage();
  const bool isVip = &home == widgetExploreTreasureVip.Get();
  SwitchTo(isVip ? ExploreTreasurePage::VIP : ExploreTreasurePage::NORMAL, home, LOC_EXPLORE_TREASURE_KNIGHT_INN_NAME);
  home.Open(TotalEnter);
}

void ViewExploreTreasure::OnTapExplore(bool isNet) {
  SwitchTo(ExploreTreasurePage::TREASURE, *widgetExploreTreasure, LOC_EXPLORE_TREASURE_TREASURE_NAME);
  widgetExploreTreasure->Open(isNet);
}

void ViewExploreTreasure::EnterMeal() {
  SwitchTo(ExploreTreasurePage::MEAL, *widgetExploreMeal, LOC_EXPLORE_TREASURE_MEAL_NAME);
  widgetExploreMeal->Open();
}

// Presses the home page's own button, so whatever that button checks holds for this entrance too.
void ViewExploreTreasure::EnterSpar() { HomePage().buttonEnterSpar->Click(); }

void ViewExploreTreasure::OnTapSpar() {
  SwitchTo(ExploreTreasurePage::SPAR, *widgetExploreSpar, LOC_TREASURE_OF_SPAR);
  widgetExploreSpar->Open();
}

void ViewExploreTreasure::OnTapBack() {
  // The back button and the treasure's `ended` event both arrive here. The test for a running
  // routine keeps two of them close together from going back twice.
  if (mPage && !mBack.Running() && !IsClosing()) mBack = Run(GoBack());
}

// The page tells its news before it closes. Closing it leaves mCurrentPage as it was, so the test
// at the end still knows whether the player was on a home page.
engine::Routine<> ViewExploreTreasure::GoBack() {
  co_await mPage->TellNews();
  mPage->Close();
  co_await purchase::HoldInput(0.1f);
  if (mCurrentPage == ExploreTreasurePage::NORMAL || mCurrentPage == ExploreTreasurePage::VIP)
    Close();
  else
    InitEnter();
}

}  // namespace features
