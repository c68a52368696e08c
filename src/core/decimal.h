#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/strings.h"

namespace core {

using UInt128 = unsigned __int128;

// An exact decimal number: a sign, a coefficient of 96 bits and a scale, the number of digits after the point.
//
// A result that needs more digits than fit is rounded once, to the nearest value, ties to even. A result too large
// throws std::overflow_error. The scale shows in the text form only (1.50 + 1 is "2.50"); 1.5 and 1.50 are equal.
// There is no conversion from double: write constants as text or as integers.
class Decimal {
 public:
  static constexpr int MaxScale = 28;
  static constexpr UInt128 MaxCoefficient = (UInt128{1} << 96) - 1;

  constexpr Decimal() = default;
  template <std::integral T>
  constexpr Decimal(T value) : Decimal(value < 0 ? UInt128{0} - UInt128(value) : UInt128(value), 0, value < 0) {}
  // coefficient / 10^scale; throws std::out_of_range when a part is too large, as in a damaged file.
  constexpr Decimal(UInt128 coefficient, int scale, bool negative);

  // Reads a sign and digits with an optional "." among them, and white space around; no exponent. None for any other
  // text and for numbers that are too large.
  static constexpr std::optional<Decimal> TryParse(std::string_view text);
  static constexpr Decimal Parse(std::string_view text);  // throws std::invalid_argument instead
  // The value written with seven significant digits: 0.0081818178 gives 0.008181818.
  static Decimal FromFloat(float value);

  constexpr UInt128 Coefficient() const { return UInt128{mHigh} << 64 | mLow; }
  constexpr int Scale() const { return mScale; }
  constexpr bool IsNegative() const { return mNegative; }

  double ToDouble() const;                                          // nearest, ties to even
  float ToFloat() const { return static_cast<float>(ToDouble()); }  // rounds twice, by way of the double
  std::int64_t ToInt64() const;                                     // whole part, toward zero
  std::string ToString() const;                                     // every digit of the scale: "-0.50"

  constexpr Decimal operator-() const { return {Coefficient(), mScale, !mNegative}; }
  friend Decimal operator+(const Decimal& a, const Decimal& b);
  friend Decimal operator-(const Decimal& a, const Decimal& b) { return a + -b; }
  friend Decimal operator*(const Decimal& a, const Decimal& b);
  friend Decimal operator/(const Decimal& a, const Decimal& b);  // by zero throws std::domain_error
  Decimal& operator+=(const Decimal& other) { return *this = *this + other; }
  Decimal& operator-=(const Decimal& other) { return *this = *this - other; }
  Decimal& operator*=(const Decimal& other) { return *this = *this * other; }
  Decimal& operator/=(const Decimal& other) { return *this = *this / other; }

  friend std::strong_ordering operator<=>(const Decimal& a, const Decimal& b);
  friend bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }

 private:
  // How much was cut off below the last digit of a coefficient.
  enum class Rest { None, BelowHalf, Half, AboveHalf };
  static constexpr Rest CutDigit(int digit, Rest below);
  static constexpr Decimal Round(UInt128 coefficient, int scale, bool negative, Rest rest);
  template <class Wide>
  static Decimal Fit(Wide coefficient, int scale, bool negative, Rest rest = Rest::None);

  std::uint64_t mLow = 0;
  std::uint32_t mHigh = 0;
  std::uint8_t mScale = 0;
  bool mNegative = false;  // never set for zero
};

constexpr Decimal::Decimal(UInt128 coefficient, int scale, bool negative)
    : mLow(static_cast<std::uint64_t>(coefficient)),
      mHigh(static_cast<std::uint32_t>(coefficient >> 64)),
      mScale(static_cast<std::uint8_t>(scale)),
      mNegative(negative && coefficient != 0) {
  if (coefficient > MaxCoefficient || scale < 0 || scale > MaxScale) throw std::out_of_range("Decimal out of range");
}

constexpr Decimal::Rest Decimal::CutDigit(int digit, Rest below) {
  if (digit == 0) return below == Rest::None ? Rest::None : Rest::BelowHalf;
  if (digit == 5) return below == Rest::None ? Rest::Half : Rest::AboveHalf;
  return digit < 5 ? Rest::BelowHalf : Rest::AboveHalf;
}

constexpr Decimal Decimal::Round(UInt128 coefficient, int scale, bool negative, Rest rest) {
  if (rest == Rest::AboveHalf || (rest == Rest::Half && coefficient % 2 == 1)) ++coefficient;
  if (coefficient > MaxCoefficient) {  // 2^96 ends in 6
    if (scale == 0) throw std::overflow_error("Decimal overflow");
    coefficient = coefficient / 10 + 1;
    --scale;
  }
  return {coefficient, scale, negative};
}

constexpr std::optional<Decimal> Decimal::TryParse(std::string_view text) {
  text = engine::Trim(text);
  bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);

  UInt128 coefficient = 0;
  int scale = 0;
  bool anyDigit = false, point = false, full = false;
  int cut = 0;              // first digit that found no room
  Rest below = Rest::None;  // the digits after it
  for (char c : text) {
    if (c == '.' && !point) {
      point = true;
      continue;
    }
    if (c < '0' || c > '9') return std::nullopt;
    anyDigit = true;
    int digit = c - '0';
    if (!full) {
      UInt128 next = coefficient * 10 + digit;
      full = next > MaxCoefficient || scale == MaxScale;
      if (!full) {
        coefficient = next;
        scale += point;
        continue;
      }
      cut = digit;
    } else if (digit != 0) {
      below = Rest::BelowHalf;
    }
    if (!point) return std::nullopt;
  }
  if (!anyDigit) return std::nullopt;
  Rest rest = CutDigit(cut, below);
  if (scale == 0 && coefficient == MaxCoefficient && rest >= Rest::Half) return std::nullopt;
  return Round(coefficient, scale, negative, rest);
}

constexpr Decimal Decimal::Parse(std::string_view text) {
  auto value = TryParse(text);
  if (!value) throw std::invalid_argument("Not a decimal number: " + std::string(text));
  return *value;
}

}  // namespace core
