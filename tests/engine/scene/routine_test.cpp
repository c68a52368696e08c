#include "engine/scene/tween.h"
#include "tests/engine/scene/stage.h"

namespace engine {

struct Actor : Component {
  Routine<> Waits() {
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
  Routine<> Fails(std::string why) {
    co_await Frames();
    throw std::runtime_error(why);
  }
  Routine<> Catches() {
    try {
      co_await Fails("inner");
    } catch (const std::exception& error) {
      Stage::Tell(error.what());
    }
    const bool completed = co_await Run(Fails("apart"));
    Stage::Tell(completed ? "completed" : "broken off");
    co_await Until([n = 0]() mutable { return ++n > 1 ? throw std::runtime_error("test") : false; });
  }
  Routine<> EndsItself() {
    const std::string local = "still here, with a long local text";
    co_await Frames();
    GetObject().DestroyNow();
    Stage::Tell(local);
    co_await Frames();
    Stage::Tell("never");
  }
  Routine<> Outer() {
    struct Leaving {
      ~Leaving() { Stage::Tell("left"); }
    } leaving;
    co_await Inner();
    Stage::Tell("never");
  }
  Routine<> Inner() {
    for (;;) co_await Frames();
  }
  Routine<int> Twice(int number) {
    co_await Frames();
    co_return 2 * number;
  }
  Routine<> Listens() {
    while (const std::optional<int> number = co_await Next(numbers))
      Stage::Tell(std::to_string(co_await Twice(*number)));
    Stage::Tell("no more");
  }
  Event<int> numbers;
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

TEST_F(Routines, WaitForEventsAndResultsAndAreRunByHandlers) {
  Handlers<> click;
  click.Set(&actor, &Actor::Listens);
  click.Raise();
  actor.numbers.Raise(21);
  actor.numbers.Raise(5);  // nobody waits at this moment
  Play(2);
  EXPECT_EQ(Told(), "42");
  actor.numbers.Clear();
  Play(1);
  EXPECT_EQ(Told(), "no more");
}

static_assert(TakesValues<Actor&, int, std::string> && TakesValues<>);
static_assert(!TakesValues<Actor&, bool&> && !TakesValues<const std::string&> && !TakesValues<std::string_view>);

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

}  // namespace engine
