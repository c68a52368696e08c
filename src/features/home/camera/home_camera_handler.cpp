/*
 * Moves the home camera through its opening and keeps its target inside a turned rectangle.
 * InitFromConfig() sets the starting pose with the limits off; then StartHomeCutScene() flies to
 * the end view, or HomeCutSceneToEnd() jumps there. The rectangle shrinks as the camera moves
 * away, so a zoom has to work it out anew before the target is moved.
 */
#include "features/home/camera/home_camera_handler.h"

#include "engine/draw/lines.h"
#include "engine/scene/templates.h"
#include "features/home/camera/home_config.h"
#include "ui/camera/camera_clouds.h"

namespace features {

COMPONENT(features::HomeCameraHandler, ui::CameraHandler)

HomeCameraHandler& HomeCameraHandler::Instance() {
  if (HomeCameraHandler* found = Find()) return *found;
  throw std::runtime_error("this scene has no HomeCameraHandler");
}

void HomeCameraHandler::Created() {
  CameraHandler::Created();
  InitFromConfig();
  HomeCutSceneToEnd();
}

void HomeCameraHandler::InitFromConfig() {
  HomeConfig::Init();
  Init(HomeConfig::InitCameraTargetPosition, HomeConfig::DefaultCameraDistance, HomeConfig::InitCameraPitch,
       endCutSceneX);
  Apply();
}

void HomeCameraHandler::OnInit() {
  // The limits stay off until the camera arrives, so that they cannot hold back the opening move.
  useRestrictionDistance = false;
  SetUseRestrictionArea(false);
}

engine::Tween HomeCameraHandler::StartHomeCutScene(float duration, Callback completeCallback) {
  // The turn about y goes before the one about x. Both are floats, so a swap would compile
  // unnoticed.
  return HawkEyeLerp(endCutSceneTargetPosition, endCutSceneY, endCutSceneX, endCutDistance, duration, completeCallback);
}

void HomeCameraHandler::StartStartHomeCutScene2(float duration, Callback completeCallback) {
  // Captures copies, because the arguments are gone when this runs a second later.
  After(1, {this, [=, this] { StartHomeCutScene(duration, completeCallback); }});
}

void HomeCameraHandler::HomeCutSceneToEnd() {
  SetDistance(endCutDistance);
  TargetPosition = endCutSceneTargetPosition;
  Restrict();
}

engine::Tween HomeCameraHandler::HawkEyeLerp(Vec3 endPosition, float endY, float endX, float endDistance,
                                             float duration, Callback completeCallback) {
  return Swoop({endPosition, endDistance, endY, endX}, duration, completeCallback);
}

void HomeCameraHandler::TestHome(float duration, float startDistance) {
  InitFromConfig();
  SetDistance(startDistance);
  Apply();
  auto& clouds = engine::Templates::Make<ui::CameraCloudManager>("BattleMap/HomeCloud");
  clouds.UpdatePositionByCamera();
  StartStartHomeCutScene2(duration, {&clouds, [&clouds] { clouds.GetObject().Destroy(); }});
}

ui::DistanceLimits HomeCameraHandler::Limits() const {
  return {HomeConfig::MinCameraDistance, HomeConfig::MaxCameraDistance, HomeConfig::CameraSpringDistance};
}

void HomeCameraHandler::UpdateRestrictionArea() {
  const ui::DistanceLimits limits = Limits();
  // 0 at the least distance, 1 at the greatest. With limits of 5 and 30, a distance of 17.5 gives
  // 0.5; sides of 150 and 20 then make 85, half of it 42.5. Equal limits give 0 instead of a
  // division by zero.
  const float far = limits.max > limits.min ? (Distance() - limits.min) / (limits.max - limits.min) : 0;
  const Vec3 size = engine::Lerp(Vec3(mapWidthMax, 0, mapHeightMax), Vec3(mapWidthMin, 0, mapHeightMin), far);
  // A negative half size would swap the bounds of the clamp in MoveToOffset().
  mHalfSize = glm::max(size / 2.0f, 0.0f);
}

void HomeCameraHandler::MoveToOffset(float offsetX, float offsetY) {
  // Turns the target back by mapAngle, so that the area's sides lie along the axes and a plain
  // clamp is enough; the last line turns it forward again. The target moves against the offset.
  Vec3 local = RotatePoint(TargetPosition - Vec3(offsetX, 0, offsetY), -mapAngle) - mapCenter;
  if (UseRestrictionArea()) local = glm::clamp(local, -mHalfSize, mHalfSize);
  MoveTargetTo(RotatePoint(Vec3(local.x, 0, local.z) + mapCenter, mapAngle));
}

void HomeCameraHandler::ZoomInAndOut(float newDistance, Vec2 zoomCenterScreenPos) {
  // The pose must be taken before the distance changes, since HoldInPlace() compares with it. The
  // offset of 0 only pulls the target back into the new area. If the finger points at no ground,
  // the target itself serves as the centre.
  const Pose before = SteadyPose();
  SetDistanceWithinLimits(newDistance);
  UpdateRestrictionArea();
  MoveToOffset(0, 0);
  HoldInPlace(targetCamera->ScreenToGround(zoomCenterScreenPos).value_or(TargetPosition), before);
  OnCameraZoomInAndOutEvent.Raise();
}

void HomeCameraHandler::DrawGizmo() {
  const auto corner = [&](float across, float along) {
    return RotatePoint(mHalfSize * Vec3(across, 0, along) + mapCenter, mapAngle);
  };
  const Vec3 corners[] = {corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1)};
  engine::Lines::AddLoop(corners, {1, 1, 0, 1});
}

}  // namespace features
