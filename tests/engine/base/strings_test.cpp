/*
 * Holds ReadFraction to the results of ParseNumber, for float and double, over plain, extreme and
 * malformed texts.
 */
#include "engine/base/strings.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Fractions, AreTheSameWithEveryStandardLibrary) {
  // 16777217 is 2^24 + 1, which a float can't hold, so rounding is compared too.
  for (const char* text : {"0", "1.5", "-0.1", ".3", "2.", "1e3", "1.17549435e-38", "0.30000001192092896", "16777217",
                           "123456789.987654321", "1e", "1.5x", "1 2", "0x10", "1e999", "--1"}) {
    EXPECT_EQ(ReadFraction<float>(text), ParseNumber<float>(text)) << text;
    EXPECT_EQ(ReadFraction<double>(text), ParseNumber<double>(text)) << text;
  }
}

}  // namespace
}  // namespace engine
