#include "battlefield/camera/battle_camera_handler.h"

#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/setup/start_by_home_data.h"
#include "engine/draw/lines.h"

namespace battlefield {

using battle::BattleConfig;

COMPONENT(battlefield::BattleCameraHandler, ui::CameraHandler)

void BattleCameraHandler::OnInit() {
  const Vec2 offset = BattleConfig::BattleCameraStartPositionOffset;
  mInitTargetPositionOffset = {offset.x, 0, offset.y};
  TargetPosition = InitTargetPosition();
  UpdateRestrictionArea();
}

ui::DistanceLimits BattleCameraHandler::Limits() const {
  return {BattleConfig::MinBattleCameraDistance, BattleConfig::MaxBattleCameraDistance,
          BattleConfig::BattleCameraSpringDistance};
}

float BattleCameraHandler::GetDistanceFactor() const {
  const ui::DistanceLimits limits = Limits();
  const float range = limits.FarthestAtRest() - limits.NearestAtRest();
  return range > 0 ? std::clamp((Distance() - limits.NearestAtRest()) / range, 0.0f, 1.0f) : 0;
}

void BattleCameraHandler::UpdateRestrictionArea() {
  mAreaBottomLeft = engine::Lerp(cameraAreaBottomLeftMax, cameraAreaBottomLeftMin, GetDistanceFactor());
  mAreaTopRight = engine::Lerp(cameraAreaTopRightMax, cameraAreaTopRightMin, GetDistanceFactor());
}

void BattleCameraHandler::UpdateY() {
  y = engine::Lerp(fromDynamicY, toDynamicY, dynamicYCurve.At(GetDistanceFactor()));
}

void BattleCameraHandler::MoveToOffset(float offsetX, float offsetY) {
  Vec2 target(TargetPosition.x - offsetX, TargetPosition.z - offsetY);
  if (UseRestrictionArea()) target = glm::clamp(target, mAreaBottomLeft, mAreaTopRight);
  MoveTargetTo({target.x, 0, target.y});
}

void BattleCameraHandler::ZoomInAndOut(float newDistance, Vec2 zoomCenterScreenPos) {
  ZoomInAndOutWorldPosition(newDistance, targetCamera->ScreenToGround(zoomCenterScreenPos).value_or(TargetPosition));
}

void BattleCameraHandler::ZoomInAndOut(float newDistance, core::FVector2 zoomCenter) {
  ZoomInAndOutWorldPosition(newDistance, battle::MapHelper::MapToWorld(zoomCenter));
}

void BattleCameraHandler::ZoomInAndOutWorldPosition(float newDistance, Vec3 zoomCenterWorldPos) {
  const Pose before = SteadyPose();
  SetDistanceWithinLimits(newDistance);
  MoveToOffset(0, 0);
  HoldInPlace(zoomCenterWorldPos, before);
  UpdateRestrictionArea();
  OnCameraZoomInAndOutEvent.Raise();
}

engine::Tween BattleCameraHandler::HawkEyeLerp(float endDistance, float duration, Callback completeCallback) {
  return Swoop({.distance = endDistance}, duration, completeCallback);
}

// Towards the player's cells. Those of a defence lie on the far side, and no enemy stands opposite.
engine::Vec3 BattleCameraHandler::PreparationTarget() const {
  const battle::ELevelType type = battle::startByHomeData.LevelType();
  const bool defends = type == battle::ELevelType::ArenaDefender || type == battle::ELevelType::GuildArenaDefender;
  return InitTargetPosition() + Vec3(defends ? -35 : 11, 0, 0);
}

void BattleCameraHandler::On(const battle::cue::Camera& cue) {
  using enum battle::cue::CameraJolt;
  switch (cue.jolt) {
    case ShakeWeak:
      return CameraHandler::ShakeWeak();
    case ShakeStrong:
      return CameraHandler::ShakeStrong();
    case Punch:
      return CameraHandler::Punch();
    case PunchAnew:
      return CameraHandler::Punch(true);
    case PunchRotation:
      return CameraHandler::PunchRotation();
    case Quake:
      return Shake(0.5f, {.strength = 10, .vibrato = 50, .randomness = 90});
  }
}

void BattleCameraHandler::OnEndPlayCutSceneCallback() {
  CameraHandler::OnEndPlayCutSceneCallback();
  SetDistance(BattleConfig::DefaultCameraDistance);
}

void BattleCameraHandler::DrawGizmo() {
  const Vec2 low = mAreaBottomLeft;
  const Vec2 high = mAreaTopRight;
  const Vec3 corners[] = {{low.x, 0, low.y}, {high.x, 0, low.y}, {high.x, 0, high.y}, {low.x, 0, high.y}};
  engine::Lines::AddLoop(corners, {1, 0, 0, 1});
}

}  // namespace battlefield
