/*
 * Checks a decimal number that has a coefficient of up to 79228162514264337593543950335, which is
 * 2^96 - 1, and up to 28 decimal places. Most results are compared as texts, because ToString()
 * also shows how many places a number carries, while == goes by value and takes 1.5 and 1.500 as
 * equal. Results with too many digits are rounded to the nearest, ties to even; those beyond the
 * largest number throw.
 */
#include "core/decimal.h"

#include <gtest/gtest.h>

namespace core {
namespace {

Decimal D(std::string_view text) { return Decimal::Parse(text); }

TEST(Decimal, ReadsAndWritesTexts) {
  struct Case {
    const char *text, *written;
  };
  // The first element names Case and so gives the list its type; the others are converted to it.
  // Written zeros after the point are kept, as in -0.50, but a zero loses its minus sign.
  for (auto [text, written] : {
           Case{"0.1", "0.1"},
           {" +7 ", "7"},
           {"-0.50", "-0.50"},
           {".5", "0.5"},
           {"5.", "5"},
           {"-0", "0"},
           {"007", "7"},
           {"79228162514264337593543950335", "79228162514264337593543950335"},
           // More digits than fit: to the nearest, ties to even, and the rest of a long text counts.
           {"0.00000000000000000000000000005", "0.0000000000000000000000000000"},
           {"0.00000000000000000000000000015", "0.0000000000000000000000000002"},
           {"0.000000000000000000000000000050000000001", "0.0000000000000000000000000001"},
           {"7.92281625142643375935439503355", "7.922816251426433759354395034"},
       }) {
    EXPECT_EQ(D(text).ToString(), written) << text;
  }
  for (const char* text : {"", " ", "-", ".", "1e5", "1,5", "1.2.3", "+-1", "0x10", "1 2", "nan",
                           "79228162514264337593543950336", "79228162514264337593543950335.5"}) {
    // The last two texts lie just beyond the limit. The one ending in 335.5 is a tie between an
    // odd and an even number, so it would round up to 336, which no longer fits.
    EXPECT_FALSE(Decimal::TryParse(text)) << text;
    EXPECT_THROW(D(text), std::invalid_argument) << text;
  }
}

TEST(Decimal, CalculatesExactlyOrToTheNearest) {
  // Sums keep the places of the operand that has more of them, and products add up both: -2.5 *
  // 0.4 has 1 + 1 places and reads -1.00. Quotients carry no needless zeros.
  EXPECT_EQ((D("1.50") + 1).ToString(), "2.50");
  EXPECT_EQ((D("0.1") + D("0.2")).ToString(), "0.3");
  EXPECT_EQ((D("1000") + D("11.999969482421875")).ToString(), "1011.999969482421875");
  EXPECT_EQ((D("0.3") - D("0.5")).ToString(), "-0.2");
  EXPECT_EQ((D("-2.5") * D("0.4")).ToString(), "-1.00");
  EXPECT_EQ((D("-7") / 100).ToString(), "-0.07");
  EXPECT_EQ((D("2") / 3).ToString(), "0.6666666666666666666666666667");
  EXPECT_EQ((D("79228162514264337593543950335") * D("0.1")).ToString(), "7922816251426433759354395033.5");
  // The exact sum has 30 digits and ends in a tie.
  EXPECT_EQ((D("70000000000000000000000000000") + D("0.5")).ToString(), "70000000000000000000000000000");
  // A tie again, between ...01 and ...02, and this time the even neighbour is the upper one.
  EXPECT_EQ((D("70000000000000000000000000001") + D("0.5")).ToString(), "70000000000000000000000000002");
  // Half of the smallest step is a tie between 0 and 1 and goes to 0, which keeps its 28 places.
  EXPECT_EQ((D("0.0000000000000000000000000001") * D("0.5")).ToString(), "0.0000000000000000000000000000");
  EXPECT_EQ(D("1") / D("0.0000000000000000000000000001"), D("10000000000000000000000000000"));
}

TEST(Decimal, FailsInsteadOfGivingAWrongNumber) {
  Decimal largest(Decimal::MaxCoefficient, 0, false);
  EXPECT_THROW(largest + 1, std::overflow_error);
  // The largest coefficient is odd, so the tie rounds up and out of range. A smaller fraction
  // would be rounded away.
  EXPECT_THROW(largest + D("0.5"), std::overflow_error);
  EXPECT_THROW(largest * D("1.1"), std::overflow_error);
  EXPECT_THROW(largest / D("0.1"), std::overflow_error);
  EXPECT_THROW(largest.ToInt64(), std::overflow_error);
  EXPECT_THROW(Decimal(1) / 0, std::domain_error);
  EXPECT_THROW(Decimal(1, 29, false), std::out_of_range);
  EXPECT_THROW(Decimal::FromFloat(1e30f), std::overflow_error);
  EXPECT_THROW(Decimal::FromFloat(NAN), std::overflow_error);
}

TEST(Decimal, ComparesByValue) {
  EXPECT_EQ(D("1.5"), D("1.500"));
  EXPECT_EQ(D("-0.0"), 0);
  EXPECT_LT(D("-1"), D("0.1"));
  EXPECT_LT(D("-1.1"), -1);
  // Both have the same coefficient and differ in their places alone. Bringing them to equal places
  // needs far more than 96 bits, so the comparison must not overflow there.
  EXPECT_GT(Decimal(Decimal::MaxCoefficient, 0, false), D("7.9228162514264337593543950335"));
}

TEST(Decimal, ConvertsNumbers) {
  // The amount of INT64_MIN is 2^63, which an int64_t cannot hold, so its sign must be removed in
  // unsigned arithmetic.
  EXPECT_EQ(Decimal(INT64_MIN).ToString(), "-9223372036854775808");
  EXPECT_EQ(Decimal(INT64_MIN).ToInt64(), INT64_MIN);
  EXPECT_EQ(Decimal(UINT64_MAX).ToString(), "18446744073709551615");
  EXPECT_EQ(D("-2.9").ToInt64(), -2);

  // A float is taken with seven significant digits: 12345678 becomes 12345680. What is too small
  // for 28 places becomes 0.
  EXPECT_EQ(Decimal::FromFloat(0.0081818178f).ToString(), "0.008181818");
  EXPECT_EQ(Decimal::FromFloat(30730850.0f).ToString(), "30730850");
  EXPECT_EQ(Decimal::FromFloat(1.788139e-7f).ToString(), "0.0000001788139");
  EXPECT_EQ(Decimal::FromFloat(12345678).ToString(), "12345680");
  EXPECT_EQ(Decimal::FromFloat(-240.625f).ToString(), "-240.625");
  EXPECT_EQ(Decimal::FromFloat(1e-30f), 0);

  // Floats near this number are 2^-14 apart, and it lies 2^-15 below 1012: a tie, which goes to
  // 1012 as the even neighbour.
  EXPECT_EQ(D("1011.999969482421875").ToFloat(), 1012.0f);
  // What the platform reads from the same text is the nearest double.
  for (const char* text : {"0.1", "-0.3", "1234567.891", "9007199254740993", "0.0000000000000000000000000001",
                           "7.9228162514264337593543950335", "79228162514264337593543950335",
                           "0.5000000000000000555111512312", "123456789012345678.90123456789"}) {
    // 9007199254740993 is 2^53 + 1, halfway between two doubles, and must come out as
    // 9007199254740992.
    EXPECT_EQ(D(text).ToDouble(), std::strtod(text, nullptr)) << text;
  }
}

}  // namespace
}  // namespace core
