// The effect editor's panels: the list of effects at the left, the controls at the right.
#include <imgui.h>

#include "battlefield/effects/effects_manager.h"
#include "engine/base/strings.h"
#include "tools/effect_editor/effect_editor_manager.h"
#include "tools/playground/panel_rows.h"

namespace tools {

// The gap between the panels and the screen's edges. The list loses it above and below: a screen
// 720 high leaves 704.
static constexpr float PanelMargin = 8;
static constexpr ImGuiWindowFlags PlainPanel =
    ImGuiWindowFlags_NoTitleBar | ImGuiWindowFlags_NoResize | ImGuiWindowFlags_NoMove;

void EffectEditorManager::DrawPanel() {
  const ImVec2 screen = ImGui::GetIO().DisplaySize;
  ImGui::SetNextWindowPos({PanelMargin, PanelMargin});
  // When hidden, the window shrinks to its checkbox, by which the panels can be brought back.
  ImGui::SetNextWindowSize(mIsDrawGUI ? ImVec2(230, screen.y - 2 * PanelMargin) : ImVec2(0, 0));
  ImGui::Begin("Effects", nullptr, PlainPanel);
  ImGui::Checkbox("DrawGUI", &mIsDrawGUI);
  if (mIsDrawGUI) DrawList();
  ImGui::End();
  if (!mIsDrawGUI) return;

  // The pivot {1, 0} places the window by its top right corner, which keeps it at the right edge
  // at any screen width.
  ImGui::SetNextWindowPos({screen.x - PanelMargin, PanelMargin}, ImGuiCond_Always, {1, 0});
  ImGui::SetNextWindowSize({300, 0});
  ImGui::Begin("Effect", nullptr, PlainPanel);
  DrawControls();
  ImGui::End();
}

void EffectEditorManager::DrawList() {
  TextField("Find", mFilter, -ImGui::CalcTextSize("Find ").x);
  const std::string wanted = engine::LowerCase(mFilter);
  ImGui::BeginChild("rows");
  for (int index = 0; index < std::ssize(effectsRidList); ++index) {
    const int rid = effectsRidList[index];
    const std::string name(data::EffectsCsvData::Name(rid));
    // Searches the id and the lower-case name as one text, so "100" and "FIRE" both find "1001
    // fire". An empty filter finds every row.
    if (fmt::format("{} {}", rid, engine::LowerCase(name)).find(wanted) == std::string::npos) continue;
    ImGui::PushID(rid);
    ImGui::TextDisabled("%d", rid);
    ImGui::SameLine();
    if (ImGui::Selectable(name.c_str(), index == selIndex)) {
      // Marking the row as listed keeps the list from jumping under the mouse.
      selIndex = mListedIndex = index;
      PlayAt(lastClickPos);
    }
    // Scrolls once after the selection was changed elsewhere, as by the arrows. If the filter
    // hides the selected row, mListedIndex stays behind and the scroll happens when the row is
    // drawn again.
    if (index == selIndex && std::exchange(mListedIndex, index) != index) ImGui::SetScrollHereY();
    ImGui::PopID();
  }
  ImGui::EndChild();
}

void EffectEditorManager::DrawControls() {
  constexpr float Arrow = 34, Slider = 140;
  const float gap = ImGui::GetStyle().ItemSpacing.x;
  if (ImGui::Button("<", {Arrow, Arrow})) SelectNext(-1);
  ImGui::SameLine();
  // Serves as a label, so its result is ignored. The negative width leaves room at the right for
  // the gap and the next arrow.
  ImGui::Button(fmt::format("{}##name", data::EffectsCsvData::Name(SelectedRid())).c_str(), {-Arrow - gap, Arrow});
  ImGui::SameLine();
  if (ImGui::Button(">", {Arrow, Arrow})) SelectNext(1);

  const auto slider = [&](const char* label, float& value, float min, float max) {
    ImGui::SetNextItemWidth(Slider);
    // AlwaysClamp also holds typed values within the range, so the auto play rate can not be set
    // to 0 here.
    ImGui::SliderFloat(label, &value, min, max, "%.2f", ImGuiSliderFlags_AlwaysClamp);
  };
  ImGui::Checkbox("Auto Play", &autoPlay);
  slider("Auto Play Rate", autoPlayRate, 0.1f, 20);
  ImGui::Dummy({0, 10});
  ChoiceRow(dragPlayKind, {"Drag by distance", "Drag by time"});
  slider("Drag Play Distance", dragPlayDistance, 1, 40);
  slider("Play Speed", timeScale, SlowestSpeed, FastestSpeed);

  Heading("Record");
  ImGui::TextUnformatted(EffectInfoOf(SelectedRid()).c_str());
  Heading(fmt::format("{} playing", battlefield::EffectsManager::Instance().ActiveCount()).c_str());
  const ImVec2 third = {ShareOfRow(3), 28};
  if (ImGui::Button("Test", third)) TestAll();
  ImGui::SameLine();
  if (ImGui::Button("Clear", third)) battlefield::EffectsManager::Instance().ClearAll();
  ImGui::SameLine();
  if (ImGui::Button(mIsPause ? "Unpause" : "Pause", third)) SetPause(!mIsPause);
  ImGui::Spacing();
  ImGui::TextDisabled("click: play    right drag: play along\ndrag: pan      wheel: zoom\nSpace: pause");
}

}  // namespace tools
