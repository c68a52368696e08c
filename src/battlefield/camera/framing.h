// Tells where a camera must aim to show places of the field within a part of the screen. Its angle, pitch and distance
// are given, so the places limit its target ahead, and then to the sides.
#pragma once
#include <span>
#include <vector>

#include "engine/draw/camera.h"

namespace battlefield {

// The values that a coordinate of the target may have. Empty when the places are too far apart for this distance.
struct AimRange {
  float low = -INFINITY, high = INFINITY;

  bool IsEmpty() const { return low > high; }
  float Middle() const { return (low + high) / 2; }
  AimRange Narrowed(float share) const {
    return {engine::Lerp(Middle(), low, share), engine::Lerp(Middle(), high, share)};
  }
};

class Framing {
 public:
  // `angle` is the camera's, in degrees. `part` is a part of the picture in shares of its half: -1 to 1.
  Framing(std::span<const engine::Vec3> places, float angle, engine::Vec2 halfView, engine::Rect part);

  bool Fits(float distance, float pitch) const;
  // Returns the nearest target to `target` from which all places are seen. If there is none, those at the lower edge
  // of the part stay in view. With less `play` than 1 the places are kept nearer to the middle of the part.
  engine::Vec3 Aim(engine::Vec3 target, float distance, float pitch, float play) const;

 private:
  AimRange Ahead(float distance, float pitch) const;
  AimRange Aside(float distance, float pitch, float ahead) const;

  std::vector<engine::Vec3> mPlaces;  // turned so that the camera looks along z
  engine::Quat mTurn;                 // from there back to the world
  engine::Rect mEdges;                // of the part, at a distance of 1 from the camera
};

}  // namespace battlefield
