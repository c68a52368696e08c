/*
 * Tests Window through real SDL windows without a screen, and the main loop of App. Key events go
 * either straight to Window::Take or through SDL's queue and Input::Pump, depending on whether
 * their time or their order matters. The App tests run the loop until a draw handler calls
 * App::Quit; with App::realTime off, frames have a fixed length and don't wait for the clock.
 */
#include "engine/device/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/device/app.h"
#include "engine/device/input.h"
#include "engine/scene/engine.h"

namespace engine {
namespace {

TEST(Window, DrawsWithoutAScreenAndFollowsItsSize) {
  ASSERT_TRUE(Window::Open({.title = "test", .width = 320, .height = 200, .headless = true}));
  EXPECT_EQ(Window::Size(), Vec2(320, 200));
  EXPECT_EQ(Window::PixelRatio(), 1);
  // The function is looked up at run time, which needs a current context, so the window must be
  // open by now.
  const auto getString = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
  EXPECT_TRUE(std::string_view(getString(0x1F02)).starts_with("OpenGL ES 3")) << getString(0x1F02);

  SDL_SetWindowSize(Window::Handle(), 400, 300);
  // The new size is taken up in the course of a frame.
  Engine::Step(0.03f);
  EXPECT_EQ(Window::Size(), Vec2(400, 300));
  Window::Present();
  Window::Close();
  EXPECT_FALSE(Window::IsOpen());
}

TEST(Window, EachPressOfF11ChangesItThoughAnInputMethodHidesTheRelease) {
  ASSERT_TRUE(Window::Open({.title = "test", .width = 320, .height = 200, .headless = true}));
  const auto isFull = [] { return (SDL_GetWindowFlags(Window::Handle()) & SDL_WINDOW_FULLSCREEN) != 0; };
  const struct {
    uint32_t time;  // milliseconds
    // The repeats at 5600 and 5640 belong to the key held since 5000 and change nothing. The one
    // at 9000 follows 3360 ms of silence, so it counts as a new press whose release was lost. At
    // 9100 no repeat is marked, so it counts although only 100 ms have passed.
    bool repeat, full;
  } presses[] = {{5000, false, true}, {5600, true, true}, {5640, true, true}, {9000, true, false}, {9100, false, true}};
  for (const auto& press : presses) {
    SDL_Event event{.key = {.type = SDL_KEYDOWN, .timestamp = press.time, .repeat = press.repeat}};
    event.key.keysym.scancode = SDL_SCANCODE_F11;
    // Goes past SDL's queue, which would replace the timestamps with the current time.
    Window::Take(event);
    EXPECT_EQ(isFull(), press.full) << press.time;
  }
  Window::Close();
}

// A slow frame finds several keys in the system's queue at once.
TEST(Window, LettersThatFollowATabInTheSameFrameAreNotLost) {
  ASSERT_TRUE(Window::Open({.title = "test", .width = 320, .height = 200, .headless = true}));
  struct : Referable {
  } form;
  std::string typed;
  Input::typed.Add(&form, [&](const std::string& letters) { typed += letters; });
  Input::keyPressed.Add(&form, [&](Key key) {
    // Each key ends the typing and Tab starts it anew, as when the focus moves to the next field.
    // SDL throws away waiting text events when text input stops, and the "s" is still in its queue
    // at that point.
    Input::StopTyping();
    if (key == Key::Tab) Input::StartTyping({});
    if (key == Key::Return) typed += "!";
  });
  Input::StartTyping({});
  const auto hit = [](SDL_Scancode key) {
    for (const uint32_t type : {SDL_KEYDOWN, SDL_KEYUP}) {
      SDL_Event event{.key = {.type = type, .keysym = {.scancode = key}}};
      SDL_PushEvent(&event);
    }
  };
  hit(SDL_SCANCODE_TAB);
  SDL_Event letter{.text = {.type = SDL_TEXTINPUT, .text = "s"}};
  SDL_PushEvent(&letter);
  Input::Pump();
  EXPECT_TRUE(SDL_IsTextInputActive());
  // The enter key of the number pad arrives as Key::Return. It stops the typing and doesn't start
  // it again.
  hit(SDL_SCANCODE_KP_ENTER);
  Input::Pump();
  EXPECT_EQ(typed, "s!");
  EXPECT_FALSE(SDL_IsTextInputActive());
  Window::Close();
}

TEST(App, RunsEvenFramesUntilItIsToldToQuit) {
  Engine::Reset();
  App::realTime = false;
  int frames = 0, quits = 0;
  struct : Referable {
  } owner;
  App::quit.Add(&owner, [&] { ++quits; });
  Engine::draw.Add(&owner, [&] {
    EXPECT_FLOAT_EQ(Time::delta, 1 / 30.f);
    // Quit is called in the middle of the fifth frame; the loop must end without a sixth and
    // announce the end once.
    if (++frames == 5) App::Quit();
  });
  App::Run();
  EXPECT_EQ(frames, 5);
  EXPECT_EQ(quits, 1);
  // The flag is static and would let later tests run without the clock.
  App::realTime = true;
}

TEST(App, GoesOnAtOnceWhenAScriptHandsItOver) {
  Engine::Reset();
  App::realTime = false;
  struct : Referable {
  } owner;
  Engine::draw.Add(&owner, [] {
    if (Time::frame == 3000) App::realTime = true;  // a hundred seconds of game time, in no time at all
    if (Time::frame == 3002) App::Quit();
  });
  const auto start = std::chrono::steady_clock::now();
  App::Run();
  // 3000 frames of 1/30 s put game time a hundred seconds ahead of the clock. If the loop waited
  // for the clock to catch up after the switch, it would far exceed these five seconds.
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

}  // namespace
}  // namespace engine
