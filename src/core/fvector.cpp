/*
 * Scales vectors to a given length and formats them for display. A magnitude of 0 returns the
 * vector unchanged, which avoids a division by zero.
 */
#include "core/fvector.h"

namespace core {

FVector2 FVector2::Normalize() const {
  FInt magnitude = Magnitude();
  return magnitude.IsZero() ? *this : *this / magnitude;
}

FVector2 FVector2::Normalize(FInt length) const {
  FInt magnitude = Magnitude();
  // The ratio is rounded before it is multiplied: (3, 0) to length 1 has ratio raw 21845 and gives
  // X raw 65535, where FVector3 gives 65536.
  return magnitude.IsZero() ? *this : *this * (length / magnitude);
}

// Compares squares, so a vector that is short enough needs no root.
FVector2 FVector2::Truncate(FInt length) const { return SqrMagnitude() <= length * length ? *this : Normalize(length); }

std::string FVector2::ToString() const { return fmt::format("(X:{:.2f}, Y:{:.2f})", X.ToFloat(), Y.ToFloat()); }

FVector3 FVector3::Normalize() const {
  FInt magnitude = Magnitude();
  return magnitude.IsZero() ? *this : *this / magnitude;
}

// Multiplies first, unlike FVector2: the results differ by a raw unit or so.
FVector3 FVector3::Normalize(FInt length) const {
  FInt magnitude = Magnitude();
  return magnitude.IsZero() ? *this : *this * length / magnitude;
}

std::string FVector3::ToString() const {
  return fmt::format("(X:{:.2f}, Y:{:.2f}, Z:{:.2f})", X.ToFloat(), Y.ToFloat(), Z.ToFloat());
}

}  // namespace core
