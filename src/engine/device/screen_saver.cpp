// SDL keeps the screen awake, but cannot take that back on an X server without a D-Bus session: there the server itself
// must be told. room.cmake keeps this file apart, because the headers of X define words such as None.
#include "engine/device/window.h"

#include <SDL.h>
#include <SDL_syswm.h>

namespace engine {

void Window::LetScreenSleep(bool allowed) {
  allowed ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
#ifdef SDL_VIDEO_DRIVER_X11
  SDL_SysWMinfo system;
  SDL_VERSION(&system.version);
  if (!allowed || !Handle() || !SDL_GetWindowWMInfo(Handle(), &system) || system.subsystem != SDL_SYSWM_X11) return;
  static void* const library = SDL_LoadObject("libXss.so.1");  // SDL has loaded it too
  if (!library) return;
  using Suspend = void (*)(Display*, Bool);
  if (const auto suspend = reinterpret_cast<Suspend>(SDL_LoadFunction(library, "XScreenSaverSuspend")))
    suspend(system.info.x11.display, False);
#endif
}

}  // namespace engine
