/*
 * Turns shakes into offsets that add up. Swings draws a random zigzag once, from zero back to
 * zero, and reads it by share of time, so a restarted jolt repeats its path. Jolts ages the
 * running ones, drops those that are over and sums the rest.
 */
#include "ui/camera/jolts.h"

#include "engine/base/random.h"

namespace ui {

using engine::Random;
using engine::Vec3;

Swings::Swings(float seconds, Tremor tremor) : mEase(tremor.ease), mTurningPoints{Vec3(0)} {
  // Half a second at vibrato 20 gives 10 swings: 9 random points between two zeros. The minimum of
  // 2 leaves one such point.
  const int swings = std::max(2, int(float(tremor.vibrato) * seconds));
  const float randomness = glm::radians(tremor.randomness);
  float direction = Random::Float(0, glm::two_pi<float>());
  for (int i = 1; i < swings; ++i) {
    direction += glm::pi<float>() + Random::Float(-randomness, randomness);
    const float tilt = Random::Float(-randomness, randomness);
    // A cubic decay makes one hard knock and a short tremble. An even one blurs the field for the whole time.
    const float left = std::pow(1 - float(i) / float(swings), 3.0f);
    const Vec3 way(std::cos(direction) * std::cos(tilt), std::sin(direction) * std::cos(tilt), std::sin(tilt));
    mTurningPoints.push_back(way * tremor.strength * left);
  }
  mTurningPoints.emplace_back(0);
}

Vec3 Swings::At(float share) const {
  const float place = mEase.At(std::clamp(share, 0.0f, 1.0f)) * float(mTurningPoints.size() - 1);
  // Share 1 can land on the last point, so the index stops one before it and i + 1 stays valid.
  const size_t i = std::min(size_t(std::max(place, 0.0f)), mTurningPoints.size() - 2);
  return engine::Lerp(mTurningPoints[i], mTurningPoints[i + 1], glm::smoothstep(0.0f, 1.0f, place - float(i)));
}

void Jolts::Start(float seconds, Course course) {
  mRunning.push_back({seconds, std::move(course)});
  mLatestRuns = true;
}

void Jolts::RestartLatest() {
  if (mLatestRuns) mRunning.back().age = 0;
}

void Jolts::Advance(float seconds) {
  const auto over = [](const Jolt& jolt) { return jolt.age >= jolt.seconds; };
  for (Jolt& jolt : mRunning) jolt.age += seconds;
  // Must come before the erasing: back() is the latest jolt only until that one is removed. The
  // flag also keeps back() off an empty list.
  mLatestRuns = mLatestRuns && !over(mRunning.back());
  std::erase_if(mRunning, over);
}

JoltOffset Jolts::Sum() const {
  JoltOffset sum;
  for (const Jolt& jolt : mRunning) {
    const JoltOffset offset = jolt.course(jolt.age);
    sum.distance += offset.distance;
    sum.position += offset.position;
    sum.rotation += offset.rotation;
  }
  return sum;
}

}  // namespace ui
