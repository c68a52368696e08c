#include "tools/playground/ai_test_map.h"

#include <imgui.h>

#include "battle/core/battle_place.h"
#include "battle/map/map_helper.h"
#include "battlefield/ground/vis_battle_map.h"
#include "engine/device/input.h"
#include "tools/playground/picking.h"

namespace tools {

COMPONENT(tools::AiTestMap, engine::Component)

battlefield::VisBattleMap& AiTestMap::View() const { return *Get<battlefield::VisBattleMap>(); }

void AiTestMap::Init(const battle::BattleMap& data) {
  View().Init(data);
  ShowGrid(showGrid);
}

void AiTestMap::ShowGrid(bool shown) {
  showGrid = shown;
  if (shown)
    View().DisplayMapGrid();
  else
    View().HideMapGrid();
}

void AiTestMap::DrawDebugInfo() const {
  const engine::Vec2 screen = engine::Input::Pointer();
  const core::FVector2 point = PointerOnMap();
  const engine::Vec3 world = battle::MapHelper::MapToWorld(point);
  const battle::CellCoord cell = battle::MapHelper::MapToCellCoord(point);
  const ImVec2 size = ImGui::GetIO().DisplaySize;
  ImGui::SetNextWindowPos({size.x - 8, size.y - 8}, ImGuiCond_Always, {1, 1});
  ImGui::SetNextWindowSize({200, 0});
  ImGui::SetNextWindowBgAlpha(0.7f);
  ImGui::Begin("readout", nullptr,
               ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoInputs | ImGuiWindowFlags_NoFocusOnAppearing);
  ImGui::Text("S Pos: %.0f, %.0f\nW Pos: %.1f, 0, %.1f\nM Pos: %.2f, %.2f\nCoord Pos: %d, %d\nPassable: %s", screen.x,
              screen.y, world.x, world.z, world.x, world.z, cell.X, cell.Y,
              battle::MapHelper::IsOutOfMapRange(cell) ? "False" : "True");
  ImGui::Text("BattlePlace %d", battle::BattlePlaceManager::PlaceNum());
  ImGui::End();
}

}  // namespace tools
