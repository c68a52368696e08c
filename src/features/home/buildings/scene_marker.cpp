#include "features/home/buildings/scene_marker.h"

#include "engine/draw/camera.h"
#include "engine/scene/type.h"
#include "features/home/camera/home_camera_handler.h"
#include "ui/ui_helper.h"

namespace features {

COMPONENT(features::SceneMarker, engine::Component)
COMPONENT(features::SceneMarkers, engine::Component)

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
  if (const auto* all = widget.Parent()->Get<SceneMarkers>()) all->GiveWay(widget);
}

// The distance between two rectangles, along the axis on which they are further apart; below 0 they overlap.
static float Gap(const engine::Rect& a, const engine::Rect& b) {
  const float across = std::max(a.left - b.right, b.left - a.right),
              upright = std::max(a.bottom - b.top, b.bottom - a.top);
  return std::max(across, upright);
}

void SceneMarkers::LateUpdate() {
  mTaken.clear();
  for (const auto& panel : panels)
    if (panel->Active()) mTaken.push_back(BoundsBelow(*panel, &GetObject()));
}

void SceneMarkers::GiveWay(engine::Object& marker) const {
  constexpr float FadingWay = 12;  // interface units
  auto* widget = marker.Get<engine::Widget>();
  if (!widget) widget = &marker.Add<engine::Widget>();
  widget->alpha = 1;  // or nothing of it would be seen below
  float gap = FadingWay;
  for (engine::Widget* part : marker.AllBelow<engine::Widget>()) {
    if (part->SeenAlpha() <= 0 || !part->Shape()) continue;
    const engine::Rect place = BoundsBelow(part->GetObject(), &GetObject());
    for (const engine::Rect& panel : mTaken) gap = std::min(gap, Gap(place, panel));
  }
  widget->alpha = std::max(gap / FadingWay, 0.0f);
}

}  // namespace features
