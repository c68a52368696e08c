#include "features/home/buildings/scene_marker.h"

#include "engine/draw/camera.h"
#include "engine/scene/type.h"
#include "features/home/camera/home_camera_handler.h"
#include "ui/ui_helper.h"

namespace features {

COMPONENT(features::SceneMarker, engine::Component)

float SceneMarker::ScaleAt(float distance, float usualDistance) {
  return std::clamp(usualDistance / distance, 0.8f, 1.5f);
}

void SceneMarker::LateUpdate() {
  const engine::Camera* camera = engine::Camera::Main();
  const HomeCameraHandler* handler = HomeCameraHandler::Find();
  if (!camera || !handler || !target) return;
  engine::Object& widget = GetObject();
  widget.SetWorldPosition(
      ui::UIHelper::ConvertWorldPositionToUICameraWorldPosition(*camera, target->WorldPosition() + offset));
  widget.SetPosition({engine::Vec2(widget.Position()), 0});
  if (zooms) widget.SetScale({engine::Vec2(ScaleAt(handler->Distance(), handler->endCutDistance)), 1});
}

}  // namespace features
