/*
 * Decides when a tutorial may start in the home base and which screen reopens after a battle.
 * TryShowTutorial starts the tutorial that is due, or notes in mTutorialWaits that something
 * covers the base. TryShowMap reads that note, so it has to run afterwards. The pointing hand
 * comes last, since it depends on whether the map is open or a tutorial is showing.
 */
#include "battle/setup/start_by_home_data.h"
#include "core/save_store.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Tutorial.h"
#include "engine/widgets/input_lock.h"
#include "features/battle/enter_battle.h"
#include "features/home/home_manager.h"
#include "features/home/hud/home_hud.h"
#include "features/home/rules/due_tutorial.h"
#include "features/worldmap/map/view_map.h"
#include "state/game_data.h"
#include "state/levels/level_data.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/ports/guide_port.h"
#include "ui/view_manager.h"
#include "ui/widgets/screen_fade.h"

namespace features {

using state::GameData;
using namespace data::ERId;

bool HomeHUD::HasTutorial() const { return ui::GuidePort::instance->IsTutorialShowing(); }
bool HomeHUD::HasDialog() const { return ui::GuidePort::instance->IsDialogShowing(); }

void HomeHUD::ShowTutorial(std::string_view className) {
  if (engine::Object* overlay = ui::GuidePort::instance->MakeTutorial(className)) Run(BeginTutorial(overlay));
}

// The lock holds for the base too, so its own switch stays as the views have set it.
engine::Routine<> HomeHUD::PauseInput() {
  // Lives in the routine's frame, so the lock ends with the pause. DelayShowTutorial depends on
  // that: IsBaseCovered counts a lock as a cover and would put the tutorial off.
  const engine::InputLock lock;
  co_await engine::EndOfFrame(3);
}

// The overlay is held as a Ref and tested after the pause, since it may be destroyed during those
// frames.
engine::Routine<> HomeHUD::BeginTutorial(engine::Ref<engine::Object> overlay) {
  co_await PauseInput();
  if (overlay) overlay->Send("Show");
}

engine::Routine<> HomeHUD::DelayShowTutorial() {
  co_await PauseInput();
  TryShowTutorial();
  ShowHandOnBattleMap();
}

// A view that fades out still counts: whatever has closed it may open the next one.
bool HomeHUD::IsBaseCovered() const {
  const std::vector<ui::View*> views = ui::ViewManager::GetAllViews();
  // The open map is the one view that does not count: with only the map the base is free, with the
  // map and a shop it is covered. Once mMapOpened is false, a map that is still closing counts as
  // well.
  return engine::InputLock::Locked() || ui::SystemMsgBox::IsExist() || HasDialog() ||
         std::ranges::any_of(views, [this](const ui::View* view) { return view != mMap.Get() || !mMapOpened; });
}

void HomeHUD::TryShowTutorial() {
  const std::string_view due = HasTutorial() ? "" : DueTutorial(comesFromTower);
  mTutorialWaits = !due.empty() && IsBaseCovered();
  if (due.empty() || mTutorialWaits) return;
  // Used up only when the tutorial really starts; while it waits, the flag must survive for the
  // next try.
  if (due == "TutorialUnlockHeroEmblem") comesFromTower = false;
  ShowTutorial(due);
}

void HomeHUD::CheckTutorialInGuild() {
  if (HasTutorial() || Screens::Find<screen::GuildTower>()) return;
  if (IsGuildTeamDue() && !Introduced(TUTORIAL_UNLOCK_GUILD_TEAM)) return ShowTutorial("TutorialUnlockGuildTeam");
  CheckTutorialGuildArena();
}

void HomeHUD::CheckTutorialGuildArena() {
  if (!HasTutorial() && IsGuildSportsDue(comesFromTower)) ShowTutorial("TutorialUnlockGuildSports");
}

void HomeHUD::CheckTutorialGuildTeam() {
  if (!HasTutorial() && IsGuildSecondDayDue()) ShowTutorial("TutorialUnlockGuildTeamSecondDay");
}

void HomeHUD::ShowMapTutorial() {
  if (!HasTutorial() && GameData::IsChapterTwoUnlock() && !GameData::IsTutorialShowed(TUTORIAL_FIRST_ENTER_CHAPTER_2))
    ShowTutorial("TutorialChapterTwo");
}

// Reopens the screen from which the last battle was started.
void HomeHUD::TryShowMap() {
  using Kind = battle::ELevelType;
  const auto start = battle::startByHomeData;
  const Kind kind = start.LevelType();
  const bool learns = HasTutorial() || mTutorialWaits;
  // A tutorial that is showing or waiting blocks the way back, except after a story battle while
  // TUTORIAL_BATTLE_LEVEL_2 is the current one.
  if (learns && (kind != Kind::Story || GameData::GetCurrentTutorial() != TUTORIAL_BATTLE_LEVEL_2)) return;
  const bool failed = endBattleData.BattleErrorCode != 0;
  switch (kind) {
    case Kind::None:
      return;
    case Kind::Story:
      return ReturnToMap(start.LevelId);
    case Kind::Troops:
      return start.AttackOnId != 0 ? GotoTroopsMode(start.AttackOnId) : GotoTroopsChallenge({});
    case Kind::Corps:
      return OpenCorps(false);
    case Kind::Crusade:
      return OpenCrusadeChallenge({.isBackFromGame = true}, {});
    case Kind::Arena:
    case Kind::ArenaDefender:
      return OpenArena(false);
    case Kind::GuildTower:
      // After a failed battle the tower stays shut, and later tutorial checks no longer count the
      // player as coming from it.
      if (failed) comesFromTower = false;
      if (!failed) Run(ReturnToGuildTower());
      return;
    case Kind::GuildArenaDefender:
      if (!failed) Run(EnterGuildArena({.page = screen::GuildArena::Page::Lineup}));
      return;
    case Kind::GuildArena:
      if (!failed) Run(EnterGuildArena({.opened = {this, &HomeHUD::ShowGuildArenaRewards}}));
      return;
  }
}

void HomeHUD::ReturnToMap(int levelId) {
  if (GameData::GetShouldShowChapter() != 0) return ShowViewMap(false).SetInfo(GameData::GetMaxMapId(), false);
  const bool elite = data::MapLevelCsvData::EliteLevel(levelId);
  const bool firstWin = core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE).GetInt("LevelFirstPassed") == levelId;
  const auto newest = GameData::GetNewestLevel(elite);
  // If a first win on level 12 makes 13 the newest, the map opens at the chapter of 13, which may
  // be a new one. A replay of 12, or the lack of a newest level, keeps the chapter of 12.
  const int chapter = GameData::GetMapId(firstWin && newest ? newest->Id : levelId);
  ViewMap& map = ShowViewMap(false);
  map.SetInfo(chapter, elite);
}

engine::Routine<> HomeHUD::ReturnToGuildTower() {
  // Pairs with FadeOutDo at the end, which runs whether or not the tower was entered. An early
  // return in between would skip the fade.
  ui::ScreenFadeInOut::Current().HackBlack();
  const bool entered = co_await EnterGuildTower();
  if (!entered && !HasTutorial() && IsGuildSportsDue(false)) ShowTutorial("TutorialUnlockGuildSports");
  co_await engine::Seconds(1);
  ui::ScreenFadeInOut::Current().FadeOutDo(20, {}, {});
}

void HomeHUD::ShowHandOnBattleMap() {
  if (mMapOpened) return widgetHomeHand->Hide();
  ShowHandOnBattleMapWithOutMap();
}

void HomeHUD::ShowHandOnBattleMapWithOutMap() {
  Building* tent = HomeManager::Instance().GetBuilding(Building::Type::Battle);
  // Each refusal hides the hand, so one shown earlier does not linger.
  if (!tent || !GameData::IsShowMapHand() || HasTutorial()) return widgetHomeHand->Hide();
  widgetHomeHand->Show(tent->GetObject());
}

engine::Routine<> HomeHUD::ShowHandDelay() {
  co_await engine::EndOfFrame();
  ShowHandOnBattleMap();
}

}  // namespace features
