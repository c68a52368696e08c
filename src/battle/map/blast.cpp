/*
 * Computes the push on a point as an outward force plus a constant one along -X that acts only
 * inside the shape.
 */
#include "battle/map/blast.h"

#include "core/random.h"

namespace battle {
namespace {

constexpr FVector2 VelocityForce = {-5, 0};
constexpr FInt CentreForce = 10, RimForce = 10;

}  // namespace

FVector2 BaseBlast::GetVelocityForce(FVector2 point) const { return IsInside(point) ? VelocityForce : FVector2::Zero; }

FVector2 BaseBlast::GetTogetherForce(FVector2 point) const {
  FVector2 distanceForce = GetDistanceForce(point);
  return distanceForce + GetVelocityForce(point);
}

FVector2 CircleBlast::GetDistanceForce(FVector2 point) const {
  FVector2 offset = point - MapPos;
  // An offset this close to zero has no usable direction to normalise.
  if (offset.SqrMagnitude() < FInt::_0_0_0_1) {
    FInt angle = core::SyncRandom::Sync.Range(FInt::Zero, FInt::TwoPIF);
    return FVector2{FInt::Cos(angle), FInt::Sin(angle)} * CentreForce;
  }
  if (!IsInside(point)) return FVector2::Zero;
  // 1 at the centre, 0 at the rim; while both forces are 10, the push is 10 throughout.
  FInt nearness = 1 - offset.Magnitude() / mRadius;
  return offset.Normalize(RimForce + (CentreForce - RimForce) * nearness);
}

}  // namespace battle
