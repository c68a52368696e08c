/*
 * Lays the squares out around the middle of the map, finds the one under a point and takes groups
 * off them.
 */
#include "battle/map/prepare_grid.h"

#include "battle/map/map_helper.h"

namespace battle {

BattlePrepareGrid::BattlePrepareGrid(int mapWidth, int mapHeight) {
  constexpr int Length = MapSettings::PrepareGridLen;
  constexpr int Rows = MapSettings::PrepareGridNumY;
  const CellCoord corner = {(mapWidth - MapSettings::PrepareGridNumX * Length) / 2, (mapHeight - Rows * Length) / 2};
  // Ids fill one column before the next: id 7 is column 1, row 2, so it lies (16, 32) from the
  // corner.
  for (int id = 0; id < MapSettings::PrepareGridCells; ++id)
    Cells.push_back({id, CellRange(corner + CellCoord{id / Rows * Length, id % Rows * Length}, Length, Length)});
}

BattlePrepareGrid::Cell* BattlePrepareGrid::GetGridCell(FVector2 mapPos) {
  for (Cell& cell : Cells) {
    if (cell.range.IsInRange(MapHelper::MapToCellCoord(mapPos))) return &cell;
  }
  return nullptr;
}

void BattlePrepareGrid::RemoveGroup(const UnitGroup& group) {
  for (Cell& cell : Cells) {
    // The loop goes on after a match, so the group leaves each square it is on.
    if (cell.group == &group) cell.group = nullptr;
  }
}

void BattlePrepareGrid::Clear() {
  for (Cell& cell : Cells) cell.group = nullptr;
}

}  // namespace battle
