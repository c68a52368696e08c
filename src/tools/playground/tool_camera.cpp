/*
 * Keeps the tools' camera inside a ground rectangle and a range of distances, and shares drags out
 * between the camera and an operator.
 */
#include "tools/playground/tool_camera.h"

#include "battle/map/map_helper.h"
#include "engine/draw/lines.h"

namespace tools {

COMPONENT(tools::ToolCameraHandler, ui::CameraHandler)
COMPONENT(tools::AiTestCameraHandler, tools::ToolCameraHandler)

void ToolCameraHandler::MoveToOffset(float offsetX, float offsetY) {
  // The offset is subtracted, so an offset of 3 in x moves the target 3 the other way. The y of
  // these Vec2 is the world's z.
  const Vec2 target = glm::clamp(Vec2(TargetPosition.x - offsetX, TargetPosition.z - offsetY), areaMin, areaMax);
  MoveTargetTo({target.x, 0, target.y});
}

void ToolCameraHandler::ZoomInAndOut(float newDistance, Vec2 zoomCenterScreenPos) {
  const Vec3 centre = targetCamera->ScreenToGround(zoomCenterScreenPos).value_or(TargetPosition);
  // The pose must be taken before the distance changes, since HoldInPlace() compares against it to
  // keep the zoom centre where it was.
  const Pose before = SteadyPose();
  SetDistance(std::clamp(newDistance, minDistance, maxDistance));
  HoldInPlace(centre, before);
  OnCameraZoomInAndOutEvent.Raise();
}

void ToolCameraHandler::DrawGizmo() {
  const Vec3 corners[] = {
      {areaMin.x, 0, areaMin.y}, {areaMax.x, 0, areaMin.y}, {areaMax.x, 0, areaMax.y}, {areaMin.x, 0, areaMax.y}};
  engine::Lines::AddLoop(corners, {1, 0, 0, 1});
}

void AiTestCameraHandler::OnInit() {
  // Without a map the rectangle keeps the values it was given.
  if (battle::MapHelper::IsInit()) areaMax = Vec2(battle::MapHelper::MapWidth(), battle::MapHelper::MapHeight());
}

void ToolInputHandler::OnDrag(int fingerId, engine::Vec2 screenPos, engine::Vec2 deltaPos, int touchCount) {
  // Several touches go to the base handler whatever their ids, so a pinch never reaches the
  // operator.
  if (touchCount == 1 && fingerId != mPanButton)
    _currentOperator->OnDrag(fingerId, deltaPos);
  else
    MapInputHandler::OnDrag(fingerId, screenPos, deltaPos, touchCount);
}

}  // namespace tools
