#include "engine/device/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/device/app.h"
#include "engine/scene/engine.h"

namespace engine {
namespace {

TEST(Window, DrawsWithoutAScreenAndFollowsItsSize) {
  ASSERT_TRUE(Window::Open({.title = "test", .width = 320, .height = 200, .headless = true}));
  EXPECT_EQ(Window::Size(), Vec2(320, 200));
  EXPECT_EQ(Window::PixelRatio(), 1);
  const auto getString = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
  EXPECT_TRUE(std::string_view(getString(0x1F02)).starts_with("OpenGL ES 3")) << getString(0x1F02);

  SDL_SetWindowSize(Window::Handle(), 400, 300);
  Engine::Step(0.03f);
  EXPECT_EQ(Window::Size(), Vec2(400, 300));
  Window::Present();
  Window::Close();
  EXPECT_FALSE(Window::IsOpen());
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
    if (++frames == 5) App::Quit();
  });
  App::Run();
  EXPECT_EQ(frames, 5);
  EXPECT_EQ(quits, 1);
  App::realTime = true;
}

}  // namespace
}  // namespace engine
