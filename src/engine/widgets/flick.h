// The speed of a finger that drags something, and the glide after it lets go. Both are counted over time, so the same
// flick glides equally far at every rate of events and frames.
#pragma once
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/maths.h"

namespace engine {

struct Flick {
  // The share of a speed that is left after some time.
  static float Left(float strength, float seconds) { return std::exp(-strength * seconds); }

  Vec2 speed{0};  // units a second

  void Drag(Vec2 way) { mWay += way; }

  // Once a frame while the finger drags. With the usual strength the last tenth of a second counts, so a finger that
  // stopped before it let go leaves no glide.
  void Measure(float seconds, float strength = 20) {
    if (seconds > 0) speed = Lerp(std::exchange(mWay, Vec2(0)) / seconds, speed, Left(strength, seconds));
  }
  // When the finger is lifted, which is in the middle of a frame. What it has moved there counts only if that makes the
  // flick faster.
  void LetGo(float strength = 20) {
    if (glm::length(mWay) > glm::length(speed) * Time::realDelta) Measure(Time::realDelta, strength);
  }

  // The distance of the glide in `seconds`; lowers `speed`.
  Vec2 Glide(float seconds, float loss) {
    const Vec2 before = std::exchange(speed, speed * Left(loss, seconds));
    return (before - speed) / loss;
  }

 private:
  Vec2 mWay{0};  // since the last measure
};

}  // namespace engine
