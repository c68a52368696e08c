// What the map editor draws over the field: the player's cells, the groups' boxes and names, and their values.
#include <imgui.h>

#include <algorithm>
#include <array>

#include "battle/groups/battle_group.h"
#include "battle/map/map_settings.h"
#include "battle/run/battle_run.h"
#include "battle/setup/map_data.h"
#include "engine/device/input.h"
#include "tools/map_editor/ai_test_map_editor_mode.h"
#include "tools/map_editor/troop_facts.h"
#include "tools/playground/panel_rows.h"

namespace tools {
namespace {

using core::FVector2;

constexpr ImU32 OpenCellInk = IM_COL32(90, 190, 255, 255);
constexpr ImU32 ClosedCellInk = IM_COL32(30, 36, 44, 90);
constexpr ImU32 SelectedInk = IM_COL32(255, 214, 80, 255);
constexpr ImU32 GroupInk = IM_COL32(255, 110, 90, 255);

using Corners = std::array<FVector2, 4>;

Corners CornersOf(FVector2 middle, FVector2 half) {
  const FVector2 other = {half.X, -half.Y};
  return {middle - half, middle - other, middle + half, middle + other};
}

// The editor's groups all face along X.
Corners CornersOf(const battle::BattleGroup& group) {
  const core::Box2D& box = group.SelectedColliderRange;
  return CornersOf(box.Center, FVector2{box.Width, box.Height} / 2);
}

struct PanelBox {
  float left = INFINITY, top = INFINITY, right = -INFINITY;
};

PanelBox BoxOnPanels(const battle::BattleGroup& group) {
  PanelBox box;
  for (const FVector2 corner : CornersOf(group)) {
    const ImVec2 point = OnPanels(corner);
    box = {std::min(box.left, point.x), std::min(box.top, point.y), std::max(box.right, point.x)};
  }
  return box;
}

// Closed cells are seen only while they can be opened.
void DrawPlayerCells(bool areEdited) {
  constexpr int Reach = battle::MapSettings::PrepareGridLen / 2;
  const core::FInt half = Reach - core::FInt(0.4f);
  for (const auto& cell : battle::BattleRun::Data().battlePrepareGrid.Cells) {
    if (cell.disabled && !areEdited) continue;
    const FVector2 middle = cell.range.CenterPosition();
    const ImU32 ink = cell.disabled ? ClosedCellInk : OpenCellInk;
    MarkPolygon(CornersOf(middle, {half, half}), ink);
    if (areEdited)
      DrawPlate(OnPanels(middle), {0.5f, 0.5f}, std::to_string(cell.id), cell.disabled ? IM_COL32_WHITE : ink);
  }
}

// Writes a group's values beside it, and never below the screen.
void DrawGroupInfo(const battle::BattleGroup& group) {
  const std::string info = InfoOf(group.Data());
  const PanelBox box = BoxOnPanels(group);
  const float lowest = ImGui::GetIO().DisplaySize.y - ImGui::CalcTextSize(info.c_str()).y - 8;
  DrawPlate({box.right + 10, std::min(box.top, lowest)}, {0, 0}, info, IM_COL32_WHITE);
}

}  // namespace

void AiTestMapEditorMode::DrawOverlay() const {
  DrawPlayerCells(modifyGrid);
  const battle::BattleGroup* const hovered = ImGui::GetIO().WantCaptureMouse ? nullptr : GroupAt(PointerOnMap());
  for (const auto& [record, group] : mTroops) {
    const bool isSelected = group == mSelected;
    MarkPolygon(CornersOf(*group), isSelected ? SelectedInk : GroupInk);
    const PanelBox box = BoxOnPanels(*group);
    const std::string name = isSelected || group == hovered ? ": " + TitleOf(record) : "";
    DrawPlate({(box.left + box.right) / 2, box.top - 14}, {0.5f, 1}, fmt::format("#{}{}", group->Id, name),
              isSelected ? SelectedInk : IM_COL32_WHITE);
  }
  const bool showsAll = engine::Input::Held(engine::Key::Control);
  for (const Troop& troop : mTroops)
    if (showsAll || (troop.group == mSelected && !mDrag)) DrawGroupInfo(*troop.group);
}

}  // namespace tools
