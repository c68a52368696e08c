// Shows which march path to draw: an arrow on the ground, and the overlay's hand, which presses, follows the curve and
// lets go, over and over.
//
//   auto& path = BattleTutorialPreparationPath::Make();
//   path.InitDragPath(*guide.hand, groupPos);
#pragma once
#include "engine/scene/route.h"
#include "engine/scene/templates.h"
#include "tutorial/overlay/hand.h"

namespace battlefield {
class DraggableArrowStrip;
}

namespace tutorial {

class BattleTutorialPreparationPath : public engine::Component {
 public:
  // The path to draw. It moves this object, starting at the world's origin. Its points are (x, 0, y) relative to the
  // troop, and a drawn path is compared with them.
  PART(engine::Route, route);
  engine::Template FIELD(dragPath);

  static BattleTutorialPreparationPath& Make();

  // The hand's way from a point of the map, as places in the interface.
  static std::vector<engine::Vec3> WayFrom(engine::Vec2 groupPos);
  // Draws the arrow from a point of the map and starts the hand, which this component shows and places from now on.
  void InitDragPath(TutorialHand& hand, engine::Vec2 groupPos);
  void Hide();  // the player draws: the hand goes, the arrow stays
  // NOLINTNEXTLINE(bugprone-virtual-near-miss): not the hook Shown()
  void Show();    // he drew a wrong path: the hand is back after a second
  void Deinit();  // the arrow goes, and the hand taps by itself again; the owner destroys this object

  void LateUpdate() override;
  void Destroyed() override;

 private:
  engine::Routine<> Demonstrate(float delay);
  void Rewind();

  engine::Ref<TutorialHand> mHand;
  engine::Ref<engine::Object> mArrow;
  engine::Vec2 mGroupPos{0};
};

}  // namespace tutorial
