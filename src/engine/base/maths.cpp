/*
 * Reads colours, converts rotations and calculates rectangle bounds, without any state of its own.
 * FromEuler and ToEuler rely on the same order of axes, so a change to one needs the other changed
 * too.
 */
#include "engine/base/maths.h"

#include <charconv>

namespace engine {

std::optional<Colour> Colour::Parse(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return {};
  unsigned value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  // Puts red at bit 24 in both forms: 1E2A38 becomes 0x1E2A38FF, which is opaque.
  if (text.size() == 6) value = value << 8 | 0xFF;
  const auto part = [&](int shift) { return float(value >> shift & 0xFF) / 255.0f; };
  return Colour{part(24), part(16), part(8), part(0)};
}

Quat FromEuler(Vec3 degrees) {
  const Vec3 r = glm::radians(degrees);
  return glm::angleAxis(r.y, Vec3(0, 1, 0)) * glm::angleAxis(r.x, Vec3(1, 0, 0)) * glm::angleAxis(r.z, Vec3(0, 0, 1));
}

Vec3 ToEuler(Quat q) {
  const glm::mat3 m = glm::mat3_cast(q);
  const float level = std::hypot(m[2][0], m[2][2]);
  const float pitch = std::atan2(-m[2][1], level);
  // With z pointing straight up or down, turns about y and z share one axis and cannot be told
  // apart. The whole turn goes to y.
  if (level < 1e-5f) return glm::degrees(Vec3(pitch, std::atan2(-m[0][2], m[0][0]), 0));
  return glm::degrees(Vec3(pitch, std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])));
}

Quat LookAlong(Vec3 direction, Vec3 up) {
  if (glm::dot(direction, direction) < 1e-12f) return Quat(1, 0, 0, 0);
  const Vec3 z = glm::normalize(direction);
  Vec3 x = glm::cross(up, z);
  // `up` is zero or parallel to z, so another is chosen; straight up and straight down both give x
  // = (1, 0, 0).
  if (glm::dot(x, x) < 1e-12f) x = glm::cross(std::abs(z.y) > 0.9f ? Vec3(0, 0, z.y > 0 ? -1 : 1) : Vec3(0, 1, 0), z);
  x = glm::normalize(x);
  return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

Mat4 Placed(Vec3 position, Quat rotation, Vec3 scale) {
  Mat4 m = glm::mat4_cast(rotation);
  // Scaling the columns applies the scale before the rotation, along the object's own axes.
  m[0] *= scale.x;
  m[1] *= scale.y;
  m[2] *= scale.z;
  m[3] = Vec4(position, 1);
  return m;
}

Rect Overlap(const Rect& a, const Rect& b) {
  return {std::max(a.left, b.left), std::max(a.bottom, b.bottom), std::min(a.right, b.right), std::min(a.top, b.top)};
}

Rect Moved(const Rect& rect, const Mat4& by) {
  // Starts inside out, so that the first corner replaces all four sides.
  Rect moved{INFINITY, INFINITY, -INFINITY, -INFINITY};
  for (const Vec2 corner : {Vec2(rect.left, rect.bottom), Vec2(rect.right, rect.bottom), Vec2(rect.right, rect.top),
                            Vec2(rect.left, rect.top)}) {
    const Vec3 at(by * Vec4(corner, 0, 1));
    moved = moved.Joined({at.x, at.y, at.x, at.y});
  }
  return moved;
}

}  // namespace engine
