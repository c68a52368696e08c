#pragma once

#include <string>

#include "core/fint.h"
#include "engine/base/maths.h"

namespace core {

// Positions, directions, speeds and forces on the battle map; y points up. The order of the steps in each function
// is part of its result.
//
// Lengths are right while every component lies within plus or minus 46340.
struct FVector2 {
  static const FVector2 Zero, Max;

  FInt X, Y;

  constexpr FVector2() = default;
  constexpr FVector2(FInt x, FInt y) : X(x), Y(y) {}
  static FVector2 FromVector2(engine::Vec2 p) { return {FInt(p.x), FInt(p.y)}; }
  static engine::Vec2 ToVector2(FVector2 f) { return {f.X.ToFloat(), f.Y.ToFloat()}; }

  constexpr bool IsZero() const { return X.IsZero() && Y.IsZero(); }
  constexpr FInt Dot(FVector2 other) const { return X * other.X + Y * other.Y; }
  constexpr FInt SqrMagnitude() const { return Dot(*this); }
  FInt Magnitude() const { return FInt::Sqrt(SqrMagnitude()); }
  constexpr FInt ApproxMagnitude() const;  // the longer side and half the shorter one

  // Scaled to length 1 or `length`. A vector too short to have a length stays as it is.
  FVector2 Normalize() const;
  FVector2 Normalize(FInt length) const;
  FVector2 Truncate(FInt length) const;  // scaled down to `length` if it is longer

  std::string ToString() const;
  constexpr std::int32_t GetHashCode() const { return X.GetHashCode() ^ Y.GetHashCode(); }

  friend constexpr bool operator==(FVector2, FVector2) = default;
  friend constexpr FVector2 operator-(FVector2 a) { return {-a.X, -a.Y}; }
  friend constexpr FVector2 operator+(FVector2 a, FVector2 b) { return {a.X + b.X, a.Y + b.Y}; }
  friend constexpr FVector2 operator-(FVector2 a, FVector2 b) { return {a.X - b.X, a.Y - b.Y}; }
  friend constexpr FVector2 operator*(FVector2 a, FInt factor) { return {a.X * factor, a.Y * factor}; }
  friend constexpr FVector2 operator/(FVector2 a, FInt divisor) { return {a.X / divisor, a.Y / divisor}; }
  constexpr FVector2& operator+=(FVector2 other) { return *this = *this + other; }
  constexpr FVector2& operator-=(FVector2 other) { return *this = *this - other; }
  constexpr FVector2& operator*=(FInt factor) { return *this = *this * factor; }
  constexpr FVector2& operator/=(FInt divisor) { return *this = *this / divisor; }
};

// A point in space, on its way to or from the map.
struct FVector3 {
  static const FVector3 Zero, Max;

  FInt X, Y, Z;

  constexpr FVector3() = default;
  constexpr FVector3(FInt x, FInt y, FInt z) : X(x), Y(y), Z(z) {}
  static FVector3 FromVector3(engine::Vec3 p) { return {FInt(p.x), FInt(p.y), FInt(p.z)}; }
  static engine::Vec3 ToVector3(FVector3 f) { return {f.X.ToFloat(), f.Y.ToFloat(), f.Z.ToFloat()}; }
  constexpr FVector2 ToFVector2() const { return {X, Y}; }

  constexpr bool IsZero() const { return X.IsZero() && Y.IsZero() && Z.IsZero(); }
  constexpr FInt SqrMagnitude() const { return X * X + Y * Y + Z * Z; }
  FInt Magnitude() const { return FInt::Sqrt(SqrMagnitude()); }
  FVector3 Normalize() const;
  FVector3 Normalize(FInt length) const;

  std::string ToString() const;
  constexpr std::int32_t GetHashCode() const { return X.GetHashCode() ^ Y.GetHashCode() ^ Z.GetHashCode(); }

  friend constexpr bool operator==(FVector3, FVector3) = default;
  friend constexpr FVector3 operator+(FVector3 a, FVector3 b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
  friend constexpr FVector3 operator-(FVector3 a, FVector3 b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
  friend constexpr FVector3 operator*(FVector3 a, FInt factor) { return {a.X * factor, a.Y * factor, a.Z * factor}; }
  friend constexpr FVector3 operator/(FVector3 a, FInt divisor) {
    return {a.X / divisor, a.Y / divisor, a.Z / divisor};
  }
};

inline constexpr FVector2 FVector2::Zero = {0, 0};
inline constexpr FVector2 FVector2::Max = {FInt::Max, FInt::Max};
inline constexpr FVector3 FVector3::Zero = {0, 0, 0};
inline constexpr FVector3 FVector3::Max = {FInt::Max, FInt::Max, FInt::Max};

constexpr FInt FVector2::ApproxMagnitude() const {
  FInt x = FInt::Abs(X), y = FInt::Abs(Y);
  return y <= x ? x + y / 2 : x / 2 + y;
}

}  // namespace core
