// A frame in which nothing changes takes no memory.
#include <cstdlib>
#include <new>

#include "engine/scene/tween.h"
#include "tests/engine/scene/stage.h"

static int sTaken = 0;
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
  ++sTaken;
  return std::malloc(size ? size : 1);
}
[[gnu::noinline]] void* operator new(size_t size) {
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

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
    Routine Waiting() {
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
  const int before = sTaken;
  Play(20);
  EXPECT_EQ(sTaken - before, 0);
}

}  // namespace engine
