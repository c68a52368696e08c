// Places interface objects over points of the field. Call these in LateUpdate(), when the camera has moved.
#pragma once
#include "core/fvector.h"
#include "engine/scene/object.h"

namespace engine {
class Camera;
}

namespace battlefield {

// Returns where a place of the world is seen, in interface units from the middle of the screen.
engine::Vec2 OnInterface(const engine::Camera& camera, engine::Vec3 place);

// Puts the object over a place of the map. It grows and shrinks with the field, and has its own size when the camera is
// 195 world units away.
void PlaceOverField(engine::Object& object, core::FVector2 mapPos);

// Puts the object over a place of the world, but no nearer than `margin` interface units to the left, right and upper
// edge of the screen.
void PlaceOver(engine::Object& object, engine::Vec3 place, engine::Vec2 margin);

// Returns the size of an interface unit at that place, in world units: what is drawn in the world at that size looks
// the same at every distance.
float InterfaceUnitAt(const engine::Camera& camera, engine::Vec3 place);

}  // namespace battlefield
