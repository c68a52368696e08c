/*
 * Pins the arithmetic of FInt, a fixed-point number in 64 bits whose raw value counts steps of
 * 1/65536, so that 1.5 is 98304. Recorded battles replay only if every result is the same to the
 * last bit, so the tests state raw values, including roundings and overflows that a more exact
 * method would give differently. Expected numbers come as tables for ExpectRaw(), from a slower
 * second method for roots, and at the end as one hash over thousands of mixed operations and
 * shapes.
 */
#include "core/fint.h"

#include <gtest/gtest.h>

#include <random>

#include "core/random.h"
#include "core/shapes.h"

namespace core {
namespace {

FInt Raw(std::int64_t raw) { return FInt::FromRaw(raw); }

// Whole numbers in the tables convert to FInt by themselves, so {-1, -65536} means that the number
// -1 has this raw value.
struct Case {
  FInt result;
  std::int64_t raw;
};

void ExpectRaw(std::initializer_list<Case> cases) {
  int number = 0;
  for (auto [result, raw] : cases) EXPECT_EQ(result.RawValue, raw) << "case " << number++;
}

TEST(FInt, HasTheConstantsOfRecordedBattles) {
  // These constants are cut off, not rounded: 0.1 * 65536 is 6553.6, and _0_1 is 6553, whereas the
  // literal 0.1_fi in the next test gives 6554. Neither may replace the other.
  ExpectRaw({{FInt::_0_0_0_0_0_1, 0},
             {FInt::_0_0_0_0_1, 6},
             {FInt::_0_0_0_1, 65},
             {FInt::_0_0_1, 655},
             {FInt::_0_1, 6553},
             {FInt::_0_2, 13107},
             {FInt::_0_5, 32768},
             {FInt::Epsilon, 0}});
}

TEST(FInt, ConvertsNumbers) {
  // Fractions go to the nearest step, ties to even: 5 / 131072 is 2.5 steps and becomes 2, and 7 /
  // 131072 is 3.5 and becomes 4. Whole numbers wrap: 2^47 * 65536 is 2^63, which reads as
  // INT64_MIN. FromParts() adds thousandths, so (-1, 500) is -0.5. FromHalves() takes its lower
  // half as unsigned: -65536 counts as 2^32 - 65536.
  ExpectRaw({{-1, -65536},
             {FInt(std::int64_t{1} << 47), INT64_MIN},
             {0.3_fi, 19661},
             {0.1_fi, 6554},
             {0.04_fi, 2621},
             {1.5_fi, 98304},
             {FInt(Decimal::Parse("-0.3")), -19661},
             // ties to even
             {FInt(Decimal(5) / 131072), 2},
             {FInt(Decimal(7) / 131072), 4},
             {FInt(Decimal(-5) / 131072), -2},
             {FInt(0.1f), 6554},
             {FInt(150.3f), 9850061},
             {FInt(0.5f / 65536), 0},
             {FInt(-1.5f / 65536), -2},
             {FInt(2.5f / 65536), 2},
             {FInt::FromParts(3, 250), 212992},
             {FInt::FromParts(-1, 500), -32768},
             {FInt::FromHalves(0, -65536), 4294901760},
             {FInt::FromHalves(-1, -98304), -98304}});
  // The range is lopsided: -2^47 just fits, and 2^47 does not. Decimals and floats throw there,
  // unlike whole numbers, which wrap.
  EXPECT_EQ(FInt(Decimal::Parse("-140737488355328")).RawValue, INT64_MIN);
  EXPECT_THROW(FInt(Decimal::Parse("140737488355328")), std::overflow_error);
  EXPECT_THROW(FInt(1e15f), std::overflow_error);
  EXPECT_THROW(FInt(NAN), std::overflow_error);

  // ToInt() rounds down, also below zero: -0.5 becomes -1. Of a larger number it keeps the lower
  // 32 bits.
  EXPECT_EQ(Raw(-32768).ToInt(), -1);
  EXPECT_EQ(Raw(-98304).ToInt(), -2);
  EXPECT_EQ(Raw(98304).ToInt(), 1);
  EXPECT_EQ(FInt(std::int64_t{1} << 31).ToInt(), INT32_MIN);
  // 120 is 7864320 steps; a hundredth of that, cut off, is 78643, and 78643 / 65536 is exactly
  // this text.
  EXPECT_EQ((FInt(120) / 100).ToDecimal().ToString(), "1.1999969482421875");
  EXPECT_EQ(Raw(1).ToFloat(), 1.0f / 65536);
  EXPECT_EQ(FInt::PI.ToString(), "3.141586");
  EXPECT_EQ(FInt(-1).GetHashCode(), 65535);
}

TEST(FInt, RoundsAndWrapsAsBattlesExpect) {
  // A product keeps the lower 64 bits before it is shifted: 2^40 * 3 * 2^22 is 3 * 2^62, which
  // reads as -2^62 and gives -2^46 after 16 places. Shift counts go by their lower 6 bits, so 65
  // acts as 1. INT64_MIN divided by -1 is undefined in C++ and stops some processors, so the last
  // two cases need handling of their own.
  ExpectRaw({{Raw(-1) * FInt::_0_5, -1},  // products round down
             {Raw(-1) / 2, 0},            // quotients toward zero
             {FInt(-1) / 3, -21845},
             {7 / FInt(2), 229376},
             {FInt(-7) % 4, -3 * 65536},
             {Raw(-5) >> 1, -3},
             {Raw(1) << 65, 2},
             {FInt::Max + Raw(1), INT64_MIN},
             {-FInt::Max, -INT64_MAX},
             {FInt::Abs(Raw(INT64_MIN)), INT64_MIN},
             {FInt::Max * FInt::Max, 0},
             {Raw(std::int64_t{1} << 40) * Raw(std::int64_t{3} << 22), -(std::int64_t{1} << 46)},
             {Raw(std::int64_t{1} << 47) / 1, -(std::int64_t{1} << 47)},
             {Raw(std::int64_t{1} << 47) / Raw(-1), INT64_MIN},
             {Raw(INT64_MIN) % Raw(-1), 0}});
  EXPECT_LT(-1, FInt::Zero);
  EXPECT_EQ(FInt(3), 3);
}

TEST(FInt, DividesByZeroWithoutEndingAReleasedGame) {
  FInt quotient = 1, remainder = 1;
  // In a debug build the statement runs in a child process that must die, so the variables here
  // stay 1. With NDEBUG it runs in place, and the results can be checked below.
  EXPECT_DEBUG_DEATH(quotient = FInt(5) / 0, "division by zero");
  EXPECT_DEBUG_DEATH(remainder = FInt(5) % 0, "division by zero");
#ifdef NDEBUG
  EXPECT_EQ(quotient, 0);
  EXPECT_EQ(remainder, 0);
#endif
}

TEST(FInt, HasAnglesOfRecordedBattles) {
  // Sine reaches -65536 at the bottom but just 65535 at the top. It repeats after 411775 steps; as
  // a remainder of a negative number is negative in C++, the expected value for INT64_MIN adds one
  // period first.
  ExpectRaw({{FInt::Sin(0), 0},
             {FInt::Sin(FInt::PIOver2), 65535},
             {FInt::Sin(-FInt::PIOver2), -65536},
             {FInt::Sin(FInt::PI), 0},
             {FInt::Sin(FInt::TwoPIF), 0},
             {FInt::Sin(Raw(-1)), -1},
             {FInt::Sin(FInt::PI / 6), 32767},
             {FInt::Sin(Raw(INT64_MIN)), FInt::Sin(Raw(INT64_MIN % 411775 + 411775)).RawValue},
             {FInt::Cos(0), 65535},
             {FInt::Cos(FInt::PI), -65536},
             {FInt::Cos(-FInt::PIOver2), 0},
             {FInt::Cos(FInt::PI / 3), 32768},
             {FInt::Cos(Raw(102944)), 0}});
  ExpectRaw({{FInt::Asin(1), 102944},
             {FInt::Asin(-1), -102944},
             {FInt::Asin(0.5_fi), 34315},
             {FInt::Asin(Raw(255)), 255},
             {FInt::Asin(Raw(64880)), 92918},
             {FInt::Asin(Raw(65535)), 97171}});
  // The square of 3037000500 no longer fits into 64 bits, so large arguments need care. The limit
  // is 102943, one step less than Asin(1).
  ExpectRaw({{FInt::Atan(1), 51467},
             {FInt::Atan(-1), -51467},
             {FInt::Atan(0), 0},
             {FInt::Atan(10), 94769},
             {FInt::Atan(Raw(3037000500)), 102943},
             {FInt::Atan(Raw(-3037000500)), -102943},
             {FInt::Atan(Raw(INT64_MIN)), -102943}});
  // The first argument is y. Two zeros give 0 instead of an error, and the smallest step below the
  // negative x axis turns the result from 205887 to -205886.
  ExpectRaw({{FInt::Atan2(0, 0), 0},
             {FInt::Atan2(0, 1), 0},
             {FInt::Atan2(1, 0), 102943},
             {FInt::Atan2(-1, 0), -102943},
             {FInt::Atan2(0, -1), 205887},
             {FInt::Atan2(Raw(-1), -1), -205886},
             {FInt::Atan2(1, 1), 51467},
             {FInt::Atan2(1, -1), 154420},
             {FInt::Atan2(-1, -1), -154420},
             {FInt::Atan2(3, 4), 42103},
             {FInt::Atan2(1, Raw(1)), 102943}});  // a tower gun right below its target
  // Written out because the text of the error counts too; it shows the number without its sign.
  try {
    FInt::Asin(-1.5_fi);
    FAIL();
  } catch (const std::domain_error& error) {
    EXPECT_STREQ(error.what(), "Bad Asin Input:1.5");
  }
  // The amount of INT64_MIN wraps to INT64_MIN itself, so a check that merely compares the amount
  // with 1 would let it pass.
  EXPECT_THROW(FInt::Asin(Raw(INT64_MIN)), std::domain_error);
}

// The square root as battles define it, worked out bit by bit: first for the raw value, then for 8 more bits.
std::uint64_t RootByBits(std::uint64_t number) {
  // Starts at the highest power of four in 64 bits. For the raw value 1 the first run leaves root
  // 1 and remainder 0; root then becomes 65536, and the eight halvings of the second run make it
  // 256.
  std::uint64_t root = 0, bit = std::uint64_t{1} << 62;
  // Works on the variables outside, so the second run goes on with the remainder and root of the
  // first.
  auto run = [&] {
    for (; bit != 0; bit >>= 2) {
      bool fits = number >= root + bit;
      if (fits) number -= root + bit;
      root = (root >> 1) + (fits ? bit : 0);
    }
  };
  run();
  // A large remainder gets the first bit of the fraction in advance: root grows by a half, 32768,
  // and the remainder pays root plus a half for it. This is unsigned and may wrap, which is part
  // of the definition.
  bool large = number > 32767;
  number = large ? ((number - root) << 16) - 32768 : number << 16;
  root = (root << 16) + (large ? 32768 : 0);
  bit = 16384;
  run();
  // Rounds to the nearest: what is left over exceeds root when the next number is closer.
  return root + (number > root);
}

TEST(FInt, TakesRootsAsRecordedBattlesDo) {
  // The last two have a remainder above 32767 that is no larger than the root. 16384.5 is 32768 *
  // 32768 + 32768 raw, so the subtraction wraps, all eight later bits are set, and the result is
  // 8388992, not the nearest root 8388736. An exact square root would break replays here.
  ExpectRaw({{FInt::Sqrt(0), 0},
             {FInt::Sqrt(Raw(1)), 256},
             {FInt::Sqrt(2), 92682},
             {FInt::Sqrt(100), 655360},
             {FInt::Sqrt(20000), 9268190},
             {FInt::Sqrt(16384.5_fi), 8388992},
             {FInt::Sqrt(Raw(4295007296)), 16777600}});
  EXPECT_THROW(FInt::Sqrt(Raw(-1)), std::invalid_argument);

  auto expectSame = [](std::uint64_t raw) {
    ASSERT_EQ(FInt::Sqrt(Raw(static_cast<std::int64_t>(raw))).RawValue, static_cast<std::int64_t>(RootByBits(raw)))
        << raw;
  };
  for (std::uint64_t raw = 0; raw < 100000; ++raw) expectSame(raw);
  std::mt19937_64 random(1);
  // Shifts by 1 to 63 places, which clears the sign bit and yields numbers of very different
  // lengths.
  for (int i = 0; i < 100000; ++i) expectSame(random() >> (1 + random() % 63));
  // Numbers around the squares, and those whose remainder reaches a limit of the algorithm.
  for (std::uint64_t root = 1; root <= 3037000499; root += 1 + root / 1000) {
    // Adding 2 * root leads to the last number before the next square, and 32767 is where
    // RootByBits() changes its way.
    for (std::uint64_t rest : {std::uint64_t{0}, root, 2 * root, std::uint64_t{32767}}) {
      std::uint64_t raw = root * root + rest;
      for (std::uint64_t near : {raw - 1, raw, raw + 1}) {
        if (near <= INT64_MAX) expectSame(near);
      }
    }
  }
}

// A hash over many results of all operations that battles use. It must be the same in every build and on every device;
// when it changes, recorded battles no longer replay.
TEST(FInt, ComesOutTheSameInEveryBuild) {
  std::uint64_t hash = 14695981039346656037u;
  // Mixes in the raw values from left to right. The order counts, so moving or adding an argument
  // changes the hash even if the arithmetic is the same.
  auto add = [&](auto... values) {
    ((hash = (hash ^ static_cast<std::uint64_t>(values.RawValue)) * 1099511628211u), ...);
  };
  LCG random(2024);
  for (int i = 0; i < 20000; ++i) {
    auto bits = static_cast<std::int64_t>(random.RandReal() * 0x1p63);
    bits >>= random.Range(0, 63);
    // Odd rounds take the number as it is and even ones its complement, so 5 becomes -6 and both
    // signs occur.
    FInt any = Raw(i % 2 ? bits : ~bits);
    // Each number is drawn in a statement of its own, because the order in which C++ evaluates
    // arguments is not fixed and would change the sequence.
    FInt x = random.Range(-200, FInt(200));
    FInt y = random.Range(-200, FInt(200));
    FInt size = random.Range(1, FInt(20));
    // The mask clears the sign, since Sqrt() throws below zero. The quarter keeps a float that was
    // rounded up to 2^47 within range.
    add(any + x, any - y, any * x, any / size, any % size, FInt::Sin(any), FInt::Cos(x), FInt::Atan2(y, x),
        FInt::Atan(any), FInt::Sqrt(Raw(any.RawValue & INT64_MAX)), FInt(any.ToFloat() / 4), FInt(x.ToDecimal() * 3));

    FVector2 point = {x, y}, unit = point.Normalize(), scaled = point.Normalize(size), cut = point.Truncate(size);
    add(unit.X, unit.Y, scaled.X, scaled.Y, cut.X, cut.Y, point.ApproxMagnitude());

    Circle circle{point / 10, size};
    Box2D box(FVector2{y, x} / 10, size, size * 2, unit);
    Sector sector(FVector2{x, x} / 10, size * 2, FInt::Abs(y) / 60, -unit);
    // Every answer has a bit of its own, so hits tells all five apart: 5 means that the first and
    // the third are true.
    int hits = box.IsIntersect(circle) + 2 * sector.IsInSector(circle) + 4 * box.IsIntersect(circle.Center) +
               8 * sector.IsInSector(circle.Center) + 16 * box.IsIntersect(Rectangle(FVector2::Zero, size, 9));
    add(FInt(hits), box.D1().X, box.D3().Y);
  }
  EXPECT_EQ(hash, 2727227542009556099u);
}

}  // namespace
}  // namespace core
