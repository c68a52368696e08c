#include <gmock/gmock.h>

#include "core/blast.h"
#include "core/cells.h"
#include "core/grid_mesh.h"
#include "core/random.h"
#include "core/region_pattern.h"

namespace core {
namespace {

using testing::ElementsAre;

constexpr FInt Tiny = FInt::FromRaw(1);

FVector2 Raw(std::int64_t x, std::int64_t y) { return {FInt::FromRaw(x), FInt::FromRaw(y)}; }

TEST(FVector2, ScalesInTheOrderOfRecordedBattles) {
  EXPECT_EQ(FVector2(3, 4).Normalize(), Raw(39321, 52428));
  EXPECT_EQ(FVector2(3, 4).Normalize(7), Raw(275250, 367000));
  EXPECT_EQ(FVector3(3, 4, 0).Normalize(7).ToFVector2(), Raw(275251, 367001));
  EXPECT_EQ(FVector2(3, 4).Truncate(5), FVector2(3, 4));
  EXPECT_EQ(FVector2(3, 4).Truncate(0), FVector2::Zero);
  EXPECT_EQ(FVector2(3, -4).ApproxMagnitude(), 5.5_fi);
  EXPECT_EQ(FVector2(-4, 3).ApproxMagnitude(), 5.5_fi);
  // Too short to have a length.
  for (FVector2 vector : {FVector2::Zero, Raw(255, -255)}) {
    EXPECT_EQ(vector.Normalize(), vector);
    EXPECT_EQ(vector.Normalize(7), vector);
  }
}

TEST(FVector2, ConvertsToWhatIsSeen) {
  EXPECT_EQ(FVector2::ToVector2(Raw(1, -98304)), engine::Vec2(1.0f / 65536, -1.5f));
  EXPECT_EQ(FVector2::FromVector2({0.1f, -2.25f}), Raw(6554, -147456));
  EXPECT_EQ(FVector2(1, -2).ToString(), "(X:1.00, Y:-2.00)");
  EXPECT_EQ(FVector3(1, -2, 0.5_fi).ToString(), "(X:1.00, Y:-2.00, Z:0.50)");
  EXPECT_EQ(FVector2(1, 2).GetHashCode(), 196608);
}

TEST(CellRange, HoldsWholeCells) {
  CellRange placed({2, 3}, CellCorner::TopRight, 4, 2);
  EXPECT_EQ(placed.BottomLeft, (CellCoord{-1, 2}));
  EXPECT_EQ(placed.TopRight(), (CellCoord{2, 3}));
  EXPECT_EQ(placed.BottomRight(), (CellCoord{2, 2}));
  EXPECT_EQ(placed.TopLeft(), (CellCoord{-1, 3}));

  CellRange range({0, 0}, 3, 2);
  EXPECT_TRUE(range.IsInRange({0, 0}) && range.IsInRange({2, 1}));
  EXPECT_FALSE(range.IsInRange({3, 0}) || range.IsInRange({0, 2}) || range.IsInRange({-1, 0}));
  EXPECT_EQ(range.GetCell(3), (CellCoord{0, 1}));
  EXPECT_EQ(range.CenterPosition(), FVector2(1.5_fi, 1));
  EXPECT_EQ(CellRange({4, -2}, 1, 1).CenterPosition(), FVector2(4.5_fi, -1.5_fi));
  EXPECT_EQ(CellRange({1, 2}, 3, 4).ToString(), "[CellRange X=1, Y=2], W=3, H=4");

  std::vector<CellCoord> cells;
  for (CellCoord cell : CellRange({5, 7}, 2, 3)) cells.push_back(cell);
  EXPECT_EQ(cells, (std::vector<CellCoord>{{5, 7}, {5, 8}, {5, 9}, {6, 7}, {6, 8}, {6, 9}}));
  for (CellCoord cell : CellRange({5, 7}, 2, 0)) ADD_FAILURE() << cell.ToString();
  EXPECT_THROW(CellRange().GetCell(0), std::out_of_range);
}

TEST(CellRange, DrawsAnyCellButTheLast) {
  SyncRandom::Sync.Reset(180);
  EXPECT_EQ(CellRange({4, 4}, 1, 1).GetRandomCell(), (CellCoord{4, 4}));
  for (int i = 0; i < 100; ++i) EXPECT_NE(CellRange({0, 0}, 2, 2).GetRandomCell(), (CellCoord{1, 1}));
}

TEST(Cells, LieOnTheMap) {
  struct Case {
    Pivot pivot;
    FVector2 position;
  };
  for (auto [pivot, position] : {Case{Pivot::None, {0, 0}},
                                 {Pivot::TopLeft, {2, 4}},
                                 {Pivot::BottomRight, {3, 3}},
                                 {Pivot::BottomLeft, {2, 3}},
                                 {Pivot::Center, {2.5_fi, 3.5_fi}},
                                 {Pivot::TopRight, {3, 4}}}) {
    EXPECT_EQ(CoordToMapPosition({2, 3}, pivot), position) << static_cast<int>(pivot);
  }
}

TEST(RegionPattern, HasTheCellsOfEachDisc) {
  // How far the rows reach to the right, from the centre upward.
  const std::vector<std::vector<int>> rows = {
      {1},
      {2, 2},
      {3, 3, 3},
      {4, 4, 4, 3},
      {5, 5, 5, 4, 3},
      {6, 6, 6, 5, 4, 3},
      {7, 7, 7, 7, 6, 5, 4},
      {8, 8, 8, 8, 7, 7, 6, 4},
      {9, 9, 9, 9, 8, 7, 6, 5, 4},
      {10, 10, 10, 10, 10, 9, 8, 7, 6, 5},
      {11, 11, 11, 11, 11, 10, 10, 9, 8, 7, 5},
      {12, 12, 12, 12, 12, 11, 11, 10, 9, 8, 7, 5},
      {13, 13, 13, 13, 13, 12, 12, 11, 10, 9, 8, 7, 5},
      {14, 14, 14, 14, 14, 14, 13, 13, 12, 11, 10, 9, 8, 6},
  };
  auto less = [](CellCoord a, CellCoord b) { return std::pair(a.X, a.Y) < std::pair(b.X, b.Y); };
  for (int pattern = 1; pattern < RegionPattern::Count; ++pattern) {
    std::vector<CellCoord> expected;
    for (int y = 1; y <= pattern; ++y) {
      int width = rows[pattern - 1][y - 1];
      for (int x = 1 - width; x <= width; ++x) expected.insert(expected.end(), {{x, y}, {x, 1 - y}});
    }
    auto offsets = RegionPattern::FindAllCoord({0, 0}, pattern);
    std::ranges::sort(expected, less);
    std::ranges::sort(offsets, less);
    EXPECT_EQ(offsets, expected) << pattern;
  }
  EXPECT_THAT(RegionPattern::FindAllCoord({5, 5}, 0), ElementsAre(CellCoord{5, 5}));
  EXPECT_THAT(RegionPattern::FindAllCoord({5, 5}, 1),
              ElementsAre(CellCoord{6, 6}, CellCoord{5, 6}, CellCoord{5, 5}, CellCoord{6, 5}));
  EXPECT_EQ(RegionPattern::Offsets(3)[16], (CellCoord{-2, -2}));
  EXPECT_EQ(RegionPattern::Offsets(3)[35], (CellCoord{-1, -2}));
  for (int none : {-1, 15}) EXPECT_TRUE(RegionPattern::FindAllCoord({5, 5}, none).empty());
}

TEST(Box2D, MeetsPointsAndBoxes) {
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
  // Turned by an eighth, its corner reaches 1.41.
  Box2D turned({2.4_fi, 0}, 2, 2, FInt::PI / 4);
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
  Sector sector({0, 0}, 10, FInt::PIOver2, {5, 0});  // an eighth of a turn to either side
  EXPECT_EQ(sector.Direction(), FVector2(1, 0));
  for (FVector2 inside : {FVector2{9, 0}, {5, 4}, {5, -4}}) EXPECT_TRUE(sector.IsInSector(inside)) << inside.ToString();
  for (FVector2 outside : {FVector2{0, 0}, {10, 0}, {5, 6}, {-5, 0}, {0, -11}}) {
    EXPECT_FALSE(sector.IsInSector(outside)) << outside.ToString();
  }
  // Circles: ahead, at the tip, at an end of the arc, beside an edge, and just too far from it.
  for (Circle touching :
       {Circle{{11, 0}, 2}, {{-1, 0}, 1}, {{6.5_fi, 8}, 1.5_fi}, {{4, 5.2_fi}, 1}, {{4, -5.2_fi}, 1}}) {
    EXPECT_TRUE(sector.IsInSector(touching)) << touching.Center.ToString();
  }
  for (Circle apart : {Circle{{12, 0}, 1}, {{-1.1_fi, 0}, 1}, {{4, 5.6_fi}, 1}, {{4, -5.6_fi}, 1}}) {
    EXPECT_FALSE(sector.IsInSector(apart)) << apart.Center.ToString();
  }
}

TEST(CircleBlast, PushesAwayFromItsCentre) {
  CircleBlast blast({1, 1}, 5);
  EXPECT_EQ(blast.GetTogetherForce({6, 1}), FVector2(5, 0));  // 10 outward and 5 to the left
  EXPECT_EQ(blast.GetTogetherForce({6 + Tiny, 1}), FVector2::Zero);
  SyncRandom::Sync.Reset(180);
  FVector2 force = blast.GetTogetherForce({1, 1}) + FVector2{5, 0};
  EXPECT_NEAR(force.Magnitude().ToFloat(), 10, 0.01);
  EXPECT_EQ(SyncRandom::Sync.Range(0, 100), 48);  // one draw was made
}

TEST(GridMeshHelper, ListsTheLatticeRowByRow) {
  EXPECT_EQ(GridMeshHelper::GridVertexList[5], engine::Vec2(0.3f, 0.3f));
  EXPECT_EQ(GridMeshHelper::GridVertexList[3], engine::Vec2(1, 0));
  EXPECT_EQ(GridMeshHelper::GridUVList[14], engine::Vec2(0.75f, 1));
}

}  // namespace
}  // namespace core
