// A frame in which nothing changes takes no memory.
#include "engine/scene/tween.h"
#include "tests/allocations.h"
#include "tests/engine/scene/stage.h"

namespace engine {

using Quiet = Stage;

TEST_F(Quiet, FramesTakeNoMemory) {
  struct Busy : Component {
    int updates = 0;
    void Started() override {
      Run(Waiting());
      Every(0.1f, 0.1f, {this, &Busy::Update});
      MoveXTo(GetObject(), 1, 0.3f).Loop(-1, Loop::BackAndForth);
    }
    void FixedUpdate() override { ++updates; }
    void Update() override { updates += int(GetObject().WorldPosition().x); }
    void LateUpdate() override { ++updates; }
    Routine<> Waiting() {
      for (;;) {
        co_await Frames();
        co_await Seconds(0.05f);
        co_await FixedStep();
        co_await EndOfFrame();
      }
    }
  };
  for (int i = 0; i < 20; ++i) Object::Make("busy").Add<Busy>();
  Play(5);
  const int64_t before = allocations;
  Play(20);
  EXPECT_EQ(allocations - before, 0);
}

}  // namespace engine
