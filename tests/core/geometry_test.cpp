/*
 * Pins the results of fixed-point vectors and of the plane shapes built on them down to the raw
 * unit, 65536 of which make 1. Raw and Tiny give values that decimals can't express, so a check
 * can sit exactly on an edge and then one unit past it. Whether touching counts as meeting depends
 * on the pair: box with box, circle with rectangle and rectangle with rectangle do, box with
 * rectangle and circle with circle do not.
 */
#include <gmock/gmock.h>

#include "core/shapes.h"

namespace core {
namespace {

using testing::ElementsAre;

constexpr FInt Tiny = FInt::FromRaw(1);

FVector2 Raw(std::int64_t x, std::int64_t y) { return {FInt::FromRaw(x), FInt::FromRaw(y)}; }

TEST(FVector2, ScalesInTheOrderOfRecordedBattles) {
  EXPECT_EQ(FVector2(3, 4).Normalize(), Raw(39321, 52428));
  // The 2D version cuts the factor to a raw unit before it multiplies: 7/5 is 91750, and 3 * 91750
  // = 275250. The 3D one multiplies first, so 21/5 gives 275251, and neither order can replace the
  // other.
  EXPECT_EQ(FVector2(3, 4).Normalize(7), Raw(275250, 367000));
  EXPECT_EQ(FVector3(3, 4, 0).Normalize(7).ToFVector2(), Raw(275251, 367001));
  EXPECT_EQ(FVector2(3, 4).Truncate(5), FVector2(3, 4));
  EXPECT_EQ(FVector2(3, 4).Truncate(0), FVector2::Zero);
  // The larger side plus half the smaller, signs ignored: 4 + 3/2 = 5.5, while the true length is
  // 5.
  EXPECT_EQ(FVector2(3, -4).ApproxMagnitude(), 5.5_fi);
  EXPECT_EQ(FVector2(-4, 3).ApproxMagnitude(), 5.5_fi);
  // Vectors too short to have a length stay as they are.
  for (FVector2 vector : {FVector2::Zero, Raw(255, -255)}) {
    // 255 * 255 = 65025 falls short of the 65536 that make one raw unit, so each square comes out
    // as zero.
    EXPECT_EQ(vector.Normalize(), vector);
    EXPECT_EQ(vector.Normalize(7), vector);
  }
}

TEST(FVector2, ConvertsToWhatIsSeen) {
  EXPECT_EQ(FVector2::ToVector2(Raw(1, -98304)), engine::Vec2(1.0f / 65536, -1.5f));
  // Conversion from float rounds to the nearest raw unit: 0.1 * 65536 = 6553.6 becomes 6554.
  EXPECT_EQ(FVector2::FromVector2({0.1f, -2.25f}), Raw(6554, -147456));
  EXPECT_EQ(FVector2(1, -2).ToString(), "(X:1.00, Y:-2.00)");
  EXPECT_EQ(FVector3(1, -2, 0.5_fi).ToString(), "(X:1.00, Y:-2.00, Z:0.50)");
  EXPECT_EQ(FVector2(1, 2).GetHashCode(), 196608);
}

TEST(Box2D, MeetsPointsAndBoxes) {
  // The second point gives only the direction: the box starts at the first point and runs 4 along
  // it, not 3.
  Box2D box(FVector2{0, 0}, FVector2{3, 0}, 4, 2);
  EXPECT_EQ(box.Direction, FVector2(1, 0));
  EXPECT_EQ(box.Center, FVector2(2, 0));
  EXPECT_EQ(box.FrontPoint(), FVector2(4, 0));
  EXPECT_THAT((std::array{box.D1(), box.D2(), box.D3(), box.D4()}),
              ElementsAre(FVector2(4, -1), FVector2(4, 1), FVector2(0, 1), FVector2(0, -1)));
  for (FVector2 inside : {FVector2{4, 0}, {2, 1}, {3, 1}, {0, 0}})
    EXPECT_TRUE(box.IsIntersect(inside)) << inside.ToString();
  // Its corners lie outside by a raw unit of rounding.
  for (FVector2 outside : {FVector2{4 + Tiny, 0}, {4, 1}}) EXPECT_FALSE(box.IsIntersect(outside)) << outside.ToString();
  EXPECT_THAT(box.Intersect({2, 0}, {5, 0}), ElementsAre(FVector2(4, 0)));
  // Crossings come in the order of the box's edges, front first, not in the order in which the
  // segment meets them.
  EXPECT_THAT(box.Intersect({-1, 0}, {5, 0}), ElementsAre(FVector2(4, 0), FVector2(0, 0)));
  EXPECT_THROW(Box2D(FVector2{0, 0}, FVector2{0, 0}, 4, 2), std::invalid_argument);

  Box2D small({0, 0}, 0.05_fi, 0.05_fi);
  EXPECT_TRUE(small.IsIntersect(FVector2{0.06_fi, 0}));
  EXPECT_TRUE(small.IsIntersect(Circle{Raw(200, 200), 0}));

  FVector2 right = {1, 0};
  Box2D square({0, 0}, 2, 2, right);
  EXPECT_TRUE(square.IsIntersect(Box2D({2, 0}, 2, 2, right)));
  EXPECT_FALSE(square.IsIntersect(Box2D({2 + Tiny, 0}, 2, 2, right)));
  EXPECT_FALSE(square.IsIntersect(Rectangle({2, 0}, 2, 2)));
  EXPECT_TRUE(square.IsIntersect(Rectangle({2 - Tiny, 0}, 2, 2)));
  // A box turned by 45 degrees reaches 1.41 with its corner.
  Box2D turned({2.4_fi, 0}, 2, 2, FInt::PI / 4);
  // The turned corner is at 2.4 - 1.41 = 0.99, inside the square's edge at 1; with the center at
  // 2.5 it is at 1.09. Changing Center alone is enough to move the box.
  EXPECT_TRUE(square.IsIntersect(turned));
  turned.Center.X = 2.5_fi;
  EXPECT_FALSE(square.IsIntersect(turned));
}

TEST(Circle, TouchesEdgesButNotOtherCircles) {
  Circle circle{{0, 0}, 2};
  EXPECT_TRUE(circle.IsInCircle({2, 0}));
  EXPECT_FALSE(circle.IsInCircle({2, 0.1_fi}));
  EXPECT_FALSE(circle.IsIntersect(Circle{{3, 0}, 1}));
  EXPECT_TRUE(circle.IsIntersect(Circle{{3, 0}, 1 + Tiny}));
  EXPECT_TRUE(circle.IsIntersect(Rectangle({3, 0}, 2, 2)));
  // The nearest corner decides: (1.5, 1.5) is 2.12 away, and (1.4, 1.4) below is 1.98 away, within
  // the radius of 2.
  EXPECT_FALSE(circle.IsIntersect(Rectangle({2.5_fi, 2.5_fi}, 2, 2)));
  EXPECT_TRUE(circle.IsIntersect(Rectangle({2.4_fi, 2.4_fi}, 2, 2)));

  UnitCircle unit{{0, 0}, 1, 5, 2};
  unit.AttackRadius = 3;
  EXPECT_TRUE(unit.IsInAttackCircle({3, 0}) && unit.IsInColliderCircle({1, 0}) && unit.IsInPerceptionCircle({5, 0}));
  EXPECT_FALSE(unit.IsInColliderCircle({2, 0}) || unit.IsIntersectAttackCircle({{4, 0}, 1}));
}

TEST(Rectangle, BelongsToItsEdges) {
  Rectangle rectangle(FVector2{1, 3}, FVector2{5, 1});
  EXPECT_EQ(rectangle.Center, FVector2(3, 2));
  EXPECT_EQ(rectangle.TopRight(), FVector2(5, 3));
  EXPECT_EQ(rectangle.BottomLeft(), FVector2(1, 1));
  EXPECT_TRUE(rectangle.IsIntersect(FVector2{5, 3}));
  EXPECT_FALSE(rectangle.IsIntersect(FVector2{5 + Tiny, 3}));
  EXPECT_TRUE(rectangle.IsIntersect(Rectangle({6, 2}, 2, 2)));
  EXPECT_FALSE(rectangle.IsIntersect(Rectangle({6 + Tiny, 2}, 2, 2)));
}

TEST(Sector, HoldsWhatLiesAhead) {
  Sector sector({0, 0}, 10, FInt::PIOver2, {5, 0});  // 45 degrees to either side
  EXPECT_EQ(sector.Direction(), FVector2(1, 0));
  for (FVector2 inside : {FVector2{9, 0}, {5, 4}, {5, -4}}) EXPECT_TRUE(sector.IsInSector(inside)) << inside.ToString();
  // The tip itself and a point at exactly the radius are outside; (5, 6) lies at about 50 degrees.
  for (FVector2 outside : {FVector2{0, 0}, {10, 0}, {5, 6}, {-5, 0}, {0, -11}}) {
    EXPECT_FALSE(sector.IsInSector(outside)) << outside.ToString();
  }
  // Circles: ahead, at the tip, at an end of the arc, beside an edge, and just too far from it.
  for (Circle touching :
       {Circle{{11, 0}, 2}, {{-1, 0}, 1}, {{6.5_fi, 8}, 1.5_fi}, {{4, 5.2_fi}, 1}, {{4, -5.2_fi}, 1}}) {
    // The edge runs along y = x, so (4, 5.2) is 1.2 / 1.41 = 0.85 from it, less than its radius of
    // 1; at (4, 5.6) below it is 1.13.
    EXPECT_TRUE(sector.IsInSector(touching)) << touching.Center.ToString();
  }
  for (Circle apart : {Circle{{12, 0}, 1}, {{-1.1_fi, 0}, 1}, {{4, 5.6_fi}, 1}, {{4, -5.6_fi}, 1}}) {
    EXPECT_FALSE(sector.IsInSector(apart)) << apart.Center.ToString();
  }
}

}  // namespace
}  // namespace core
