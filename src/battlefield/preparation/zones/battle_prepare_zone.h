// A rectangle of map cells that counts how many groups' footprints cover each cell: for placing troops freely, without
// the grid. Cells outside the zone are not counted. Remove(), Move() and the calls for a drag throw for a group that
// was not added.
#pragma once
#include <vector>

#include "battle/map/cells.h"

namespace battle {
class BattleGroup;
}

namespace battlefield {

class BattlePrepareZone {
 public:
  using Group = battle::BattleGroup;

  explicit BattlePrepareZone(battle::CellRange range) : mRange(range) {}

  void Reset() { mRecords.clear(); }
  int OccupationCount(battle::CellCoord cell) const;
  bool IsOverlap() const;

  // Both use the group's present position. GetOutRangeOffset() returns the shift that brings the group into the zone;
  // for a group larger than the zone, the shift that puts it on the zone's low side.
  bool IsInArea(Group& group) const { return GetOutRangeOffset(group).IsZero(); }
  battle::FVector2 GetOutRangeOffset(Group& group) const;

  void Add(Group& group);
  void Remove(const Group& group);
  void Move(const Group& group, battle::CellCoord bottomLeft) { PutDown(group, bottomLeft); }

  // For a drag: the footprint does not count between PickUp() and PutDown().
  void PickUp(const Group& group) { RecordOf(group).counts = false; }
  bool TestOverlap(const Group& group, battle::CellCoord bottomLeft);
  void PutDown(const Group& group, battle::CellCoord bottomLeft);

 private:
  struct FormationRange {
    const Group* group;
    battle::CellRange range;
    bool counts = true;
  };
  FormationRange& RecordOf(const Group& group);

  battle::CellRange mRange;
  std::vector<FormationRange> mRecords;
};

}  // namespace battlefield
