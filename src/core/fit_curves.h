#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/base/maths.h"

namespace core {

// Fits cubic Bezier curves to a line of drawn points (Schneider, Graphics Gems, 1990).
struct FitCurves {
  static constexpr std::size_t MAXPOINTS = 10000;

  // Three control points for each curve: two between its ends, and its end, where the next one starts. The first
  // point is the start of the first curve. `error` is the squared distance that no point may reach.
  // std::out_of_range for fewer than 2 or more than MAXPOINTS points. With a `startTangent`, of length 1, the first
  // curve goes on smoothly from an earlier one.
  static std::vector<engine::Vec2> FitCurve(std::span<const engine::Vec2> points, float error,
                                            std::optional<engine::Vec2> startTangent = {});
};

}  // namespace core
