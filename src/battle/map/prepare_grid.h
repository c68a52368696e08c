#pragma once
#include <vector>

#include "battle/map/cells.h"

namespace battle {

class UnitGroup;

// The squares on which troops are set out before a battle: seven columns of five in the middle of the map. Ids go up
// each column, so 0 to 14 are the defender's and 20 to 34 the attacker's. MapData owns it.
class BattlePrepareGrid {
 public:
  struct Cell {
    int id;
    CellRange range;
    bool disabled = true;  // the player may not use it
    UnitGroup* group = nullptr;

    FVector2 GroupPosition() const { return range.CenterPosition() - FVector2{2, 0}; }
  };

  BattlePrepareGrid() = default;  // without cells
  BattlePrepareGrid(int mapWidth, int mapHeight);

  std::vector<Cell> Cells;  // by id

  Cell* GetGridCell(FVector2 mapPos);  // null outside the grid
  void RemoveGroup(const UnitGroup& group);
  void Clear();  // takes the groups off the cells
};

}  // namespace battle
