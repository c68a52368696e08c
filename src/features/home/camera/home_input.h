// Touches on the home base: pans and zooms, and taps on what stands there.
#pragma once
#include "ui/input/map_input_handler.h"

namespace features {

// What answers a tap: a building, the pedlar, a patrolling hero. Its object carries a collider too.
class HomeTappable : public engine::Component {
 public:
  virtual void OnTap() = 0;
};

// The handler of the kind Home. A tap goes to the nearest HomeTappable under the finger.
class HomeInputOperatorHandler : public ui::MapInputHandler {
 public:
  HomeInputOperatorHandler() : MapInputHandler(ui::SpringBack::WhileRestricted) {}
  void OnClick(int fingerId, engine::Vec2 screenPos, int touchCount) override;
};

}  // namespace features
