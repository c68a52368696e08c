/*
 * Turns a run of points into a chain of cubic Bézier curves. FitCubic gives each point a parameter
 * by chord length, solves for the tangent lengths by least squares and measures the worst point. A
 * near miss is refined with Newton steps; a larger one splits the run at the worst point and fits
 * both parts. The parts append to one shared result, so the left one must be fitted first.
 */
#include "core/fit_curves.h"

#include <array>
#include <stdexcept>

namespace core {
namespace {

using engine::Vec2;
using Points = std::span<const Vec2>;
using Parameters = std::vector<float>;  // one for each point, from 0 at the start of the curve to 1 at its end
using Curve = std::array<Vec2, 4>;

// The vector with length 1; zero for points that lie on each other.
Vec2 UnitVector(Vec2 v) {
  float length = glm::length(v);
  return length > 0 ? v / length : Vec2(0);
}

// The point of a Bézier curve, by repeated interpolation between neighbours.
template <std::size_t N>
Vec2 PointAt(std::array<Vec2, N> controls, float t) {
  // Each round leaves one point fewer: 4, 3, 2, 1. Writing in place works because step i reads
  // only i and i + 1, and the array is a copy.
  for (std::size_t count = N - 1; count > 0; --count) {
    for (std::size_t i = 0; i < count; ++i) controls[i] = (1 - t) * controls[i] + t * controls[i + 1];
  }
  return controls[0];
}

template <std::size_t N>
std::array<Vec2, N - 1> Derivative(const std::array<Vec2, N>& controls) {
  std::array<Vec2, N - 1> result;
  // The derivative of a Bézier curve is one degree lower: its controls are the differences of
  // neighbours times the degree, 3 for a cubic and then 2.
  for (std::size_t i = 0; i + 1 < N; ++i) result[i] = static_cast<float>(N - 1) * (controls[i + 1] - controls[i]);
  return result;
}

Parameters ByChordLength(Points points) {
  Parameters u = {0};
  for (std::size_t i = 1; i < points.size(); ++i) u.push_back(u.back() + glm::distance(points[i], points[i - 1]));
  float total = u.back();
  // Steps of 3 and 1 give 0, 3, 4 and then 0, 0.75, 1. If all points coincide, the parameters stay
  // 0 instead of becoming NaN.
  if (total > 0) {
    for (float& one : u) one /= total;
  }
  return u;
}

// One Newton step for each point, towards the place of the curve that is nearest to it.
Parameters Reparameterize(Points points, Parameters u, const Curve& curve) {
  auto first = Derivative(curve);
  auto second = Derivative(first);
  for (std::size_t i = 0; i < u.size(); ++i) {
    // At the nearest place the offset is at right angles to the slope, so their dot product is the
    // function to bring to 0, and the denominator is its derivative.
    Vec2 offset = PointAt(curve, u[i]) - points[i], slope = PointAt(first, u[i]);
    float denominator = glm::dot(slope, slope) + glm::dot(offset, PointAt(second, u[i]));
    if (denominator != 0) u[i] -= glm::dot(offset, slope) / denominator;
  }
  return u;
}

// Both tangents point into the curve, the end one backwards, so useful lengths are positive.
Curve WithTangents(Points points, Vec2 startTangent, float startLength, Vec2 endTangent, float endLength) {
  return {points.front(), points.front() + startTangent * startLength, points.back() + endTangent * endLength,
          points.back()};
}

// The lengths of the tangents that bring the curve nearest to all points.
Curve LeastSquares(Points points, const Parameters& u, Vec2 startTangent, Vec2 endTangent) {
  float c00 = 0, c01 = 0, c11 = 0, x0 = 0, x1 = 0;
  for (std::size_t i = 0; i < points.size(); ++i) {
    float t = u[i], s = 1 - t;
    float b0 = s * s * s, b1 = 3 * t * s * s, b2 = 3 * t * t * s, b3 = t * t * t;
    Vec2 a0 = startTangent * b1, a1 = endTangent * b2;
    // What is left of the point when both inner controls sit on the ends; the tangents have to
    // supply it.
    Vec2 rest = points[i] - (points.front() * b0 + points.front() * b1 + points.back() * b2 + points.back() * b3);
    c00 += glm::dot(a0, a0);
    c01 += glm::dot(a0, a1);
    c11 += glm::dot(a1, a1);
    x0 += glm::dot(a0, rest);
    x1 += glm::dot(a1, rest);
  }
  // Cramer's rule for c00 * start + c01 * end = x0 and c01 * start + c11 * end = x1.
  float determinant = c00 * c11 - c01 * c01;
  float startLength = determinant == 0 ? 0 : (x0 * c11 - x1 * c01) / determinant;
  float endLength = determinant == 0 ? 0 : (c00 * x1 - c01 * x0) / determinant;
  float distance = glm::distance(points.front(), points.back());
  // A negative or tiny length would turn the curve back at its end. One bad length replaces both,
  // and so does a determinant of 0, which left them at 0.
  if (startLength < 1e-6f * distance || endLength < 1e-6f * distance) startLength = endLength = distance / 3;
  return WithTangents(points, startTangent, startLength, endTangent, endLength);
}

struct Error {
  float size = 0;     // squared distance
  std::size_t point;  // the last of the points that are farthest off
};

Error LargestError(Points points, const Parameters& u, const Curve& curve) {
  // With three or more points the result is an inner one, from the middle if nothing replaces it,
  // so FitCubic can read both neighbours. The ends are skipped because the curve passes through
  // them.
  Error error{.point = points.size() / 2};
  for (std::size_t i = 1; i + 1 < points.size(); ++i) {
    Vec2 offset = PointAt(curve, u[i]) - points[i];
    float size = glm::dot(offset, offset);
    if (size >= error.size) error = {size, i};
  }
  return error;
}

void FitCubic(Points points, Vec2 startTangent, Vec2 endTangent, float allowed, std::vector<Vec2>& result) {
  // Leaves out the first control, which is already the end of the curve before or the first point
  // of the run.
  auto append = [&](const Curve& curve) { result.insert(result.end(), curve.begin() + 1, curve.end()); };
  if (points.size() == 2) {
    float third = glm::distance(points[0], points[1]) / 3;
    return append(WithTangents(points, startTangent, third, endTangent, third));
  }

  Parameters u = ByChordLength(points);
  Curve curve = LeastSquares(points, u, startTangent, endTangent);
  Error error = LargestError(points, u, curve);
  // With 4 allowed, errors from 4 to below 16 are refined, at most four times. With 1 or less
  // allowed the range is empty and a miss splits at once.
  if (error.size >= allowed && error.size < allowed * allowed) {
    for (int i = 0; i < 4 && error.size >= allowed; ++i) {
      u = Reparameterize(points, std::move(u), curve);
      curve = LeastSquares(points, u, startTangent, endTangent);
      error = LargestError(points, u, curve);
    }
  }
  if (error.size < allowed) return append(curve);

  // Points back into the left part; the right part takes its negation, so the curves join without
  // a corner.
  Vec2 tangent = UnitVector(points[error.point - 1] - points[error.point + 1]);
  // Both parts keep the split point: at index 4 the left has 0 to 4 and the right starts at 4.
  // Each is shorter than the run but has at least 2 points, so the recursion ends.
  FitCubic(points.first(error.point + 1), startTangent, tangent, allowed, result);
  FitCubic(points.subspan(error.point), -tangent, endTangent, allowed, result);
}

}  // namespace

std::vector<Vec2> FitCurves::FitCurve(Points points, float error, std::optional<Vec2> startTangent) {
  if (points.size() < 2 || points.size() > MAXPOINTS) throw std::out_of_range("FitCurve needs 2 to 10000 points");
  std::vector<Vec2> result;
  FitCubic(points, startTangent.value_or(UnitVector(points[1] - points[0])),
           UnitVector(points[points.size() - 2] - points.back()), error, result);
  return result;
}

}  // namespace core
