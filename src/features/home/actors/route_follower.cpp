/*
 * Moves a figure by copying the place and heading of a route's moving object in each frame while
 * the walk's tween plays. Follow has to come first, as it sets the route and the tween that Update
 * and WayIn depend on.
 */
#include "features/home/actors/route_follower.h"

#include "engine/base/clock.h"
#include "engine/scene/scenes.h"

namespace features {

COMPONENT(features::RouteFollower, engine::Component)

engine::Tween RouteFollower::Follow(engine::Route& route) {
  if (!mLand && !flies) mLand = engine::Scenes::FindFirst<engine::Landscape>();
  mRoute = &route;
  mWalk = route.Restart();
  engine::Vec3 start = route.GetObject().WorldPosition();
  // Set at once, without the climbing limit of Update, since the figure jumps to the start anyway.
  if (mLand) start.y = mLand->HeightAt(start);
  GetObject().SetWorldPosition(start);
  return mWalk;
}

engine::Vec3 RouteFollower::WayIn(float seconds) const {
  if (!mRoute) return engine::Vec3(0);
  return mRoute->GetObject().WorldRotation() * engine::Vec3(0, 0, mRoute->speed * seconds);
}

void RouteFollower::Update() {
  constexpr float ClimbSpeed = 6;  // units a second: a terrace is a quick step, not a jump
  if (!mRoute || !mWalk.Playing()) return;
  engine::Object& figure = GetObject();
  engine::Vec3 place = mRoute->GetObject().WorldPosition();
  if (mLand) {
    const float height = figure.WorldPosition().y, climb = ClimbSpeed * engine::Time::delta;
    // With a frame of 0.05 s the figure climbs at most 0.3, so a terrace 1.5 higher takes five
    // frames.
    place.y = std::clamp(mLand->HeightAt(place), height - climb, height + climb);
  }
  figure.SetWorldPosition(place);
  figure.SetWorldRotation(mRoute->GetObject().WorldRotation());
}

// A scale of 0 could not be inverted for the rays of taps.
static constexpr float Speck = 0.001f;

engine::Tween ComeOut(engine::Object& figure) {
  // Starts from the speck whatever the figure's scale is now, so it also works for one that never
  // went in.
  return ScaleTo(figure, 1, 0.3f).From(engine::Vec3(Speck)).Eased(engine::Ease::OutBack);
}

engine::Tween GoIn(engine::Object& figure) { return ScaleTo(figure, Speck, 0.2f); }

}  // namespace features
