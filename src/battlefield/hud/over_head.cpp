#include "battlefield/hud/over_head.h"

#include <algorithm>

#include "battle/map/map_helper.h"
#include "battle/units/unit.h"
#include "battlefield/figures/vis_object.h"
#include "engine/draw/camera.h"
#include "engine/widgets/interface.h"

namespace battlefield {

void PlaceOverHead(engine::Object& object, const battle::Unit& unit, engine::Vec2 margin) {
  using engine::Interface;
  constexpr float Clearance = 3;  // map units
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  // The view glides between the unit's steps.
  const VisObject* view = VisObject::Of(&unit);
  engine::Vec3 head = view ? view->WorldPosition() : battle::MapHelper::MapToWorld(unit.MapPos());
  head.y += unit.Height.ToFloat() + Clearance;

  engine::Vec2 place = Interface::FromScreen(engine::Vec2(camera->WorldToScreen(head)));
  const engine::Rect screen = Interface::Root()->SafeArea();
  place.x = std::clamp(place.x, screen.left + margin.x, screen.right - margin.x);
  place.y = std::min(place.y, screen.top - margin.y);
  object.SetPosition({Interface::ToObject(*object.Parent(), place), 0});
}

}  // namespace battlefield
