#include "engine/device/app.h"

#include <SDL.h>

#include <thread>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/device/input.h"
#include "engine/device/services.h"
#include "engine/device/window.h"
#include "engine/scene/engine.h"

namespace engine {

void App::SetName(const std::string& name) {
  SDL_SetHint(SDL_HINT_APP_NAME, name.c_str());
  // SDL has hints for these two only in its environment.
  for (const char* variable : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"})
    SDL_setenv(variable, name.c_str(), 0);
}

void App::Fail(const std::string& reason) {
  Quit();
  if (std::exchange(mFailed, true)) return;
  Log::Error("{}", reason);
  Device::ShowMessage(reason);
}

bool App::Run() {
  using Clock = std::chrono::steady_clock;
  const auto Seconds = [](Clock::duration d) { return std::chrono::duration<float>(d).count(); };
  Clock::time_point last = Clock::now(), due;
  while (!mQuitting) {
    if (mPaused) {
      SDL_WaitEventTimeout(nullptr, 100);
      Input::Pump();
      last = Clock::now();
      continue;
    }
    if (realTime) {
      // A delay of up to 5 ms is made up for. After a longer one all frames come later, or they would queue up.
      due = std::max(due, last - std::chrono::milliseconds(5)) + Window::FrameTime(frameRate);
      std::this_thread::sleep_until(due);
    }
    const Clock::time_point now = Clock::now();
    Engine::Step(realTime ? Seconds(now - last) : 1.0f / float(frameRate));
    last = now;
    // Drawing takes 2 to 6 ms. Handed over at even distances, frames stay equally long on the display. Those of a
    // script don't wait: `due` has long passed.
    std::this_thread::sleep_until(due + std::chrono::milliseconds(8));
    Window::Present();
  }
  const int failedBefore = Files::failedWrites;
  quit.Raise();
  mFailed |= !Settings::Flush() || Files::failedWrites != failedBefore;
  mQuitting = false;
  return !std::exchange(mFailed, false);
}

void App::Pause() {
  if (std::exchange(mPaused, true)) return;
  Input::ReleaseAll();
  Window::LetScreenSleep(true);
  paused.Raise();
  Settings::Flush();
}

void App::Resume() {
  if (!std::exchange(mPaused, false)) return;
  Window::LetScreenSleep(false);
  resumed.Raise();
}

void App::Take(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
    case SDL_APP_TERMINATING:
      return Quit();
    case SDL_APP_WILLENTERBACKGROUND:
      return Pause();
    case SDL_APP_DIDENTERFOREGROUND:
      return Resume();
    case SDL_AUDIODEVICEREMOVED:
      if (event.adevice.which != 0 && !event.adevice.iscapture) soundLost.Raise();  // 0: one that nobody has opened
      return;
    case SDL_WINDOWEVENT:
      break;
    default:
      return;
  }
  switch (event.window.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
      return Pause();
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
      return Resume();
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return focused.Raise(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      Input::ReleaseAll();
      return focused.Raise(false);
  }
}

}  // namespace engine
