/*
 * Checks the cell geometry of the map: ranges of cells, the way from a cell to a map position, the
 * cells of disc patterns and the push of a circular blast. The disc test builds its expected cells
 * from a table of row widths. Where a result is drawn, the test first resets the shared random
 * generator, so it does not depend on the tests that ran before.
 */
#include "battle/map/cells.h"

#include <gmock/gmock.h>

#include "battle/map/blast.h"
#include "battle/map/region_pattern.h"
#include "core/json.h"
#include "core/random.h"

namespace battle {
namespace {

using core::SyncRandom;
using testing::ElementsAre;

TEST(CellCoord, HasAJsonForm) {
  EXPECT_EQ(CellCoord({7, -1}).ToJsonObject().ToString(), R"({"x":7,"y":-1})");
  EXPECT_EQ(CellCoord::FromJsonObject(core::JSONObject::Parse(R"({"y":-1,"x":7})")), (CellCoord{7, -1}));
}

TEST(CellRange, HoldsWholeCells) {
  // The given cell is the top right one. With a width of 4 and a height of 2 the range starts at x
  // = 2 - 4 + 1 = -1 and y = 3 - 2 + 1 = 2.
  CellRange placed({2, 3}, CellCorner::TopRight, 4, 2);
  EXPECT_EQ(placed.BottomLeft, (CellCoord{-1, 2}));
  EXPECT_EQ(placed.TopRight(), (CellCoord{2, 3}));
  EXPECT_EQ(placed.BottomRight(), (CellCoord{2, 2}));
  EXPECT_EQ(placed.TopLeft(), (CellCoord{-1, 3}));
  // With the value 4 the given cell is ignored, and the range starts at zero.
  EXPECT_EQ(CellRange({2, 3}, CellCorner(4), 4, 2).BottomLeft, CellCoord::Zero);

  CellRange range({0, 0}, 3, 2);
  EXPECT_TRUE(range.IsInRange({0, 0}) && range.IsInRange({2, 1}));
  EXPECT_FALSE(range.IsInRange({3, 0}) || range.IsInRange({0, 2}) || range.IsInRange({-1, 0}));
  // The index runs along the rows: with a width of 3, index 3 is the first cell of the second row.
  // The loop below goes up each column instead.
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
  // If the last of the four cells could be drawn, 100 draws would miss it with a chance of
  // 0.75^100, so this would hardly pass by luck.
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
  // How many cells each row reaches to the right, from the centre row upward.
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
  // The table has 14 discs, so Count must not exceed 15, or the index below would run past its
  // end.
  for (int pattern = 1; pattern < RegionPattern::Count; ++pattern) {
    std::vector<CellCoord> expected;
    for (int y = 1; y <= pattern; ++y) {
      int width = rows[pattern - 1][y - 1];
      // The middle of a disc is a corner between four cells, so a width w stands for the 2w cells
      // from 1 - w to w, and row y has its mirror image in row 1 - y. Pattern 1 thus has (0, 1),
      // (0, 0), (1, 1) and (1, 0).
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
  // The loop above sorts both lists, so only these checks and the one for pattern 1 hold the
  // order. Pattern 3 has 36 cells, and index 35 is its last.
  EXPECT_EQ(RegionPattern::Offsets(3)[16], (CellCoord{-2, -2}));
  EXPECT_EQ(RegionPattern::Offsets(3)[35], (CellCoord{-1, -2}));
  for (int none : {-1, 15}) EXPECT_TRUE(RegionPattern::FindAllCoord({5, 5}, none).empty());
}

TEST(CircleBlast, PushesAwayFromItsCentre) {
  CircleBlast blast({1, 1}, 5);
  EXPECT_EQ(blast.GetTogetherForce({6, 1}), FVector2(5, 0));  // 10 outward and 5 to the left
  // A point at a distance of exactly 5 is still pushed, and the smallest step beyond it is not.
  EXPECT_EQ(blast.GetTogetherForce({6 + FInt::FromRaw(1), 1}), FVector2::Zero);
  SyncRandom::Sync.Reset(180);
  // In the centre no direction leads outward, so one is drawn. Adding 5 takes away the fixed push
  // to the left and leaves the drawn one, which is 10 long.
  FVector2 force = blast.GetTogetherForce({1, 1}) + FVector2{5, 0};
  EXPECT_NEAR(force.Magnitude().ToFloat(), 10, 0.01);
  EXPECT_EQ(SyncRandom::Sync.Range(0, 100), 48);  // one draw was made
}

}  // namespace
}  // namespace battle
