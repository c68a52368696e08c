/*
 * Connects the pointer, the map and the screen: it turns a pointer position into a map point and
 * back, finds the living unit or the group at a point, and gathers several units with a dragged
 * box. A RubberBand goes through Press(), Drag() and Release(), and keeps its corners until the
 * next Press(), so that Units() can be asked after the drag. DeployEnemies() fills the field with
 * groups that the lookups can then find.
 */
#include "tools/playground/picking.h"

#include <imgui.h>

#include "battle/actions/action_events.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_helper.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_helper.h"
#include "battle/run/battle_run.h"
#include "battle/setup/map_data.h"
#include "battle/tactics/standing.h"
#include "battle/towers/tower_actions.h"
#include "battle/towers/tower_group.h"
#include "engine/device/input.h"
#include "ui/camera/camera_handler.h"

namespace tools {

using battle::ETeamSide;
using core::FVector2;

FVector2 PointerOnMap() {
  // A miss leaves the shared position as it was, so the result and what the simulation reads are
  // the same point.
  if (const auto point = ui::ScreenToMap(engine::Input::Pointer())) battle::pointerMapPos = *point;
  return battle::pointerMapPos;
}

engine::Vec2 MapToScreen(FVector2 mapPos) {
  const engine::Vec3 point = engine::Camera::Main()->WorldToScreen(battle::MapHelper::MapToWorld(mapPos));
  // A point behind the camera can still project to x and y inside the screen. The far-off value
  // keeps RubberBand::Units() from picking up such a unit.
  return point.z > 0 ? engine::Vec2(point) : BehindTheCamera;
}

battle::Unit* GetUnitByCollider(FVector2 position, ETeamSide side) {
  for (battle::Unit* unit : battle::BattleObjectManager::FindUnit(side))
    if (!unit->IsDead() && unit->IsInColliderRange(position)) return unit;
  return nullptr;
}

battle::Unit* GetUnitByMapPosition(FVector2 position) {
  for (battle::Unit* unit : battle::BattleObjectManager::FindUnit(ETeamSide::All))
    if (!unit->IsDead() && unit->IsInPerceptionRange(position)) return unit;
  return nullptr;
}

battle::UnitGroup* GetGroupByMapPosition(FVector2 position) {
  // Boxes may overlap, and then the manager's order decides, not the distance.
  for (battle::UnitGroup* group : battle::BattleGroupManager::FindUnitGroup(ETeamSide::All))
    if (group->AABBBoundingBox.IsIntersect(position)) return group;
  return nullptr;
}

void RubberBand::Press() {
  mStart = mEnd = engine::Input::Pointer();
  mIsDown = true;
  mIsDragging = false;
}

void RubberBand::Drag() {
  // A drag whose press did not come through Press() is ignored.
  if (!mIsDown) return;
  mIsDragging = true;
  mEnd = engine::Input::Pointer();
}

bool RubberBand::Release() {
  mIsDown = false;
  // A press without a drag gives false, so that a caller can tell a click from a box. The flag is
  // cleared in the same step.
  return std::exchange(mIsDragging, false);
}

std::vector<battle::Unit*> RubberBand::Units() const {
  // The drag may go in any direction, so the corners are sorted: from (300, 80) to (100, 200)
  // gives low (100, 80) and high (300, 200).
  const engine::Vec2 low = glm::min(mStart, mEnd);
  const engine::Vec2 high = glm::max(mStart, mEnd);
  const engine::Rect box{low.x, low.y, high.x, high.y};
  std::vector<battle::Unit*> inside;
  for (battle::Unit* unit : battle::BattleObjectManager::FindUnit(ETeamSide::All))
    if (!unit->IsDead() && box.Contains(MapToScreen(unit->MapPos()))) inside.push_back(unit);
  return inside;
}

void RubberBand::Draw() const {
  if (!mIsDragging) return;
  // The pointer's y counts from the lower edge and ImGui's from the upper: on a screen 1080 high,
  // 200 becomes 880.
  const float height = ImGui::GetIO().DisplaySize.y;
  const ImVec2 from(mStart.x, height - mStart.y);
  const ImVec2 to(mEnd.x, height - mEnd.y);
  ImGui::GetBackgroundDrawList()->AddRectFilled(from, to, IM_COL32(255, 255, 255, 40));
  ImGui::GetBackgroundDrawList()->AddRect(from, to, IM_COL32_WHITE);
}

std::vector<DeployedGroup> DeployEnemies() {
  constexpr ETeamSide Enemy = battle::Side::Ai;
  const battle::MapData& map = battle::BattleRun::Data();
  std::vector<DeployedGroup> deployed;
  for (const battle::BattleTroopData& troop : map.GetTroopDataOnSlot(Enemy)) {
    const battle::BattleMapSlot& slot = *map.GetBattleSlot(troop, Enemy);
    battle::BattleGroup& group =
        *battle::BattleGroupHelper::CreateGroup(slot.StartPosition, slot.StartDirection, troop.Param, Enemy);
    // A group that is no unit group is taken for a tower group, and the static cast below relies
    // on that.
    if (battle::UnitGroup* units = group.AsUnitGroup())
      group.ChangeAction(battle::Make<battle::UnitGroupDebugAction>(*units));
    else
      group.ChangeAction(battle::Make<battle::TowerGroupAction>(static_cast<battle::TowerGroup&>(group)));
    // GetGroupByMapPosition() tests this box, so it is brought up to date before the group is
    // handed out.
    group.UpdateAABBBoundingBox();
    deployed.push_back({troop.Id, &group});
  }
  ui::CameraHandler::Current->SetDistance(100);
  ui::CameraHandler::Current->y = 70;
  return deployed;
}

void LookAt(FVector2 mapPos, float distance) {
  ui::CameraHandler::Current->TargetPosition = battle::MapHelper::MapToWorld(mapPos);
  ui::CameraHandler::Current->SetDistance(distance);
}

void TintUnits(const std::vector<battle::Unit*>& units, battle::Tint tint) {
  for (const battle::Unit* unit : units)
    if (!unit->IsDead()) unit->ChangeColor(tint);
}

}  // namespace tools
