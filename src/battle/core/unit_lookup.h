// Finds the units near a point without looking at all of them. Each unit is filed in three grids, with cells of 1, 4
// and 8 map units, and a search visits nine cells of one grid.
//
// The order of the visit decides between equally good targets, so it is part of a battle's result: the own cell, then
// its neighbours counter-clockwise from the left; within a cell the order of arrival, where a newcomer takes the place
// that was freed last.
#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "battle/core/battle_object.h"

namespace battle {

// A visitor returns nothing, or one of these to end its search early.
enum class Search { GoOn, Stop };

template <class Visitor, class Object>
Search Visit(Visitor& visitor, Object& object) {
  if constexpr (std::is_void_v<decltype(visitor(object))>) {
    visitor(object);
    return Search::GoOn;
  } else {
    return visitor(object);
  }
}

inline FInt SqrDistance(const BattleObject& object, FVector2 point) { return (object.MapPos() - point).SqrMagnitude(); }
inline bool IsLiving(const BattleObject& unit, EUnitFlag flag) {
  return !unit.IsDead() && SharesBit(unit.UnitFlag, flag);
}

// Keeps the nearest of what it is offered, and the first of equals.
template <class Thing>
struct Nearest {
  Thing* found = nullptr;
  FInt sqrDistance = FInt::Max;

  void Offer(Thing& thing, FInt itsSqrDistance) {
    if (itsSqrDistance >= sqrDistance) return;
    found = &thing;
    sqrDistance = itsSqrDistance;
  }
};

// The three grids. They hold only units, but return them as BattleObject.
class UnitLookup {
 public:
  static constexpr FInt SqrReach = 64;  // the square of the largest radius that nine cells are sure to cover

  UnitLookup() = default;
  UnitLookup(int width, int height);

  // Both use the unit's Coord. A grid without such a cell leaves the unit out.
  void AddUnit(BattleObject& unit);
  void RemoveUnit(BattleObject& unit);
  void UpdateUnit(CellCoord oldCoord, CellCoord newCoord, BattleObject& unit);
  void Clear();

  // The nearest living unit in the finest grid whose nine cells hold one. A nearer one may stand just outside them.
  BattleObject* FindNearest(FVector2 center, FInt radius, EUnitFlag flag) const;
  // Visits the living units within `radius`, those exactly at it included. Visits nobody for a radius above 8.
  void FindAll(FVector2 center, FInt radius, EUnitFlag flag, auto&& visit) const;
  // Returns all units in the 1 x 1 cell of a position, the dead too.
  std::vector<BattleObject*> FindAll(FVector2 position) const;

 private:
  class Grid {
   public:
    Grid() = default;
    Grid(int width, int height, int cellSize);
    // Divides towards zero, so the strip left of the map belongs to the first column of a coarse grid.
    CellCoord CellOf(CellCoord small) const { return {Divide(small.X), Divide(small.Y)}; }
    FInt SqrReach() const { return 1 << 2 * mShift; }
    void Add(CellCoord at, BattleObject& unit);
    void Remove(CellCoord at, const BattleObject& unit);
    void Clear();
    Search VisitCell(CellCoord at, auto&& visit) const;
    void VisitAround(CellCoord small, auto&& visit) const;

   private:
    // The places of a cell lie side by side in mPlaces. When they are full, they move to its end.
    struct Cell {
      std::uint32_t first = 0;
      std::uint16_t used = 0;  // places, taken or freed
      std::uint16_t capacity = 0;
      std::uint16_t units = 0;
      std::uint16_t lastFreed = 0;  // valid while `units` is below `used`
    };
    struct Place {
      BattleObject* unit = nullptr;
      std::uint16_t freedBefore = 0;
    };
    int Divide(int value) const { return value < 0 ? value / (1 << mShift) : value >> mShift; }
    bool Has(CellCoord at) const { return at.X >= 0 && at.Y >= 0 && at.X < mColumns && at.Y < mRows; }
    int IndexOf(CellCoord at) const { return at.X * mRows + at.Y; }
    void Grow(Cell& cell);

    int mShift = 0;
    int mColumns = 0, mRows = 0;
    std::vector<Cell> mCells;
    std::vector<Place> mPlaces;
  };

  static CellCoord SmallCellOf(FVector2 position) { return {position.X.ToInt(), position.Y.ToInt()}; }

  std::array<Grid, 3> mGrids;  // the finest first
};

Search UnitLookup::Grid::VisitCell(CellCoord at, auto&& visit) const {
  if (!Has(at)) return Search::GoOn;
  const Cell& cell = mCells[IndexOf(at)];
  if (cell.units == 0) return Search::GoOn;
  for (int i = 0; i < cell.used; ++i) {
    BattleObject* const unit = mPlaces[cell.first + i].unit;
    if (unit && Visit(visit, *unit) == Search::Stop) return Search::Stop;
  }
  return Search::GoOn;
}

void UnitLookup::Grid::VisitAround(CellCoord small, auto&& visit) const {
  static constexpr CellCoord Offsets[] = {{0, 0}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}};
  const CellCoord own = CellOf(small);
  for (const CellCoord offset : Offsets)
    if (VisitCell(own + offset, visit) == Search::Stop) return;
}

void UnitLookup::FindAll(FVector2 center, FInt radius, EUnitFlag flag, auto&& visit) const {
  const FInt sqrRadius = radius * radius;
  for (const Grid& grid : mGrids) {
    if (sqrRadius > grid.SqrReach()) continue;
    return grid.VisitAround(SmallCellOf(center), [&](BattleObject& unit) {
      return IsLiving(unit, flag) && SqrDistance(unit, center) <= sqrRadius ? Visit(visit, unit) : Search::GoOn;
    });
  }
}

}  // namespace battle
