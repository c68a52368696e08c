#pragma once

#include "battle/core/kinds.h"
#include "core/shapes.h"

namespace battle {

// An area on the map that pushes what stands in it.
class BaseBlast {
 public:
  explicit BaseBlast(FVector2 mapPos) : MapPos(mapPos) {}
  virtual ~BaseBlast() = default;

  FVector2 MapPos;

  virtual FInt BoundingRadius() const = 0;
  virtual bool IsInside(FVector2 point) const = 0;
  // Returns the sum of the push away from the centre and the constant push.
  FVector2 GetTogetherForce(FVector2 point) const;

 protected:
  virtual FVector2 GetDistanceForce(FVector2 point) const = 0;
  FVector2 GetVelocityForce(FVector2 point) const;
};

class CircleBlast : public BaseBlast {
 public:
  CircleBlast(FVector2 mapPos, FInt radius) : BaseBlast(mapPos), mRadius(radius) {}

  FInt BoundingRadius() const override { return mRadius; }
  bool IsInside(FVector2 point) const override { return core::Circle{MapPos, mRadius}.IsInCircle(point); }

 protected:
  // A point at the centre is pushed in a direction drawn from SyncRandom::Sync.
  FVector2 GetDistanceForce(FVector2 point) const override;

 private:
  FInt mRadius;
};

}  // namespace battle
