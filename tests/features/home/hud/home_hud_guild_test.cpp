// The ways into the guild and its tower, with calls that are answered, refused and lost.
#include "features/rewards/view_rewards.h"
#include "proto/guild_team.sproto.h"
#include "state/ask.h"
#include "state/guild/guild_arena_data.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "tests/features/home/home_test.h"
#include "ui/widgets/screen_fade.h"

namespace features {
namespace {

using state::GameData;
using testing::ElementsAre, testing::IsEmpty;

struct GuildEntries : HomeTest {
  static constexpr int TowerLevel = 70001, LineupLevel = 80001, GuildArenaLevel = 90001;

  void SetUp() override {
    Blank<screen::Guild>("guild");
    Blank<screen::GuildNone>("search");
    Blank<screen::GuildTeam>("lobby");
    tower = Blank<screen::GuildTower>("tower");
    arena = Blank<screen::GuildArena>("arena");
    engine::Templates::Forget();
    engine::Templates::read = [](std::string_view path) {
      return path == "Scenes/GuildCrusadeTower" ? "{}" : engine::Templates::ReadResource(path);
    };
    LogIn();
  }
  void TearDown() override {
    engine::Templates::read = engine::Templates::ReadResource;
    engine::Templates::Forget();
  }

  static void ReturnFrom(int level) {
    battle::startByHomeData = {.LevelId = level};
    Hud().RefreshHomehud(true);
  }
  static bool IsDark() { return ui::ScreenFadeInOut::Current().Get<engine::Widget>()->alpha > 0; }
  void ExpectLight() {
    EXPECT_TRUE(Until([] { return !IsDark(); })) << "the screen stays black";
    ExpectInput();
  }
  void EstablishTeam() {
    using namespace state::wire;
    Hud().Run(
        state::Ask<CreateGuildTeam>({.heroes = {100, 101, 102, 104, 105}, .playerLimit = 1, .name = "Alone"}).Start());
    Pass(0.5f);
    Hud().Run(state::Ask<EstablishGuildTeam>({}).Start());
    Pass(0.5f);
  }

  std::shared_ptr<screen::GuildTower> tower;
  std::shared_ptr<screen::GuildArena> arena;
};

TEST_F(GuildEntries, OnlyAGuildThatOpensRunsTheCallback) {
  int calls = 0;
  const auto open = [&] { Hud().OpenGuild(engine::Unowned([&] { ++calls; })); };
  Refused(open);
  EXPECT_THAT(TakeOpened(), IsEmpty());
  EXPECT_EQ(calls, 0);
  open();
  EXPECT_THAT(TakeOpened(), ElementsAre("guild"));
  EXPECT_EQ(calls, 1);
}

TEST_F(GuildEntries, SomebodyWhoWasThrownOutGetsTheSearch) {
  server->game.faults.error = net::NOT_IN_GUILD;
  ReturnFrom(LineupLevel);
  EXPECT_THAT(TakeOpened(), ElementsAre("search"));
  EXPECT_EQ(GameData::GuildData.Id, 0);
  EXPECT_FALSE(engine::Scenes::Find("LAB_Content"));
}

TEST_F(GuildEntries, ArenaBattlesReturnToTheArenaUnlessTheirReportWasRefused) {
  endBattleData.BattleErrorCode = net::SERVER_ERROR;
  ReturnFrom(GuildArenaLevel);
  EXPECT_THAT(TakeOpened(), IsEmpty());
  ReturnFrom(LineupLevel);
  EXPECT_THAT(TakeOpened(), ElementsAre("guild", "arena"));
  EXPECT_EQ(arena->page, screen::GuildArena::Page::Lineup);

  const int gold = GameData::Player.Gold;
  GameData::GetGuildArenaData().LastBattleRewards.push_back(proto::Make(state::wire::Reward{.id = 1, .count = 50}));
  ReturnFrom(GuildArenaLevel);
  Pass(0.5f);
  arena->opened();
  EXPECT_TRUE(Shown<ViewRewards>());
  EXPECT_EQ(GameData::Player.Gold, gold) << "they are only shown";
}

TEST_F(GuildEntries, ATowerBattleReturnsThroughGuildAndLobby) {
  EstablishTeam();
  ReturnFrom(TowerLevel);
  EXPECT_TRUE(IsDark());
  ExpectLight();
  ASSERT_THAT(TakeOpened(), ElementsAre("guild", "lobby", "tower"));
  EXPECT_EQ(tower->tour->tour, 1);
  const engine::Widget& guild = *Screens::Find<screen::Guild>()->Get<engine::Widget>();
  EXPECT_EQ(guild.alpha, 0);

  state::GuildTeamData::ForceQuitGuildTeam();
  Pass(0.5f);
  EXPECT_FALSE(Screens::Find<screen::GuildTower>() || Screens::Find<screen::GuildTeam>());
  EXPECT_EQ(guild.alpha, 1);
  EXPECT_THAT(Seen(), testing::HasSubstr(Str(data::ERId::LOC_PAN_GUILD_TEAM_DRESSING_TIME)));
}

TEST_F(GuildEntries, NoFailureOnTheWayToTheTowerLeavesTheScreenBlack) {
  ReturnFrom(TowerLevel);  // the player has no team any more
  ExpectLight();
  EXPECT_THAT(TakeOpened(), ElementsAre("guild", "lobby"));

  EstablishTeam();
  Refused([] { ReturnFrom(TowerLevel); });
  ExpectLight();
  EXPECT_THAT(TakeOpened(), IsEmpty());

  ReturnFrom(TowerLevel);
  ASSERT_TRUE(Until([&] { return opened.size() == 2; }));
  server->game.faults.error = net::SERVER_ERROR;  // fails the call for the teams
  ExpectLight();
  EXPECT_THAT(TakeOpened(), ElementsAre("guild", "lobby"));

  Lost([] { ReturnFrom(TowerLevel); });
  ExpectLight();
}

TEST_F(GuildEntries, ASecondWishForTheTowerDuringItsLoadIsIgnored) {
  for (int tap = 0; tap < 2; ++tap) Hud().LoadGuildTower(proto::Make<state::wire::GuildBattleInfo>());
  EXPECT_TRUE(engine::InputLock::Locked());
  EXPECT_THAT(TakeOpened(), ElementsAre("tower"));
  ExpectInput();
}

TEST_F(GuildEntries, TheTutorialShowsATowerOfItsOwn) {
  Hud().EnterGuildTowerByTutorial();
  Pass(1);
  EXPECT_THAT(guide->started, ElementsAre("TutorialUnlockGuildCrusadeTower"));
  ASSERT_THAT(TakeOpened(), ElementsAre("tower"));
  EXPECT_EQ(tower->tour->point, 7);
}

}  // namespace
}  // namespace features
