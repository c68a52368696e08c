// Each kind of battle, ended on the field, answered by a server whose answers the test writes, and replayed from its
// file.
#include "battle/groups/battle_group.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/setup/map_data.h"
#include "battlefield/flow/replay_file.h"
#include "battlefield/results/battle_summary.h"
#include "battlefield/results/view_battle_lose.h"
#include "battlefield/results/view_battle_victory.h"
#include "battlefield/results/view_guild_arena_result.h"
#include "core/save_store.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/texts_battle.h"
#include "features/arena/panes/arena_history.h"
#include "features/rewards/view_player_levelup.h"
#include "proto/arena.sproto.h"
#include "proto/battles.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "proto/guild_team.sproto.h"
#include "state/arena/arena_data.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/corps_battle.h"
#include "state/levels/crusade.h"
#include "state/levels/troops_challenge.h"
#include "tests/battlefield/battle_test.h"
#include "tests/state/scripted_server.h"
#include "ui/boxes/message_box.h"

namespace battlefield {
namespace {

using battle::BattleRun;
using features::endBattleData;
using state::GameData;
using testing::ElementsAre;
using testing::IsEmpty;
using namespace data::ERId;
namespace wire = state::wire;

// A test writes the server's answer with Prepare, starts a battle with one of the Fight methods
// and closes it with End, which lets the answer arrive. The Fight methods first fill the player's
// data, because the start data carries little more than ids.
class EndCalls : public BattleTest {
 protected:
  // The same three heroes serve on both sides, so the tests know how many of them a result has to
  // show.
  static constexpr int Team[] = {HERO_BAREN, HERO_NICK, HERO_ULEULE};

  // Level 40 is also what Prepare answers by default, so no level is gained unless a test asks for
  // it.
  EndCalls() {
    core::VellSave::Init("player");
    GameData::Player.AccountId = "player";
    GameData::Player.Level = 40;
    for (const auto& hero : WireTeam()) GameData::AddHero(*hero);
  }
  static proto::Records<wire::Hero> WireTeam() {
    proto::Records<wire::Hero> heroes;
    for (const int id : Team) heroes.push_back(proto::Make<wire::Hero>({.id = id, .lv = 40, .evl = 2}));
    return heroes;
  }
  // Prepares the server's answer to this call: 70 gold and, where the call has it, the player's level.
  template <class Call>
  void Prepare(typename Call::response response = {}) {
    // Replaces whatever rewards the test has put into the response.
    response.rewards = {proto::Make<wire::Reward>({.id = ITEM_GOLD, .count = 70})};
    // Checked at compile time, as not every response has this field. A level that the test has set
    // is kept.
    if constexpr (requires { response.playerLevel; })
      if (!response.playerLevel.Has()) response.playerLevel = 40;
    fort.Answer<Call>(response);
  }
  // The start data has to be in place before the field opens, and the tests read it again after
  // the battle.
  void Fight(const battle::StartByHomeData& start) {
    battle::startByHomeData = start;
    Open(battle::BattleInitData::ForLevel(start));
    StartFight();
  }
  // The result depends on the server's answer, so the answers are played once the battle has
  // reached its end state, and the view then gets 1.2 seconds to appear.
  void End(bool win, bool isQuit = false) {
    Manager().DebugEndBattle(win, isQuit);
    ASSERT_TRUE(Until([] { return State() == EBattleState::EndBattle; }));
    fort.Play();
    Pass(1.2f);
  }
  static long ShownAmong(const auto& parts) {
    return std::ranges::count_if(parts, [](const auto& part) { return part->Running(); });
  }
  // Expects exactly one call and 70 gold in all, so it suits a test's first reported battle. The
  // hero count is the number of troops that the player has sent.
  void ExpectVictory(const std::string& call, int stars, int heroes) {
    EXPECT_THAT(fort.calls, ElementsAre(call));
    EXPECT_EQ(GameData::Player.Gold, 70);
    const auto* view = ui::ViewManager::GetView<ViewBattleVictory>();
    ASSERT_TRUE(view);
    EXPECT_EQ(std::ranges::count_if(view->stars, [](const auto& star) { return star->Active(); }), stars);
    EXPECT_EQ(ShownAmong(view->heroes), heroes);
    EXPECT_EQ(ShownAmong(view->items), 1);
  }
  // Used for battles that cannot simply be fought again: the way back is offered, the second try
  // is not.
  static void ExpectDefeatWithoutSecondTry() {
    EXPECT_TRUE(engine::Scenes::Find("buttonReturn"));
    EXPECT_FALSE(engine::Scenes::Find("buttonBattleAgain"));
  }

  // The argument is the id of the battle to be avenged, or 0 for an ordinary fight. The player
  // sends two heroes against one.
  void FightInArena(int revenge) {
    wire::ArenaStartBattle::response opponent{.opponentHeroes = WireTeam()};
    opponent.opponentDefendHeroes.push_back(proto::Make<wire::FightHero>({.id = Team[0], .pos = 10}));
    GameData::Update(opponent);
    GameData::SetFightHeroes({{Team[0], 33}, {Team[1], 34}});
    Fight({.LevelId = LEVEL_PVP_01, .ArenaRevengeBattleId = revenge});
  }
  void FightInCrusade() {
    state::CursadeChallengeData& crusade = GameData::CursadeChallengeData;
    // Sets both the level and the selected battle, matching the ids in the start data below.
    crusade.CurrentLevel = crusade.SelectedIndex = 1;
    state::CursadeChallengeData::BattleData enemy{.GroupData = {{Team[0], GameData::Hero(Team[0]), {}}},
                                                  .FightintHeroes = {{Team[0], 1}}};
    enemy.StartManaPoint = crusade.StartManaPoint = 7;
    enemy.OneManaPointPercentage = crusade.OneManaPointPercentage = 60;
    crusade.LevelsData = {{.Battles = {enemy}}, {}};
    // The one hero that fights has losses from before, which the test of the crusade expects to
    // find unchanged.
    crusade.PlayerGroupStateData = {{Team[1], {.DeadNum = 3, .HitPointLose = 50}}};
    crusade.FightHeroes = {{Team[1], 27}};
    Fight({.LevelId = LEVEL_CRUSADE_1, .CrusadeChallengeId = 1, .CrusadeChallengeSelected = 1});
  }
  // Fights against a tower that has lost 300 hit points, with a buff that the dice have given.
  void FightOnGuildTower() {
    constexpr int Tower = 10001;
    auto enemies = proto::Make<wire::GuildBattleEnemyInfo>();
    enemies->enemy = {proto::Make<wire::GuildBattleEnemyTroopInfo>(
        {.id = 4, .type = Tower, .lv = 55, .attrLv = 20, .attrRate = 100, .star = 2, .pos = 2})};
    // The loss belongs to the troop with the same id, 4. Its 300 comes back in the summary as the
    // loss of a single member, without the leading 0.
    enemies->lost = {proto::Make<wire::GuildBattleTroopLossInfo>({.id = 4})};
    enemies->lost[0]->hpLost = {0, 300};  // as the last battle has reported it
    state::GuildTeamData& team = GameData::GetGuildCurrentTeamData();
    team.Battle.Update(
        {.tour = 1, .enemy = enemies, .buff = {proto::Make<wire::GuildBattleBuffInfo>({.index = 1})}, .myMana = 9});
    // Both troops have the same hero, so they can be told apart by their ids 71 and 73 alone. The
    // first comes with 9 hit points lost.
    team.PlayerTroopData = {{71, GameData::Hero(Team[0]), {.HitPointLose = 9}}, {73, GameData::Hero(Team[0]), {}}};
    team.FightHeroes = {{73, 21}, {71, 23}};
    Fight({.LevelId = LEVEL_GUILD_TOWER});
  }
  void FightInGuildArena() {
    proto::Records<wire::GuildArenaTroopBase> lineups;
    // Each lineup has a single hero of its own, so the hero on the field tells which round is
    // being fought.
    for (int i = 0; i < 3; ++i) {
      lineups.push_back(proto::Make<wire::GuildArenaTroopBase>({.id = i + 1, .battlePower = 100}));
      lineups.back()->heroes = {proto::Make<wire::GuildArenaHeroBase>({.id = Team[i], .pos = 5})};
    }
    state::GuildArenaData& match = GameData::GetGuildArenaData();
    match.UpdatePlayerLineup(lineups);
    GameData::Update(wire::GuildArenaStartBattle::response{.fightHeroes = lineups, .opponentHeroes = WireTeam()});
    match.SetOpponentPlayerInfo(proto::Make<wire::GuildArenaPlayerBase>({.id = 5}), 0);
    Fight({.LevelId = LEVEL_GUILD_ARENA});
  }
  void FightInCorps(int trial) {
    Fight({.LevelId = data::CorpsBattleCsvData::MapLevel(trial), .CorpsBattleId = trial});
  }
  void FightInDrill() {
    // Takes the first mode of the table, whichever it is. Sublevels count from 1 and the list of
    // maps from 0, so sublevel 1 goes with entry 0.
    const auto& [id, mode] = *data::PlayModeAttackOnCsvData::Data.begin();
    GameData::SetTroopsChallengeFightingHeroes({{Team[0], 25}, {Team[1], 26}, {Team[2], 27}});
    Fight({.LevelId = mode.MapLevel1[0], .AttackOnId = id, .AttackOnSubLevelId = 1});
  }

  // Holds the prepared answers and the names of the calls that were made.
  state::ScriptedServer fort;
};

TEST_F(EndCalls, TroopsChallenge) {
  Prepare<wire::TroopsChallengeEndBattle>({.entry = 1, .heroes = WireTeam()});
  FightInDrill();
  End(true);
  ExpectVictory("TroopsChallengeEndBattle", 3, 3);
  EXPECT_TRUE(GameData::GetTroopsAttack(battle::startByHomeData.AttackOnId).IsWin(1));
}

TEST_F(EndCalls, ANewLevelIsCelebratedAfterALockedSecondAlsoWhenTheDrillIsLost) {
  for (const bool win : {true, false}) {
    SCOPED_TRACE(win);
    // The level is read in each round, so the second one asks for a gain above the level that the
    // first has given.
    Prepare<wire::TroopsChallengeEndBattle>({.playerLevel = GameData::Player.Level + 1});
    FightInDrill();
    // Doesn't use End, which would let 1.2 seconds pass. After 0.8 the result is on the screen,
    // the input is still locked and the celebration has not come yet.
    Manager().DebugEndBattle(win, false);
    ASSERT_TRUE(Until([] { return State() == EBattleState::EndBattle; }));
    fort.Play();
    Pass(0.8f);
    EXPECT_TRUE(engine::Scenes::Find(win ? "ViewBattleVictory" : "ViewBattleLose"));
    EXPECT_TRUE(engine::InputLock::Locked());
    EXPECT_FALSE(ui::ViewManager::GetView<features::ViewPlayerLevelup>());
    ASSERT_TRUE(Shown<features::ViewPlayerLevelup>());
    EXPECT_TRUE(Until([] { return !engine::InputLock::Locked(); }));
  }
}

TEST_F(EndCalls, CorpsChallenge) {
  GameData::UpdateCorpsChallenge({});
  Prepare<wire::CorpsChallengeEndBattle>();
  FightInCorps(3);
  End(true);
  ExpectVictory("CorpsChallengeEndBattle", 3, 3);
  EXPECT_TRUE(GameData::GetCorpsBattleData().LevelsData.at(3)->IsWin);
  // FightInCorps names no heroes, so the three that fought must have been stored as the lineup of
  // this mode.
  EXPECT_EQ(GameData::GetCorpsBattleFightingHeroes().size(), 3u);
}

TEST_F(EndCalls, ADefeatNamesTheRuleThatHasCostItOrWhatCanBeDoneInThatPlace) {
  constexpr int TimedTrial = 8, Limit = 120;  // seconds
  GameData::UpdateCorpsChallenge({});
  Prepare<wire::CorpsChallengeEndBattle>();
  FightInCorps(TimedTrial);
  // Puts the clock at the limit instead of playing two minutes. The step after it lets the battle
  // notice the new count.
  battle::BattleData::BattleFrameCount = Limit * core::TimeClock::Framerate;
  Steps(1);
  End(false);
  EXPECT_EQ(Shown<ViewBattleLose>()->advice->text, data::Loc::Str(LOC_WIN_IN_TIME, Limit));
  // This and the next battle break no such rule, so the advice depends on the place: the arena has
  // its own, and the crusade speaks of wounds.
  Prepare<wire::ArenaEndBattle>();
  FightInArena(0);
  End(false);
  EXPECT_EQ(Shown<ViewBattleLose>()->advice->text, Str(LOC_PAN_BATTLE_LOSE_ADVICE_ARENA));
  Prepare<wire::CrusadeChallengeEndBattle>();
  FightInCrusade();
  End(false);
  EXPECT_EQ(Shown<ViewBattleLose>()->advice->text, Str(LOC_PAN_BATTLE_LOSE_ADVICE_WOUNDS));
}

TEST_F(EndCalls, TheCrusadeKeepsTheLossesThatItBeganWith) {
  // The server's "completed" is what CrusadeWon has to show in the end.
  Prepare<wire::CrusadeChallengeEndBattle>({.completed = true});
  FightInCrusade();
  End(true);
  ExpectVictory("CrusadeChallengeEndBattle", 3, 1);
  EXPECT_EQ(endBattleData.CrusadeWon, true);
  // The battle is ended right after its start, so nothing new is lost and the 3 dead and 50 hit
  // points must be neither cleared nor counted twice.
  const auto& losses = GameData::CursadeChallengeData.PlayerGroupStateData.at(Team[1]);
  EXPECT_EQ(std::pair(losses.DeadNum, losses.HitPointLose), std::pair(3, 50));
}

TEST_F(EndCalls, TheGuildTowerShowsTheServersStarsAndAStandingTowerIsNotDead) {
  Prepare<wire::GuildTeamEndBattle>({.stars = 2});
  FightOnGuildTower();
  // Taken before the end, while the tower still stands in spite of its old loss of 300.
  const TroopSummary tower = BattleSummary::OfField(false, false).enemy.troops.at(0);
  EXPECT_TRUE(tower.stands);
  EXPECT_THAT(tower.memberLosses, ElementsAre(300));
  End(true);
  // Two stars, as the server has said, where the other victories here show three.
  ExpectVictory("GuildTeamEndBattle", 2, 2);
}

TEST_F(EndCalls, QuittingTheCrusadeOrTheTowerReportsNothing) {
  // No answer is prepared, because quitting must not lead to a call in either place.
  FightInCrusade();
  End(false, true);
  ExpectDefeatWithoutSecondTry();
  EXPECT_EQ(endBattleData.CrusadeWon, false);
  FightOnGuildTower();
  End(false, true);
  ExpectDefeatWithoutSecondTry();
  EXPECT_THAT(fort.calls, IsEmpty());
}

TEST_F(EndCalls, OnlyAWonRevengeIsMarkedInTheHistoryAndAtOnce) {
  namespace history = features::arena_history;
  // The history needs the battle with id 12, as the fights below are its revenge.
  history::Append({{proto::Make<wire::ArenaBattle>({.id = 12})}});
  Prepare<wire::ArenaEndBattle>();
  FightInArena(0);
  EXPECT_TRUE(Manager().IsAutomaticBattle());
  End(true);
  ExpectVictory("ArenaEndBattle", 3, 2);
  // A lost revenge leaves the entry unmarked, so the mark found after the next fight can come from
  // the victory alone.
  FightInArena(12);
  End(false);
  ExpectDefeatWithoutSecondTry();
  EXPECT_FALSE(history::Load().back()->revenged);
  FightInArena(12);
  End(true);
  EXPECT_TRUE(Until([] { return bool(history::Load().back()->revenged); }));
}

TEST_F(EndCalls, AnArenaBattleEndsWithItsConnection) {
  FightInArena(0);
  net::GameClient::Instance().Disconnect();
  ASSERT_TRUE(Shown<ui::MessageBox>());
  // A second later there is still one box and the battle is paused, so the lost connection is not
  // announced again and again.
  Pass(1);
  EXPECT_TRUE(Manager().IsPauseGame());
  EXPECT_EQ(ui::ViewManager::GetViews<ui::MessageBox>().size(), 1u);
  Tap("buttonOk");
  EXPECT_TRUE(app::GameLoadingManager::IsLoading());
}

// What the view calls won counts already, so the player may close the program there.
TEST_F(EndCalls, AGuildArenaMatchIsReportedBeforeItsResultIsShown) {
  Prepare<wire::GuildArenaEndBattle>();
  FightInGuildArena();
  for (const bool win : {true, false}) {
    // The first round is won and the second is lost by quitting, so the third decides the match.
    // Closing the result leads back to the preparation in between.
    End(win, !win);
    Tap("ViewGuildArenaResult/card/buttonClose");
    ASSERT_TRUE(Until([] { return State() == EBattleState::Preparation; }));
    StartFight();
  }
  EXPECT_EQ(battle::BattleGroupManager::Find(battle::Side::Player).at(0)->Data().HeroType, Team[2]);
  // Doesn't use End here, so that the moment between the end of the battle and the server's answer
  // can be checked: the result must not be shown yet.
  Manager().DebugEndBattle(true, false);
  ASSERT_TRUE(Until([] { return State() == EBattleState::EndBattle; }));
  EXPECT_FALSE(engine::Scenes::Find("ViewGuildArenaResult"));
  fort.Play();
  // One call for all three rounds.
  EXPECT_THAT(fort.calls, ElementsAre("GuildArenaEndBattle"));
  EXPECT_EQ(Shown<ViewGuildArenaResult>()->labelWin->text, Str(LOC_PAN_GUILD_BATTLE_RESULT_WIN_BATTLE));
  Tap("ViewGuildArenaResult/card/buttonClose");
  EXPECT_TRUE(app::GameLoadingManager::IsLoading());
}

// Nobody is logged in during the replay, and no battle has been chosen. So a replay that needs more than its file would
// differ.
TEST_F(EndCalls, EveryKindOfBattleRepeatsStepForStepFromItsFileAlone) {
  // 60 seconds of 25 steps, so at most 1500 steps are recorded for a battle.
  constexpr int Minute = 60 * 25;
  const std::map<std::string, std::function<void()>> kinds = {
      {"story", [&] { Fight({.LevelId = 101}); }},
      {"night", [&] { Fight({.LevelId = 10101}); }},
      {"drill", [&] { FightInDrill(); }},
      {"corps", [&] { FightInCorps(3); }},
      {"arena", [&] { FightInArena(0); }},
      {"crusade", [&] { FightInCrusade(); }},
      {"guild arena", [&] { FightInGuildArena(); }},
      {"guild tower", [&] { FightOnGuildTower(); }},
  };
  for (const auto& [name, fight] : kinds) {
    fight();
    // Nobody gives orders here, so both the recording and its replay depend on the automatic play.
    BattleRun::SetAutomaticBattle(true);
    // Steps the battle directly, without the scene, and stops early if it is decided.
    for (int step = 0; step < Minute && BattleRun::Outcome() == battle::EBattleOutcome::None; ++step) BattleRun::Step();
    SaveReplay(folder / name);
  }

  // Clears the engine, the player's data and the account, so that nothing from the recording above
  // can help the replays.
  engine::Engine::Reset();
  GameData::Init();
  GameData::Player.AccountId.clear();
  for (const auto& [name, fight] : kinds) {
    const battle::BattleRecording recording = LoadReplay(folder / name);
    // A recording of a few steps would match too easily, so it has to be longer than 200.
    EXPECT_GT(recording.StepHashes.size(), 200u) << name;
    battle::startByHomeData = {};
    // The map's size comes from the recording as well, and the battle has to be set up with it
    // before the check.
    BattleRun::Init(recording.Replay.MapWidth, recording.Replay.MapHeight);
    const auto difference = battle::CheckReplay(recording);
    // The step is read just when the check fails, and then there is a difference to read it from.
    EXPECT_FALSE(difference) << name << " differs from step " << difference->Step;
  }
  BattleRun::Deinit();
}

}  // namespace
}  // namespace battlefield
