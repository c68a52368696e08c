#pragma once
#include "engine/base/clock.h"
#include "engine/base/maths.h"

namespace battlefield {

// Smooths a position that changes only in fixed updates: the drawn position moves evenly from frame to frame, one
// update behind. At double speed an update holds two steps, which makes no difference here.
class Glide {
 public:
  void Jump(engine::Vec3 place) {
    mFrom = mTo = place;
    mBeat = engine::Time::step;
  }

  // Call it once a frame with the simulation's present position. Returns the position to draw.
  engine::Vec3 Follow(engine::Vec3 place) {
    const int64_t beats = engine::Time::step - mBeat;
    if (beats > 0)
      mFrom = engine::Lerp(place, mTo, 1 / static_cast<float>(beats));
    else if (place != mTo)
      mFrom = place;  // it was moved between two updates, as by a drag
    mTo = place;
    mBeat = engine::Time::step;
    return engine::Lerp(mFrom, mTo, engine::Time::stepShare);
  }

 private:
  engine::Vec3 mFrom{0}, mTo{0};
  int64_t mBeat = 0;
};

}  // namespace battlefield
