#include "engine/draw/panels.h"

#include <SDL.h>
#include <backends/imgui_impl_opengl3.h>
#if __has_include(<backends/imgui_impl_sdl2.h>)
#include <backends/imgui_impl_sdl2.h>
#else
#include <backends/imgui_impl_sdl.h>  // its name on Debian 12
#endif
#include <imgui.h>
#include <imgui_internal.h>

#include <map>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/device/input.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/scene/engine.h"

namespace engine {

Panels::Hand Panels::hand;

static bool hasBackends = false;  // which need the window
static bool lacksOpenGl = false;  // without which nobody sees the panels
static bool isLaidOut = false;    // in this frame

// Returns true for an event that a panel uses. The game doesn't see it then: a click on a panel never reaches the map.
static bool TakeEvent(const SDL_Event& event) {
  // While no panel is shown, ImGui hears only of releases: what is typed meanwhile would pile up and land in the next
  // panel.
  if (isLaidOut || event.type == SDL_KEYUP) ImGui_ImplSDL2_ProcessEvent(&event);
  if (!isLaidOut) return false;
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

static void StylePanels() {
  ImGui::StyleColorsDark();
  ImGuiStyle& style = ImGui::GetStyle();
  style.WindowRounding = style.PopupRounding = 5;
  style.FrameRounding = style.GrabRounding = 3;
  style.WindowBorderSize = 0;
  style.ItemSpacing = {6, 4};
  const auto paint = [&](std::initializer_list<ImGuiCol> parts, ImU32 rgba) {
    for (const ImGuiCol part : parts)
      style.Colors[part] = ImColor(int(rgba >> 24), int(rgba >> 16 & 255), int(rgba >> 8 & 255), int(rgba & 255));
  };
  paint({ImGuiCol_WindowBg, ImGuiCol_PopupBg}, 0x171C26F0);
  paint({ImGuiCol_TitleBg, ImGuiCol_TitleBgActive, ImGuiCol_TitleBgCollapsed}, 0x27344AFF);
  paint({ImGuiCol_FrameBg}, 0x2A3242FF);
  paint({ImGuiCol_Button, ImGuiCol_Header}, 0x35496BFF);
  paint({ImGuiCol_CheckMark}, 0xF2B544FF);
  paint({ImGuiCol_SliderGrab}, 0x4A6594FF);
  paint({ImGuiCol_TextDisabled}, 0x94A0B4FF);
}

static void StartPanels() {
  if (!ImGui::GetCurrentContext()) {
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    io.Fonts->Build();
    // Before version 1.87 the backend names the keys when it starts, so without a window nobody does.
    if (IMGUI_VERSION_NUM < 18700) io.KeyMap[ImGuiKey_Enter] = SDL_SCANCODE_RETURN;
    StylePanels();
  }
  if (hasBackends || lacksOpenGl || !Window::IsOpen()) return;
  lacksOpenGl = !ImGui_ImplOpenGL3_Init("#version 300 es");
  if (lacksOpenGl) return Log::Error("There are no developer panels: Dear ImGui needs libGL.so.1");
  ImGui_ImplSDL2_InitForOpenGL(Window::Handle(), Window::Context());
  Input::filter = TakeEvent;
  hasBackends = true;
}

// A script's key takes the way of a real one, which every version of ImGui understands, also without a window.
static void TellOfKey(int key, bool isDown) {
  const auto place = SDL_Scancode(key);
  const bool holdsControl = isDown && key == int(Key::Control);
  SDL_Event event{.type = Uint32(isDown ? SDL_KEYDOWN : SDL_KEYUP)};
  event.key.keysym = {.scancode = place,
                      .sym = SDL_GetKeyFromName(SDL_GetScancodeName(place)),
                      .mod = Uint16(holdsControl ? KMOD_CTRL : KMOD_NONE)};
  ImGui_ImplSDL2_ProcessEvent(&event);
  ImGui::GetIO().KeyCtrl = holdsControl;  // before 1.87 it is not read from the event
}

static void ApplyHand(ImGuiIO& io) {
  static Panels::Hand before;
  Panels::Hand& hand = Panels::hand;
  if (hand.pointer || before.pointer) {
    io.MousePos = hand.pointer ? ImVec2(hand.pointer->x, hand.pointer->y) : ImVec2(-FLT_MAX, -FLT_MAX);
    io.MouseDown[0] = hand.isPressing;
  }
  if (hand.key != before.key) {
    if (before.key) TellOfKey(before.key, false);
    if (hand.key) TellOfKey(hand.key, true);
  }
  io.MouseWheel += std::exchange(hand.wheel, 0);
  io.AddInputCharactersUTF8(std::exchange(hand.typed, {}).c_str());
  before = hand;
}

static void LayOutPanels() {
  isLaidOut = !Renderer::drawPanels.Empty();
  if (!isLaidOut) return;
  StartPanels();
  ImGuiIO& io = ImGui::GetIO();
  io.DisplaySize = {Window::Size().x, Window::Size().y};
  if (hasBackends) {
    ImGui_ImplOpenGL3_NewFrame();
    // This tells where the real mouse is, which would win over the pointer of a script.
    if (!Panels::hand.pointer) ImGui_ImplSDL2_NewFrame();
  }
  io.DeltaTime = std::max(Time::realDelta, 1e-4f);
  ApplyHand(io);
  ImGui::NewFrame();
  Renderer::drawPanels.Raise();
  ImGui::ErrorCheckEndFrameRecover(nullptr);  // closes what an error left open
  ImGui::Render();
  if (hasBackends && io.WantTextInput && !SDL_IsTextInputActive()) SDL_StartTextInput();
}

// Registered at the program's start, so that panels are laid out before the renderer's own listener, which comes when
// the window opens.
[[maybe_unused]] static const bool panelsAreLaidOut = [] {
  Engine::draw.Add(&LayOutPanels);
  return true;
}();

void Panels::Draw() {
  if (isLaidOut && hasBackends) ImGui_ImplOpenGL3_RenderDrawData(ImGui::GetDrawData());
}

void Panels::Stop() {
  isLaidOut = false;
  if (std::exchange(hasBackends, false)) {
    Input::filter = nullptr;
    ImGui_ImplOpenGL3_Shutdown();
    ImGui_ImplSDL2_Shutdown();
  }
  if (ImGui::GetCurrentContext()) ImGui::DestroyContext();
}

bool Panels::IsTyping() { return isLaidOut && ImGui::GetIO().WantTextInput; }

// Dear ImGui keeps no list of its controls, so the texts are read back from the picture: a letter is four corners,
// the first of which points at its glyph in the font's texture. Spaces are not drawn, and show as gaps.
static std::vector<Panels::Text> TextsOnPanels() {
  const ImFont& font = *ImGui::GetIO().Fonts->Fonts[0];
  std::map<std::pair<float, float>, const ImFontGlyph*> glyphs;
  for (const ImFontGlyph& glyph : font.Glyphs)
    if (glyph.Visible && glyph.Codepoint < 128) glyphs[{glyph.U0, glyph.V0}] = &glyph;

  std::vector<Panels::Text> texts;
  const ImDrawData& data = *ImGui::GetDrawData();
  for (int list = 0; list < data.CmdListsCount; ++list) {
    for (const ImDrawVert& corner : data.CmdLists[list]->VtxBuffer) {
      const auto found = glyphs.find({corner.uv.x, corner.uv.y});
      if (found == glyphs.end()) continue;
      const ImFontGlyph& glyph = *found->second;
      // Windows may enlarge their font by a whole factor. The next corner is the upper right one.
      const float scale = std::max(1.0f, std::round(((&corner)[1].pos.x - corner.pos.x) / (glyph.X1 - glyph.X0)));
      const Vec2 pen = Vec2(corner.pos.x, corner.pos.y) + Vec2(-glyph.X0, font.FontSize / 2 - glyph.Y0) * scale;
      const Vec2 gap = texts.empty() ? Vec2(-1) : pen - texts.back().right;
      const float spaces = gap.x / (font.GetCharAdvance(' ') * scale);
      if (std::abs(gap.y) < 0.01f && spaces > -0.01f && spaces < 4 && std::abs(spaces - std::round(spaces)) < 0.01f)
        texts.back().text.append(size_t(std::lround(spaces)), ' ');
      else
        texts.push_back({.left = pen});
      texts.back().text += char(glyph.Codepoint);
      texts.back().right = pen + Vec2(glyph.AdvanceX * scale, 0);
    }
  }
  return texts;
}

std::optional<Panels::Text> Panels::Find(std::string_view text) {
  if (!isLaidOut) return {};
  std::optional<Text> equal, holding;
  for (const Text& seen : TextsOnPanels()) {
    if (seen.text == text) equal = seen;
    if (seen.text.find(text) != std::string::npos) holding = seen;
  }
  return equal ? equal : holding;
}

}  // namespace engine
