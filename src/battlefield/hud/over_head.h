#pragma once
#include "engine/scene/object.h"

namespace battle {
class Unit;
}

namespace battlefield {

// Puts an object of the interface a little above a unit's head, but no nearer than `margin` interface units to the
// left, right and upper edge of the screen. Call it in LateUpdate(), when the camera has moved.
void PlaceOverHead(engine::Object& object, const battle::Unit& unit, engine::Vec2 margin);

}  // namespace battlefield
