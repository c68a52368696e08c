// After a real fight of each kind, the local server accepts its report, and the next battle begins from what it stored.
#include "battle/setup/map_data.h"
#include "battlefield/results/view_battle_lose.h"
#include "battlefield/results/view_battle_victory.h"
#include "battlefield/results/view_guild_arena_result.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayModeAttackOn.h"
#include "net/errors.h"
#include "state/ask.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/corps_battle.h"
#include "state/levels/crusade.h"
#include "state/levels/troops_challenge.h"
#include "tests/battlefield/battle_test.h"

namespace battlefield {
namespace {

using state::GameData;
using namespace data::ERId;
namespace wire = state::wire;

class ServedBattles : public BattleTest {
 protected:
  ServedBattles() {
    GoToForm();
    Type("inputAccountId", server->AddPlayer("tests/scripts/players/veteran.json"));
    Tap("ViewLogin/card/buttonLogin");
    EXPECT_TRUE(ComesHome());
  }

  static engine::Routine<> Keep(engine::Routine<state::CallOutcome> call, std::optional<state::CallOutcome>* outcome) {
    *outcome = co_await std::move(call);
  }
  template <class Call>
  typename Call::response Do(typename Call::request request = {}) {
    std::optional<state::CallOutcome> outcome;
    engine::Engine::Run(Keep(state::Ask<Call>(request).Start(), &outcome));
    Until([&] { return outcome.has_value(); });
    const state::Answer<Call> answer(outcome.value());
    if (!answer) throw std::runtime_error(fmt::format("a call has failed with code {}", answer.ErrorCode()));
    return *answer;
  }

  // Ends the fight after so many steps, with the losses that it has by then.
  void FightAndEnd(int steps, bool win) {
    StartFight();
    Steps(steps);
    Manager().DebugEndBattle(win, false);
  }
  void TakeVictoryHome() {
    ASSERT_TRUE(Shown<ViewBattleVictory>()) << Seen();
    Tap("buttonOK");
    EXPECT_TRUE(ComesHome());
  }
  void TakeDefeatHome() {
    Tap("buttonReturn");
    EXPECT_TRUE(ComesHome());
  }
  static std::size_t OwnTroops() { return battle::BattleRun::Data().GetTroopDataOnSlot(battle::Side::Player).size(); }
};

TEST_F(ServedBattles, TroopsAndCorps) {
  const auto& [id, mode] = *data::PlayModeAttackOnCsvData::Data.begin();
  Do<wire::TroopsChallengeStartBattle>({.id = id, .level = 3});
  Enter({.LevelId = mode.MapLevel1[2], .AttackOnId = id, .AttackOnSubLevelId = 3});
  FightAndEnd(0, true);
  TakeVictoryHome();
  EXPECT_TRUE(GameData::GetTroopsAttack(id).IsWin(3));

  Do<wire::CorpsChallengeStartBattle>({.level = 7});
  Enter({.LevelId = data::CorpsBattleCsvData::MapLevel(7), .CorpsBattleId = 7});
  FightAndEnd(0, true);
  TakeVictoryHome();
  EXPECT_TRUE(GameData::GetCorpsBattleData().LevelsData.at(7)->IsWin);
}

TEST_F(ServedBattles, Arena) {
  const auto opponent = Do<wire::ArenaRefreshOpponents>().opponents.at(0);
  GameData::SetFightHeroes({{100, 20}, {101, 21}});
  const auto start = Do<wire::ArenaStartBattle>({.opponentId = opponent->id});
  Enter({.LevelId = LEVEL_PVP_01, .ArenaBattleToken = start.battleToken});
  FightAndEnd(0, true);
  TakeVictoryHome();
}

TEST_F(ServedBattles, ACrusadeLostAndThenWon) {
  Do<wire::CrusadeChallengeReset>();
  state::CursadeChallengeData& crusade = GameData::CursadeChallengeData;
  crusade.SelectedIndex = 1;
  crusade.FightHeroes = {{100, 20}, {101, 21}};
  const battle::StartByHomeData start{
      .LevelId = crusade.SelectedBattle()->MapLevelId, .CrusadeChallengeId = 1, .CrusadeChallengeSelected = 1};
  Do<wire::CrusadeChallengeStartBattle>({.level = 1, .selectLevel = 1});
  Enter(start);
  FightAndEnd(150, false);
  TakeDefeatHome();
  EXPECT_FALSE(crusade.PlayerGroupStateData.empty());

  Do<wire::CrusadeChallengeStartBattle>({.level = 1, .selectLevel = 1});
  Enter(start);
  FightAndEnd(0, true);
  TakeVictoryHome();
  EXPECT_TRUE(crusade.FindLevelData(1)->HasWin);
}

TEST_F(ServedBattles, TheGuildTowerLostAndThenWon) {
  Do<wire::CreateGuildTeam>(
      {.heroes = {100, 101, 102, 104, 106}, .playerLimit = 3, .levelLimit = 30, .name = "Sweeps"});
  Do<wire::GetGuildTeamRobot>({.type = 0});
  Do<wire::GetGuildTeamsInfo>();
  state::GuildTeamData& team = GameData::GetGuildCurrentTeamData();
  team.UpdateBattleInfo(Do<wire::GetGuildTeamBattleInfo>().info);
  team.FightHeroes = {{team.PlayerTroopData.at(0).Id, 20}, {team.PlayerTroopData.at(7).Id, 21}};
  Do<wire::GuildTeamStartBattle>();
  Enter({.LevelId = LEVEL_GUILD_TOWER});
  ASSERT_EQ(OwnTroops(), 2u);
  FightAndEnd(150, false);
  TakeDefeatHome();

  Enter({.LevelId = LEVEL_GUILD_TOWER});
  FightAndEnd(0, true);
  TakeVictoryHome();
}

TEST_F(ServedBattles, AGuildArenaMatchLost) {
  const auto arena = Do<wire::GetGuildArenaInfo>();
  const auto target = Do<wire::GetGuildArenaGuildInfo>({.guildId = arena.opponents.at(0)->id}).players.at(0);
  state::GuildArenaData& match = GameData::GetGuildArenaData();
  for (const auto& lineup : arena.fightHeroes) lineup->battlePower = 1;  // no round is won without a fight
  match.UpdatePlayerLineup(arena.fightHeroes);
  Do<wire::GuildArenaStartBattle>({.playerId = target->id});
  match.SetOpponentPlayerInfo(target, 0);
  Enter({.LevelId = LEVEL_GUILD_ARENA});
  for (int round = 1; round <= 2; ++round) {
    ASSERT_TRUE(Until([] { return State() == EBattleState::Preparation; }));
    FightAndEnd(0, false);
    Tap("ViewGuildArenaResult/card/buttonClose");
  }
  EXPECT_TRUE(ComesHome());
  EXPECT_EQ(features::endBattleData.BattleErrorCode, 0);
}

TEST_F(ServedBattles, ASkippedRoundIsToldOnceAndAMatchWithoutGuildIsNotSentAgain) {
  const auto arena = Do<wire::GetGuildArenaInfo>();
  const auto target = Do<wire::GetGuildArenaGuildInfo>({.guildId = arena.opponents.at(0)->id}).players.at(0);
  state::GuildArenaData& match = GameData::GetGuildArenaData();
  for (const auto& lineup : arena.fightHeroes) lineup->battlePower = lineup->id == 2 ? 9'000'000 : 1;
  match.UpdatePlayerLineup(arena.fightHeroes);
  Do<wire::GuildArenaStartBattle>({.playerId = target->id});
  match.SetOpponentPlayerInfo(target, 0);
  Enter({.LevelId = LEVEL_GUILD_ARENA});
  Tap("ViewGuildArenaReport/card/buttons/buttonOk");
  FightAndEnd(0, false);
  Tap("ViewGuildArenaResult/card/buttonClose");
  ASSERT_TRUE(Until([] { return State() == EBattleState::Preparation; }));
  Pass(2);
  EXPECT_FALSE(engine::Scenes::Find("ViewGuildArenaReport"));
  EXPECT_EQ(match.GetCurrentBattle()->Order, 3);
  FightAndEnd(0, false);
  server->game.faults.error = net::NOT_IN_GUILD;
  Tap("ViewGuildArenaResult/card/buttonClose");
  EXPECT_EQ(CloseBox(), Str(LOC_GUILD_OPERATION_ERROR));
  server->game.faults = {};
  EXPECT_TRUE(ComesHome());
  EXPECT_FALSE(GameData::HasGuild());
}

}  // namespace
}  // namespace battlefield
