#pragma once

#include <array>
#include <vector>

#include "core/fvector.h"

// The areas in which battles look for targets. All are small values, cheap to build where they are needed.
namespace core {

struct Rectangle;

struct Circle {
  FVector2 Center;
  FInt Radius;

  bool IsInCircle(FVector2 point) const;               // on the edge counts as inside
  bool IsIntersect(const Circle& other) const;         // touching is not enough
  bool IsIntersect(const Rectangle& rectangle) const;  // touching is enough
};

// A rectangle whose sides lie along the axes. The edges belong to it: touching counts in every test.
struct Rectangle {
  FVector2 Center;
  FInt Width;   // along x
  FInt Height;  // along y

  Rectangle() = default;
  Rectangle(FVector2 center, FInt width, FInt height) : Center(center), Width(width), Height(height) {}
  Rectangle(FVector2 topLeft, FVector2 bottomRight)
      : Center((topLeft + bottomRight) / 2), Width(bottomRight.X - topLeft.X), Height(topLeft.Y - bottomRight.Y) {}

  FInt HalfWidth() const { return Width / 2; }
  FInt HalfHeight() const { return Height / 2; }
  FVector2 TopLeft() const { return Center + FVector2{-HalfWidth(), HalfHeight()}; }
  FVector2 TopRight() const { return Center + FVector2{HalfWidth(), HalfHeight()}; }
  FVector2 BottomLeft() const { return Center - FVector2{HalfWidth(), HalfHeight()}; }
  FVector2 BottomRight() const { return Center + FVector2{HalfWidth(), -HalfHeight()}; }

  bool IsIntersect(FVector2 point) const;
  bool IsIntersect(const Rectangle& other) const;
};

// A rectangle turned towards a direction. The width lies along the direction, the height across it.
struct Box2D {
  FVector2 Center;
  FVector2 Direction;  // used as it is; make it of length 1
  FInt Width;
  FInt Height;

  Box2D() = default;
  // Without an angle the direction is raw (65535, 0), and the box a raw unit smaller than asked for.
  Box2D(FVector2 center, FInt width, FInt height, FInt radian = 0);
  Box2D(FVector2 center, FInt width, FInt height, FVector2 direction);
  // Starts at `basePoint`, the middle of the back edge. Normalises the direction; throws std::invalid_argument for
  // zero.
  Box2D(FVector2 basePoint, FVector2 direction, FInt width, FInt height);

  // The middles of the back and the front edge. Setting one moves the box.
  FVector2 BasePoint() const { return Center - HalfLength(); }
  FVector2 FrontPoint() const { return Center + HalfLength(); }
  void SetBasePoint(FVector2 point) { Center = HalfLength() + point; }
  void SetFrontPoint(FVector2 point) { Center = point - HalfLength(); }

  // Corners, counter-clockwise: front right, front left, back left, back right.
  FVector2 D1() const { return Center + Corner(true, false); }
  FVector2 D2() const { return Center + Corner(true, true); }
  FVector2 D3() const { return Center + Corner(false, true); }
  FVector2 D4() const { return Center + Corner(false, false); }

  // How far the corners reach in a direction of length 1, from the map's origin or from the centre; at least 0.
  FInt GetMaxLength(FVector2 direction) const;
  FInt GetMaxLength2(FVector2 direction) const;

  // Where a line crosses the edges; twice the same point where it goes through a corner.
  std::vector<FVector2> Intersect(FVector2 from, FVector2 to) const;

  // Edges count as inside and touching as meeting, up to a raw unit of rounding. Within 0.1 of the centre every point
  // is inside.
  bool IsIntersect(FVector2 point) const;
  bool IsIntersect(const Circle& circle) const;
  bool IsIntersect(const Rectangle& rectangle) const;
  bool IsIntersect(const Box2D& other) const;

 private:
  FVector2 HalfLength() const { return Direction * FInt::_0_5 * Width; }
  FVector2 Normal() const { return {-Direction.Y, Direction.X}; }
  FVector2 Corner(bool front, bool left) const;  // from the centre
  std::array<FVector2, 4> Corners() const { return {D1(), D2(), D3(), D4()}; }
  // Whether a circle's centre, or a point with no radius, lies near enough along both axes and in its own direction.
  bool Reaches(FVector2 offset, FInt radius) const;
};

// A part of a disc, like a slice of cake. Neither its edges nor its tip belong to it.
class Sector {
 public:
  Sector() = default;
  // `theta` is the full angle in radians.
  Sector(FVector2 center, FInt radius, FInt theta, FVector2 direction);

  FVector2 Center;
  FInt Radius;

  FInt Theta() const { return mTheta; }
  void SetTheta(FInt theta);
  FInt HalfTheta() const { return mTheta / 2; }
  FInt CosHalfTheta() const { return mCosHalfTheta; }
  FInt HalfRadius() const { return Radius / 2; }
  FVector2 Direction() const { return mDirection; }  // of length 1
  void SetDirection(FVector2 direction) { mDirection = direction.Normalize(); }

  bool IsInSector(FVector2 point) const;
  bool IsInSector(const Circle& circle) const;  // whether the circle touches the sector

 private:
  FInt mTheta;
  FInt mCosHalfTheta, mSinHalfTheta;
  FVector2 mDirection;
};

// The three circles around a unit. The unit owns the struct and moves its centre along.
struct UnitCircle {
  FVector2 Center;
  FInt ColliderRadius;
  FInt PerceptionRadius;
  FInt AttackRadius;

  bool IsInColliderCircle(FVector2 point) const { return Circle{Center, ColliderRadius}.IsInCircle(point); }
  bool IsInPerceptionCircle(FVector2 point) const { return Circle{Center, PerceptionRadius}.IsInCircle(point); }
  bool IsInAttackCircle(FVector2 point) const { return Circle{Center, AttackRadius}.IsInCircle(point); }
  bool IsIntersectColliderCircle(const Circle& other) const { return other.IsIntersect({Center, ColliderRadius}); }
  bool IsIntersectPerceptionCircle(const Circle& other) const { return other.IsIntersect({Center, PerceptionRadius}); }
  bool IsIntersectAttackCircle(const Circle& other) const { return other.IsIntersect({Center, AttackRadius}); }
};

}  // namespace core
