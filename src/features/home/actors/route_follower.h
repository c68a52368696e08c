// Carries its object along a route of the home scene. Routes are flat: the follower finds the height of the ground.
//
//   co_await figure.Get<RouteFollower>()->Follow(*path);
#pragma once
#include "engine/land/landscape.h"
#include "engine/scene/route.h"
#include "engine/scene/type.h"

namespace features {

class RouteFollower : public engine::Component {
 public:
  bool FIELD(flies, false);  // true: keeps the route's own height

  // Starts the route from its beginning. While the tween is paused, and after its end, the object is free to turn.
  engine::Tween Follow(engine::Route& route);
  engine::Vec3 WayIn(float seconds) const;  // how far it gets in that time, if the route goes straight on

  void Update() override;

 private:
  engine::Ref<engine::Route> mRoute;
  engine::Tween mWalk;
  engine::Ref<engine::Landscape> mLand;
};

// Lets a figure come out of a door, or go into one: it grows from nothing, or shrinks to it.
engine::Tween ComeOut(engine::Object& figure);
engine::Tween GoIn(engine::Object& figure);

}  // namespace features
