// The tools that talk to the local server, and the commands that change a battle.
#include <gmock/gmock.h>

#include "battle/core/battle_object.h"
#include "battle/groups/battle_group.h"
#include "battle/groups/battle_group_manager.h"
#include "data/csv_manager.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/scene/templates.h"
#include "net/game_client.h"
#include "proto/player.sproto.h"
#include "tests/features/feature_test.h"
#include "tools/console/vell_command.h"
#include "tools/harness/game_client_console.h"
#include "tools/harness/harnesses.h"
#include "tools/harness/network_tests.h"
#include "ui/roots.h"

namespace tools {
namespace {

using engine::Input;
using testing::HasSubstr;

struct Harness : features::FeatureTest {
  // Makes a network test aimed at a port of this machine. The caller sets the remaining fields
  // before it lets time pass.
  template <class Test>
  Test& MakeTest(int port) {
    Test& test = engine::Object::Make("test").Add<Test>();
    test.address = {"127.0.0.1", port};
    return test;
  }
  // Port 0 lets the system choose a free port. The listener is a temporary that is gone when the
  // function returns, so nothing should answer there.
  static int ClosedPort() { return engine::TcpListener(0).Port(); }
};

TEST_F(Harness, TheNetworkConsoleListsCallsWithoutPasswords) {
  GameClientConsole& console = GameClientConsole::Instance();
  LogIn();
  // An assertion, because the next lines index the first two messages.
  ASSERT_GE(console.Message.size(), 2u);
  EXPECT_THAT(console.Message[0].title,
              testing::MatchesRegex(R"(REQ \[1?[0-9]:[0-9]{2}:[0-9]{2}\.[0-9]{4}\] PlayerLogin\+request)"));
  EXPECT_THAT(console.Message[1].title, testing::MatchesRegex(R"(RES\[.*\] PlayerLogin\+response)"));

  // Picking works as a switch: the first pick shows the message, a second pick of the same one
  // clears the text again.
  console.Pick(console.Message[1]);
  // The message is longer than what the console shows, so the comparison after Export proves that
  // the file gets the content uncut.
  EXPECT_GT(std::ssize(console.text), console.ShownCharacters);
  console.Export();
  EXPECT_EQ(engine::Files::Read(engine::Files::DataDir() / "proto.json"), console.Message[1].content);
  console.Pick(console.Message[1]);
  EXPECT_EQ(console.text, "");

  // The event is raised by hand, so no real login is needed. The account name has to stay
  // readable, which proves that the password alone is missing and not the whole content.
  const state::wire::PlayerLogin::request login{.accountId = "somebody", .password = "sesame"};
  net::GameClient::Instance().OnSendEvent.Raise(1, login);
  EXPECT_THAT(console.Message.back().content, testing::AllOf(HasSubstr("somebody"), testing::Not(HasSubstr("sesame"))));
}

TEST_F(Harness, RestingFingersOpenTheConsoles) {
  GameClientConsole& console = GameClientConsole::Instance();
  for (int finger = 0; finger < 3; ++finger) Input::Send({.kind = engine::InputEvent::Kind::Press, .touch = finger});
  // Together with the 0.4 seconds below this puts the needed rest of three fingers between 2.8 and
  // 3.2 seconds.
  Pass(2.8f);
  EXPECT_FALSE(console.isHistoryLogVisiable);
  Pass(0.4f);
  EXPECT_TRUE(console.isHistoryLogVisiable);
  EXPECT_FALSE(console.isNetPackageVisiable);
  // A fourth finger joins the three that still rest, and opens the other console within a tenth of
  // a second.
  Input::Send({.kind = engine::InputEvent::Kind::Press, .touch = 3});
  Pass(0.1f);
  // The fingers go before the check, so the console has to stay open without them, and no touch is
  // left behind for later tests.
  Input::ReleaseAll();
  EXPECT_TRUE(console.isNetPackageVisiable);
}

TEST_F(Harness, TheLoadTestLogsInAgainAndAgainAndEnds) {
  // One client reaches the server and the other knocks at a closed port. They run side by side, so
  // the test waits for one duration instead of two.
  TestClient &test = MakeTest<TestClient>(server->game.Port()), &unheard = MakeTest<TestClient>(ClosedPort());
  test.concurrency = 3;
  test.duration = unheard.duration = 12;
  EXPECT_TRUE(Until([&] { return test.ConnectNum() == 3; }));
  EXPECT_TRUE(Until([&] { return !test.IsTesting() && !unheard.IsTesting(); }));
  // Six logins over three simultaneous connections show that clients log in again after their
  // first round.
  EXPECT_GE(test.LoginNum(), 6);
  EXPECT_EQ(test.ConnectNum(), 0);
  // The client without a server must still come to its end, or the wait above would fail.
  EXPECT_EQ(unheard.LoginNum(), 0);
}

TEST_F(Harness, ThePingTestShowsATimeOnlyAfterAReply) {
  TestPing &test = MakeTest<TestPing>(server->game.Port()), &unheard = MakeTest<TestPing>(ClosedPort());
  test.rounds = unheard.rounds = 3;
  EXPECT_EQ(test.Label(), "n/a");
  // Gives both tests time to start. If IsTesting were still false, the wait below would end at
  // once and prove nothing.
  Pass(0.1f);
  EXPECT_TRUE(Until([&] { return !test.IsTesting() && !unheard.IsTesting(); }));
  EXPECT_THAT(test.Label(), testing::EndsWith("ms"));
  EXPECT_EQ(unheard.Label(), "n/a");
}

TEST_F(Harness, ASceneChangeWaitsForItsWorker) {
  LogIn();
  // Captured from here on, so the lines of the login do not count.
  const engine::LogCapture log(engine::LogLevel::Info);
  app::GameLoadingManager::StartLoading("home", "loading_test", TestGameLoadingWorker);
  Pass(1);
  EXPECT_TRUE(log.Contains("Start Run Before Loading Action"));
  EXPECT_EQ(engine::Scenes::Current(), "Home");
  EXPECT_TRUE(Until([] { return !app::GameLoadingManager::IsLoading(); }));
  EXPECT_TRUE(log.Contains("End Run After Loading Action"));
}

// These widgets are hard to catch in the game: they show only under a finger, during a load or on certain days.
TEST_F(Harness, CommandsFillAWidgetThatStandsAlone) {
  LogIn();
  VellCommand::RegisterAllCommandObjects();
  const struct {
    const char *widget, *command, *arguments;
  } cases[] = {{"Battle/Hud/HeroTooltip", "Tooltip_Test_Init", ""},
               {"UI/Loading/PAN_Loading_4", "loadinghero", "101"},
               {"Widget/Quests/Progress", "progressinit", "Geese 2 5 false"},
               {"Widget/Quests/Npc", "npcInit", "1"},
               {"Widget/Quests/Npc", "npcClose", ""}};
  for (const auto& [widget, command, arguments] : cases) {
    // The reference notices when the object is destroyed. A command may close its own widget,
    // which is why made is tested before DestroyNow.
    const engine::Ref<engine::Object> made = &engine::Templates::Make(widget, &ui::Roots::Scene());
    // The commands act on this object, so it has to be set before Execute.
    VellCommand::SetCallee(made.Get());
    EXPECT_NO_THROW(VellCommand::Execute(fmt::format("{} {}", command, arguments))) << command;
    Pass(0.5f);
    if (made) made->DestroyNow();
  }
}

TEST_F(Harness, CommandsRemoveTheSoldiersOrTheHeroOfAGroup) {
  data::CsvManager::Init();  // or the scene would do it, and log a seventh line
  const engine::LogCapture log(engine::LogLevel::Info);
  engine::Engine::Run(engine::Scenes::Load("battle_loop"));
  Pass(0.3f);
  EXPECT_EQ(std::ranges::count_if(log.entries, [](auto& e) { return e.text.find(" Init: ") != e.text.npos; }), 6);
  const auto groups = battle::BattleGroupManager::Find(battle::Side::Player);
  ASSERT_GE(groups.size(), 2u);
  // Taken before the commands run, as the expected number is one less than this.
  const int members = groups[1]->MemberNum();
  VellCommand::RegisterAllCommandObjects();
  VellCommand::Execute(fmt::format("RemoveUnit {}", groups[0]->Id));
  VellCommand::Execute(fmt::format("RemoveHero {}", groups[1]->Id));
  // RemoveUnit leaves the hero alone in his group, while RemoveHero takes one member away and
  // leaves the soldiers. The assertion protects the index below.
  ASSERT_EQ(groups[0]->MemberNum(), 1);
  EXPECT_TRUE(groups[0]->MemberList()[0]->IsHero());
  EXPECT_EQ(groups[1]->MemberNum(), members - 1);
  // Covers loading and fighting as well as the commands, since the capture began before the scene
  // was loaded.
  for (const engine::LogEntry& entry : log.entries) EXPECT_LT(entry.level, engine::LogLevel::Error) << entry.text;
}

}  // namespace
}  // namespace tools
