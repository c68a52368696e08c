// Vectors and colours of everything that is seen. Battles calculate with core/fint.h instead.
// Space: x right, y up, z forward (left-handed); a map point (x, y) lies at (x, 0, y). Angles in degrees.
#pragma once
#define GLM_FORCE_LEFT_HANDED
#define GLM_FORCE_SILENT_WARNINGS
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <optional>
#include <string_view>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

struct Colour {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Colour&) const = default;
  Colour operator*(const Colour& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  // "#1E2A38", "1E2A38" or with two more digits for alpha; none for anything else.
  static std::optional<Colour> Parse(std::string_view text);
};

struct Rect {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool operator==(const Rect&) const = default;
  float Width() const { return right - left; }
  float Height() const { return top - bottom; }
  Vec2 Centre() const { return {(left + right) / 2, (bottom + top) / 2}; }
  bool Contains(Vec2 p) const { return p.x >= left && p.x <= right && p.y >= bottom && p.y <= top; }
  // The smallest rectangle that holds both.
  Rect Joined(const Rect& o) const {
    return {std::min(left, o.left), std::min(bottom, o.bottom), std::max(right, o.right), std::max(top, o.top)};
  }
};

template <class T>
T Lerp(const T& a, const T& b, float t) {
  return a + (b - a) * t;
}
inline Colour Lerp(const Colour& a, const Colour& b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

// A cubic line from `a` to `b` that leaves and arrives with these slopes.
template <class T>
T Smooth(const T& a, const T& slopeA, const T& b, const T& slopeB, float t) {
  const float t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a + (t3 - 2 * t2 + t) * slopeA + (3 * t2 - 2 * t3) * b + (t3 - t2) * slopeB;
}

// Rotates by these degrees about z, then x, then y.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(Quat rotation);
// Turns z towards `direction` and keeps y as near to `up` as it can.
Quat LookAlong(Vec3 direction, Vec3 up = {0, 1, 0});
Mat4 Placed(Vec3 position, Quat rotation, Vec3 scale);
// The axis-aligned bounds of a rectangle after the transform.
Rect Moved(const Rect& rect, const Mat4& by);
// The intersection of two rectangles. When they lie apart, its width or height is below 0.
Rect Overlap(const Rect& a, const Rect& b);

}  // namespace engine
