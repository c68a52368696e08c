// Between the field and the interface before it. Call these in LateUpdate(), when the camera has moved.
#pragma once
#include "core/fvector.h"
#include "engine/scene/object.h"

namespace battle {
class Unit;
}

namespace engine {
class Camera;
}

namespace battlefield {

// Over a place of the map. It grows and shrinks with the field, and has its own size as seen from 195 world units.
void PlaceOverField(engine::Object& object, core::FVector2 mapPos);

// A little above a unit's head, but no nearer than `margin` interface units to the left, right and upper edge of the
// screen.
void PlaceOverHead(engine::Object& object, const battle::Unit& unit, engine::Vec2 margin);

// The size of an interface unit at that place, in world units: what is drawn in the world at that size looks the same
// at every distance.
float InterfaceUnitAt(const engine::Camera& camera, engine::Vec3 place);

}  // namespace battlefield
