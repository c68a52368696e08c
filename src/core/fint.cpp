#include "core/fint.h"

#include <array>
#include <cmath>

#include "engine/base/log.h"

namespace core {
namespace {

// Sine for the tables below, worked out by the compiler; exact to the 15th digit for angles within -pi to pi.
constexpr double Sine(double x) {
  double sum = x, term = x;
  for (int i = 2; i < 40; i += 2) sum += term *= -x * x / (i * (i + 1));
  return sum;
}

constexpr double Pi = 3.14159265358979323846;

constexpr std::int32_t ToRaw(double value) {
  return static_cast<std::int32_t>(value * 65536 + (value < 0 ? -0.5 : 0.5));
}

// By whole degrees, 0 to 360.
constexpr auto SineTable = [] {
  std::array<std::int32_t, 361> table{};
  for (int i = 0; i <= 360; ++i) table[i] = ToRaw(Sine((i > 180 ? i - 360 : i) * Pi / 180));
  return table;
}();

// The arcsine of k / 256, and the factor by which the 8 lower bits of the argument count.
struct ArcSine {
  std::int32_t angle, slope;
};
constexpr auto ArcSineTable = [] {
  std::array<ArcSine, 257> table{};
  for (int k = 0; k < 256; ++k) {
    double angle = k / 256.0, cosine = 1;
    for (int i = 0; i < 20; ++i) {
      cosine = Sine(Pi / 2 - angle);
      angle -= (Sine(angle) - k / 256.0) / cosine;
    }
    table[k] = {ToRaw(angle), ToRaw(cosine)};
  }
  table[256] = {ToRaw(Pi / 2), 0};
  for (int k : {1, 3, 5}) ++table[k].slope;  // as recorded battles have them
  return table;
}();

// The integer root of a value below 2^79: the processor's root, put right where rounding moved it.
template <class Wide>
Wide IntegerRoot(Wide value) {
  auto root = static_cast<Wide>(static_cast<std::int64_t>(std::sqrt(static_cast<double>(value))));
  while (root * root > value) --root;
  while ((root + 1) * (root + 1) <= value) ++root;
  return root;
}

// Battles were made with a root that is worked out in two halves: first that of the raw value, then 8 more bits from
// the remainder. When the remainder is large, half a unit moves between the halves, and if it is not larger than the
// root as well, the second half overflows. This gives the same results without the steps.
template <class Wide>
std::int64_t SquareRoot(std::uint64_t raw) {
  Wide scaled = static_cast<Wide>(raw) << 16;
  Wide root = IntegerRoot(scaled);
  std::uint64_t half = static_cast<std::uint64_t>(root >> 8);
  std::uint64_t remainder = raw - half * half;
  if (remainder > 32767) {
    if (remainder <= half) return (half << 8) + 384;
    scaled -= 16384;
    if (root * root > scaled) --root;
  }
  return static_cast<std::int64_t>(root + (scaled - root * root > root));
}

}  // namespace

FInt::FInt(float value) {
  double scaled = std::nearbyint(double{value} * One);
  if (!(std::fabs(scaled) < 0x1p63)) throw std::overflow_error("Float too large for FInt");
  RawValue = static_cast<std::int64_t>(scaled);
}

std::string FInt::ToString() const { return fmt::format("{:.7g}", ToFloat()); }

FInt FInt::Sin(FInt angle) {
  if (angle < Zero || angle >= TwoPIF) {
    angle = angle % TwoPIF;
    if (angle < Zero) angle += TwoPIF;
  }
  std::int64_t degrees = (angle * OneRadian).RawValue;
  const std::int32_t* entry = &SineTable[degrees >> 16];
  return FromRaw(entry[0] + ((entry[1] - entry[0]) * (degrees & 0xFFFF) >> 16));
}

FInt FInt::Asin(FInt value) {
  if (value > OneF || value < -OneF) {
    throw std::domain_error(fmt::format("Bad Asin Input:{:.15g}", std::fabs(value.ToDouble())));
  }
  FInt size = Abs(value);
  const ArcSine& entry = ArcSineTable[size.RawValue >> 8];
  FInt angle = FromRaw(entry.angle + (entry.slope * (size.RawValue & 0xFF) >> 16));
  return value < Zero ? -angle : angle;
}

FInt FInt::Atan(FInt value) {
  // Beyond, the square does not fit; the angle differs from a right one by less than a raw unit or two.
  constexpr std::int64_t Limit = 3037000500;
  if (value.RawValue >= Limit) return PIOver2;
  if (value.RawValue <= -Limit) return -PIOver2;
  return Asin(value / Sqrt(OneF + value * value));
}

FInt FInt::Atan2(FInt y, FInt x) {
  if (x > Zero) return Atan(y / x);
  if (x < Zero) {
    FInt angle = PI - Atan(Abs(y / x));
    return y < Zero ? -angle : angle;
  }
  return y.IsZero() ? Zero : y > Zero ? PI / 2 : -PI / 2;
}

FInt FInt::Sqrt(FInt value) {
  if (value < Zero) throw std::invalid_argument("Negative value passed to Sqrt");
  std::uint64_t raw = static_cast<std::uint64_t>(value.RawValue);
  return FromRaw(raw < std::uint64_t{1} << 46 ? SquareRoot<std::int64_t>(raw) : SquareRoot<UInt128>(raw));
}

void FInt::TestATan2(float y, float x) {
  engine::Log::Debug("Atan2 {}", std::atan2(y, x));
  engine::Log::Debug("Fixed Atan2 {}", Atan2(FInt(y), FInt(x)).ToFloat());
}

void FInt::TestAsin(float value) {
  engine::Log::Debug("Asin {}", std::asin(value));
  engine::Log::Debug("Fixed Asin {}", Asin(FInt(value)).ToFloat());
}

}  // namespace core
