/*
 * Finds what a ray meets among the colliders now shown. Shown and Hidden keep one shared list,
 * which CastAll walks: it filters by layer, asks Meet for a distance and sorts the hits. Boxes are
 * solved in their object's space, capsules in the world as two balls and a cylinder. Distances are
 * multiples of the ray's direction, and the formula for balls needs that direction to have length
 * 1.
 */
#include "engine/draw/collider.h"

#include "engine/scene/type.h"

namespace engine {

COMPONENT(Collider, Component)
COMPONENT(BoxCollider, Collider, (centre, size))
COMPONENT(CapsuleCollider, Collider, (centre, radius, height))

static std::vector<Collider*>& List() {
  // Never deleted, so a collider hidden while the program's statics are destroyed still finds it.
  static auto& list = *new std::vector<Collider*>;
  return list;
}

void Collider::Shown() { List().push_back(this); }
void Collider::Hidden() { std::erase(List(), this); }

static Vec3 InWorld(const Component& component, Vec3 point) {
  return Vec3(component.GetObject().World() * Vec4(point, 1));
}

// Computes in the object's own space, where the box is upright. The ray's direction keeps its scale, so distances stay
// those of the world.
static std::optional<float> MeetBox(const Ray& ray, const Mat4& world, Vec3 centre, Vec3 size) {
  const Mat4 inside = glm::inverse(world);
  // With a world scale of 2, a unit box met from z = -10 along +z gives origin -5 and direction
  // 0.5, so it is entered at 4.5 / 0.5 = 9, as in the world.
  const Vec3 origin = Vec3(inside * Vec4(ray.origin, 1)) - centre, direction = Vec3(inside * Vec4(ray.direction, 0));
  // Starting at 0 gives 0 to a ray that begins inside, and makes a box behind it fail the last
  // test.
  float from = 0, upTo = INFINITY;
  for (int i = 0; i < 3; ++i) {
    const float half = std::abs(size[i]) / 2;
    // Parallel to these two faces there is nothing to divide by; the origin must already lie
    // between them.
    if (std::abs(direction[i]) < 1e-9f) {
      if (std::abs(origin[i]) > half) return {};
      continue;
    }
    const float a = (-half - origin[i]) / direction[i], b = (half - origin[i]) / direction[i];
    from = std::max(from, std::min(a, b));
    upTo = std::min(upTo, std::max(a, b));
  }
  return from <= upTo ? std::optional(from) : std::nullopt;
}

std::optional<float> BoxCollider::Meet(const Ray& ray) const { return MeetBox(ray, GetObject().World(), centre, size); }
Vec3 BoxCollider::Centre() const { return InWorld(*this, centre); }

static std::optional<float> MeetBall(const Ray& ray, Vec3 centre, float radius) {
  const Vec3 from = ray.origin - centre;
  const float along = glm::dot(from, ray.direction), outside = glm::dot(from, from) - radius * radius;
  if (outside <= 0) return 0;
  const float root = along * along - outside;
  if (root < 0 || along > 0) return {};
  return -along - std::sqrt(root);
}

std::optional<float> CapsuleCollider::Meet(const Ray& ray) const {
  const Mat4& world = GetObject().World();
  const float thick = radius * std::max(glm::length(Vec3(world[0])), glm::length(Vec3(world[2])));
  // From the middle to each ball's centre: height 2 and radius 0.5 give 0.5. A height below both
  // radii leaves one ball.
  const float half = std::max(height / 2 - radius, 0.0f);
  const Vec3 foot = InWorld(*this, centre - Vec3(0, half, 0)), top = InWorld(*this, centre + Vec3(0, half, 0));
  std::optional<float> nearest = MeetBall(ray, foot, thick);
  const auto consider = [&](std::optional<float> hit) {
    if (hit && (!nearest || *hit < *nearest)) nearest = hit;
  };
  consider(MeetBall(ray, top, thick));

  // The side: an endless cylinder, of which only the part between the ends counts.
  const Vec3 axis = top - foot, from = ray.origin - foot;
  // The squared length: a dot product with the axis divided by it is 0 at the foot and 1 at the
  // top.
  const float length = glm::dot(axis, axis);
  if (length < 1e-12f) return nearest;
  const Vec3 across = ray.direction - axis * (glm::dot(ray.direction, axis) / length);
  const Vec3 start = from - axis * (glm::dot(from, axis) / length);
  const float a = glm::dot(across, across), b = glm::dot(across, start), c = glm::dot(start, start) - thick * thick;
  const auto between = [&](float distance) {
    const float up = glm::dot(from + ray.direction * distance, axis) / length;
    return up >= 0 && up <= 1;
  };
  if (c <= 0 && between(0)) return 0;
  const float root = b * b - a * c;
  if (a < 1e-12f || root < 0) return nearest;
  const float distance = (-b - std::sqrt(root)) / a;
  if (distance >= 0 && between(distance)) consider(distance);
  return nearest;
}
Vec3 CapsuleCollider::Centre() const { return InWorld(*this, centre); }

std::vector<RayHit> CastAll(const Ray& ray, float reach, uint32_t layers) {
  std::vector<RayHit> hits;
  for (Collider* collider : List()) {
    if (!(layers >> (collider->GetObject().layer & 31) & 1)) continue;
    const std::optional<float> distance = collider->Meet(ray);
    if (distance && *distance <= reach) hits.push_back({collider, ray.origin + ray.direction * *distance, *distance});
  }
  std::ranges::stable_sort(hits, {}, &RayHit::distance);
  return hits;
}

}  // namespace engine
