/*
 * Plays the guild's tutorials against the local server, from finding a guild to the climb of the
 * tower. The lessons are plain data: a script, a player, an optional way to reach the start and a
 * check of the outcome, which ScriptTest runs with good answers, with refused and lost calls and
 * with an empty purse. GuildTutorialTest drives the same robot by hand for courses that a lesson
 * can't express, such as a program closed halfway or a team that is taken away. Checks read the
 * client's team data afresh through MyTeams(), since a new login or a lost guild changes it.
 */
#include "battle/setup/start_by_home_data.h"
#include "data/tables/Tutorial.h"
#include "features/guild/arena/view_guild_arena.h"
#include "features/guild/main/guild_errors.h"
#include "features/guild/main/view_guild.h"
#include "features/guild/main/view_guild_none.h"
#include "features/guild/team/team_panel.h"
#include "features/guild/team/view_guild_team.h"
#include "features/guild/tower/view_guild_crusade_tower.h"
#include "features/home/hud/home_hud.h"

#include "net/game_client.h"
#include "proto/guild_team.sproto.h"
#include "state/guild/guild_team_data.h"
#include "tests/tutorial/robot.h"
#include "tutorial/overlay/tutorial.h"
#include "tutorial/script/registry.h"
#include "ui/boxes/message_box.h"

namespace tutorial {
namespace {

using namespace data::ERId;
using namespace features;
using state::GameData;

state::GuildTeamData& MyTeams() { return GameData::GetGuildCurrentTeamData(); }

void SearchIsOpen(RobotTest& test) { EXPECT_TRUE(test.Opens<ViewGuildNone>()); }

void RivalsAreListed(RobotTest& test) {
  ASSERT_TRUE(test.Opens<ViewGuildArena>());
  EXPECT_TRUE(test.Shown<ViewGuildArena>()->playersPanel->Active());
}

// The server's team has the name and the mates that the player has seen.
void TeamStandsAtTheTower(RobotTest& test) {
  EXPECT_TRUE(test.Opens<ViewGuildCrusadeTower>());
  EXPECT_TRUE(Tutorial::IsExist());
  ASSERT_TRUE(MyTeams().Established());
  EXPECT_NE(MyTeams().TeamID(), 0);
  const auto& team = *MyTeams().MyselfInfo->team;
  EXPECT_EQ(std::string(team.name), data::Loc::Str(LOC_TUTORIALTEXT_NAME_TUTORIAL_DIALOG_SPORTS_PROMPT));
  // The order counts: the first id must belong to the team's second place and the next one to its
  // third.
  EXPECT_THAT(MyTeams().RobotsIdByTutorial, testing::ElementsAre(+team.playerInfo2->id, +team.playerInfo3->id));
}

// Serves as the way to a lesson that needs a team: the robot follows the team's tutorial to its
// end before Begin waits for the script under test.
void FoundTeam(RobotTest& test) { test.Obey(); }

void ClimbBeginsWithTheShownFate(RobotTest& test) {
  // The battle's start data are filled some time after the last tap, so the check waits for them
  // before it reads the points.
  EXPECT_TRUE(test.Until([] { return battle::startByHomeData.LevelType() == battle::ELevelType::GuildTower; }));
  EXPECT_EQ(MyTeams().MyselfInfo->lastBattleInfo->point, 7);
}

// Founds a team, follows the guide until the tower holds a last battle, and then lets a day pass.
// The new login comes after the clock has moved, so the client enters on the second day, and the
// last two steps lead it back to the lobby where the script is due.
void EnterLobbyTomorrow(RobotTest& test) {
  FoundTeam(test);
  test.Obey({}, [] { return RobotTest::Shown<ViewGuildCrusadeTower>() && MyTeams().MyselfInfo->lastBattleInfo; });
  localserver::MoveClock(std::chrono::hours(24));
  test.LogInAgain();
  HomeHUD::Instance().OpenGuild();
  test.Tap("buttonBattleBoss");
}

const Lesson TeamLesson{.script = "TutorialUnlockGuildTeam", .player = "teammate", .check = TeamStandsAtTheTower};
const Lesson TowerLesson{.script = "TutorialUnlockGuildCrusadeTower",
                         .player = "teammate",
                         .alsoUnseen = {TUTORIAL_UNLOCK_GUILD_TEAM},
                         .reach = FoundTeam,
                         .check = ClimbBeginsWithTheShownFate};

INSTANTIATE_TEST_SUITE_P(
    Guild, ScriptTest,
    testing::Values(Lesson{.script = "TutorialUnlockGuild", .player = "guildless", .check = SearchIsOpen},
                    Lesson{.script = "TutorialUnlockGuildSports", .check = RivalsAreListed}, TeamLesson, TowerLesson,
                    Lesson{.script = "TutorialUnlockGuildTeamSecondDay",
                           .player = "teammate",
                           .alsoUnseen = {TUTORIAL_UNLOCK_GUILD_TEAM},
                           .reach = EnterLobbyTomorrow}),
    Lesson::Name);

class GuildTutorialTest : public RobotTest {
 protected:
  // Stops once the client holds an established team, while the overlay is still up. The tests that
  // use it let something go wrong from this point.
  void ObeyUntilTheReport() {
    Begin(TeamLesson);
    Obey({}, [] { return MyTeams().Established(); });
  }
};

TEST_F(GuildTutorialTest, TheTowersLessonComesAgainAtTheNextVisitAfterTheProgramWasClosed) {
  const std::function<bool()> moments[] = {
      [] { return true; },  // at her first line
      [] { return MyTeams().MyselfInfo->lastBattleInfo && MyTeams().MyselfInfo->lastBattleInfo->point == 7; }};
  for (const auto& closesAt : moments) {
    // The distance from the array's start gives 0 or 1, which tells in a failure which moment was
    // meant.
    SCOPED_TRACE(&closesAt - moments);
    // Begin makes a new account for the second moment, so nothing of the first round is left over.
    ASSERT_NO_FATAL_FAILURE(Begin(TowerLesson));
    ASSERT_TRUE(Opens<ViewGuildCrusadeTower>());
    Obey({}, closesAt);
    EnterAgain();
    Pass(4);
    HomeHUD::Instance().OpenGuild();
    Tap("buttonBattleBoss");
    Tap("buttonEnterGame");
    ASSERT_TRUE(Until(Tutorial::IsExist));
    Obey();
    ClimbBeginsWithTheShownFate(*this);
    EXPECT_TRUE(GameData::IsTutorialShowed(TUTORIAL_GUILD_TEAM_CRUSADE_TOWER));
  }
}

TEST_F(GuildTutorialTest, TheArenasTutorialBeginsWhereThePlayerIs) {
  LogIn();
  HomeHUD::Instance().OpenGuild();
  ASSERT_TRUE(Opens<ViewGuild>());
  HomeHUD::Instance().ShowTutorial("TutorialUnlockGuildSports");
  // Two touches lead from the guild's view to the arena. After End() the same script starts again
  // with the arena already open, and two touches must again be enough, this time to list the
  // rivals.
  ObeyOnce();
  ObeyOnce();
  ASSERT_TRUE(Opens<ViewGuildArena>());
  Tutorial::Instance().End();

  HomeHUD::Instance().ShowTutorial("TutorialUnlockGuildSports");
  ObeyOnce();
  ObeyOnce();
  Pass(1);
  RivalsAreListed(*this);
}

TEST_F(GuildTutorialTest, RivalsThatCannotBeListedEndTheArenasTutorial) {
  const Lesson lesson{.script = "TutorialUnlockGuildSports"};
  Begin(lesson);
  Obey({}, [] { return Shown<ViewGuildArena>() != nullptr; });
  // The calls are counted anew in each Obey, so number 1 is the first call sent after the arena
  // has opened, not the first of the tutorial.
  Obey({Mishap::Refusal, 1});
  EXPECT_TRUE(Registry::IsPassedOver(lesson.script));
  EXPECT_FALSE(GameData::IsTutorialShowed(TUTORIAL_UNLOCK_GUILD_ARENA));
  ASSERT_TRUE(Shown<ViewGuildArena>());
  EXPECT_TRUE(Shown<ViewGuildArena>()->guildsPanel->Active());
  ExpectGameGoesOn();
}

TEST_F(GuildTutorialTest, APlayerWhoHasATeamIsNotAskedToFoundOne) {
  Begin(TeamLesson);
  Obey();
  LogInAgain();
  HomeHUD::Instance().ShowTutorial(TeamLesson.script);
  // The second run has a team already, so it must end in the team's view without being passed over
  // and without going on to the tower.
  Obey();
  EXPECT_FALSE(Registry::IsPassedOver(TeamLesson.script));
  EXPECT_TRUE(Opens<ViewGuildTeam>());
  EXPECT_FALSE(Shown<ViewGuildCrusadeTower>());
}

TEST_F(GuildTutorialTest, WithoutItsRobotsTheFirstTeamIsFilledByTheServer) {
  Begin(TeamLesson);
  const engine::Referable listener;
  net::GameClient::Instance().OnSendEvent.Add(&listener, [this](uint32_t, proto::RecordRef request) {
    // The request is recognised by the address of its type record, so the fault begins only when
    // the robots are asked for. Obey lifts it when it returns.
    if (&request.type == &state::wire::GetGuildTeamRobot::request::Type) server->game.faults.error = net::SERVER_ERROR;
  });
  Obey();
  EXPECT_THAT(MyTeams().RobotsIdByTutorial, testing::IsEmpty());
  ASSERT_TRUE(Opens<ViewGuildCrusadeTower>());
  // No robot ids are kept on the client, yet the team has its three players, so they have come
  // from the server.
  EXPECT_EQ(+MyTeams().MyselfInfo->team->playerCount, 3);
}

TEST_F(GuildTutorialTest, TheTeamsBreakTakesTheMadeUpTeamAwayWithoutARestart) {
  ObeyUntilTheReport();
  // Set before Obey and lifted by it on return, so the refusal meets the calls that follow the
  // founding of the team.
  server->game.faults.error = net::GUILD_TEAM_NOT_OPEN;
  Obey();
  EXPECT_TRUE(Closes<ViewGuildTeam>());
  EXPECT_FALSE(MyTeams().HasMyTeam());
  EXPECT_TRUE(Opens<ViewGuild>());
  EXPECT_FALSE(engine::Scenes::Find("LAB_Content"));
}

TEST_F(GuildTutorialTest, BeingThrownOutOfTheGuildEndsTheOverlay) {
  ObeyUntilTheReport();
  guild::ForceQuitGuild("Out");
  EXPECT_FALSE(Tutorial::IsExist());
  ASSERT_TRUE(Opens<ui::MessageBox>());
  Shown<ui::MessageBox>()->Close();
  EXPECT_TRUE(Closes<ViewGuild>());
  EXPECT_FALSE(MyTeams().HasMyTeam());
  ExpectInput();
}

}  // namespace
}  // namespace tutorial
