/*
 * Keeps birds on routes and clouds adrift. Each bird has a routine that takes a free route, flies
 * it and gives it back, with mFlown shared among them.
 */
#include "features/home/actors/sky_life.h"

#include "engine/base/clock.h"
#include "features/home/actors/patrol_choice.h"

namespace features {

COMPONENT(features::Flyings, engine::Component)
COMPONENT(features::FloatingCloud, engine::Component)

void Flyings::Started() {
  mPaths = GetObject().AllBelow<engine::Route>();
  for (RouteFollower* bird : GetObject().AllBelow<RouteFollower>()) Run(Fly(bird));
}

engine::Routine<> Flyings::Fly(engine::Ref<RouteFollower> bird) {
  while (const auto path = GetOnlyIndex(mFlown, int(mPaths.size()))) {
    // Entered before the flight, so that other birds pass over this route.
    mFlown.push_back(*path);
    co_await bird->Follow(*mPaths[size_t(*path)]);
    std::erase(mFlown, *path);
  }
  bird->Show(false);  // there are more birds than routes
}

void FloatingCloud::Update() {
  const engine::Vec3 heading = glm::normalize(engine::Vec3(direction.x, 0, direction.y));
  const engine::Vec3 place = GetObject().Position() + heading * speed * engine::Time::delta;
  // Only progress along the heading counts. With the defaults a cloud passes 300, reappears at -50
  // and has 350 to go. The direction must not be zero, as it is normalized.
  const bool gone = glm::dot(place - mStartPosition, heading) > floatingDistance;
  GetObject().SetPosition(gone ? mStartPosition - heading * rebornOffsetDistance : place);
}

}  // namespace features
