// The battle's interface for a player with as many heroes as a test wants, in every kind of battle.
#pragma once
#include "battle/core/battle_object_manager.h"
#include "battle/map/battle_map.h"
#include "battle/setup/map_data.h"
#include "battle/units/hero.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "battlefield/hud/heroes/menu_battle_change_hero.h"
#include "battlefield/hud/prepare/battle_preparation_hud.h"
#include "core/save_store.h"
#include "data/tables/Heroes.h"
#include "data/tables/MapLevel.h"
#include "proto/guild_arena.sproto.h"
#include "proto/guild_team.sproto.h"
#include "state/guild/guild_arena_data.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/crusade.h"
#include "tests/battlefield/battle_test.h"

namespace battlefield {

using namespace data::ERId;
using battle::BattleRun;
using state::GameData;
namespace wire = state::wire;

// A test usually calls Own first, then one of the Open helpers, then OpenMenu if it needs the hero
// menu. The order matters: several helpers read heroes by index, and the accessors below
// dereference pointers of the GUI manager that have to exist by then.
class HudTest : public BattleTest {
 protected:
  // Written before the test opens a battle, so that a setting saved earlier cannot change how the
  // fight runs.
  HudTest() { core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE).SetInt("AutoBattle", 0); }

  static BattleGUIManager& Gui() { return BattleGUIManager::Instance(); }
  static BattlePreparationHud& Prepare() { return *Gui().battlePrepareHud; }
  static MenuBattleChangeHero& Menu() { return *Gui().menuChangeHero; }
  static BattleStartHud& Fight() { return *Gui().battleHud; }
  static bool IsShown(const engine::Component& part) { return part.GetObject().Active(); }
  static bool Reads(const std::string& text) { return Seen().find(text) != std::string::npos; }
  static int& SkillPoints() { return battle::BattleData::GetTeamData(battle::Side::Player).SkillPoint; }
  static battle::Hero& OwnHero(int index) {
    return *battle::BattleObjectManager::FindHero(battle::Side::Player).at(index);
  }

  // A player whom the server does not know. His heroes are of level 60, 59 and so on down, with mixed stars.
  void Own(int count) {
    GameData::Player.AccountId = "player";
    for (const auto& [id, row] : data::HeroesCsvData::Data) {
      // The index is the number of heroes taken so far, so rows that are not for the player leave
      // no gap in the levels. Hero 0 gets level 60 and evl 1, hero 7 level 53 and evl 8, hero 8
      // level 52 and evl 1 again. Once count is reached the remaining rows are skipped; a shorter
      // table gives fewer heroes.
      const int index = int(heroes.size());
      if (!row.IsForPlayer || index == count) continue;
      GameData::AddHero({.id = id, .lv = 60 - index, .evl = 1 + index % 8});
      heroes.push_back(id);
    }
  }
  // Opens a level without dialogues, cut-scenes and tutorials.
  void OpenLevel(const battle::StartByHomeData& start, const std::string& rules = "") {
    // Stored globally as well as passed on: a test can later change LevelId there and call
    // Prepare().Init() to see the controls of another kind of battle without opening it.
    battle::startByHomeData = start;
    const battle::BattleInitData level = battle::BattleInitData::ForLevel(start);
    Open({.UseServerPlayerData = true,
          .BattleHintId = level.BattleHintId,
          .BattleMapFile = level.BattleMapFile,
          .JammingRuleDataFile = rules.empty() ? level.JammingRuleDataFile : battle::BattleFile{"rules", rules}},
         data::MapLevelCsvData::BattleScene(start.LevelId));
  }
  // The first hero is hurt and on the field, the second is dead.
  void OpenCrusade() {
    // The enemy is built from heroes[3], so Own has to supply at least four heroes.
    state::CursadeChallengeData& crusade = GameData::CursadeChallengeData;
    crusade.CurrentLevel = crusade.SelectedIndex = 1;
    crusade.LevelsData = {
        {.Battles = {{.GroupData = {{heroes[3], GameData::Hero(heroes[3]), {}}}, .FightintHeroes = {{heroes[3], 2}}}}}};
    crusade.PlayerGroupStateData = {{heroes[0], {.DeadNum = 3, .HitPointLose = GameData::Hero(heroes[0])->HP / 4}},
                                    {heroes[1], {.AllDead = true}}};
    crusade.FightHeroes = {{heroes[0], 27}};
    OpenLevel({.LevelId = LEVEL_CRUSADE_1, .CrusadeChallengeId = 1});
  }
  // Two members bring the same hero, as troops 101 and 250, and nobody is on the field. Four buffs and three debuffs.
  void OpenGuildTower() {
    auto enemies = proto::Make<wire::GuildBattleEnemyInfo>();
    enemies->enemy.push_back(proto::Make<wire::GuildBattleEnemyTroopInfo>(
        {.id = 1, .type = heroes[0], .lv = 9, .attrLv = 9, .attrRate = 100, .star = 2, .pos = 2, .characterCount = 7}));
    state::GuildTeamData& team = GameData::GetGuildCurrentTeamData();
    team.Battle.Update(wire::GuildBattleInfo{.tour = 1, .enemy = enemies});
    const auto rule = [](int factor) {
      return core::JSONObject::Parse(
          fmt::format(R"({{"rule":"IncreaseCuringSkillEffectRule","side":"Player","factor":{}}})", factor));
    };
    // The factors differ so that a test can tell from a line's text which rule it shows: 15 is the
    // first debuff.
    team.Battle.BattleBuffs = {rule(11), rule(12), rule(13), rule(14)};
    team.Battle.BattleDebuffs = {rule(15), rule(16), rule(17)};
    team.MyselfInfo->playerInfo1 = proto::Make<wire::GuildTeamPlayer>({.name = "Anna"});
    team.MyselfInfo->playerInfo2 = proto::Make<wire::GuildTeamPlayer>({.name = "Bartholomew the Bold"});
    // Troop ids, not hero ids, tell the entries apart here, which is why Entry(250) finds the
    // second copy of heroes[0]. FightHeroes is left as it is, so a test can put a troop on the
    // field beforehand.
    team.PlayerTroopData = {{101, GameData::Hero(heroes[0]), {}},
                            {250, GameData::Hero(heroes[0]), {.DeadNum = 2}},
                            {251, GameData::Hero(heroes[1]), {.AllDead = true}},
                            {420, GameData::Hero(heroes[2]), {}}};
    OpenLevel({.LevelId = LEVEL_GUILD_TOWER});
  }
  // Line-up n holds the n-th hero.
  proto::Records<wire::GuildArenaTroopBase> Lineups(int count = 3) const {
    proto::Records<wire::GuildArenaTroopBase> troops;
    // Ids count from 1 while heroes count from 0: line-up 3 holds heroes[2] at position 10. The
    // count must not exceed heroes.size(), since the index is not checked.
    for (int i = 0; i < count; ++i) {
      troops.push_back(proto::Make<wire::GuildArenaTroopBase>({.id = i + 1, .battlePower = 100}));
      troops.back()->heroes = {proto::Make<wire::GuildArenaHeroBase>({.id = heroes[i], .pos = 5 * i})};
    }
    return troops;
  }
  void OpenGuildArena() {
    state::GuildArenaData& match = GameData::GetGuildArenaData();
    match.UpdatePlayerLineup(Lineups());
    wire::GuildArenaStartBattle::response opponent = {.fightHeroes = Lineups()};
    for (int i = 0; i < 3; ++i)
      opponent.opponentHeroes.push_back(proto::Make<wire::Hero>({.id = heroes[i], .lv = 20, .evl = 2}));
    GameData::Update(opponent);
    match.SetOpponentPlayerInfo(proto::Make<wire::GuildArenaPlayerBase>({.name = "Bartholomew the Bold"}), 0);
    GameData::Player.Name = "Anna";
    OpenLevel({.LevelId = LEVEL_GUILD_ARENA});
  }

  void OpenMenu() {
    Gui().OpenChangeHeroMenu();
    Pass(0.7f);
  }
  // Searches by the id in the entry's data and throws when it is missing, so a wrong id ends the
  // test with a clear message instead of a null dereference.
  static WidgetBattleHeroList& Entry(int troopId) {
    for (const auto& entry : Menu().libHeroes)
      if (entry->data.Id == troopId) return *entry;
    throw std::runtime_error(fmt::format("the menu does not list troop {}", troopId));
  }
  // Taps an entry of the menu, even if it is scrolled out of sight.
  void Choose(const engine::Component& entryOrPlace) {
    // Raising the click on the listener needs no screen position; the step then lets the interface
    // react before the caller looks.
    entryOrPlace.Get<engine::Listener>()->click.Raise();
    Step();
  }
  // The loop walks the menu's own list while the taps take effect, so a tap may empty a place but
  // must not add or remove places.
  void EmptyTheDock() {
    for (const auto& place : Menu().fightingHeroes) Choose(*place);
  }

  std::vector<int> heroes;  // the strongest first
};

}  // namespace battlefield
