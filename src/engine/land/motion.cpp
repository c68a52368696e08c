/*
 * Moves objects a little in each update. Sway swings about the place and rotation it finds in
 * Started(), following the clock and not adding up steps, so it cannot wander off. Stroller copies
 * the points of a road in Started() and then moves a share between `from` and `upTo`, which
 * PointAt() turns into a place; the landscape gives the height.
 */
#include "engine/land/motion.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/model.h"
#include "engine/land/landscape.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(Sway, Component, (by, turn, seconds, phase, ahead))
COMPONENT(Stroller, Component, (road, speed, from, upTo, at, aside, rest, clip, restClip))

void Sway::Started() {
  mPlace = GetObject().Position();
  mRotation = GetObject().Rotation();
  Update();
}

void Sway::Update() {
  // With `seconds` 8 and `phase` 0.25, the swing starts at a quarter, fully out to one side. No
  // axis of `seconds` may be 0, even one that does not move.
  const Vec3 angle = (Vec3(float(Time::now)) / seconds + phase) * glm::two_pi<float>();
  GetObject().SetPosition(mPlace + by * glm::sin(angle));
  // The cosine gives the direction of travel, as the slope of the sine above.
  if (ahead)
    GetObject().SetRotation(LookAlong(by * glm::cos(angle) / seconds) * FromEuler(turn * glm::sin(angle)));
  else if (turn != Vec3(0))
    GetObject().SetRotation(mRotation * FromEuler(turn * glm::sin(angle)));
}

void Stroller::Started() {
  mLandscape = GetObject().GetAbove<Landscape>();
  const Land::Way* way = mLandscape ? mLandscape->GetLand().FindRoad(road) : nullptr;
  if (!way) throw std::runtime_error("no road \"" + road + "\" to walk on");
  mLine = way->points;
  mLength = 0;
  for (size_t i = 1; i < mLine.size(); ++i) mLength += glm::length(mLine[i] - mLine[i - 1]);
  mModel = Get<Model>();
  mShare = std::clamp(at, from, upTo);
  if (mModel) mModel->Play(clip);
  Update();
}

// Each piece of the line counts the same, whatever its length: with 5 points, 0.6 gives 2.4, so
// 0.4 of the way from the third to the fourth. The limit on `i` lets a share of 1 end on the last
// point; the line needs two points at least.
Vec2 Stroller::PointAt(float share) const {
  const float place = std::clamp(share, 0.0f, 1.0f) * float(mLine.size() - 1);
  const size_t i = std::min(size_t(place), mLine.size() - 2);
  return Lerp(mLine[i], mLine[i + 1], place - float(i));
}

void Stroller::Update() {
  if (mRests > 0) {
    mRests -= Time::delta;
    if (mRests <= 0 && mModel) mModel->CrossFade(clip);
    return;
  }
  mShare += float(mWay) * speed * Time::delta / mLength;
  const bool atEnd = mShare <= from || mShare >= upTo;
  // The direction is set by the end reached, not flipped, so a step beyond the end still leads
  // back.
  if (atEnd) mWay = mShare <= from ? 1 : -1;
  if (atEnd || Random::Share() < Time::delta / 25) {
    mRests = rest * Random::Float(0.5f, 1.5f);
    if (mModel) mModel->CrossFade(restClip);
  }
  const Vec2 here = PointAt(mShare), there = PointAt(mShare + float(mWay) * 0.01f), way = there - here;
  if (glm::length(way) < 1e-4f) return;
  const Vec2 side = glm::normalize(Vec2(way.y, -way.x)) * aside, place = here + side;
  GetObject().SetPosition({place.x, mLandscape->HeightAt({place.x, 0, place.y}), place.y});
  const Quat ahead = LookAlong({way.x, 0, way.y});
  GetObject().SetRotation(glm::slerp(GetObject().Rotation(), ahead, std::min(1.0f, Time::delta * 8)));
}

}  // namespace engine
