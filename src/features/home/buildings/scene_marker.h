// Keeps a widget of the HUD over a point of the home scene: name tags, bubbles, the pointing hand.
//
//   engine::Templates::Make("View/Home/Bubble", hud.sceneHUDRoot.Get()).Add<SceneMarker>().target = head;
#pragma once
#include "engine/scene/type.h"

namespace features {

class SceneMarker : public engine::Component {
 public:
  engine::Ref<engine::Object> target;  // null: the widget stays where it is
  engine::Vec3 offset{0};              // world units from the target
  bool zooms = true;                   // the widget grows as the camera comes nearer

  // The marker's scale: 1 at the camera's usual distance, and never outside 0.8 to 1.5.
  static float ScaleAt(float distance, float usualDistance);

  void LateUpdate() override;
};

// The parent of all markers. A marker that gets near one of the `panels` of the HUD fades out before it touches it, so
// that no marker shows half hidden.
class SceneMarkers : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> FIELD(panels);

  void GiveWay(engine::Object& marker) const;  // call it when the marker has its position for this frame
  void LateUpdate() override;                  // runs before that of the markers

 private:
  std::vector<engine::Rect> mTaken;  // the places of the visible panels, in the space of this object
};

}  // namespace features
