// The one window with its OpenGL ES 3 context. Screen points count from the bottom left; a point is one or more
// pixels. Without a window (tests of logic) the size is that of the options, and nothing else works.
#pragma once
#include <chrono>
#include <string>

#include "engine/base/event.h"
#include "engine/base/maths.h"

union SDL_Event;
struct SDL_Window;

namespace engine {

struct WindowOptions {
  std::string title;
  int width = 1136, height = 640;  // screen points
  bool headless = false;           // draws in memory, by software where there is no graphics card
  bool fullScreen = false;
};

struct Window {
  // False when there is no display or no OpenGL ES 3; the reason is in the log.
  static bool Open(const WindowOptions& options);
  static void Close();
  static bool IsOpen() { return Handle() != nullptr; }

  static Vec2 Size();  // screen points
  static void Resize(int width, int height);
  static float PixelRatio();  // pixels in a point

  static void LetScreenSleep(bool allowed);  // not at first, as a player may watch for long without a touch

  // Shows what was drawn.
  static void Present();
  // The time from one frame to the next: as many refreshes of the display as come nearest to the wanted rate, and a
  // little longer, so that no frames queue up.
  static std::chrono::nanoseconds FrameTime(int frameRate);

  static SDL_Window* Handle();  // for libraries that need it; null without a window
  static void* Context();       // the SDL_GLContext
  static void Take(const SDL_Event& event);
};

}  // namespace engine
