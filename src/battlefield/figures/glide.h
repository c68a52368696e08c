#pragma once
#include "engine/base/clock.h"
#include "engine/base/maths.h"

namespace battlefield {

// Makes a place that changes in battle steps move evenly from frame to frame, one beat of the clock behind. A beat
// holds two steps at double speed, which changes nothing here.
class Glide {
 public:
  void Jump(engine::Vec3 place) {
    mFrom = mTo = place;
    mBeat = engine::Time::step;
  }

  // Call it once a frame with the place that the simulation has now. It gives the place to draw.
  engine::Vec3 Follow(engine::Vec3 place) {
    const int64_t beats = engine::Time::step - mBeat;
    if (beats > 0)
      mFrom = engine::Lerp(place, mTo, 1 / static_cast<float>(beats));
    else if (place != mTo)
      mFrom = place;  // it was put there between two steps, as a drag does
    mTo = place;
    mBeat = engine::Time::step;
    return engine::Lerp(mFrom, mTo, engine::Time::stepShare);
  }

 private:
  engine::Vec3 mFrom{0}, mTo{0};
  int64_t mBeat = 0;
};

}  // namespace battlefield
