/*
 * Does the arithmetic and conversions of Decimal on unsigned coefficients, with the sign kept
 * apart. Operands are brought to a common scale where needed, worked out in 128 or 256 bits so
 * that nothing is lost, and handed to Fit(), which shortens the result and rounds it once.
 * Division and the conversion to double produce digits or bits step by step and carry along
 * whether anything was left over.
 */
#include "core/decimal.h"

#include <array>
#include <boost/multiprecision/cpp_int.hpp>
#include <charconv>
#include <cmath>

namespace core {
namespace {

using UInt256 = boost::multiprecision::uint256_t;

constexpr auto PowersOfTen = [] {
  std::array<UInt128, Decimal::MaxScale + 1> powers{1};
  for (std::size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
  return powers;
}();

// Ends at 1e22, the last power of ten that a double holds exactly.
constexpr std::array ExactPowersOfTen = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8,  1e9,  1e10, 1e11,
                                         1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18, 1e19, 1e20, 1e21, 1e22};

// `scale` must not be below the value's own. 96 bits times at most 10^28 stay within 190.
UInt256 Scaled(const Decimal& value, int scale) {
  return UInt256(value.Coefficient()) * PowersOfTen[scale - value.Scale()];
}

}  // namespace

// Cuts digits from the end until coefficient and scale fit, remembering in `rest` what was lost.
// Cutting 51 gives BelowHalf, then AboveHalf, and rounds up; cutting 50 gives None, then Half, and
// goes to the even neighbour. Rounding at each cut instead could round twice.
template <class Wide>
Decimal Decimal::Fit(Wide coefficient, int scale, bool negative, Rest rest) {
  while (coefficient > MaxCoefficient || scale > MaxScale) {
    if (scale == 0) throw std::overflow_error("Decimal overflow");
    rest = CutDigit(static_cast<int>(coefficient % 10), rest);
    coefficient /= 10;
    --scale;
  }
  if (rest == Rest::None) return {static_cast<UInt128>(coefficient), scale, negative};
  return Round(static_cast<UInt128>(coefficient), scale, negative, rest);
}

Decimal operator+(const Decimal& a, const Decimal& b) {
  int scale = std::max(a.Scale(), b.Scale());
  constexpr int SmallScale = 18;  // 64 bits times ten to this take 124
  bool isSmall = a.mHigh == 0 && b.mHigh == 0 && scale <= SmallScale;
  // Equal scales need no multiplication, and two 96-bit coefficients add up to at most 97 bits.
  if (a.IsNegative() == b.IsNegative() && (isSmall || a.Scale() == b.Scale())) {
    UInt128 x = a.Coefficient() * PowersOfTen[scale - a.Scale()], y = b.Coefficient() * PowersOfTen[scale - b.Scale()];
    return Decimal::Fit(x + y, scale, a.IsNegative());
  }
  UInt256 x = Scaled(a, scale), y = Scaled(b, scale);
  if (a.IsNegative() == b.IsNegative()) return Decimal::Fit<UInt256>(x + y, scale, a.IsNegative());
  // Subtracts the smaller size from the larger, as the types are unsigned, and takes the larger
  // one's sign: 5 - 1.25 is 500 - 125 = 375 at scale 2.
  return x >= y ? Decimal::Fit<UInt256>(x - y, scale, a.IsNegative())
                : Decimal::Fit<UInt256>(y - x, scale, b.IsNegative());
}

Decimal operator*(const Decimal& a, const Decimal& b) {
  int scale = a.Scale() + b.Scale();
  bool negative = a.IsNegative() != b.IsNegative();
  if (a.mHigh == 0 && b.mHigh == 0) return Decimal::Fit(UInt128{a.mLow} * b.mLow, scale, negative);
  return Decimal::Fit<UInt256>(UInt256(a.Coefficient()) * b.Coefficient(), scale, negative);
}

// Long division, digit by digit, until it comes out even or no further digit fits.
Decimal operator/(const Decimal& a, const Decimal& b) {
  UInt128 divisor = b.Coefficient();
  if (divisor == 0) throw std::domain_error("Decimal division by zero");
  UInt256 quotient = a.Coefficient() / divisor;
  UInt128 remainder = a.Coefficient() % divisor;
  int scale = a.Scale() - b.Scale();
  // A negative scale must be raised to 0 even when the division is already even: 6 / 0.5 starts as
  // 6 / 5 = 1, remainder 1, scale -1, and one more digit makes it 12.
  while (scale < 0 || (remainder != 0 && scale < Decimal::MaxScale && quotient <= Decimal::MaxCoefficient)) {
    remainder *= 10;
    quotient = quotient * 10 + remainder / divisor;
    remainder %= divisor;
    ++scale;
  }
  // Compares the remainder with half the divisor. For 2 / 3 it is above half, so the last of the
  // 28 digits becomes 7.
  UInt128 twice = remainder * 2;
  auto rest = remainder == 0    ? Decimal::Rest::None
              : twice < divisor ? Decimal::Rest::BelowHalf
              : twice > divisor ? Decimal::Rest::AboveHalf
                                : Decimal::Rest::Half;
  return Decimal::Fit(quotient, scale, a.IsNegative() != b.IsNegative(), rest);
}

std::strong_ordering operator<=>(const Decimal& a, const Decimal& b) {
  // The operands are swapped because true sorts after false, yet the negative number is the
  // lesser. Zero has no sign, so it cannot differ from itself here.
  if (a.IsNegative() != b.IsNegative()) return b.IsNegative() <=> a.IsNegative();
  int scale = std::max(a.Scale(), b.Scale());
  int order = Scaled(a, scale).compare(Scaled(b, scale));
  return (a.IsNegative() ? -order : order) <=> 0;
}

Decimal Decimal::FromFloat(float value) {
  if (!std::isfinite(value)) throw std::overflow_error("Decimal overflow");
  // For 0.1f the scale rises to 7, the product rounds to 1000000, and dropping the zeros leaves 1
  // at scale 1.
  if (double size = std::fabs(value); size >= 1e-5 && size < 1e7) {
    int scale = 0;
    while (size * ExactPowersOfTen[scale] < 1e6) ++scale;
    // Exact: 24 bits of the float and at most 26 of the power's odd part.
    auto digits = static_cast<std::uint64_t>(std::nearbyint(size * ExactPowersOfTen[scale]));
    for (; scale > 0 && digits % 10 == 0; --scale) digits /= 10;
    return {digits, scale, std::signbit(value)};
  }
  // "d.dddddde+xx"
  std::array<char, 32> text;
  auto end =
      std::to_chars(text.data(), text.data() + text.size(), std::fabs(value), std::chars_format::scientific, 6).ptr;
  const char* mark = std::find(text.data(), end, 'e');
  std::uint64_t digits = text[0] - '0';
  for (const char* c = text.data() + 2; c != mark; ++c) digits = digits * 10 + (*c - '0');
  int exponent = 0;
  // from_chars accepts a minus but no plus, so the plus is skipped.
  std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, exponent);
  int scale = 6 - exponent;
  // Dropping zeros can push the scale below 0: 1.500000e+10 becomes 15 at scale -9. The test for 0
  // keeps the loop from running forever.
  for (; digits != 0 && digits % 10 == 0; --scale) digits /= 10;
  if (digits == 0) return 0;
  // Such a value is at least 10^29, beyond 96 bits, and its power would lie outside the table.
  if (scale < -MaxScale) throw std::overflow_error("Decimal overflow");
  if (scale < 0) return Fit<UInt256>(UInt256(digits) * PowersOfTen[-scale], 0, std::signbit(value));
  // Values too small for 28 places shrink to zero here.
  return Fit(UInt128{digits}, scale, std::signbit(value));
}

double Decimal::ToDouble() const {
  // Both operands are exact, so the quotient is the nearest double.
  if (mHigh == 0 && mLow <= 1ull << 53 && mScale < ExactPowersOfTen.size()) {
    double value = static_cast<double>(mLow) / ExactPowersOfTen[mScale];
    return mNegative ? -value : value;
  }
  UInt128 divisor = PowersOfTen[mScale];
  UInt128 quotient = Coefficient() / divisor;
  UInt128 remainder = Coefficient() % divisor;
  int exponent = 0;
  // More bits than a double has; the lowest one stands for all that follow.
  while (remainder != 0 && quotient >> 64 == 0) {
    // The remainder is below 10^28, under 94 bits, so the shift cannot overflow.
    remainder <<= 32;
    quotient = quotient << 32 | remainder / divisor;
    remainder %= divisor;
    exponent -= 32;
  }
  // Without this bit, a value just above the middle of two doubles would look like a tie and could
  // round down.
  if (remainder != 0) quotient |= 1;
  double value = std::ldexp(static_cast<double>(quotient), exponent);
  return mNegative ? -value : value;
}

std::int64_t Decimal::ToInt64() const {
  UInt128 whole = Coefficient() / PowersOfTen[mScale];
  // A negative number may be one larger in size, which admits INT64_MIN; the negation below is
  // unsigned because +2^63 is no int64.
  if (whole > UInt128{INT64_MAX} + mNegative) throw std::overflow_error("Decimal too large for an integer");
  return static_cast<std::int64_t>(mNegative ? 0 - static_cast<std::uint64_t>(whole)
                                             : static_cast<std::uint64_t>(whole));
}

std::string Decimal::ToString() const {
  // Pads to one digit more than the scale, so that one stands before the point: 5 at scale 2 gives
  // "005", then "0.05".
  std::string text = fmt::format("{:0{}}", Coefficient(), mScale + 1);
  if (mScale > 0) text.insert(text.size() - mScale, 1, '.');
  if (mNegative) text.insert(0, 1, '-');
  return text;
}

}  // namespace core
