/*
 * Compares the critical damage factor with exact raw fixed-point numbers, so that a change in
 * rounding by a single step shows. Negative ratings give the factor of 0, and from 7378 on the
 * factor stays at its highest value.
 */
#include "battle/core/critical_table.h"

#include <gtest/gtest.h>

namespace battle {
namespace {

TEST(CriticalTable, GivesTheFactorOfEachRating) {
  struct Case {
    std::int32_t rating;
    std::int64_t raw;
  };
  // 7338 and 4177 lie closest to the middle of two raw numbers.
  for (auto [rating, raw] : {Case{0, 98304},
                             {1, 98522},
                             {6, 99709},
                             {8, 100193},
                             {100, 118930},
                             {188, 131108},
                             {763, 163858},
                             {4062, 190768},
                             {4177, 191073},
                             {7338, 196559},
                             {7377, 196606},
                             {7378, 196607},
                             {7379, 196607},
                             {INT32_MAX, 196607},
                             {-1, 98304},
                             {INT32_MIN, 98304}}) {
    EXPECT_EQ(CriticalDamageFactor(rating).RawValue, raw) << rating;
  }
}

TEST(CriticalTable, RisesWithEveryRating) {
  // The last pair compared is 7378 with 7377. Going one further would fail, because 7379 has the
  // same factor as 7378.
  for (int rating = 1; rating < 7379; ++rating) {
    EXPECT_GT(CriticalDamageFactor(rating), CriticalDamageFactor(rating - 1)) << rating;
  }
}

}  // namespace
}  // namespace battle
