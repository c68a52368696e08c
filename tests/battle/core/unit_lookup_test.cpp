#include "battle/core/unit_lookup.h"

#include <gmock/gmock.h>

#include <deque>
#include <map>
#include <random>

#include "core/ordered_map.h"
#include "tests/battle/core/dummy.h"

namespace battle {
namespace {

struct UnitLookupTest : testing::Test {
  Dummy& Put(FVector2 position) {
    Dummy& unit = units.emplace_back();
    unit.Id = static_cast<int>(units.size()) - 1;
    unit.SetMapPos(position);
    lookup.AddUnit(unit);
    return unit;
  }
  void Move(Dummy& unit, FVector2 position) {
    const CellCoord old = unit.Coord;
    unit.SetMapPos(position);
    lookup.UpdateUnit(old, unit.Coord, unit);
  }
  std::vector<int> Around(FVector2 center, FInt radius) {
    std::vector<int> ids;
    lookup.FindAll(center, radius, EUnitFlag::All, [&](BattleObject& unit) { ids.push_back(unit.Id); });
    return ids;
  }

  UnitLookup lookup{36, 28};  // the sides are no multiples of 8, so the last columns and rows have no large cells
  std::deque<Dummy> units;
};

TEST_F(UnitLookupTest, TheFinestGridThatHoldsAUnitAnswersEvenWhenAnotherIsNearer) {
  Dummy& neighbour = Put({0.7_fi, 1.3_fi});
  Dummy& nearer = Put({3, 0.5_fi});
  const FVector2 center{1.9_fi, 0.5_fi};
  EXPECT_EQ(lookup.FindNearest(center, 3, EUnitFlag::All), &neighbour);
  neighbour.MadeDamage(DebugDamageSource(), neighbour.CurHitPoint, true, false);
  EXPECT_EQ(lookup.FindNearest(center, 3, EUnitFlag::All), &nearer);
  EXPECT_EQ(lookup.FindNearest(center, 1, EUnitFlag::All), nullptr);
  EXPECT_EQ(lookup.FindNearest(center, 3, EUnitFlag::Ranged), nullptr);
  EXPECT_EQ(lookup.FindNearest({20, 0}, 100, EUnitFlag::All), nullptr);  // beyond nine large cells
  EXPECT_THAT(lookup.FindAll({0, 1}), testing::ElementsAre(&neighbour));
}

TEST_F(UnitLookupTest, ANewcomerTakesThePlaceThatWasFreedLast) {
  const FVector2 spot{5, 5};
  for (int i = 0; i < 5; ++i) Put(spot);
  lookup.RemoveUnit(units[1]);
  lookup.RemoveUnit(units[3]);
  for (int i = 0; i < 3; ++i) Put(spot);
  EXPECT_THAT(Around(spot, 0), testing::ElementsAre(0, 6, 2, 5, 4, 7));
  EXPECT_THAT(Around(spot, 8.01_fi), testing::IsEmpty());
  lookup.Clear();
  EXPECT_THAT(Around(spot, 8), testing::IsEmpty());
}

// The model is a plain version of the same rule: a map for each cell.
TEST_F(UnitLookupTest, KeepsTheOrderOfAPlainModelWhileACrowdMovesOverEveryEdge) {
  std::map<std::array<int, 3>, core::OrderedMap<int, Dummy*>> model;  // by cell size, column and row
  const auto cellOf = [](int size, CellCoord at) { return std::array{size, at.X / size, at.Y / size}; };
  const auto modelAround = [&](FVector2 center, int size) {
    std::vector<int> ids;
    const auto own = cellOf(size, {center.X.ToInt(), center.Y.ToInt()});
    for (auto [dx, dy] : {std::pair(0, 0), {-1, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}}) {
      const int x = own[1] + dx, y = own[2] + dy;
      if (x < 0 || y < 0 || x >= 36 / size || y >= 28 / size) continue;
      for (const auto& [id, unit] : model[{size, x, y}])
        if (SqrDistance(*unit, center) <= size * size) ids.push_back(id);
    }
    return ids;
  };
  std::mt19937 random(7);
  const auto between = [&](int low, int high) { return FInt(low) + FInt(random() % ((high - low) * 4 + 1)) / 4; };

  for (int i = 0; i < 300; ++i) {
    Dummy& unit = Put({between(0, 36), between(0, 28)});
    for (const int size : {1, 4, 8}) model[cellOf(size, unit.Coord)][unit.Id] = &unit;
  }
  for (int i = 0; i < 4000; ++i) {
    Dummy& unit = units[random() % units.size()];
    const CellCoord old = unit.Coord;
    const FVector2 goal = unit.MapPos() + FVector2{between(-3, 3), between(-3, 3)};
    Move(unit, {std::clamp<FInt>(goal.X, 0, 36), std::clamp<FInt>(goal.Y, 0, 28)});
    const FVector2 center{between(-10, 46), between(-10, 38)};
    for (const int size : {1, 4, 8}) {
      if (cellOf(size, old) != cellOf(size, unit.Coord)) {
        model[cellOf(size, old)].erase(unit.Id);
        model[cellOf(size, unit.Coord)][unit.Id] = &unit;
      }
      ASSERT_EQ(Around(center, size), modelAround(center, size)) << "move " << i << ", cells of " << size;
    }
  }
}

}  // namespace
}  // namespace battle
