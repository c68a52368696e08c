#include "engine/draw/panels.h"

#include <SDL.h>
#include <backends/imgui_impl_opengl3.h>
#include <backends/imgui_impl_sdl.h>
#include <imgui.h>
#include <imgui_internal.h>

#include "engine/device/input.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"

namespace engine {

static bool started = false;

// What a panel uses, the game doesn't see: a click on a panel never reaches the map.
static bool TakeEvent(const SDL_Event& event) {
  ImGui_ImplSDL2_ProcessEvent(&event);
  const ImGuiIO& io = ImGui::GetIO();
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEWHEEL:
    case SDL_FINGERDOWN:
      return io.WantCaptureMouse;
    case SDL_KEYDOWN:
    case SDL_TEXTINPUT:
      return io.WantCaptureKeyboard;
    default:
      return false;
  }
}

static void Start() {
  ImGui::CreateContext();
  ImGui::GetIO().IniFilename = nullptr;
  ImGui::StyleColorsDark();
  ImGui_ImplSDL2_InitForOpenGL(Window::Handle(), Window::Context());
  ImGui_ImplOpenGL3_Init("#version 300 es");
  Input::filter = TakeEvent;
  started = true;
}

void Panels::Draw() {
  if (Renderer::drawPanels.Empty() || !Window::IsOpen()) return;
  if (!started) Start();
  ImGui_ImplOpenGL3_NewFrame();
  ImGui_ImplSDL2_NewFrame();
  ImGui::NewFrame();
  Renderer::drawPanels.Raise();
  ImGui::ErrorCheckEndFrameRecover(nullptr);  // closes what an error left open
  ImGui::Render();
  ImGui_ImplOpenGL3_RenderDrawData(ImGui::GetDrawData());
}

void Panels::Stop() {
  if (!std::exchange(started, false)) return;
  Input::filter = nullptr;
  ImGui_ImplOpenGL3_Shutdown();
  ImGui_ImplSDL2_Shutdown();
  ImGui::DestroyContext();
}

}  // namespace engine
