// What moves above the home base: crows and clouds.
#pragma once
#include <vector>

#include "features/home/actors/route_follower.h"

namespace features {

// The birds below this component's object fly along the routes below it; no two birds use a route at the same time.
class Flyings : public engine::Component {
 public:
  void Started() override;

 private:
  engine::Routine<> Fly(engine::Ref<RouteFollower> bird);

  std::vector<engine::Route*> mPaths;
  std::vector<int> mFlown;  // indexes of those on which a bird is
};

// Moves away from its first position and, after `floatingDistance`, starts again `rebornOffsetDistance` behind that
// position.
class FloatingCloud : public engine::Component {
 public:
  engine::Vec2 FIELD(direction, 1, 0);  // along x and z
  float FIELD(speed, 1);                // units a second
  float FIELD(floatingDistance, 300), FIELD(rebornOffsetDistance, 50);

  void Started() override { mStartPosition = GetObject().Position(); }
  void Update() override;

 private:
  engine::Vec3 mStartPosition{0};
};

}  // namespace features
