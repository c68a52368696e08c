/*
 * Turns the question of what a camera sees into ranges for its target. The places are first turned
 * so that the camera looks along z. `Ahead` then bounds the target's z, `Aside` bounds its x for a
 * given z, and `Aim` moves the target into both and turns it back.
 */
#include "battlefield/camera/framing.h"

#include <algorithm>

namespace battlefield {

using engine::Vec3;

Framing::Framing(std::span<const Vec3> places, float angle, engine::Vec2 halfView, engine::Rect part)
    : mTurn(engine::FromEuler({0, angle, 0})),
      mEdges{part.left * halfView.x, part.bottom * halfView.y, part.right * halfView.x, part.top * halfView.y} {
  const engine::Quat back = glm::inverse(mTurn);
  for (const Vec3 place : places) mPlaces.push_back(back * place);
}

// Each edge of the part is a plane through the camera, and each place must lie on its inner side.
AimRange Framing::Ahead(float distance, float pitch) const {
  const float sine = std::sin(glm::radians(pitch)), cosine = std::cos(glm::radians(pitch));
  // Solves the edge's plane for the target's z, with the target at height 0. The pitch must be
  // steeper than the edge's ray, or the divisor is no longer positive. Looking straight down from
  // 100, edges at -0.5 and 0.5 let a ground place at z 10 allow -40 to 60.
  const auto limit = [&](Vec3 place, float edge) {
    return place.z + (place.y * (cosine + edge * sine) - edge * distance) / (sine - edge * cosine);
  };
  AimRange range;
  for (const Vec3 place : mPlaces) {
    range.low = std::max(range.low, limit(place, mEdges.top));
    range.high = std::min(range.high, limit(place, mEdges.bottom));
  }
  return range;
}

AimRange Framing::Aside(float distance, float pitch, float ahead) const {
  const float sine = std::sin(glm::radians(pitch)), cosine = std::cos(glm::radians(pitch));
  AimRange range;
  for (const Vec3 place : mPlaces) {
    const float depth = distance + (place.z - ahead) * cosine - place.y * sine;
    range.low = std::max(range.low, place.x - mEdges.right * depth);
    range.high = std::min(range.high, place.x - mEdges.left * depth);
  }
  return range;
}

bool Framing::Fits(float distance, float pitch) const {
  const AimRange ahead = Ahead(distance, pitch);
  // At `ahead.high` the depths are smallest and the room aside is narrowest, so what fits there
  // fits at every z of the range.
  return !ahead.IsEmpty() && !Aside(distance, pitch, ahead.high).IsEmpty();
}

Vec3 Framing::Aim(Vec3 target, float distance, float pitch, float play) const {
  // Without places the ranges are infinite, and their middle would be NaN.
  if (mPlaces.empty()) return target;
  Vec3 aim = glm::inverse(mTurn) * target;
  AimRange ahead = Ahead(distance, pitch);
  // A range of -40 to 60 with a play of 0.4 shrinks around its middle, 10, to -10 to 30.
  if (!ahead.IsEmpty()) ahead = ahead.Narrowed(play);
  // `high` is applied last and so wins in an empty range, which std::clamp does not allow.
  aim.z = std::min(std::max(aim.z, ahead.low), ahead.high);
  const AimRange aside = Aside(distance, pitch, aim.z).Narrowed(play);
  aim.x = aside.IsEmpty() ? aside.Middle() : std::clamp(aim.x, aside.low, aside.high);
  return mTurn * aim;
}

}  // namespace battlefield
