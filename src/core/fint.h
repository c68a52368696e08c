#pragma once

#include <cassert>
#include <compare>
#include <concepts>
#include <cstdint>
#include <string>

#include "core/decimal.h"

namespace core {

// The number type of battles: a signed 64-bit integer of 1/65536ths, so that a battle comes out the same, bit for bit,
// on every device.
//
// Sums, differences, products and shifts wrap around. Products round down, quotients toward zero, so the order of
// operations is part of a result: x * FInt::_0_5 and x / 2 can differ by one raw unit.
//
// Integers convert implicitly. Write constants as 0.3_fi; a double is refused, since its rounding would not show.
struct FInt {
  static constexpr std::int32_t SHIFT_AMOUNT = 16;
  static constexpr std::int64_t One = 65536;
  static constexpr std::int32_t OneI = 65536;

  // Angles in radians. Most are a little off the nearest value; battles rely on the values as they are.
  static const FInt PI, PIOver2, TwoPIF;
  static const FInt PIOver180F;  // one degree
  static const FInt OneRadian;   // in degrees
  static const FInt Zero, OneF, TwoF, Max;
  // Truncated decimals: _0_1 is raw 6553, while 0.1_fi is 6554. The smallest, and so Epsilon, is 0.
  static const FInt _0_0_0_0_0_1, _0_0_0_0_1, _0_0_0_1, _0_0_1, _0_1, _0_2, _0_5, Epsilon;

  std::int64_t RawValue = 0;

  constexpr FInt() = default;
  template <std::integral T>
  constexpr FInt(T whole) : RawValue(Wrap(static_cast<std::uint64_t>(whole) << SHIFT_AMOUNT)) {}
  // Rounds to the nearest raw value, ties to even. Throws std::overflow_error when the value does not fit.
  explicit constexpr FInt(const Decimal& value);
  explicit FInt(float value);
  FInt(double) = delete;
  static constexpr FInt FromRaw(std::int64_t raw);
  static constexpr FInt FromParts(std::int32_t whole, std::int32_t thousandths);

  constexpr std::int32_t ToInt() const { return static_cast<std::int32_t>(ToLong()); }  // rounds down
  constexpr std::int64_t ToLong() const { return RawValue >> SHIFT_AMOUNT; }            // rounds down
  constexpr double ToDouble() const { return static_cast<double>(RawValue) / One; }
  constexpr float ToFloat() const { return static_cast<float>(ToDouble()); }
  Decimal ToDecimal() const { return Decimal(RawValue) / One; }
  std::string ToString() const;  // seven significant digits
  constexpr std::int32_t GetHashCode() const { return High() ^ Low(); }

  // The halves of the raw value, as records store it.
  constexpr std::int32_t High() const { return static_cast<std::int32_t>(RawValue >> 32); }
  constexpr std::int32_t Low() const { return static_cast<std::int32_t>(RawValue); }
  static constexpr FInt FromHalves(std::int32_t high, std::int32_t low);

  constexpr bool IsZero() const { return RawValue == 0; }
  constexpr FInt Inverse() const { return -*this; }  // the negation, not the reciprocal
  static constexpr FInt Abs(FInt value) { return value < 0 ? -value : value; }
  static constexpr FInt Min(FInt a, FInt b) { return a > b ? b : a; }

  // Radians.
  static FInt Sin(FInt angle);
  static FInt Cos(FInt angle) { return Sin(angle + PIOver2); }
  static FInt Tan(FInt angle) { return Sin(angle) / Cos(angle); }
  static FInt Asin(FInt value);  // std::domain_error outside -1 to 1
  static FInt Atan(FInt value);
  static FInt Atan2(FInt y, FInt x);  // -PI to PI; 0 for (0, 0)
  // From 16384 up the result can be too large by up to 293 raw units. std::invalid_argument below 0.
  static FInt Sqrt(FInt value);

  // For the developer console: log the platform's result and ours.
  static void TestATan2(float y, float x);
  static void TestAsin(float value);

  friend constexpr auto operator<=>(FInt, FInt) = default;
  friend constexpr FInt operator-(FInt a) { return 0 - a; }
  friend constexpr FInt operator+(FInt a, FInt b) { return FromRaw(Wrap(Bits(a) + Bits(b))); }
  friend constexpr FInt operator-(FInt a, FInt b) { return FromRaw(Wrap(Bits(a) - Bits(b))); }
  friend constexpr FInt operator*(FInt a, FInt b) { return FromRaw(Wrap(Bits(a) * Bits(b)) >> SHIFT_AMOUNT); }
  friend constexpr FInt operator/(FInt a, FInt b) {
    std::int64_t dividend = Wrap(Bits(a) << SHIFT_AMOUNT);
    if (IsSpecialDivisor(b)) return b.IsZero() ? FInt() : -FromRaw(dividend);
    return FromRaw(dividend / b.RawValue);
  }
  friend constexpr FInt operator%(FInt a, FInt b) {
    return IsSpecialDivisor(b) ? FInt() : FromRaw(a.RawValue % b.RawValue);
  }
  friend constexpr FInt operator<<(FInt a, int amount) { return FromRaw(Wrap(Bits(a) << (amount & 63))); }
  friend constexpr FInt operator>>(FInt a, int amount) { return FromRaw(a.RawValue >> (amount & 63)); }
  constexpr FInt& operator+=(FInt other) { return *this = *this + other; }
  constexpr FInt& operator-=(FInt other) { return *this = *this - other; }
  constexpr FInt& operator*=(FInt other) { return *this = *this * other; }
  constexpr FInt& operator/=(FInt other) { return *this = *this / other; }

 private:
  static constexpr std::uint64_t Bits(FInt value) { return static_cast<std::uint64_t>(value.RawValue); }
  static constexpr std::int64_t Wrap(std::uint64_t bits) { return static_cast<std::int64_t>(bits); }
  // 0, by which a division gives 0, and raw -1, by which the processor cannot divide the lowest number.
  static constexpr bool IsSpecialDivisor(FInt value) {
    assert(!value.IsZero() && "division by zero");
    return Bits(value) + 1 <= 1;
  }
};

constexpr FInt FInt::FromRaw(std::int64_t raw) {
  FInt result;
  result.RawValue = raw;
  return result;
}

constexpr FInt::FInt(const Decimal& value) {
  UInt128 scaled = value.Coefficient() << SHIFT_AMOUNT, divisor = 1;
  for (int i = 0; i < value.Scale(); ++i) divisor *= 10;
  UInt128 result = scaled / divisor, twiceRest = scaled % divisor * 2;
  if (twiceRest > divisor || (twiceRest == divisor && result % 2 == 1)) ++result;
  UInt128 largest = UInt128{INT64_MAX} + value.IsNegative();
  if (result > largest) throw std::overflow_error("Decimal too large for FInt");
  std::uint64_t bits = static_cast<std::uint64_t>(result);
  RawValue = Wrap(value.IsNegative() ? 0 - bits : bits);
}

constexpr FInt FInt::FromHalves(std::int32_t high, std::int32_t low) {
  return FromRaw(std::int64_t{high} << 32 | static_cast<std::uint32_t>(low));
}

inline constexpr FInt FInt::Zero = 0;
inline constexpr FInt FInt::OneF = 1;
inline constexpr FInt FInt::TwoF = 2;
inline constexpr FInt FInt::Max = FromRaw(INT64_MAX);
inline constexpr FInt FInt::PI = FromRaw(205887);
inline constexpr FInt FInt::PIOver2 = FromRaw(102943);
inline constexpr FInt FInt::TwoPIF = FromRaw(411775);
inline constexpr FInt FInt::PIOver180F = FromRaw(1144);
inline constexpr FInt FInt::OneRadian = FromRaw(3754936);
inline constexpr FInt FInt::_0_0_0_0_0_1 = FInt(10) / 1000000;
inline constexpr FInt FInt::_0_0_0_0_1 = FInt(10) / 100000;
inline constexpr FInt FInt::_0_0_0_1 = FInt(10) / 10000;
inline constexpr FInt FInt::_0_0_1 = FInt(10) / 1000;
inline constexpr FInt FInt::_0_1 = FInt(10) / 100;
inline constexpr FInt FInt::_0_2 = FInt(20) / 100;
inline constexpr FInt FInt::_0_5 = FInt(50) / 100;
inline constexpr FInt FInt::Epsilon = _0_0_0_0_0_1;

constexpr FInt FInt::FromParts(std::int32_t whole, std::int32_t thousandths) {
  return FInt(whole) + FInt(thousandths) / 1000;
}

// 0.3_fi: the decimal 0.3 to the nearest raw unit, worked out by the compiler.
consteval FInt operator""_fi(const char* digits) { return FInt(Decimal::Parse(digits)); }

}  // namespace core
