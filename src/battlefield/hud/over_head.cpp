/*
 * Converts points of the battlefield into interface positions and sizes. Both placing functions
 * project the point with the main camera and hand the result to Place(), which sets the position
 * within the object's parent. They leave the object untouched while there is no main camera.
 * InterfaceUnitAt() goes the other way, from interface size to world size.
 */
#include "battlefield/hud/over_head.h"

#include <algorithm>

#include "battle/map/map_helper.h"
#include "engine/draw/camera.h"
#include "engine/widgets/interface.h"

namespace battlefield {

using engine::Camera;
using engine::Interface;
using engine::Vec2;
using engine::Vec3;

Vec2 OnInterface(const Camera& camera, Vec3 place) { return Interface::FromScreen(Vec2(camera.WorldToScreen(place))); }

// The object must have a parent, since its position is set in the parent's coordinates.
static void Place(engine::Object& object, Vec2 place) {
  object.SetPosition({Interface::ToObject(*object.Parent(), place), 0});
}

void PlaceOverField(engine::Object& object, core::FVector2 mapPos) {
  constexpr int Height = 5;  // world units, like the distance
  constexpr float FullSizeDistance = 195;
  const Camera* camera = Camera::Main();
  if (!camera) return;
  Place(object, OnInterface(*camera, battle::MapHelper::MapToWorld(mapPos, Height)));
  // The camera's distance is the one to the ground in the middle of the picture.
  const auto target = camera->ScreenToGround(camera->PictureSize() / 2.0f);
  // At 390 units the scale is 195 / 390 = 0.5. If the middle of the picture meets no ground, the
  // object keeps its last scale.
  if (target) object.SetScale(FullSizeDistance / glm::distance(*target, camera->GetObject().WorldPosition()));
}

void PlaceOver(engine::Object& object, Vec3 place, Vec2 margin) {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  const engine::Rect screen = Interface::Root()->SafeArea();
  Vec2 shown = OnInterface(*camera, place);
  shown.x = std::clamp(shown.x, screen.left + margin.x, screen.right - margin.x);
  // The lower edge is left open, so an object may leave the screen there.
  shown.y = std::min(shown.y, screen.top - margin.y);
  Place(object, shown);
}

float InterfaceUnitAt(const Camera& camera, Vec3 place) {
  const float screenHeight = (Interface::FromScreen(camera.PictureSize()) - Interface::FromScreen({0, 0})).y;
  // The height of the world seen at that depth, divided by the screen's height in interface units.
  // At depth 100 with a half view of 0.5, 100 world units fill the screen; over 1000 interface
  // units, that makes 0.1 each. A place behind the camera gives 0.
  return std::max(camera.WorldToScreen(place).z, 0.0f) * camera.HalfView().y * 2 / screenHeight;
}

}  // namespace battlefield
