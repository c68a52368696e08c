// Tells rubbing from a finger that only rests: it adds up the moves of the last 15 fixed steps, in screen points.
#pragma once
#include <array>
#include <numeric>

#include "engine/base/maths.h"

namespace features {

class RubMeasure {
 public:
  // A new touch counts as rubbing for 13 steps, which gives the finger time to start.
  void Start(engine::Vec2 pointer) {
    mMoves.fill(Least);
    mSteps = 0;
    mLast = pointer;
  }
  void Step(engine::Vec2 pointer, bool onFigure) {
    ++mSteps;
    if (!onFigure) return mMoves.fill(0);
    mMoves[mSteps % mMoves.size()] = glm::distance(pointer, mLast);
    mLast = pointer;
  }
  bool Rubs() const { return std::accumulate(mMoves.begin(), mMoves.end(), 0.f) > Least; }

 private:
  static constexpr float Least = 10;
  std::array<float, 15> mMoves{};
  size_t mSteps = 0;
  engine::Vec2 mLast{0};
};

}  // namespace features
