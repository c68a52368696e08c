/*
 * Holds the random generator to exact sequences, since recorded battles replay only if each draw
 * gives the same number. The order and the number of draws matter as much as their values: one
 * draw more or less shifts all that follow.
 */
#include "core/random.h"

#include <gmock/gmock.h>

namespace core {
namespace {

using testing::ElementsAre;

// The generator is taken by value, so the caller's own is not advanced.
std::vector<std::int64_t> Draws(LCG random, int count, auto draw) {
  std::vector<std::int64_t> values;
  for (int i = 0; i < count; ++i) values.push_back(draw(random));
  return values;
}

std::int64_t Sample(LCG& random) { return std::llround(random.RandReal() * INT32_MAX); }

TEST(Random, DrawsTheNumbersOfRecordedBattles) {
  EXPECT_THAT(Draws(LCG(180), 3, Sample), ElementsAre(581506763, 1047081991, 1594734463));
  EXPECT_THAT(Draws(LCG(0), 1, Sample), ElementsAre(1976681210));
  // The sign of a seed is ignored. INT32_MIN has no positive counterpart in 32 bits and gets a
  // sequence of its own, which parts from that of seed 1 at the third draw.
  EXPECT_EQ(Draws(LCG(7), 100, Sample), Draws(LCG(-7), 100, Sample));
  auto lowest = Draws(LCG(INT32_MIN), 3, Sample), one = Draws(LCG(1), 3, Sample);
  EXPECT_EQ(lowest[1], one[1]);
  EXPECT_NE(lowest[2], one[2]);

  EXPECT_THAT(Draws(LCG(180), 10, [](LCG& random) { return random.Range(0, 100); }),
              ElementsAre(27, 48, 74, 36, 52, 22, 45, 82, 11, 48));
  // The span of 4294967295 exceeds 32 bits and must be computed in a wider type.
  EXPECT_THAT(Draws(LCG(180), 1, [](LCG& random) { return random.Range(INT32_MIN, INT32_MAX); }),
              ElementsAre(-984470122));
  // The fraction is cut to 16 bits before it is multiplied: 17746 * 10 = 177460. With the bounds
  // swapped the span is negative: 655360 - 177460 = 477900.
  EXPECT_THAT(Draws(LCG(180), 3, [](LCG& random) { return random.Range(FInt(0), 10).RawValue; }),
              ElementsAre(177460, 319540, 486670));
  EXPECT_THAT(Draws(LCG(180), 1, [](LCG& random) { return random.Range(FInt(10), 0).RawValue; }), ElementsAre(477900));
}

TEST(Random, DrawsOnlyWhereThereIsAChoice) {
  LCG random(180);
  // The upper bound is exclusive for integers, so 5 to 6 leaves one choice. Neither call draws,
  // nor does the one that throws, and 27 is still the first number of seed 180.
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_EQ(random.Range(5, 6), 5);
  EXPECT_THROW(random.Range(3, 2), std::out_of_range);
  EXPECT_EQ(random.Range(0, 100), 27);
  EXPECT_EQ(random.Range(FInt(5), 5), 5);  // the overload for FInt draws even if there is no choice
  EXPECT_EQ(random.Range(0, 100), 74);
  random.Reset(180);
  EXPECT_EQ(random.Range(0, 100), 27);
}

}  // namespace
}  // namespace core
