/*
 * Checks the directions of rotations and the parsing of colours with values that can be worked out
 * by hand.
 */
#include "engine/base/maths.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Maths, AxesAreLeftHanded) {
  const auto near = [](Vec3 a, Vec3 b) { return glm::length(a - b) < 1e-4f; };
  EXPECT_TRUE(near(FromEuler({0, 90, 0}) * Vec3(0, 0, 1), {1, 0, 0}));   // turn right
  EXPECT_TRUE(near(FromEuler({90, 0, 0}) * Vec3(0, 0, 1), {0, -1, 0}));  // look down
  EXPECT_TRUE(near(LookAlong({1, 0, 0}) * Vec3(0, 0, 1), {1, 0, 0}));
  EXPECT_TRUE(near(LookAlong({1, 0, 0}) * Vec3(0, 1, 0), {0, 1, 0}));
  EXPECT_TRUE(near(LookAlong({0, 1, 0}) * Vec3(0, 0, 1), {0, 1, 0}));
  // Compares turned vectors, since different angles can mean the same turn, above all at 90
  // degrees of pitch.
  for (Vec3 angles : {Vec3(10, 20, 30), Vec3(-65, -90, 5), Vec3(90, 40, 0)})
    EXPECT_TRUE(near(FromEuler(ToEuler(FromEuler(angles))) * Vec3(1, 2, 3), FromEuler(angles) * Vec3(1, 2, 3)));
}

TEST(Maths, ColoursParse) {
  EXPECT_EQ(Colour::Parse("#FF0000"), (Colour{1, 0, 0, 1}));
  // The last two digits are the opacity, which is 1 when left out.
  EXPECT_EQ(Colour::Parse("00ff0000"), (Colour{0, 1, 0, 0}));
  for (const char* wrong : {"", "#12345", "#12345G", "-12345", "red"}) EXPECT_FALSE(Colour::Parse(wrong)) << wrong;
}

}  // namespace
}  // namespace engine
