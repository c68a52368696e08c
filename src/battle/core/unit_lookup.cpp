/*
 * Files each unit by its cell in all three grids and answers a search from the finest grid that
 * will do. A grid keeps the places of all its cells in one array, and a cell chains its freed
 * places, which Add takes before it opens a new one. A unit must be removed or moved with the
 * coordinates under which it was filed: Remove looks in that one cell and changes nothing if the
 * unit is not there.
 */
#include "battle/core/unit_lookup.h"

#include <algorithm>
#include <bit>

namespace battle {

UnitLookup::Grid::Grid(int width, int height, int cellSize)
    : mShift(std::countr_zero(static_cast<unsigned>(cellSize))),
      mColumns(width / cellSize),
      mRows(height / cellSize),
      mCells(mColumns * mRows) {}

// Capacities start at 2, 8 and 16 for cells of 1, 4 and 8, then double. The old places lie idle in
// mPlaces until Clear().
void UnitLookup::Grid::Grow(Cell& cell) {
  if (cell.capacity > UINT16_MAX / 2) throw std::runtime_error("Too many units in one cell of the map");
  const auto first = static_cast<std::uint32_t>(mPlaces.size());
  cell.capacity = std::max(cell.capacity * 2, 2 << mShift);
  mPlaces.resize(first + cell.capacity);
  std::copy_n(mPlaces.begin() + cell.first, cell.used, mPlaces.begin() + first);
  cell.first = first;
}

void UnitLookup::Grid::Add(CellCoord at, BattleObject& unit) {
  if (!Has(at)) return;
  Cell& cell = mCells[IndexOf(at)];
  std::uint16_t place = cell.lastFreed;
  // After place 1 and then place 2 were freed, the next unit takes 2, whose freedBefore leads back
  // to 1.
  if (cell.units < cell.used) {
    cell.lastFreed = mPlaces[cell.first + place].freedBefore;
  } else {
    if (cell.used == cell.capacity) Grow(cell);
    place = cell.used++;
  }
  mPlaces[cell.first + place].unit = &unit;
  ++cell.units;
}

void UnitLookup::Grid::Remove(CellCoord at, const BattleObject& unit) {
  if (!Has(at)) return;
  Cell& cell = mCells[IndexOf(at)];
  for (std::uint16_t place = 0; place < cell.used; ++place) {
    if (mPlaces[cell.first + place].unit != &unit) continue;
    mPlaces[cell.first + place] = {.freedBefore = cell.lastFreed};
    cell.lastFreed = place;
    --cell.units;
    return;
  }
}

void UnitLookup::Grid::Clear() {
  if (mPlaces.empty()) return;
  std::ranges::fill(mCells, Cell{});
  mPlaces.clear();
}

UnitLookup::UnitLookup(int width, int height)
    : mGrids{Grid(width, height, 1), Grid(width, height, 4), Grid(width, height, 8)} {}

void UnitLookup::AddUnit(BattleObject& unit) {
  for (Grid& grid : mGrids) grid.Add(grid.CellOf(unit.Coord), unit);
}

void UnitLookup::RemoveUnit(BattleObject& unit) {
  for (Grid& grid : mGrids) grid.Remove(grid.CellOf(unit.Coord), unit);
}

void UnitLookup::UpdateUnit(CellCoord oldCoord, CellCoord newCoord, BattleObject& unit) {
  for (Grid& grid : mGrids) {
    const CellCoord from = grid.CellOf(oldCoord);
    const CellCoord to = grid.CellOf(newCoord);
    // A step from x = 3 to x = 4 changes the column in the grids of 1 and 4, but not in that of 8.
    if (from == to) return;  // and so in the coarser grids
    grid.Remove(from, unit);
    grid.Add(to, unit);
  }
}

void UnitLookup::Clear() {
  for (Grid& grid : mGrids) grid.Clear();
}

BattleObject* UnitLookup::FindNearest(FVector2 center, FInt radius, EUnitFlag flag) const {
  const FInt sqrRadius = radius * radius;
  Nearest<BattleObject> nearest;
  for (const Grid& grid : mGrids) {
    grid.VisitAround(SmallCellOf(center), [&](BattleObject& unit) {
      if (!IsLiving(unit, flag)) return;
      const FInt sqrDistance = SqrDistance(unit, center);
      if (sqrDistance <= sqrRadius) nearest.Offer(unit, sqrDistance);
    });
    // SqrReach() is 1, 16 and 64. For radius 3, 9 is above 1, so an empty result leads on to the
    // grid of 4, where 9 is within 16 and the search ends.
    if (nearest.found || sqrRadius <= grid.SqrReach()) break;
  }
  return nearest.found;
}

std::vector<BattleObject*> UnitLookup::FindAll(FVector2 position) const {
  std::vector<BattleObject*> units;
  mGrids[0].VisitCell(SmallCellOf(position), [&](BattleObject& unit) { units.push_back(&unit); });
  return units;
}

}  // namespace battle
