/*
 * Opens the screens that the home HUD leads to and brings the HUD back when they close. Where a
 * handler has a gate or needs the server, that comes first, so a refusal or a failed request
 * leaves the HUD as it was. The world map is the special case: ShowViewMap sets mMapOpened,
 * AfterMapClosed resets it, and in between HideOnOpenView only refreshes the hints when a screen
 * closes.
 */
#include "core/time_clock.h"
#include "data/tables/Sfx.h"
#include "data/tables/Shop.h"
#include "engine/scene/templates.h"
#include "features/home/home_manager.h"
#include "features/home/hud/home_hud.h"
#include "features/home/rules/gates.h"
#include "features/home/screens.h"
#include "features/worldmap/map/view_map.h"
#include "proto/leaderboards.sproto.h"
#include "proto/shops.sproto.h"
#include "state/ask.h"
#include "state/game_data.h"
#include "state/home/mine_data.h"
#include "state/shops/shop_data.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

// Takes the last hero of the list, so the result depends on the list's order. An empty roster
// gives null, which OpenHeroInfo ignores.
static HomeHUD::Hero StrongestHero() {
  const auto heroes = GameData::GetHeroes(state::HeroData::HeroType::None);
  return heroes.empty() ? nullptr : heroes.back();
}

void HomeHUD::HideOnOpenView(ui::View& view, bool fullScreen) {
  if (fullScreen) {
    tweenHUD->Show(false);
    view.afterClose.Add(this, [this] { tweenHUD->Show(true); });
  }
  // With the map beneath, ShowViewMap has already hidden the HUD. Calling Show on closing would
  // bring it up while the map is still open.
  if (mMapOpened) return view.afterClose.Add(this, &HomeHUD::CheckHints);
  Hide();
  if (fullScreen)
    view.afterStartTween.Add(this, [this, &view] {
      // The camera goes off only after the opening animation, as the base can be seen until then.
      // A view that is already closing is left out, or the base would come back with its camera
      // off.
      if (mMainCamera && !view.IsClosing()) mMainCamera->SetEnabled(false);
    });
  ShowAfter(&view);
}

void HomeHUD::ShowAfter(ui::View* view) {
  if (view) view->afterClose.Add(this, &HomeHUD::Show);
}

void HomeHUD::CoverWithHeroes(ui::View* view) {
  if (!view || !mMapOpened) return;
  view->afterStartTween.Add(mMap.Get(), [map = mMap, view] { ViewManager::HideBehind(*view, map->GetObject()); });
}

ViewMap& HomeHUD::ShowViewMap(bool animated) {
  ViewMap& map = ViewManager::Show<ViewMap>();
  map.ShowAnim = animated;
  mMap = &map;
  mMapOpened = true;
  tweenHUD->GetObject().SetParent(map.GetObject().Parent());
  tweenHUD->Get<engine::Widget>()->depth = 0;  // views that open after the map lie above the panel
  widgetHomeHand->Hide();
  leftButtons->SetActive(false);
  rightTopButtons->SetActive(false);
  Hide();
  (animated ? map.afterStartTween : map.afterStart).Add(this, [this] {
    // An animated map waits for its tween, since the base can be seen behind it; without animation
    // this runs at the start. The flag is tested again because the map may have been closed in
    // between.
    if (mMainCamera && mMapOpened) mMainCamera->SetEnabled(false);
  });
  map.afterClose.Add(this, &HomeHUD::AfterMapClosed);
  return map;
}

void HomeHUD::AfterMapClosed() {
  mMapOpened = false;
  leftButtons->SetActive(true);
  rightTopButtons->SetActive(true);
  Show();
}

void HomeHUD::OnTapMap() { ShowViewMap(true).SetInfo(GameData::GetMaxMapId(), false); }

void HomeHUD::RuneGotoMap(Callback afterStartTween, Callback afterClose) {
  ViewMap& map = ShowViewMap(false);
  map.SetInfo(GameData::GetMaxMapId(), false);
  map.afterStartTween.Add(afterStartTween);
  map.afterClose.Add(afterClose);
}

void HomeHUD::GotoTroopsChallenge(Callback afterStartTween) {
  if (!Passes(Gate::Troops)) return;
  if (ui::View* view = Cover(screen::TroopsChallenge{})) view->afterStartTween.Add(afterStartTween);
}

// The detail screen waits for the overview's opening tween and so opens after it. If the gate
// refuses, the callback never runs and neither screen opens.
void HomeHUD::GotoTroopsMode(int mode) {
  GotoTroopsChallenge({this, [mode] { Screens::Open(screen::TroopsDetail{mode}); }});
}

void HomeHUD::OpenCorps(bool isShop, Callback afterStart) {
  if (!Passes(Gate::Corps)) return;
  if (ui::View* view = Cover(screen::Corps{isShop})) view->afterStart.Add(afterStart);
}

void HomeHUD::OpenCrusadeChallenge(screen::Crusade asked, const CrusadeCallbacks& callbacks) {
  if (!Passes(Gate::Crusade)) return;
  // Runs before the screen exists, and also when Open then returns nothing. TryShowMap passes
  // empty callbacks, so this relies on an empty one doing nothing when called.
  callbacks.beforeStart();
  ui::View* view = Screens::Open(asked);
  if (!view) return;
  view->afterStart.Add(callbacks.start);
  view->afterClose.Add(callbacks.close);
  view->afterCloseTween.Add(callbacks.closeTween);
  HideOnOpenView(*view, true);
}

void HomeHUD::OpenArena(bool isEnterShop) {
  if (Passes(Gate::Arena)) Run(AskArena(isEnterShop));
}

engine::Routine<> HomeHUD::AskArena(bool isEnterShop) {
  if (const auto answer = co_await state::Ask<state::wire::ArenaRefreshOpponents>({}))
    Cover(screen::Arena{proto::Make(*answer), isEnterShop});
}

engine::Routine<> HomeHUD::OnTapRank() {
  if (const auto answer = co_await state::Ask<state::wire::LeaderboardPlayer>({.type = 1}))
    Cover(screen::Rank{proto::Make(*answer)});
}

void HomeHUD::OpenShop(bool isEnterTravelShop) {
  if (Passes(Gate::Shop)) Run(AskShop(isEnterTravelShop));
}

engine::Routine<> HomeHUD::AskShop(bool isEnterTravelShop) {
  // The request is made only when a refresh is due. If it fails the shop stays shut; if none is
  // due the shop opens without asking the server.
  if (GameData::ShopData.CanRefresh(SHOP_NORMAL))
    if (!co_await state::Ask<state::wire::ShopRefresh>({.shopId = SHOP_NORMAL})) co_return;
  Cover(screen::Shop{isEnterTravelShop});
}

void HomeHUD::OnTapMine() {
  // A finished shift comes first, then gold gathered while idle: after 400 idle seconds a tap
  // collects, after 200 it opens the mine page. A shift in progress leads to the page too, however
  // long it has run.
  const state::MineData& mine = GameData::GetMineData();
  const bool gathered = core::TimeClock::Now() - mine.ExploredBeginTime > std::chrono::seconds(300);
  if (mine.MineState == state::GoldMineState::MINEOVER)
    Run(ReveiveMineReward("FX_Mine_Click", SFX_TAP_GOLD_MINE));
  else if (mine.MineState == state::GoldMineState::NOTMINE && gathered)
    Run(ReveiveMineReward("FX_Mine_Click_Small", SFX_TAP_GOLD_MINE_SMALL));
  else
    GotoMinePage();
}

// The effect name is taken by value because the routine goes on after its caller has returned.
// Sound and burst come before the request, so the tap is answered at once whatever the server
// says.
engine::Routine<> HomeHUD::ReveiveMineReward(std::string effect, int sound) {
  ui::SFXManager::Instance().Play(sound);
  const Building* mine = HomeManager::Instance().GetBuilding(Building::Type::Mine);
  if (engine::Object* burst = mine ? engine::Templates::TryMake("Effects/Home/" + effect) : nullptr) {
    burst->SetPosition(mine->GetObject().WorldPosition());
    burst->Destroy(4);
  }
  const auto answer = co_await state::Ask<state::wire::ReceiveGoldMine>({});
  if (!answer) co_return;
  // Listeners get the count of the first reward only; an empty list raises nothing.
  if (!answer->rewards.empty()) mineHarvested.Raise(int(answer->rewards[0]->count));
}

void HomeHUD::OnTapMail() {
  MailPort::instance->FetchNewMail({this, [this] { Cover(screen::Mail{}); }});
}

void HomeHUD::OnTapEvent() {
  PromotionPort::instance->EnterActivity({this, [this] { Cover(screen::Events{}); }});
}

void HomeHUD::OnTapDailyQuest() {
  if (Passes(Gate::DailyQuest)) Cover(screen::DailyQuest{});
}

void HomeHUD::OnTapEquipment() {
  if (Passes(Gate::Equipment)) OpenHeroInfo(StrongestHero(), HeroPage::Equipment);
}

void HomeHUD::OpenHeroInfo(Hero hero, HeroPage page) {
  if (hero) CoverWithHeroes(Cover(screen::HeroInfo{hero, page}, true));
}

void HomeHUD::OnTapChat() { viewChat->Send("TryToggle"); }

void HomeHUD::EnterHeroInfoAbility() { OpenHeroInfo(StrongestHero(), HeroPage::Ability); }
void HomeHUD::EnterHeroInfoSpar() { OpenHeroInfo(StrongestHero(), HeroPage::Spar); }
void HomeHUD::OnTapHero() { CoverWithHeroes(Cover(screen::HeroList{}, true)); }
void HomeHUD::OnTapArenaTopRank() { Cover(screen::ArenaTopRank{}); }
void HomeHUD::OpenExploreTreasure(bool isEnterShop) { Cover(screen::ExploreTreasure{isEnterShop}, true); }
void HomeHUD::GotoMinePage() { Cover(screen::Mine{}); }
void HomeHUD::OnTapMainQuest() { Cover(screen::QuestBoard{}); }
void HomeHUD::OnTapBag() { Cover(screen::Bag{}); }
void HomeHUD::OnTapCharacterSkill() { Cover(screen::SkillTree{}); }
void HomeHUD::OnTapFirstPurchasePackage() { Cover(screen::Events{screen::Events::Page::FirstPurchase}); }
void HomeHUD::OnTapSparTreasure() { Cover(screen::Events{screen::Events::Page::First50Recharge}); }
void HomeHUD::OnTapSevenTargetReward() { ShowAfter(Screens::Open(screen::SevenDaysTarget{})); }
void HomeHUD::OnTapVipPackage() { ShowAfter(Screens::Open(screen::Vip{})); }

}  // namespace features
