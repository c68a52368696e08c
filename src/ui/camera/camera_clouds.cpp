/*
 * Puts a cloud layer once in front of the main camera, then fades its sprites each frame by their
 * depth ahead of the eye; without a main camera nothing changes.
 */
#include "ui/camera/camera_clouds.h"

namespace ui {

COMPONENT(ui::CameraCloudManager, ui::FacingCamera)
COMPONENT(ui::CameraCloud, engine::Component)

void CameraCloudManager::UpdatePositionByCamera() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  const engine::Object& eye = camera->GetObject();
  GetObject().SetWorldRotation(eye.WorldRotation());
  GetObject().SetWorldPosition(eye.WorldPosition() + eye.WorldRotation() * engine::Vec3(0, 0, distance));
}

void CameraCloud::LateUpdate() {
  const engine::Camera* camera = engine::Camera::Main();
  auto* sprite = Get<engine::Sprite2D>();
  if (!camera || !sprite) return;
  const float ahead = camera->WorldToScreen(GetObject().WorldPosition()).z;
  // With limits 0 and 100, a cloud 25 ahead gets alpha 0.25. The lower bound avoids dividing by
  // zero when both limits are equal.
  const float alpha = (ahead - minDistance) / std::max(maxDistance - minDistance, 1e-3f);
  sprite->colour = {1, 1, 1, std::clamp(alpha, 0.0f, 1.0f)};
}

}  // namespace ui
