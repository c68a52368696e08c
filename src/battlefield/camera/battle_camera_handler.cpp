#include "battlefield/camera/battle_camera_handler.h"

#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/setup/start_by_home_data.h"
#include "engine/draw/lines.h"
#include "engine/widgets/interface.h"

namespace battlefield {

using battle::BattleConfig;

namespace {

using engine::Vec2;
using engine::Vec3;

Vec2 InterfaceSize(Vec2 picture) {
  return engine::Interface::FromScreen(picture) - engine::Interface::FromScreen({0, 0});
}

engine::Rect BoundsOnInterface(const engine::Camera& camera, std::span<const Vec3> places) {
  std::optional<engine::Rect> bounds;
  for (const Vec3 place : places) {
    const Vec2 at = engine::Interface::FromScreen(Vec2(camera.WorldToScreen(place)));
    const engine::Rect point{at.x, at.y, at.x, at.y};
    bounds = bounds ? bounds->Joined(point) : point;
  }
  return bounds.value_or(engine::Rect{});
}

// Returns how far the bounds must move to lie within `part`, or, if they are too large, on its lower and left edge.
Vec2 WayInto(engine::Rect part, engine::Rect bounds) {
  const auto way = [](float low, float high, float least, float most) {
    return std::max(std::min(most - high, 0.0f), least - low);
  };
  return {way(bounds.left, bounds.right, part.left, part.right), way(bounds.bottom, bounds.top, part.bottom, part.top)};
}

}  // namespace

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

float BattleCameraHandler::DistanceFactorAt(float distance) const {
  const ui::DistanceLimits limits = Limits();
  const float range = limits.FarthestAtRest() - limits.NearestAtRest();
  return range > 0 ? std::clamp((distance - limits.NearestAtRest()) / range, 0.0f, 1.0f) : 0;
}

void BattleCameraHandler::UpdateRestrictionArea() {
  mAreaBottomLeft = engine::Lerp(cameraAreaBottomLeftMax, cameraAreaBottomLeftMin, GetDistanceFactor());
  mAreaTopRight = engine::Lerp(cameraAreaTopRightMax, cameraAreaTopRightMin, GetDistanceFactor());
}

float BattleCameraHandler::PitchAt(float distance) const {
  return engine::Lerp(fromDynamicY, toDynamicY, dynamicYCurve.At(DistanceFactorAt(distance)));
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

// The camera looks towards the player's cells. When he arranges a defence, they lie on the far side, and there is no
// enemy.
engine::Vec3 BattleCameraHandler::PreparationTarget() const {
  const battle::ELevelType type = battle::startByHomeData.LevelType();
  const bool defends = type == battle::ELevelType::ArenaDefender || type == battle::ELevelType::GuildArenaDefender;
  return InitTargetPosition() + Vec3(defends ? -35 : 11, 0, 0);
}

BattleCameraHandler::Rest BattleCameraHandler::RestThatShows(std::span<const Vec3> places, engine::Rect part,
                                                             float distance) const {
  constexpr int Passes = 4;  // what is near moves further than what is far, so each pass comes closer
  constexpr float Step = 6;
  const float farthest = Limits().FarthestAtRest();
  const float pointsPerUnit = targetCamera->PictureSize().y / InterfaceSize(targetCamera->PictureSize()).y;
  const Pose before = SteadyPose();
  Rest rest{.distance = distance - Step};
  engine::Rect seen;
  do {
    rest.target = InitTargetPosition();
    rest.distance = std::min(rest.distance + Step, farthest);
    rest.pitch = PitchAt(rest.distance);
    for (int pass = 0; pass < Passes; ++pass) {
      targetCamera->Orbit(rest.target, rest.distance, rest.pitch, x);
      seen = BoundsOnInterface(*targetCamera, places);
      const Vec2 middle = targetCamera->PictureSize() / 2.0f - WayInto(part, seen) * pointsPerUnit;
      rest.target = targetCamera->ScreenToGround(middle).value_or(rest.target);
    }
  } while (rest.distance < farthest && (seen.Width() > part.Width() || seen.Height() > part.Height()));
  targetCamera->Orbit(before.target, before.distance, before.pitch, before.angle);
  return rest;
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
