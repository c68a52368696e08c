/*
 * Keeps a record for each Add(): the group and the bounding rectangle of its cells. Overlap is
 * counted from these records, while GetOutRangeOffset() measures the group itself. Add() fixes the
 * size of a footprint; the later calls move its bottom left corner or switch its counting.
 */
#include "battlefield/preparation/zones/battle_prepare_zone.h"

#include <algorithm>

#include "battle/run/prepare_group.h"

namespace battlefield {

using battle::CellCoord;

int BattlePrepareZone::OccupationCount(CellCoord cell) const {
  if (!mRange.IsInRange(cell)) return 0;
  return int(std::ranges::count_if(
      mRecords, [&](const FormationRange& record) { return record.counts && record.range.IsInRange(cell); }));
}

bool BattlePrepareZone::IsOverlap() const {
  for (const CellCoord cell : mRange)
    if (OccupationCount(cell) > 1) return true;
  return false;
}

battle::FVector2 BattlePrepareZone::GetOutRangeOffset(Group& group) const {
  const battle::CellRange footprint = battle::PrepareGroup(group).BoundingCellRange();
  const auto shift = [&](std::int32_t CellCoord::* axis) {
    // With a zone from 2 to 9, a footprint from 0 to 3 gives 2, one from 8 to 11 gives -2, and one
    // inside gives 0.
    const int below = mRange.BottomLeft.*axis - footprint.BottomLeft.*axis;
    return below > 0 ? below : std::min(mRange.TopRight().*axis - footprint.TopRight().*axis, 0);
  };
  return {shift(&CellCoord::X), shift(&CellCoord::Y)};
}

void BattlePrepareZone::Add(Group& group) {
  mRecords.push_back({&group, battle::PrepareGroup(group).BoundingCellRange()});
}

void BattlePrepareZone::Remove(const Group& group) {
  // RecordOf() returns a reference into the vector, so its distance from the start is the index.
  mRecords.erase(mRecords.begin() + (&RecordOf(group) - mRecords.data()));
}

bool BattlePrepareZone::TestOverlap(const Group& group, CellCoord bottomLeft) {
  FormationRange& record = RecordOf(group);
  // The tried position stays in the record, even when the answer is true.
  record.range.BottomLeft = bottomLeft;
  for (const CellCoord cell : record.range)
    if (OccupationCount(cell) > int(record.counts)) return true;
  return false;
}

void BattlePrepareZone::PutDown(const Group& group, CellCoord bottomLeft) {
  FormationRange& record = RecordOf(group);
  record.range.BottomLeft = bottomLeft;
  record.counts = true;
}

BattlePrepareZone::FormationRange& BattlePrepareZone::RecordOf(const Group& group) {
  const auto record = std::ranges::find(mRecords, &group, &FormationRange::group);
  if (record == mRecords.end()) throw std::runtime_error("The group is not in this zone");
  return *record;
}

}  // namespace battlefield
