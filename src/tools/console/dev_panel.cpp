#include "tools/console/dev_panel.h"

#include <imgui.h>

#include "engine/draw/renderer.h"

namespace tools {

void DevPanel::Shown() { engine::Renderer::drawPanels.Add({this, &DevPanel::Draw}); }
void DevPanel::Hidden() { engine::Renderer::drawPanels.Remove({this, &DevPanel::Draw}); }

float DevPanel::Scale() { return std::max(1.0f, std::floor(ImGui::GetIO().DisplaySize.y / 320)); }

void DevPanel::BeginCorner(const char* title, float scale) {
  ImGui::SetNextWindowPos({8, 8}, ImGuiCond_Appearing);
  ImGui::Begin(title, nullptr, ImGuiWindowFlags_AlwaysAutoResize | ImGuiWindowFlags_NoCollapse);
  ImGui::SetWindowFontScale(scale);
}

}  // namespace tools
