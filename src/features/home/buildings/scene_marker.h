// Keeps a widget of the HUD over a point of the home scene: name tags, bubbles, the pointing hand.
//
//   engine::Templates::Make("View/Home/Bubble", hud.sceneHUDRoot.Get()).Add<SceneMarker>().target = head;
#pragma once
#include "engine/scene/component.h"

namespace features {

class SceneMarker : public engine::Component {
 public:
  engine::Ref<engine::Object> target;  // without one the widget stays where it is
  engine::Vec3 offset{0};              // world units from the target
  bool zooms = true;                   // it grows as the camera comes nearer

  // 1 at the camera's usual distance, and between 0.8 and 1.5.
  static float ScaleAt(float distance, float usualDistance);

  void LateUpdate() override;
};

}  // namespace features
