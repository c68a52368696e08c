/*
 * Answers in fixed-point numbers whether circles, axis-aligned rectangles, turned boxes and
 * sectors contain a point or overlap one another. Two boxes are projected onto their axes through
 * Extent, while a circle or a point against a box goes through Reaches(). A sector checks the
 * circle's centre against an enlarged copy of itself, then its corners, and hands the strips
 * beside its straight edges to Box2D. Whether touching counts differs from test to test, so < and
 * <= are not interchangeable.
 */
#include "core/shapes.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

namespace core {
namespace {

// Where the lines a0-a1 and b0-b1 cross, ends included. Lines that are nearly parallel do not.
std::optional<FVector2> Crossing(FVector2 a0, FVector2 a1, FVector2 b0, FVector2 b1) {
  FVector2 a = a1 - a0, b = b1 - b0, between = a0 - b0;
  FInt denominator = -b.X * a.Y + a.X * b.Y;
  // This cross product shrinks with the lengths of the lines as well as with their angle, so very
  // short lines count as parallel too.
  if (FInt::Abs(denominator) < FInt::_0_0_1) return std::nullopt;
  // Both results are shares of the way along a line: for (0, 0)-(2, 0) and (1, -1)-(1, 1) the
  // denominator is 4, both shares are 0.5 and the crossing is (1, 0).
  FInt alongB = (-a.Y * between.X + a.X * between.Y) / denominator;
  FInt alongA = (b.X * between.Y - b.Y * between.X) / denominator;
  if (alongA < 0 || alongA > 1 || alongB < 0 || alongB > 1) return std::nullopt;
  return a0 + a * alongA;
}

// The stretch that a box covers on an axis.
struct Extent {
  FInt Min, Max;

  Extent(FVector2 axis, const std::array<FVector2, 4>& corners) : Min(axis.Dot(corners[0])), Max(Min) {
    for (FVector2 corner : corners) {
      Min = std::min(Min, axis.Dot(corner));
      Max = std::max(Max, axis.Dot(corner));
    }
  }
};

}  // namespace

bool Circle::IsInCircle(FVector2 point) const { return (point - Center).SqrMagnitude() <= Radius * Radius; }

bool Circle::IsIntersect(const Circle& other) const {
  FInt reach = other.Radius + Radius;
  return (other.Center - Center).SqrMagnitude() < reach * reach;
}

bool Circle::IsIntersect(const Rectangle& rectangle) const {
  FInt beyondX = FInt::Abs(Center.X - rectangle.Center.X) - rectangle.HalfWidth();
  FInt beyondY = FInt::Abs(Center.Y - rectangle.Center.Y) - rectangle.HalfHeight();
  if (beyondX > Radius || beyondY > Radius) return false;
  // Beside a side the checks above settle it; off a corner the distance to that corner decides.
  // With radius 1, a centre 0.8 beyond both sides passes each check, but 0.64 + 0.64 is more than
  // 1.
  return beyondX <= 0 || beyondY <= 0 || FVector2{beyondX, beyondY}.SqrMagnitude() <= Radius * Radius;
}

bool Rectangle::IsIntersect(FVector2 point) const { return IsIntersect(Rectangle{point, 0, 0}); }

bool Rectangle::IsIntersect(const Rectangle& other) const {
  return FInt::Abs(Center.X - other.Center.X) <= HalfWidth() + other.HalfWidth() &&
         FInt::Abs(Center.Y - other.Center.Y) <= HalfHeight() + other.HalfHeight();
}

Box2D::Box2D(FVector2 center, FInt width, FInt height, FInt radian)
    : Box2D(center, width, height, FVector2{FInt::Cos(radian), FInt::Sin(radian)}) {}

Box2D::Box2D(FVector2 center, FInt width, FInt height, FVector2 direction)
    : Center(center), Direction(direction), Width(width), Height(height) {}

Box2D::Box2D(FVector2 basePoint, FVector2 direction, FInt width, FInt height)
    : Direction(direction.Normalize()), Width(width), Height(height) {
  if (direction.IsZero()) throw std::invalid_argument("Direction is zero");
  SetBasePoint(basePoint);
}

// Negating the direction before the product, and halving last, are part of the result.
FVector2 Box2D::Corner(bool front, bool left) const {
  FVector2 along = (front ? Direction : -Direction) * Width;
  FVector2 across = {Direction.Y * Height, Direction.X * Height};
  FVector2 corner =
      left ? FVector2{along.X - across.X, along.Y + across.Y} : FVector2{along.X + across.X, along.Y - across.Y};
  return corner * FInt::_0_5;
}

FInt Box2D::GetMaxLength(FVector2 direction) const { return std::max(FInt::Zero, Extent(direction, Corners()).Max); }

FInt Box2D::GetMaxLength2(FVector2 direction) const {
  return Box2D(FVector2::Zero, Width, Height, Direction).GetMaxLength(direction);
}

std::vector<FVector2> Box2D::Intersect(FVector2 from, FVector2 to) const {
  std::vector<FVector2> points;
  auto corners = Corners();
  for (std::size_t i = 0; i < corners.size(); ++i) {
    if (auto point = Crossing(corners[i], corners[(i + 1) % 4], from, to)) points.push_back(*point);
  }
  return points;
}

bool Box2D::Reaches(FVector2 offset, FInt radius) const {
  if (FInt::Abs(offset.Dot(Direction)) > radius + FInt::_0_5 * Width) return false;
  if (FInt::Abs(offset.Dot(Normal())) > radius + FInt::_0_5 * Height) return false;
  // The checks above still let through circles off a corner, so the box's reach towards the circle
  // decides there. For a 4 by 2 box and radius 1, the offset (2.9, 1.9) passes both, but its
  // length 3.47 is more than 2.22 + 1.
  return offset.Magnitude() <= GetMaxLength2(offset.Normalize()) + radius;
}

bool Box2D::IsIntersect(FVector2 point) const {
  FVector2 offset = point - Center;
  return offset.SqrMagnitude() < FInt::_0_0_1 || Reaches(offset, 0);
}

bool Box2D::IsIntersect(const Circle& circle) const { return Reaches(circle.Center - Center, circle.Radius); }

bool Box2D::IsIntersect(const Rectangle& rectangle) const {
  return IsIntersect(Box2D(rectangle.Center, rectangle.Width, rectangle.Height));
}

// Two boxes are apart when they are apart on an axis of one of them.
bool Box2D::IsIntersect(const Box2D& other) const {
  auto corners = Corners(), otherCorners = other.Corners();
  // Opposite sides are parallel, so two axes for each box are enough.
  for (FVector2 axis : {Direction, Normal(), other.Normal(), other.Direction}) {
    Extent mine(axis, corners), theirs(axis, otherCorners);
    if (mine.Min > theirs.Max || theirs.Min > mine.Max) return false;
  }
  return true;
}

Sector::Sector(FVector2 center, FInt radius, FInt theta, FVector2 direction) : Center(center), Radius(radius) {
  SetTheta(theta);
  SetDirection(direction);
}

// IsInSector() reads the cached cosine and sine, so the angle must change only through here.
void Sector::SetTheta(FInt theta) {
  mTheta = theta;
  mCosHalfTheta = FInt::Cos(theta / 2);
  mSinHalfTheta = FInt::Sin(theta / 2);
}

bool Sector::IsInSector(FVector2 point) const {
  FVector2 offset = point - Center;
  if (offset.X > Radius || offset.Y > Radius) return false;
  FInt square = offset.SqrMagnitude();
  // The dot product is the distance times the cosine of the angle to the axis. In a right-angled
  // sector along x, the offset (2, 1) gives 2 > 1.58 and is inside; (1, 2) gives 1 and is outside.
  // At the tip both sides are 0, so it is outside.
  return square < Radius * Radius && offset.Dot(mDirection) > FInt::Sqrt(square) * mCosHalfTheta;
}

bool Sector::IsInSector(const Circle& circle) const {
  FInt square = circle.Radius * circle.Radius, reach = Radius + circle.Radius;
  if ((circle.Center - Center).SqrMagnitude() > reach * reach) return false;
  // When the circle's centre lies within the angle, only the distance matters, so a sector
  // enlarged by the circle's radius can test it as a point.
  if (Sector(Center, reach, mTheta, mDirection).IsInSector(circle.Center)) return true;

  // The straight edges, as directions from the tip: the axis turned by half the angle either way.
  auto [x, y] = mDirection;
  FInt cos = mCosHalfTheta, sin = mSinHalfTheta;
  FVector2 left = {x * cos - y * sin, x * sin + y * cos}, right = {x * cos + y * sin, y * cos - x * sin};
  for (FVector2 end : {Center + left * Radius, Center + right * Radius, Center}) {
    if ((circle.Center - end).SqrMagnitude() <= square) return true;
  }
  // Beside an edge: within the circle's radius on its outer side.
  auto isBeside = [&](FVector2 edge, FVector2 outward) {
    // With edge (1, 0), outward (0, 1), sector radius 4 and circle radius 1, the box spans 0 to 4
    // along the edge and 0 to 1 away from it.
    FVector2 middle = Center + edge / 2 * Radius + outward / 2 * circle.Radius;
    return Box2D(middle, Radius, circle.Radius, edge).IsIntersect(circle.Center);
  };
  return isBeside(left, {-left.Y, left.X}) || isBeside(right, {right.Y, -right.X});
}

}  // namespace core
