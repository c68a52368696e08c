// The window of AiTestManager.

#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "engine/base/strings.h"
#include "tools/playground/ai_test_manager.h"
#include "tools/playground/ai_test_map.h"
#include "tools/playground/boid_config_modifier.h"
#include "tools/playground/panel_rows.h"

namespace tools {
namespace {

constexpr float PlaygroundWindowWidth = 310, PlaygroundMargin = 8;
constexpr const char* FrameHelp = "Right drag: pan\nWheel: zoom\nSpace: pause";

void DrawHelpLines(std::string_view lines) {
  constexpr float SecondColumn = 116;
  for (const std::string_view line : engine::Split(lines, "\n")) {
    const size_t colon = line.find(": ");
    if (colon == line.npos) continue;
    ImGui::TextColored(ImGui::GetStyleColorVec4(ImGuiCol_CheckMark), "%s", std::string(line.substr(0, colon)).c_str());
    ImGui::SameLine(SecondColumn);
    ImGui::TextWrapped("%s", std::string(line.substr(colon + 2)).c_str());
  }
}

}  // namespace

void AiTestManager::DrawPanel() {
  const float tallest = ImGui::GetIO().DisplaySize.y - 2 * PlaygroundMargin;
  ImGui::SetNextWindowPos({PlaygroundMargin, PlaygroundMargin}, ImGuiCond_Once);
  ImGui::SetNextWindowSizeConstraints({PlaygroundWindowWidth, 0}, {PlaygroundWindowWidth, tallest});
  // The mode is asked also while the window is folded: it draws on the map too.
  ImGui::Begin("Playground", nullptr, ImGuiWindowFlags_AlwaysAutoResize);
  ImGui::PushItemWidth(170);
  DrawControls();
  DrawSettings();
  if (mode && IsInit) {
    ImGui::Separator();
    Tell(&AiTestMode::DrawGUI);
  }
  if (ImGui::CollapsingHeader("Mouse and keys", ImGuiTreeNodeFlags_DefaultOpen)) {
    if (mode) DrawHelpLines(mode->Help());
    DrawHelpLines(FrameHelp);
  }
  ImGui::PopItemWidth();
  ImGui::End();

  if (mIsPaused) DrawPauseBox();
  if (IsInit && visMap->showDebugInfo) visMap->DrawDebugInfo();
}

void AiTestManager::DrawControls() {
  EnumList("Mode", modeKind);
  if (ImGui::Button("ChangeMode", {112, 0})) {
    After(0, {this, [this] {
                ChangeTestMode(modeKind);
                Restart();
              }});
  }
  ImGui::SameLine();
  if (ImGui::Button("Restart", {112, 0})) RestartSoon();
  ImGui::SameLine();
  if (MarkedButton(speedX == 1 ? "4X" : "1X", speedX != 1, -1)) speedX = speedX == 1 ? 4 : 1;

  if (IsInit) {
    ImGui::TextDisabled("step %d   %d groups   %d units", PassCount, battle::BattleGroupManager::GroupCount(),
                        battle::BattleObjectManager::UnitCount(battle::ETeamSide::All));
  }
  if (mLastError.empty()) return;
  ImGui::PushStyleColor(ImGuiCol_Text, ErrorInk);
  ImGui::TextWrapped("%s", mLastError.c_str());
  ImGui::PopStyleColor();
}

void AiTestManager::DrawSettings() {
  if (!ImGui::CollapsingHeader("Scene")) return;
  if (TextField("Map file", TestMapFile)) MapText.clear();
  TextField("Player file", PlayerDataFile);
  ImGui::TextDisabled("Both are read at a restart.");
  if (!IsInit) return;
  if (bool shown = visMap->showGrid; ImGui::Checkbox("Grid", &shown)) visMap->ShowGrid(shown);
  ImGui::SameLine();
  ImGui::Checkbox("Readout", &visMap->showDebugInfo);
  GizmoRows();
  if (ImGui::CollapsingHeader("Steering")) Get<BoidConfigModifier>()->Draw();
}

void AiTestManager::DrawPauseBox() {
  ImGui::SetNextWindowPos({ImGui::GetIO().DisplaySize.x / 2, 64}, ImGuiCond_Always, {0.5f, 0});
  ImGui::Begin("pause", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_AlwaysAutoResize);
  ImGui::TextUnformatted("Paused\n Press space to continue");
  if (ImGui::Button("Step One", {-1, 0})) StepOne();
  ImGui::End();
}

}  // namespace tools
