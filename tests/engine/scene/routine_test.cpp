#include <filesystem>
#include <fstream>

#include "engine/scene/tween.h"
#include "tests/engine/scene/stage.h"

namespace engine {

struct Actor : Component {
  Routine Waits() {
    Stage::Tell("start");
    co_await Frames();
    Stage::Tell("frame");
    co_await Seconds(0.2f);
    Stage::Tell("seconds");
    co_await FixedStep();
    Stage::Tell("step");
    co_await EndOfFrame(2);
    Stage::Tell("end");
    co_await Until([this] { return ready; });
    Stage::Tell("ready");
    co_await MoveTo(GetObject(), {1, 0, 0}, 0.2f);
    Stage::Tell(GetObject().Position().x == 1 ? "moved" : "not there");
  }
  Routine Fails(std::string why) {
    co_await Frames();
    throw std::runtime_error(why);
  }
  Routine Catches() {
    try {
      co_await Fails("inner");
    } catch (const std::exception& error) {
      Stage::Tell(error.what());
    }
    const bool completed = co_await Run(Fails("apart"));
    Stage::Tell(completed ? "completed" : "broken off");
    co_await Until([n = 0]() mutable { return ++n > 1 ? throw std::runtime_error("test") : false; });
  }
  Routine EndsItself() {
    const std::string local = "still here, with a long local text";
    co_await Frames();
    GetObject().DestroyNow();
    Stage::Tell(local);
    co_await Frames();
    Stage::Tell("never");
  }
  Routine Outer() {
    struct Leaving {
      ~Leaving() { Stage::Tell("left"); }
    } leaving;
    co_await Inner();
    Stage::Tell("never");
  }
  Routine Inner() {
    for (;;) co_await Frames();
  }
  bool ready = false;
};

struct Routines : Stage {
  Actor& actor = Object::Make("actor").Add<Actor>();
};

TEST_F(Routines, RunAtOnceUpToTheirFirstWait) {
  const RoutineRef run = actor.Run(actor.Waits());
  EXPECT_EQ(Told(), "start");
  actor.GetObject().SetActive(false);  // routines of hidden objects go on
  Play(1);
  EXPECT_EQ(Told(), "frame");
  Play(1);
  EXPECT_EQ(Told(), "");
  Play(1);
  EXPECT_EQ(Told(), "seconds");
  Play(1);
  EXPECT_EQ(Told(), "step");
  Play(1);
  EXPECT_EQ(Told(), "end");
  Play(3);
  EXPECT_EQ(Told(), "");
  actor.ready = true;
  Play(1);
  EXPECT_EQ(Told(), "ready");
  Play(1);
  EXPECT_TRUE(run.Running());
  Play(1);
  EXPECT_EQ(Told(), "moved");
  EXPECT_TRUE(run.Completed());
}

TEST_F(Routines, ErrorsReachWhoWaits) {
  const RoutineRef run = actor.Run(actor.Catches());
  Play(1);
  EXPECT_EQ(Told(), "inner");
  Play(1);
  EXPECT_EQ(Told(), "broken off");
  Play(1);
  EXPECT_TRUE(run.Failed());
  EXPECT_EQ(Faults(), "routine: apart\nroutine: test\n");
}

TEST_F(Routines, MayDestroyTheirOwner) {
  const RoutineRef run = actor.Run(actor.EndsItself());
  Play(3);
  EXPECT_EQ(Told(), "still here, with a long local text");
  EXPECT_FALSE(run.Running() || run.Completed() || run.Failed());
}

TEST_F(Routines, StopWithAllTheirParts) {
  RoutineRef run = actor.Run(actor.Outer());
  Play(2);
  run.Stop();
  EXPECT_EQ(Told(), "left");
  actor.Run(actor.Outer());
  actor.Run(actor.Outer());
  actor.StopRoutines();
  EXPECT_EQ(Told(), "left left");
  actor.Run(actor.Outer());
  actor.GetObject().DestroyNow();
  Play(1);
  EXPECT_EQ(Told(), "left");
}

// See routine.h: the compiler destroys the captures of such lambdas twice, and runs both sides of `?:`.
static bool Safe(std::string_view statement) {
  for (size_t open = statement.find('['); open != statement.npos; open = statement.find('[', open + 1)) {
    const char before = statement[open - 1];
    if (std::isalnum(before) || before == ']' || before == ')') continue;  // an index
    std::istringstream captures{std::string(statement.substr(open + 1, statement.find(']', open) - open - 1))};
    for (std::string one; std::getline(captures >> std::ws, one, ',');)
      if (one[0] != '&' && one != "this") return false;
  }
  return statement.find(" ? ") == statement.npos;
}
TEST(RoutineSources, HoldNothingThatTheCompilerGetsWrong) {
  for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
    if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
    std::ifstream stream(file.path());
    const std::string text(std::istreambuf_iterator<char>(stream), {});
    for (size_t at = text.find("co_await "); at != text.npos; at = text.find("co_await ", at + 1)) {
      const std::string statement = text.substr(at, text.find(';', at) - at);
      EXPECT_TRUE(Safe(statement)) << file.path() << ": give the lambda or the choice a name in the line before:\n"
                                   << statement;
    }
  }
}

}  // namespace engine
