/*
 * Opens the guild, its arena and its team tower, each step resting on the one before. EnterGuild()
 * yields either the guild or the search for one, so whoever needs the guild itself must look for
 * its screen afterwards. EnterGuildTower() walks the whole way back after a battle: guild, lobby,
 * fresh team data, tower. Both ways into the tower start OpenGuildTower() through mTowerLoad,
 * which keeps a second load from starting beside the first.
 */
#include "data/tables/TeamTournamen.h"
#include "engine/scene/scenes.h"
#include "engine/widgets/input_lock.h"
#include "features/guild/tower/guild_crusade_tower_mgr.h"
#include "features/home/hud/home_hud.h"
#include "features/home/rules/due_tutorial.h"
#include "features/home/rules/gates.h"
#include "features/home/screens.h"
#include "features/rewards/view_rewards.h"
#include "net/errors.h"
#include "proto/guild.sproto.h"
#include "proto/guild_team.sproto.h"
#include "state/ask.h"
#include "state/game_data.h"
#include "state/guild/guild_arena_data.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "ui/ports/guide_port.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;
using ui::ViewManager;

// The screens that the tower's view covers.
static std::vector<engine::Object*> GuildScreens(engine::Object* backdrop) {
  std::vector<engine::Object*> screens;
  if (backdrop) screens.push_back(backdrop);
  for (ui::View* view : {Screens::Find<screen::Guild>(), Screens::Find<screen::GuildTeam>()})
    if (view) screens.push_back(&view->GetObject());
  return screens;
}

void HomeHUD::OpenGuild(Callback opened) { Run(EnterGuild(opened)); }

// The two checks of the id are not an if and else, because the answer can change it. With id 42
// and the answer NOT_IN_GUILD, leave() sets it to 0 and the second check opens the search. After
// another failure the id stays 42, no view opens, `opened` is not called and the result is false.
engine::Routine<bool> HomeHUD::EnterGuild(Callback opened) {
  if (!Passes(Gate::Guild)) co_return false;
  ui::View* view = nullptr;
  if (GameData::GuildData.Id != 0) {
    const auto leave = [](int64_t code) {
      if (code == net::NOT_IN_GUILD) GameData::UpdateGuildId(0);
    };
    const auto answer = co_await state::Ask<state::wire::GuildView>({}).Expect(net::NOT_IN_GUILD).OnRefused(leave);
    if (answer && GameData::HasGuild()) view = Cover(screen::Guild{answer->guildInfo});
  }
  if (GameData::GuildData.Id == 0) {
    view = Screens::Open(screen::GuildNone{});
    if (view) view->afterClose.Add(this, [this] { RefreshHomehud(true); });
  }
  if (view) opened();
  co_return view != nullptr;
}

void HomeHUD::EnterGuildArenaShop() {
  OpenGuild([] {
    // The search for a guild may have opened instead, and then there is no shop to show.
    if (ui::View* guild = Screens::Find<screen::Guild>())
      guild->afterStartTween.Add([] { Screens::Open(screen::GuildArena{screen::GuildArena::Page::Shop}); });
  });
}

engine::Routine<> HomeHUD::EnterGuildArena(screen::GuildArena asked) {
  const bool opened = co_await EnterGuild({});
  // A true result also stands for the search, hence the second condition.
  if (opened && Screens::Find<screen::Guild>()) Screens::Open(asked);
}

// Only shows the rewards of the last match: the player has them already.
void HomeHUD::ShowGuildArenaRewards() {
  Items items;
  // The exchange empties the stored list, so the same rewards are not shown twice.
  for (const auto& reward : std::exchange(GameData::GetGuildArenaData().LastBattleRewards, {}))
    items.push_back({.id = reward->id, .count = reward->count});
  if (!items.empty()) ViewManager::Show<ViewRewards>().SetInfo(items, GameData::Player.Copy());
}

void HomeHUD::TapGuildTeam(Callback afterStart) {
  ui::View* lobby = Screens::Open(screen::GuildTeam{});
  if (!lobby) return;
  // Added before anything else is done with the lobby; EnterGuildTower() waits for this signal
  // before it asks for the team data.
  lobby->afterStart.Add(afterStart);
  lobby->UpdateInfo();
}

// A step that fails drops its callback, which ends the wait: every way out has an answer.
engine::Routine<bool> HomeHUD::EnterGuildTower() {
  const bool opened = co_await EnterGuild({});
  if (!opened || !GameData::HasGuild()) co_return false;
  if (!co_await engine::Await<>([this](Callback started) { TapGuildTeam(started); })) co_return false;
  if (!co_await state::GuildTeamData::GetGuildTeamInfoFromSever(false)) co_return false;
  // The lobby still shows the stars from before the battle.
  if (ui::View* lobby = Screens::Find<screen::GuildTeam>()) lobby->UpdateInfo();
  const auto tour = GameData::GetGuildCurrentTeamData().MyselfInfo->lastBattleInfo;
  if (!tour) co_return false;  // the team has been dissolved meanwhile
  LoadGuildTower(tour);
  // True means that the tower has been requested. LoadGuildTower() returns at once, and its view
  // may not stand yet.
  co_return true;
}

void HomeHUD::LoadGuildTower(std::shared_ptr<state::wire::GuildBattleInfo> tour) {
  // The lesson takes the place of the real match. A null tour skips it, as there is nothing to
  // judge it by.
  if (tour && !HasTutorial() && IsTowerLessonDue(*tour)) return EnterGuildTowerByTutorial();
  if (!mTowerLoad.Running()) mTowerLoad = Run(OpenGuildTower(std::move(tour), false));
}

void HomeHUD::EnterGuildTowerByTutorial() {
  // Comes before IsTutorial is set, so a load already under way is not turned into a lesson.
  if (mTowerLoad.Running()) return;
  GuildCrusadeTowerMgr::IsTutorial = true;
  const auto& row = data::TeamTournamenCsvData::At(1);
  // A made-up match, built here without asking the server: tour 1 with 7 points, buffs 27 and 1,
  // and the enemy of the table's first row. It goes straight to OpenGuildTower(), since
  // LoadGuildTower() could lead back here.
  const auto tour = std::make_shared<state::wire::GuildBattleInfo>();
  tour->tour = 1;
  tour->point = 7;
  for (const int buff : {27, 1})
    tour->buff.Set().push_back(proto::Make(state::wire::GuildBattleBuffInfo{.index = buff}));
  tour->enemyId = row.EnemyModel;
  tour->enemyType = row.EnemyModelType;
  mTowerLoad = Run(OpenGuildTower(tour, true));
}

// Takes the tour by value, so that it lives through the waits.
engine::Routine<> HomeHUD::OpenGuildTower(std::shared_ptr<state::wire::GuildBattleInfo> tour, bool byTutorial) {
  // Held until the routine ends, by whichever exit, so no tap can open something else while the
  // scene loads.
  const engine::InputLock lock;
  if (byTutorial) {  // the tutorial waits for the tower's view itself
    co_await BeginTutorial(ui::GuidePort::instance->MakeTutorial("TutorialUnlockGuildCrusadeTower"));
    co_await engine::EndOfFrame(2);
  }
  // The flag outlives the routine: a later visit finds the scene already loaded and goes straight
  // to the view.
  if (!std::exchange(mTowerSceneLoaded, true)) co_await engine::Scenes::LoadOnTop("GuildCrusadeTower");
  ui::View* tower = Cover(screen::GuildTower{tour}, true);
  if (!tower) co_return;
  // Done only once the tower's view exists; if it has not opened, the guild screens stay visible.
  for (engine::Object* screen : GuildScreens(mGuildTeamBG.Find())) ViewManager::HideBehind(*tower, *screen);
}

}  // namespace features
