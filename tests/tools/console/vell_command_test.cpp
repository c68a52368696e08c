// The console's grammar, targets, history and completion, and the commands that need no scene.
#include "tools/console/vell_command.h"

#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/scene/engine.h"
#include "state/game_data.h"
#include "tools/console/command.h"
#include "tools/console/vell_command_gui.h"

namespace tools {
namespace {

using engine::Object;
using testing::ElementsAre;
using testing::EndsWith;
using testing::StartsWith;

// Dim returns the level that is left, so a printed answer shows both that it ran and with which
// arguments: from 10, "1 true" leaves 8 and "3" leaves 7.
struct Lamp : engine::Component {
  int Dim(int by, bool twice) { return level -= twice ? 2 * by : by; }
  int level = 10;
};
struct Bell : engine::Component {
  std::string Ring() const { return "rung"; }
};

// Gives each test a small scene, an empty history and commands of its own. The objects are made by
// the member initialisers, which run before the constructor's body, so they exist when the
// commands are registered.
struct ConsoleLines : testing::Test {
  ConsoleLines() {
    // The file and the list in memory must both go, since the tests count the lines in the history
    // from zero.
    std::filesystem::remove(VellCommand::HistoryFile());
    VellCommand::CleanHistory();
    state::GameData::Player.AccountId.clear();  // another test may have logged in
    console = &VellCommandGUI::Instance();
    // Two names are listed twice on purpose. The first "use" wants a Lamp on the bell, which has
    // none, so the console must go on to the second and ring. The first "break" does run and
    // throws, and after that the second must not be tried.
    VellCommand::RegisterAllCommandObjects({
        Command("dim", "Dim", &Lamp::Dim).Defaults({"false"}),
        Command("use", "Dim", &Lamp::Dim).Defaults({"1", "false"}).On("tower/bell"),
        Command("use", "Ring", &Bell::Ring).On("tower/bell"),
        Command(
            "echo", "Echo", +[](const std::string& a, const std::string& b) { return a + '|' + b; }),
        Command(
            "level", "Level", +[](Lamp* lamp) { return lamp ? lamp->level : -1; }),
        Command(
            "point", "Point", +[](core::FVector2 p) { return p.X.RawValue + p.Y.RawValue; }),
        Command(
            "alpha", "Alpha", +[](battle::Tint colour) { return colour.a; }),
        Command(
            "break", "Break", +[] { throw std::runtime_error("broken"); }),
        Command(
            "break", "Never", +[] { ADD_FAILURE(); }),
    });
  }
  ~ConsoleLines() override { engine::Engine::Reset(); }

  // Submits a line and returns what the panel prints, with "! " before it when the line has not run.
  std::string Enter(const std::string& line) {
    const engine::LogCapture quiet;
    console->input = line;
    const bool ran = console->Submit();
    // Both ends are trimmed, so the expected answers say nothing of blanks or line breaks around
    // them.
    return (ran ? "" : "! ") + std::string(engine::Trim(console->LastAnswer()));
  }

  VellCommandGUI* console;
  // Must stay above lamp and bell: members are initialised in the order of their declaration, and
  // both take the tower as their parent.
  Object& tower = Object::Make("tower");
  Lamp& lamp = Object::Make("lamp", &tower).Add<Lamp>();
  Bell& bell = Object::Make("bell", &tower).Add<Bell>();
};

// An answer is printed only with -p, and flags count only before the first argument: "echo -p a
// -p" takes the second -p as text. Surplus arguments and surplus parts of a vector are dropped.
// Fixed-point values hold 65536 to the unit, so "point -p 1.5,-0.5,9" gives 98304 - 32768 = 65536,
// and 3.1415926 shows as 205887. An unknown object reaches the command as null, which "level"
// turns into -1.
TEST_F(ConsoleLines, EachGivesItsAnswerAndAWrongOneChangesNothing) {
  const std::pair<const char*, const char*> lines[] = {
      {"", ""},
      {" \t ", ""},
      {"echo a b", ""},
      {"echo -p a b c", "a|b"},
      {"echo -a -pa \"two words\" in\"side\"x", "two words|in\"side\"x"},
      {"echo -p a -p", "a|-p"},
      {"echo -p \"\" b", "|b"},
      {"run_sin -p", "No return value"},
      {"point -p 1.5,-0.5,9", "65536"},
      {"alpha -p 1,0,0", "1"},
      {"alpha -p 1,0,0,0.5", "0.5"},
      {"level -p tower/lamp", "10"},
      {"level -p nowhere", "-1"},
      {"use -p", "rung"},
      {"RestartAll 100", ""},
      {"fixedNum", "3.1415926 205887"},
      {"help PLAY_S", "play_sfx   int float   \"Play sound effects\"\nplay_speech int float   \"Play speech\""},
      {"Echo a b", "! Can not find command \"Echo\""},
      {"-p echo", "! Can not find command \"-p\""},
      {"echo a", "! Missing argument '#1' when call method Echo"},
      {"dim 1", "! Missing game object to execute command"},
      {"dim -a", "! Missing argument '#0' when call method Dim"},
      {"dim -a 1 maybe", "! Can not invoke constructor of type bool by maybe"},
      {"dim -a 1.5", "! Can not invoke constructor of type int by 1.5"},
      {"dim -a 99999999999", "! Can not invoke constructor of type int by 99999999999"},
      {"point 3", "! Can not invoke constructor of type FVector2 by 3"},
      {"point 1e30,0", "! Can not invoke constructor of type FVector2 by 1e30,0"},
      {"break", "! broken"},
      {"create_unit 1 3,4 1,0", "! Missing argument '#3' when call method CreateUnit"},
      {"create_unit 1 3,4 1,0 blue", "! Can not invoke constructor of type ETeamSide by blue"},
      {"create_unit 1 3,4 1,0 TEAM1", "! There is no battle"},
      {"DebugSendReset", "! Nobody is logged in"},
  };
  for (const auto& [line, answer] : lines) EXPECT_EQ(Enter(line), answer) << line;
  // None of the wrong "dim" lines may reach the lamp, not even the one whose first argument can be
  // read and whose second cannot.
  EXPECT_EQ(lamp.level, 10);
  // Blank lines and lines that fail are remembered like the others.
  EXPECT_EQ(VellCommand::HistoryNum(), std::ssize(lines));
}

TEST_F(ConsoleLines, ACommandRunsOnTheTargetOrOnAllThatAreActive) {
  Lamp &second = Object::Make("second").Add<Lamp>(), &hidden = Object::Make("hidden", &tower).Add<Lamp>();
  hidden.Show(false);
  // -ap joins two flags: run on all active lamps, and print. Both lamps go from 10 to 10 - 2 * 1 =
  // 8, and TRUE is read in capitals, too.
  EXPECT_EQ(Enter("dim -ap 1 TRUE"), "8\n8");
  EXPECT_EQ(hidden.level, 10);

  int changes = 0;
  VellCommand::OnChangeCallee.Add(&lamp, [&](Object*) { ++changes; });
  EXPECT_TRUE(console->SetTarget("second"));
  EXPECT_TRUE(console->SetTarget("second"));
  EXPECT_FALSE(console->SetTarget("hidden"));
  // Only the first call changes the target. Naming the same object again tells nobody, and neither
  // does a hidden one that is refused.
  EXPECT_EQ(changes, 1);
  // The target alone is dimmed, from 8 to 5, as twice falls back to false.
  EXPECT_EQ(Enter("dim -p 3"), "5");
  // The target dies while it is chosen, and the next line must notice that. A target that lives
  // but lacks the component gets another message.
  second.GetObject().DestroyNow();
  EXPECT_EQ(Enter("dim 3"), "! Missing game object to execute command");
  console->SetTarget("bell");
  EXPECT_EQ(Enter("dim 3"), "! Missing component \"Lamp\" to execute command");
}

// Wrong lines of every kind, in a program without a scene, a battle or a login.
TEST_F(ConsoleLines, NoCommandCrashesWhereItDoesNotBelong) {
  const std::vector<VellCommandObject> all = AllCommands();
  // Keeps the loop below from passing on a list that is empty or has lost entries.
  EXPECT_GE(all.size(), 98u);
  for (const VellCommandObject& entry : all)
    for (const char* arguments : {"", " x x x x", " -1 -1 -1 -1", " 0 0 0 0", " 1,1 1,1 1,1,1 1", " 7 1,1 1,1 1"})
      Enter(entry.Name + arguments);
}

// Each entry is followed by a comma, so 257 commas mean 257 entries, enough for 0 to 1 in steps of
// 1/256. At 65536 to the unit the arcsine of 1/256 is 256, and that of 1 is half of pi, 102943.7,
// which may be rounded either way.
TEST_F(ConsoleLines, TablesOfFixedPointValues) {
  const std::string asin = Enter("run_asin"), deAsin = Enter("run_deasin");
  EXPECT_EQ(std::ranges::count(asin, ','), 257);
  EXPECT_THAT(asin, testing::AllOf(StartsWith("0, 256, "), testing::ContainsRegex(" 10294[34],$")));
  EXPECT_THAT(deAsin, testing::AllOf(StartsWith("65536, "), EndsWith(" 0,")));
}

TEST_F(ConsoleLines, TheLastHundredSurviveARestart) {
  // With the empty line these are 101 entries, one more than are kept, so "1" has to go.
  for (int i = 1; i <= 100; ++i) Enter(std::to_string(i));
  Enter("");
  VellCommand::Deinit();
  // Empties the memory after Deinit, so that what Init brings back can only come from the file.
  VellCommand::CleanHistory();
  EXPECT_EQ(VellCommand::GetHistory(0), "");
  VellCommand::Init();
  EXPECT_EQ(VellCommand::HistoryNum(), 100);
  // Index 0 is the newest entry, here the empty line. So "100" stands at 1, and "2", the oldest
  // left, at 99.
  EXPECT_EQ(VellCommand::GetHistory(0), "");
  EXPECT_EQ(VellCommand::GetHistory(1), "100");
  EXPECT_EQ(VellCommand::GetHistory(99), "2");
}

TEST_F(ConsoleLines, ArrowsWalkThroughTheHistoryAndTabThroughTheNames) {
  Enter("first");
  Enter("second");
  console->input = "PLAY_";
  std::vector<std::string> shown;
  for (const int back : {1, 1, 1, -1, -1, -1}) {
    console->Recall(back);
    shown.push_back(console->input);
  }
  // The walk stops at both ends: a third step back stays at "first", and a step beyond the newest
  // entry brings back the "PLAY_" that was typed but not submitted.
  EXPECT_THAT(shown, ElementsAre("second", "first", "first", "second", "PLAY_", "PLAY_"));
  // The case of the typed letters does not matter. Further presses go on from the name filled in,
  // through all that fit the typed start, and after the last comes the first again.
  for (const char* name : {"play_effect", "play_sfx", "play_speech", "play_effect"}) {
    console->Complete();
    EXPECT_EQ(console->input, name);
  }
  console->input = "zz";
  console->Complete();
  EXPECT_EQ(console->input, "zz");
  // A search that stops at the first "run_sin" would find the second one next and never leave it.
  EXPECT_EQ(VellCommand::GetAutoCompletionCommand("run_", "run_sin"), "run_asin");  // "run_sin" is listed twice
}

}  // namespace
}  // namespace tools
