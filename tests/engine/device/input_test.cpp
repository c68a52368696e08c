/*
 * Feeds Input in two ways, through its own queue with Input::Send and through the SDL queue, and
 * compares what the handlers hear. Events wait until Pump or a frame of the engine delivers them,
 * so the order inside one batch is part of what is tested. Input is static: touches left down
 * would reach the next test, which is why several tests end with ReleaseAll.
 */
#include "engine/device/input.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/device/app.h"
#include "engine/device/window.h"
#include "engine/scene/engine.h"

namespace engine {
namespace {

using Kind = InputEvent::Kind;

// Writes down the touches that arrive: "+" press, "~" move, "-" release, each with the touch's number and how many are
// down.
struct Heard : Referable {
  Heard() {
    const auto write = [this](char what) {
      // The sign is captured by value because the handler outlives the call of write. The count is
      // read while the handler runs, so it shows what Input holds at that very moment.
      return [=, this](const Touch& t) { text += fmt::format("{}{}/{} ", what, t.id, Input::Touches().size()); };
    };
    Input::pressed.Add({this, write('+')});
    Input::moved.Add({this, write('~')});
    Input::released.Add({this, write('-')});
  }
  std::string text;
};

// The whole batch is queued before one Pump, as if it had arrived within a single frame.
void Send(std::initializer_list<InputEvent> events) {
  for (const InputEvent& event : events) Input::Send(event);
  Input::Pump();
}

TEST(Input, CountsAReleasedTouchUntilItsHandlersRan) {
  Heard heard;
  Send({{.kind = Kind::Press, .touch = 0, .position = {10, 20}},
        {.kind = Kind::Press, .touch = 1},
        {.kind = Kind::Press, .touch = 1},  // is down already
        {.kind = Kind::Move, .touch = 0, .position = {13, 24}},
        {.kind = Kind::Move, .touch = 5},  // is not down
        {.kind = Kind::Release, .touch = 0, .position = {13, 24}},
        {.kind = Kind::Release, .touch = 0},
        {.kind = Kind::Press, .touch = Touch::Controller}});
  // The second press of 1, the move of 5 and the second release of 0 leave no trace. "-0/2" shows
  // touch 0 still counted during its own release; it is gone when the controller comes down, so
  // that makes two again.
  EXPECT_EQ(heard.text, "+0/1 +1/2 ~0/2 -0/2 +-100/2 ");
  EXPECT_EQ(Input::Touches()[0].id, 1);  // in the order they came down
  Input::ReleaseAll();
  // The latest touch is released first, and each is still counted while its handler runs.
  EXPECT_EQ(heard.text, "+0/1 +1/2 ~0/2 -0/2 +-100/2 --100/2 -1/1 ");
  EXPECT_TRUE(Input::Touches().empty());
}

TEST(Input, TellsOfAMovementOnceAFrameAndBeforeWhatFollowsIt) {
  Heard heard;
  Send({{.kind = Kind::Press, .touch = 0},
        {.kind = Kind::Press, .touch = 1},
        {.kind = Kind::Move, .touch = 0, .position = {1, 0}},
        {.kind = Kind::Move, .touch = 1, .position = {5, 5}},
        {.kind = Kind::Move, .touch = 0, .position = {2, 0}},
        {.kind = Kind::Press, .touch = 2},
        {.kind = Kind::Move, .touch = 0, .position = {3, 0}},
        {.kind = Kind::Move, .touch = 0, .position = {4, 0}}});
  // The moves of touch 0 to 1 and 2 become one "~0/2". They are told before the press of touch 2,
  // so its handler finds the others in their current places. The moves to 3 and 4 follow as one
  // "~0/3".
  EXPECT_EQ(heard.text, "+0/1 +1/2 ~0/2 ~1/2 +2/3 ~0/3 ");
  Input::ReleaseAll();
}

TEST(Input, SumsUpADragUntilItsReaderResetsIt) {
  Send({{.kind = Kind::Press}, {.kind = Kind::Hover, .position = {3, 4}}, {.kind = Kind::Hover, .position = {5, 4}}});
  // The press is at (0, 0), so the steps (3, 4) and (2, 0) add up to (5, 4). Once the reader has
  // cleared the sum, the hover from (5, 4) to (5, 1) leaves (0, -3).
  EXPECT_EQ(Input::Find(Touch::MouseLeft)->delta, Vec2(5, 4));
  Input::Find(Touch::MouseLeft)->delta = {};
  Send({{.kind = Kind::Hover, .position = {5, 1}}});
  EXPECT_EQ(Input::Find(Touch::MouseLeft)->delta, Vec2(0, -3));
  Input::ReleaseAll();
  EXPECT_EQ(Input::Find(Touch::MouseLeft), nullptr);
}

TEST(Input, FramesAndFixedStepsEachSeeEveryEdgeOnce) {
  Engine::Reset();
  int taps = 0, byFrame = 0, byStep = 0;
  struct : Referable {
  } owner;
  // Both readers ask for the same key but count separately: an edge must wait through frames
  // without a fixed step, and must not count again in a frame with several.
  Engine::fixedStep.Add(&owner, [&] { byStep += Input::WentDown(Key::MouseLeft, Input::By::FixedStep); });
  Engine::layout.Add(&owner, [&] { byFrame += Input::WentDown(Key::MouseLeft); });
  for (float fps : {60.f, 30.f, 10.f})  // so that there are fewer fixed steps than frames, about as many, and more
    for (int frame = 0; frame < 60; ++frame) {
      // Each rate gives 15 taps in its 60 frames, 45 in all.
      if (frame % 4 == 0) {
        Input::Tap({1, 1});
        ++taps;
      }
      Engine::Step(1 / fps);
    }
  EXPECT_EQ(byFrame, taps);
  EXPECT_EQ(byStep, taps);
}

// The events come from the system's queue, through a real window that is not on a screen.
TEST(Input, TurnsSystemEventsIntoTouchesWithTheOriginBelow) {
  ASSERT_TRUE(Window::Open({.title = "test", .width = 400, .height = 300, .headless = true}));
  // Handles what opening the window has queued before the listening starts.
  Input::Pump();
  Heard heard;
  const auto finger = [](uint32_t type, SDL_FingerID id, float x, float y) {
    SDL_Event event{.type = type};
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    SDL_PushEvent(&event);
  };
  // SDL's finger ids are mapped to the smallest free touch numbers: 7001 becomes 0 and 7002
  // becomes 1.
  finger(SDL_FINGERDOWN, 7001, 0.5f, 0.1f);
  finger(SDL_FINGERDOWN, 7002, 0, 0);
  finger(SDL_FINGERUP, 7001, 0.5f, 0.1f);
  finger(SDL_FINGERDOWN, 7003, 0.25f, 1);  // takes the touch number that is free again
  Input::Pump();
  EXPECT_EQ(heard.text, "+0/1 +1/2 -0/2 +0/2 ");
  // SDL gives shares of the window, counted from the top: 0.25 of 400 is 100, and 1 is the lower
  // edge, which is 0 here.
  EXPECT_EQ(Input::Find(0)->position, Vec2(100, 0));

  SDL_Event key{.type = SDL_KEYDOWN};
  key.key.keysym.scancode = SDL_SCANCODE_RSHIFT;
  SDL_PushEvent(&key);
  // The filter is consulted during Pump, so it also applies to the key pushed before it was set.
  // It returns false for that one, and Shift still arrives.
  Input::filter = [](const SDL_Event& event) { return event.type == SDL_MOUSEWHEEL; };
  SDL_Event wheel{.type = SDL_MOUSEWHEEL};
  SDL_PushEvent(&wheel);
  Input::wheel.Add([](float) { FAIL() << "the filter kept it"; });
  Input::Pump();
  Input::filter = nullptr;
  Input::wheel.Clear();
  EXPECT_TRUE(Input::Held(Key::Shift));

  int pauses = 0;
  App::paused.Add(Unowned([&] { ++pauses; }));
  SDL_Event minimised{.type = SDL_WINDOWEVENT};
  minimised.window.event = SDL_WINDOWEVENT_MINIMIZED;
  SDL_PushEvent(&minimised);
  // The second event finds the program paused already and must not tell the handlers again.
  SDL_PushEvent(&minimised);
  Input::Pump();
  App::paused.Clear();
  App::Resume();
  EXPECT_EQ(pauses, 1);
  // Fingers 7002 and 7003 and the Shift key were never released by an event; the pause lets go of
  // them.
  EXPECT_TRUE(Input::Touches().empty());
  EXPECT_FALSE(Input::Held(Key::Shift));
  Window::Close();
}

}  // namespace
}  // namespace engine
