#include "battlefield/hud/over_head.h"

#include <algorithm>

#include "battle/map/map_helper.h"
#include "battle/units/unit.h"
#include "battlefield/figures/vis_object.h"
#include "engine/draw/camera.h"
#include "engine/widgets/interface.h"

namespace battlefield {

using engine::Camera;
using engine::Interface;
using engine::Vec2;
using engine::Vec3;

static Vec2 OnInterface(const Camera& camera, Vec3 place) {
  return Interface::FromScreen(Vec2(camera.WorldToScreen(place)));
}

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
  if (target) object.SetScale(FullSizeDistance / glm::distance(*target, camera->GetObject().WorldPosition()));
}

void PlaceOverHead(engine::Object& object, const battle::Unit& unit, Vec2 margin) {
  constexpr float Clearance = 3;  // map units
  const Camera* camera = Camera::Main();
  if (!camera) return;
  // The view glides between the unit's steps.
  const VisObject* view = VisObject::Of(&unit);
  Vec3 head = view ? view->WorldPosition() : battle::MapHelper::MapToWorld(unit.MapPos());
  head.y += unit.Height.ToFloat() + Clearance;

  Vec2 place = OnInterface(*camera, head);
  const engine::Rect screen = Interface::Root()->SafeArea();
  place.x = std::clamp(place.x, screen.left + margin.x, screen.right - margin.x);
  place.y = std::min(place.y, screen.top - margin.y);
  Place(object, place);
}

float InterfaceUnitAt(const Camera& camera, Vec3 place) {
  const float screenHeight = (Interface::FromScreen(camera.PictureSize()) - Interface::FromScreen({0, 0})).y;
  return std::max(camera.WorldToScreen(place).z, 0.0f) * camera.HalfView().y * 2 / screenHeight;
}

}  // namespace battlefield
