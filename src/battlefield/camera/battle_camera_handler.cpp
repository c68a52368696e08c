/*
 * Steers the battle camera over the ground within limits from the battle's configuration.
 * DistanceFactorAt turns a distance into a factor from 0 to 1, on which both the allowed area and
 * the pitch depend. Moves are clamped to the stored area, so it has to be renewed after a change
 * of distance, as zooming does. RestThatShows moves nothing: it works out a target and a distance
 * meant to bring the wished places into view.
 */
#include "battlefield/camera/battle_camera_handler.h"

#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/setup/start_by_home_data.h"
#include "battlefield/camera/framing.h"
#include "engine/draw/lines.h"
#include "engine/widgets/interface.h"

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

float BattleCameraHandler::DistanceFactorAt(float distance) const {
  const ui::DistanceLimits limits = Limits();
  const float range = limits.FarthestAtRest() - limits.NearestAtRest();
  // With resting limits of 20 and 60, a distance of 30 gives 0.25. Equal limits give 0 instead of
  // a division by zero.
  return range > 0 ? std::clamp((distance - limits.NearestAtRest()) / range, 0.0f, 1.0f) : 0;
}

void BattleCameraHandler::UpdateRestrictionArea() { mArea = AreaAt(Distance()); }

BattleCameraHandler::Area BattleCameraHandler::AreaAt(float distance) const {
  const float factor = DistanceFactorAt(distance);
  return {engine::Lerp(cameraAreaBottomLeftMax, cameraAreaBottomLeftMin, factor),
          engine::Lerp(cameraAreaTopRightMax, cameraAreaTopRightMin, factor)};
}

float BattleCameraHandler::PitchAt(float distance) const {
  return engine::Lerp(fromDynamicY, toDynamicY, dynamicYCurve.At(DistanceFactorAt(distance)));
}

void BattleCameraHandler::MoveToOffset(float offsetX, float offsetY) {
  // The target goes against the offset: from x = 10, an offset of 2 leads to 8. An offset of 0
  // still applies the clamp, which ZoomInAndOutWorldPosition makes use of.
  Vec2 target(TargetPosition.x - offsetX, TargetPosition.z - offsetY);
  if (UseRestrictionArea()) target = glm::clamp(target, mArea.bottomLeft, mArea.topRight);
  MoveTargetTo({target.x, 0, target.y});
}

void BattleCameraHandler::ZoomInAndOut(float newDistance, Vec2 zoomCenterScreenPos) {
  // Where no ground is found under the screen point, the zoom centres on the target.
  ZoomInAndOutWorldPosition(newDistance, targetCamera->ScreenToGround(zoomCenterScreenPos).value_or(TargetPosition));
}

void BattleCameraHandler::ZoomInAndOut(float newDistance, core::FVector2 zoomCenter) {
  ZoomInAndOutWorldPosition(newDistance, battle::MapHelper::MapToWorld(zoomCenter));
}

void BattleCameraHandler::ZoomInAndOutWorldPosition(float newDistance, Vec3 zoomCenterWorldPos) {
  // The old pose must be taken before the distance changes, as HoldInPlace gets it afterwards.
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

BattleCameraHandler::Rest BattleCameraHandler::RestThatShows(std::span<const Wish> wishes, const Rest& from,
                                                             float nearest) const {
  constexpr float Calm = 1.12f;  // it comes nearer only when it is so many times farther off than it need be
  constexpr float Step = 3;
  const Vec2 half = engine::Interface::FromScreen(targetCamera->PictureSize());
  std::vector<Framing> framings;
  for (const auto& [places, part, farthest, play] : wishes) {
    // Interface units become shares of half the screen: with a half width of 640, an edge at 320
    // becomes 0.5.
    const engine::Rect shares{part.left / half.x, part.bottom / half.y, part.right / half.x, part.top / half.y};
    // The distance only grows from wish to wish, up to each wish's own farthest, which is taken
    // even if the places don't fit there: from 30 with a farthest of 40, it tries 30, 33, 36 and
    // 39, then settles for 40.
    const Framing& framing = framings.emplace_back(places, x, targetCamera->HalfView(), shares);
    while (nearest < farthest && !framing.Fits(nearest, PitchAt(nearest))) nearest = std::min(nearest + Step, farthest);
  }
  // With a nearest of 50 the range is 50 to 56: a distance of 54 is kept, 70 becomes 56 and 40
  // becomes 50. The clamp requires that nearest not exceed FarthestAtRest.
  Rest rest{from.target, std::clamp(from.distance, nearest, std::min(nearest * Calm, Limits().FarthestAtRest()))};
  for (size_t i = 0; i < wishes.size(); ++i)
    rest.target = framings[i].Aim(rest.target, rest.distance, PitchAt(rest.distance), wishes[i].play);
  // This is the area at the new distance, whereas mArea is the stored one. Clamping comes after
  // the aiming, so the area outweighs the wishes.
  const auto& [low, high] = AreaAt(rest.distance);
  rest.target = glm::clamp(rest.target, Vec3(low.x, 0, low.y), Vec3(high.x, 0, high.y));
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
  const Vec2 low = mArea.bottomLeft;
  const Vec2 high = mArea.topRight;
  // The corners go round the area in order, so that the loop doesn't cross itself.
  const Vec3 corners[] = {{low.x, 0, low.y}, {high.x, 0, low.y}, {high.x, 0, high.y}, {low.x, 0, high.y}};
  engine::Lines::AddLoop(corners, {1, 0, 0, 1});
}

}  // namespace battlefield
