// Keeps a widget of the HUD over a point of the home scene: name tags, bubbles, the pointing hand.
//
//   engine::Templates::Make("View/Home/Bubble", hud.sceneHUDRoot.Get()).Add<SceneMarker>().target = head;
#pragma once
#include "engine/scene/type.h"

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

// The parent of all markers. One that the camera carries towards a panel of the HUD fades out before it gets there, so
// that no sign is read in pieces around the panel.
class SceneMarkers : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> FIELD(panels);

  void GiveWay(engine::Object& marker) const;  // once it has its place in this frame
  void LateUpdate() override;                  // before that of its markers

 private:
  std::vector<engine::Rect> mTaken;  // by panels, in the space of this object
};

}  // namespace features
