// Shapes that rays from the screen meet: what a finger touches in the world.
#pragma once
#include <vector>

#include "engine/draw/camera.h"

namespace engine {

class Collider : public Component {
 public:
  // The distance along the ray at which it enters the collider; 0 when it begins inside, none when it misses.
  virtual std::optional<float> Meet(const Ray& ray) const = 0;
  virtual Vec3 Centre() const = 0;  // in the world

  void Shown() final;
  void Hidden() final;
};

class BoxCollider : public Collider {
 public:
  Vec3 centre{0}, size{1};
  std::optional<float> Meet(const Ray& ray) const override;
  Vec3 Centre() const override;
};

// A capsule that stands upright in its object's space; `height` includes both round ends.
class CapsuleCollider : public Collider {
 public:
  Vec3 centre{0};
  float radius = 0.5f, height = 2;
  std::optional<float> Meet(const Ray& ray) const override;
  Vec3 Centre() const override;
};

struct RayHit {
  Collider* collider;
  Vec3 point;
  float distance;
};

// Finds the colliders that a ray meets, of active objects in the layers of the mask.
std::vector<RayHit> CastAll(const Ray& ray, float reach = INFINITY, uint32_t layers = ~0u);  // nearest first

}  // namespace engine
