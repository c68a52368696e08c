#include "engine/device/window.h"

#include <SDL.h>
#include <SDL_image.h>

#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/device/input.h"
#include "engine/device/services.h"

#ifdef SANITIZE
#include <sanitizer/lsan_interface.h>
using DriverMemory = __lsan::ScopedDisabler;
#else
struct DriverMemory {
  DriverMemory() {}
};
#endif

namespace engine {

static SDL_Window* window;
static SDL_GLContext context;
static Vec2 size{1136, 640};

SDL_Window* Window::Handle() { return window; }
void* Window::Context() { return context; }
Vec2 Window::Size() { return size; }

// Whether there is room for the window and its title bar beside the system's own bars.
static bool FitsScreen(const WindowOptions& options) {
  constexpr int TitleBar = 40;
  SDL_Rect room;
  if (options.headless || SDL_GetDisplayUsableBounds(0, &room) != 0) return true;
  return options.width <= room.w && options.height + TitleBar <= room.h;
}

static bool OpenWindow(const WindowOptions& options) {
  const DriverMemory keeps;  // the driver never frees some memory that it allocates here: hidden from the leak check
  if (options.headless) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  // The touch table tells mouse and fingers apart by itself.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_AUTO_CAPTURE, "0");  // on X11 a click would hide when a finger is lifted
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  // Without a display SDL falls back to drawing in memory, where nobody would see the game.
  if (!options.headless && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
    SDL_SetError("there is no display (--headless plays without one)");
    return false;
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (options.fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) |
                         (FitsScreen(options) ? 0 : SDL_WINDOW_MAXIMIZED);
  // Smooth edges where the device has them.
  for (const int samples : {4, 0}) {
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                              options.height, flags);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (context) return true;
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
  }
  return false;
}

// What lay under a finger lies elsewhere afterwards.
static void SetSize(int width, int height) {
  if (const Vec2 now(width, height); std::exchange(size, now) != now) Input::CutOffTouches();
}

static void Measure() {
  int width, height;
  SDL_GetWindowSize(window, &width, &height);
  SetSize(width, height);
}

// Sets the picture for the title bar and the task bar.
static void SetIcon() {
  const auto file = Resources::Find("Textures/WindowIcon", Resources::Kind::Picture);
  SDL_Surface* icon = file ? IMG_Load(file->c_str()) : nullptr;
  if (!icon) return;
  SDL_SetWindowIcon(window, icon);
  SDL_FreeSurface(icon);
}

static void ToggleFullScreen() {
  const bool full = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
  SDL_SetWindowFullscreen(window, full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

bool Window::Open(const WindowOptions& options) {
  size = {options.width, options.height};
  if (!OpenWindow(options)) {
    const std::string reason = fmt::format("No window with OpenGL ES 3: {}", SDL_GetError());
    Close();
    Log::Error("{}", reason);
    Device::ShowMessage(reason);
    return false;
  }
  if (!options.headless) {
    SDL_GL_SetSwapInterval(1);
    SDL_SetWindowMinimumSize(window, 480, 320);  // below that, letters cannot be read
    SetIcon();
  }
  SDL_StopTextInput();  // on by default, and input methods then swallow keys
  Measure();
  return true;
}

void Window::Close() {
  if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
  if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Resize(int width, int height) {
  if (window) return SDL_SetWindowSize(window, width, height);  // an event tells when it is done
  SetSize(width, height);
}

float Window::PixelRatio() {
  if (!window) return 1;
  int pixels;
  SDL_GL_GetDrawableSize(window, &pixels, nullptr);
  return float(pixels) / size.x;
}

void Window::Present() {
  if (window) SDL_GL_SwapWindow(window);
}

std::chrono::nanoseconds Window::FrameTime(int frameRate) {
  SDL_DisplayMode mode{};
  if (window) SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode);
  const int rate = mode.refresh_rate < 24 ? frameRate : mode.refresh_rate;  // not known, or untrue
  const int refreshes = (rate + frameRate / 2 - 1) / frameRate;             // rounds a half down
  return std::chrono::nanoseconds(1'002'000'000) * refreshes / rate;
}

// Whether this is a new press of the key, and no repeat of one that is held. An input method may keep the release of a
// key to itself; SDL then calls the next press a repeat, too. But those come less than a second apart.
static bool IsNewPress(const SDL_KeyboardEvent& key) {
  constexpr uint32_t Apart = 1000;  // milliseconds
  static uint32_t last = 0;
  const uint32_t before = std::exchange(last, key.timestamp);
  return !key.repeat || key.timestamp - before > Apart;
}

void Window::Take(const SDL_Event& event) {
  if (!window) return;
  if (event.type == SDL_KEYDOWN && event.key.keysym.scancode == SDL_SCANCODE_F11 && IsNewPress(event.key))
    return ToggleFullScreen();
  if (event.type != SDL_WINDOWEVENT || event.window.event != SDL_WINDOWEVENT_SIZE_CHANGED) return;
  Measure();
}

}  // namespace engine
