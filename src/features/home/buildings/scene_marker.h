// Keeps a widget of the HUD over a point of the home scene: name tags, bubbles, the pointing hand.
//
//   engine::Templates::Make("View/Home/Bubble", hud.sceneHUDRoot.Get()).Add<SceneMarker>().target = head;
#pragma once
#include "engine/scene/type.h"
#include "engine/widgets/widget.h"

namespace features {

class SceneMarker : public engine::Component {
 public:
  engine::Ref<engine::Object> target;  // null: the widget stays where it is
  engine::Vec3 offset{0};              // world units from the target
  bool zooms = true;                   // the widget grows as the camera comes nearer
  bool isSign = false;                 // it fades out while somebody speaks in front of it

  // The marker's scale: 1 at the camera's usual distance, and never outside 0.8 to 1.5.
  static float ScaleAt(float distance, float usualDistance);

  // Where the widget stands, relative to its parent, when the target has gone that way.
  engine::Vec2 PlaceAfter(engine::Vec3 way) const;

  void LateUpdate() override;
};

// The parent of all markers. A marker that gets near one of the `panels` of the HUD fades out before it touches it, so
// that no marker shows half hidden. Signs do the same before remarks.
class SceneMarkers : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> FIELD(panels);
  std::vector<engine::Ref<engine::Widget>> remarks;  // shown or not; each speaker adds his own
  engine::Ref<engine::Object> campaignSign;          // nobody speaks in front of it

  void GiveWay(SceneMarker& marker) const;  // call it when the marker has its position for this frame
  void LateUpdate() override;               // runs before that of the markers

  bool IsFree(const engine::Rect& place) const;  // for a remark: on the screen, clear of panels and `campaignSign`
  // How far a thing at that place must rise to lie above all remarks that it touches.
  float WayOverRemarks(const engine::Rect& place) const;
  // The places of everything that is seen at or below a marker, in the space of this object.
  std::vector<engine::Rect> SeenPlaces(engine::Object& below) const;

 private:
  struct Taken {
    engine::Rect place;
    float alpha;  // of what stands there
  };
  std::vector<Taken> mPanels, mRemarks;
};

}  // namespace features
