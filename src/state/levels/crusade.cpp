/*
 * Follows the player's run through the crusade and what both sides have lost. The Update for a
 * CrusadeChallenge builds the levels anew from the table, then fills in the beaten teams and the
 * present opponents; the end of a battle and an opened treasure change that state in place.
 * GoToLevel serves both the rebuild and the treasure, and puts the server's teams into the current
 * level. UpdateLosses looks for heroes in GroupData, so Fill has to run before it.
 */
#include "state/levels/crusade.h"

#include "core/utils.h"
#include "data/tables/CrusadeChallenge.h"
#include "net/game_client.h"
#include "proto/battles.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/lineup.h"
#include "state/heroes/opponent_builder.h"
#include "state/screen_port.h"

namespace state {
namespace {

using BattleData = CursadeChallengeData::BattleData;

CursadeChallengeData::LevelData MakeLevel(const data::CrusadeChallengeRecord& row) {
  using enum CursadeChallengeData::ETreasureType;
  CursadeChallengeData::LevelData level{.TreasureType = core::Utils::ParseEnum(row.TreasureType, None)};
  // Just the map is known here; GoToLevel fills in the opponent once the level is the current one.
  for (int mapLevel : row.MapLevel) level.Battles.push_back({.MapLevelId = mapLevel});
  return level;
}

// A template, since current and beaten teams come as different types with the same fields.
template <class Team>
void FillEnemy(BattleData& battle, const Team& team) {
  battle.EnemyPlayerName = team.name;
  battle.EnemyPlayerLevel = team.level;
  battle.EnemyPlayerHead = team.head;
  battle.EnemyPlayerFrame = team.frame;
  battle.BattlePower = team.battlePower;
}

void Fill(BattleData& battle, const wire::CrusadeTeam& team) {
  FillEnemy(battle, team);
  battle.StartManaPoint = team.mana;
  battle.OneManaPointPercentage = team.manaCooldown;
  const auto heroes = OpponentBuilder(team.skillTree, team.spars).Build(team.heroes);
  // This takes the line-up alone, GroupData below the whole team.
  battle.FightintHeroes = PlaceDefenders(OnlyAmong(heroes, ReadLineup(team.fightHeroes)));
  // A battle can be filled more than once, and the old heroes would otherwise stay beside the new.
  battle.GroupData.clear();
  for (const auto& hero : heroes) battle.GroupData.push_back({.Id = hero->Id, .Troop = hero});
}

BattleData MakeHistory(const wire::CrusadeHistoryTeam& team) {
  BattleData battle;
  FillEnemy(battle, team);
  Each("heroes of a beaten team", team.heroes, [&](const wire::HeroBase& hero) {
    auto data = std::make_shared<HeroData>(
        HeroData::Init{.id = int(hero.id), .level = int(hero.lv), .star = int(hero.evl), .breakLevel = int(hero.brk)});
    // Initializers in braces are evaluated in order, so the id is read before the pointer is moved
    // away.
    battle.GroupData.push_back({.Id = data->Id, .Troop = std::move(data)});
  });
  return battle;
}

void UpdateLosses(BattleData& battle, const proto::Records<wire::CrusadeHero>& losses) {
  Each("losses", losses, [&](const wire::CrusadeHero& lost) {
    for (BattleLossTroopData& troop : battle.GroupData) {
      // A loss whose id matches no hero of the group is passed over.
      if (troop.Id == lost.id) troop.LossData.Update(lost);
    }
  });
}

}  // namespace

auto CursadeChallengeData::FindLevelData(int level) -> LevelData* {
  // With four entries in LevelsData, levels 1 to 4 give indexes 0 to 3, while 0 and 5 give null.
  return level >= 1 && level <= static_cast<int>(LevelsData.size()) ? &LevelsData[level - 1] : nullptr;
}

auto CursadeChallengeData::FindBattleData(int level, int selectedIndex) -> BattleData* {
  LevelData* data = FindLevelData(level);
  return data && selectedIndex >= 1 && selectedIndex <= data->BattleCount() ? &data->Battles[selectedIndex - 1]
                                                                            : nullptr;
}

void CursadeChallengeData::Update(const wire::CrusadeChallenge& challenge) {
  *this = {};
  StartManaPoint = challenge.mana;
  OneManaPointPercentage = challenge.manaCooldown;
  ResetCount = challenge.dailyReset;
  FightHeroes = ReadLineup(challenge.fightHeroes);
  Each("losses", challenge.heroes, [&](const wire::CrusadeHero& lost) {
    if (!PlayerGroupStateData.contains(lost.id)) PlayerGroupStateData[lost.id].Update(lost);  // the first counts
  });

  for (const auto& row : data::CrusadeChallengeCsvData::Data) LevelsData.push_back(MakeLevel(row));
  if (!LevelsData.empty()) {
    // Has to be there before GoToLevel, so that the level after the last can hold teams too.
    LevelsData.push_back(LevelsData.back());
    for (BattleData& battle : LevelsData.back().Battles) battle.MapLevelId = 0;
  }
  std::size_t level = 0;
  // The teams are taken in the order of the levels, the first for level 1.
  Each("beaten teams", challenge.historyTeams,
       [&](const wire::CrusadeHistoryTeam& team) { LevelsData.at(level++).History = MakeHistory(team); });
  GoToLevel(challenge.level, challenge.selectLevel, challenge.teams);
  // GoToLevel marks just the levels before this one, so its own win is set here.
  if (LevelData* current = FindLevelData(CurrentLevel)) current->HasWin = challenge.completed;
}

void CursadeChallengeData::GoToLevel(int level, int selectedIndex, const proto::Records<wire::CrusadeTeam>& teams) {
  CurrentLevel = level;
  SelectedIndex = selectedIndex;
  // Level 3 marks indexes 0 and 1; the current level stays as it is.
  for (int i = 0; i + 1 < CurrentLevel && i < static_cast<int>(LevelsData.size()); ++i) {
    LevelsData[i].HasWin = LevelsData[i].TreasureOpened = true;
  }
  int index = 0;
  Each("teams", teams, [&](const wire::CrusadeTeam& team) {
    BattleData* battle = FindBattleData(CurrentLevel, ++index);
    // The teams sent must not outnumber the battles that the table gives the level.
    if (!battle) throw std::runtime_error(fmt::format("Level {} has no battle {}", CurrentLevel, index));
    Fill(*battle, team);
    // Comes after Fill, which puts the heroes in without losses.
    UpdateLosses(*battle, team.heroesInfo);
  });
}

void CursadeChallengeData::Update(const wire::CrusadeChallengeEndBattle::request& req,
                                  const wire::CrusadeChallengeEndBattle::response& res) {
  if (LevelData* level = FindLevelData(CurrentLevel)) {
    level->HasWin = res.completed;
    // Without a new team the History stays as it was.
    if (res.newHistoryTeam) level->History = MakeHistory(*res.newHistoryTeam);
  }
  FightHeroes = ReadLineup(req.fightHeroes);
  StartManaPoint = req.myMana;
  OneManaPointPercentage = req.myManaCooldown;
  // Later totals replace the earlier ones, and a hero who is not listed keeps his.
  Each("losses", req.myHeroes, [&](const wire::CrusadeHero& lost) { PlayerGroupStateData[lost.id].Update(lost); });
  if (BattleData* battle = SelectedBattle()) {
    battle->StartManaPoint = req.opponentMana;
    battle->OneManaPointPercentage = req.opponentManaCooldown;
    UpdateLosses(*battle, req.opponentHeroes);
  }
}

void CursadeChallengeData::Update(const wire::CrusadeChallengeReward::response& res,
                                  std::function<void()> rewardCallback) {
  // An error ends it here, with no rewards added and the level unchanged.
  if (res.HasError()) return Ports::screen->ShowServerError(*res.error);
  // Taken before GameData::Update, so the screen gets the player as he was before the rewards.
  PlayerData before = GameData::Player.Copy();
  GameData::Update(res);
  Ports::screen->ShowRewards(before, res.rewards, std::move(rewardCallback));
  GoToLevel(res.level, res.selectLevel, res.teams);
}

void CursadeChallengeData::DebugSendReset() {
  using Reset = wire::CrusadeChallengeReset;
  net::GameClient::Instance().Send<Reset>({}, [](const Reset::response& res) {
    if (res.HasError()) return Ports::screen->ShowServerError(*res.error);
    // The method is static, so the answer goes through GameData and not to a captured object.
    GameData::Update(res);
  });
}

}  // namespace state
