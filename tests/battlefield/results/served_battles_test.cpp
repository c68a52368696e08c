// After a real fight of each kind, the local server accepts its report, the next battle begins from what it stored, and
// the client knows what a new login would bring.
#include "battle/setup/map_data.h"
#include "battlefield/results/view_battle_lose.h"
#include "battlefield/results/view_battle_victory.h"
#include "battlefield/results/view_guild_arena_result.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/texts_battle.h"
#include "net/errors.h"
#include "proto/arena.sproto.h"
#include "proto/battles.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "proto/guild_team.sproto.h"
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

// Plays whole battles against the local server. Each one follows the same path: a start call tells
// the server, Enter opens the battle with the same ids, FightAndEnd decides it, and one of the
// TakeHome helpers leaves the result. ExpectSameAfterLogin then compares what the client holds
// with what a login brings, so a change that only one side has made shows up.
class ServedBattles : public BattleTest {
 protected:
  ServedBattles() { FeatureTest::LogIn(); }

  // Holds the call in its own frame while it waits, and writes to the caller's variable, which
  // therefore has to live until the call is done.
  static engine::Routine<> Keep(engine::Routine<state::CallOutcome> call, std::optional<state::CallOutcome>* outcome) {
    *outcome = co_await std::move(call);
  }
  // Makes a call look synchronous: the routine is started, then the game runs on until the outcome
  // has arrived. A refused call throws, so that a test does not go on with a battle the server has
  // not begun. ASSERT macros cannot do this here, since they need a function that returns void.
  template <class Call>
  typename Call::response Do(typename Call::request request = {}) {
    std::optional<state::CallOutcome> outcome;
    engine::Engine::Run(Keep(state::Ask<Call>(request).Start(), &outcome));
    Until([&] { return outcome.has_value(); });
    const state::Answer<Call> answer(outcome.value());
    if (!answer) throw std::runtime_error(fmt::format("a call has failed with code {}", answer.ErrorCode()));
    return *answer;
  }

  void EnterLevel(int level) {
    Do<wire::LevelStartBattle>({.levelId = level});
    Enter({.LevelId = level});
  }
  void EnterDrill(int id, int difficulty) {
    Do<wire::TroopsChallengeStartBattle>({.id = id, .level = difficulty});
    // Difficulties count from 1 and the list from 0, so difficulty 3 reads entry 2. With 0 the
    // index would wrap round to a huge number, and at() would throw.
    const int map = data::PlayModeAttackOnCsvData::At(id).MapLevel1.at(size_t(difficulty) - 1);
    Enter({.LevelId = map, .AttackOnId = id, .AttackOnSubLevelId = difficulty});
  }
  void EnterTrial(int stage) {
    Do<wire::CorpsChallengeStartBattle>({.level = stage});
    Enter({.LevelId = data::CorpsBattleCsvData::MapLevel(stage), .CorpsBattleId = stage});
  }
  void EnterArena() {
    const auto opponent = Do<wire::ArenaRefreshOpponents>().opponents.at(0);
    GameData::SetArenaFightHeroes({{100, 20}, {101, 21}});
    // The token of this very start goes into the battle, so the start must come before Enter. The
    // opponent is the first of a freshly drawn list.
    const auto start = Do<wire::ArenaStartBattle>({.opponentId = opponent->id});
    Enter({.LevelId = LEVEL_PVP_01, .ArenaBattleToken = start.battleToken});
  }

  // Ends the fight after so many steps, with the losses that it has by then.
  void FightAndEnd(int steps, bool win) {
    StartFight();
    // With 0 steps the fight is decided as soon as it has started. The lost crusade and tower
    // fights take 150 steps, which gives the armies time to do harm.
    Steps(steps);
    Manager().DebugEndBattle(win, false);
  }
  void TakeVictoryHome() {
    // A failed ASSERT leaves only this helper; the test that called it carries on.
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

TEST_F(ServedBattles, LevelsOfTheMap) {
  constexpr int Story = 901, Night = 10306;
  // The story level is lost, won and lost again. The last defeat must take back neither the three
  // stars nor the next level, 902, which are checked after the loop.
  for (const auto& [level, win] : {std::pair{Story, false}, {Story, true}, {Story, false}, {Night, true}}) {
    EnterLevel(level);
    FightAndEnd(0, win);
    win ? TakeVictoryHome() : TakeDefeatHome();
    ExpectSameAfterLogin();
  }
  EXPECT_TRUE(GameData::Level(Story)->Star == 3 && GameData::Level(Story + 1));
}

TEST_F(ServedBattles, EscapeLeavesTheResult) {
  // Escape has to lead home from a victory and from a defeat alike, without a tap on any button.
  for (const bool win : {true, false}) {
    SCOPED_TRACE(win);
    EnterLevel(901);
    FightAndEnd(0, win);
    ASSERT_TRUE(See(win ? "ViewBattleVictory" : "ViewBattleLose"));
    Pass(1);
    HitEscape();
    EXPECT_TRUE(ComesHome());
  }
}

TEST_F(ServedBattles, DrillsTrialsAndArena) {
  EnterDrill(ATTACKON_GOLD, 3);
  FightAndEnd(0, true);
  TakeVictoryHome();
  EXPECT_TRUE(GameData::GetTroopsAttack(ATTACKON_GOLD).IsWin(3));
  EnterTrial(7);
  FightAndEnd(0, true);
  TakeVictoryHome();
  EXPECT_TRUE(GameData::GetCorpsBattleData().LevelsData.at(7)->IsWin);
  EnterArena();
  FightAndEnd(0, true);
  TakeVictoryHome();
  // One comparison at the end covers what all three battles have left behind.
  ExpectSameAfterLogin();
}

TEST_F(ServedBattles, AnAnswerThatComesLateCountsOnceAndARefusedReportNotAtAll) {
  const std::function<void()> kinds[] = {[this] { EnterLevel(901); }, [this] { EnterDrill(ATTACKON_GOLD, 3); },
                                         [this] { EnterTrial(7); }, [this] { EnterArena(); }};
  for (const auto& enter : kinds) {
    // The kinds have no names, so the trace shows the index from 0 to 3, worked out from the
    // element's address.
    SCOPED_TRACE(&enter - kinds);
    enter();
    // Set after enter(), so that the fault meets the report and not the start call. The victory
    // must still be shown, and the state must match that of a login, which it would not if the
    // result counted twice.
    server->game.faults.lostAnswers = 1;
    FightAndEnd(0, true);
    TakeVictoryHome();
    ExpectSameAfterLogin();
    enter();
    server->game.faults.error = net::SERVER_ERROR;
    FightAndEnd(0, true);
    EXPECT_NE(CloseBox(), "no box");
    // The fault has to be lifted before going home, or it would also meet the calls that follow.
    // The comparison then shows that the client has kept nothing of a battle that the server
    // refused.
    server->game.faults = {};
    EXPECT_TRUE(ComesHome());
    ExpectSameAfterLogin();
  }
}

TEST_F(ServedBattles, ACrusadeLostAndThenWon) {
  Do<wire::CrusadeChallengeReset>();
  state::CursadeChallengeData& crusade = GameData::CursadeChallengeData;
  // The choice, 1, stands in three places that must agree: here, in the data for Enter and in the
  // start call. It is set first because SelectedBattle() is asked for the map below.
  crusade.SelectedIndex = 1;
  crusade.FightHeroes = {{100, 20}, {101, 21}};
  const battle::StartByHomeData start{
      .LevelId = crusade.SelectedBattle()->MapLevelId, .CrusadeChallengeId = 1, .CrusadeChallengeSelected = 1};
  Do<wire::CrusadeChallengeStartBattle>({.level = 1, .selectLevel = 1});
  Enter(start);
  FightAndEnd(150, false);
  TakeDefeatHome();
  // The state of the player's troops is kept after a defeat, for the next attempt at the same
  // battle.
  EXPECT_FALSE(crusade.PlayerGroupStateData.empty());
  ExpectSameAfterLogin();

  Do<wire::CrusadeChallengeStartBattle>({.level = 1, .selectLevel = 1});
  Enter(start);
  FightAndEnd(0, true);
  // Read before the victory is taken home, as that closes the view.
  EXPECT_EQ(Shown<ViewBattleVictory>()->labelNoRewards->text, Str(LOC_BATTLE_CHEST_WAITS));
  TakeVictoryHome();
  EXPECT_TRUE(crusade.FindLevelData(1)->HasWin);
  ExpectSameAfterLogin();
}

TEST_F(ServedBattles, TheGuildTowerLostAndThenWon) {
  Do<wire::CreateGuildTeam>(
      {.heroes = {100, 101, 102, 104, 106}, .playerLimit = 3, .levelLimit = 30, .name = "Sweeps"});
  Do<wire::GetGuildTeamRobot>({.type = 0});
  Do<wire::GetGuildTeamsInfo>();
  state::GuildTeamData& team = GameData::GetGuildCurrentTeamData();
  team.UpdateBattleInfo(Do<wire::GetGuildTeamBattleInfo>().info);
  // Troop 7 is the eighth, while the team was founded with five heroes. So this needs the robot's
  // call and the battle info from above; without enough troops at() throws.
  team.FightHeroes = {{team.PlayerTroopData.at(0).Id, 20}, {team.PlayerTroopData.at(7).Id, 21}};
  Do<wire::GuildTeamStartBattle>();
  Enter({.LevelId = LEVEL_GUILD_TOWER});
  ASSERT_EQ(OwnTroops(), 2u);
  FightAndEnd(150, false);
  TakeDefeatHome();

  Do<wire::GuildTeamStartBattle>();
  Enter({.LevelId = LEVEL_GUILD_TOWER});
  FightAndEnd(0, true);
  TakeVictoryHome();
  ExpectSameAfterLogin();
}

TEST_F(ServedBattles, AGuildArenaMatchLost) {
  const auto arena = Do<wire::GetGuildArenaInfo>();
  const auto target = Do<wire::GetGuildArenaGuildInfo>({.guildId = arena.opponents.at(0)->id}).players.at(0);
  state::GuildArenaData& match = GameData::GetGuildArenaData();
  // The records are shared, so the change made through lineup reaches UpdatePlayerLineup below. It
  // has to come first.
  for (const auto& lineup : arena.fightHeroes) lineup->battlePower = 1;  // no round is won without a fight
  match.UpdatePlayerLineup(arena.fightHeroes);
  Do<wire::GuildArenaStartBattle>({.playerId = target->id});
  match.SetOpponentPlayerInfo(target, 0);
  Enter({.LevelId = LEVEL_GUILD_ARENA});
  // Two lost rounds decide the match. After the first result is closed the next preparation
  // follows, after the second the way home.
  for (int round = 1; round <= 2; ++round) {
    ASSERT_TRUE(Until([] { return State() == EBattleState::Preparation; }));
    FightAndEnd(0, false);
    Tap("ViewGuildArenaResult/card/buttonClose");
  }
  EXPECT_TRUE(ComesHome());
  EXPECT_EQ(features::endBattleData.BattleErrorCode, 0);
  ExpectSameAfterLogin();
}

TEST_F(ServedBattles, ASkippedRoundIsToldOnceAndAMatchWithoutGuildIsNotSentAgain) {
  const auto arena = Do<wire::GetGuildArenaInfo>();
  const auto target = Do<wire::GetGuildArenaGuildInfo>({.guildId = arena.opponents.at(0)->id}).players.at(0);
  state::GuildArenaData& match = GameData::GetGuildArenaData();
  // Lineup 2 is so strong that its round is won without a fight, while the other two have to be
  // fought.
  for (const auto& lineup : arena.fightHeroes) lineup->battlePower = lineup->id == 2 ? 9'000'000 : 1;
  match.UpdatePlayerLineup(arena.fightHeroes);
  Do<wire::GuildArenaStartBattle>({.playerId = target->id});
  match.SetOpponentPlayerInfo(target, 0);
  Enter({.LevelId = LEVEL_GUILD_ARENA});
  Tap("ViewGuildArenaReport/card/buttons/buttonOk");
  FightAndEnd(0, false);
  Tap("ViewGuildArenaResult/card/buttonClose");
  ASSERT_TRUE(Until([] { return State() == EBattleState::Preparation; }));
  // Gives a second report time to appear. The skipped round was already told before the first
  // fight, so none may come, and the match stands at round 3 straight after round 1.
  Pass(2);
  EXPECT_FALSE(engine::Scenes::Find("ViewGuildArenaReport"));
  EXPECT_EQ(match.GetCurrentBattle()->Order, 3);
  // Set only now, so that the first round's report still gets through and just the last one is
  // refused. The client must then drop its guild too.
  server->game.faults.error = net::NOT_IN_GUILD;
  FightAndEnd(0, false);
  EXPECT_EQ(CloseBox(), Str(LOC_GUILD_OPERATION_ERROR));
  server->game.faults = {};
  EXPECT_TRUE(ComesHome());
  EXPECT_FALSE(GameData::HasGuild());
}

}  // namespace
}  // namespace battlefield
