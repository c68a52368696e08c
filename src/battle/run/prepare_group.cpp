/*
 * Treats a group as a rectangle of whole cells, which can be moved and snapped to the grid with
 * all its members. The rectangle is centred on the formation plus an offset that makes room for
 * the hero, and snapping works back from a cell corner to the group's position.
 */
#include "battle/run/prepare_group.h"

#include <cmath>

#include "battle/groups/unit_group.h"

namespace battle {

PrepareGroup::PrepareGroup(BattleGroup& group) : mGroup(&group) {
  const UnitGroup* const troop = group.AsUnitGroup();
  if (!troop) {
    // A tower gets a square as wide as its collider: a radius of 1.5 gives 3 cells.
    mWidth = mHeight = (group.ColliderRange.Radius * 2).ToInt();
    return;
  }
  const UnitGroupFormation& formation = troop->Formation();
  // Rounds up and adds one cell: a hero 2.3 ahead of the formation gets 4 columns.
  const int roomForHero = static_cast<int>(std::ceil(formation.HeroSlot().offset.X.ToFloat())) + 1;
  mWidth = formation.CellWidth() + roomForHero;
  mHeight = formation.CellHeight();
  // The extra columns lie on the side the group faces. With 4 of them the centre moves by 2, to
  // the left when the group looks left.
  mOffsetCenter.X = FInt(group.Direction().X < 0 ? -roomForHero : roomForHero) / 2;
}

FVector2 PrepareGroup::BoundingCenter() const {
  const UnitGroup* const troop = mGroup->AsUnitGroup();
  return troop ? troop->FormationCenter + mOffsetCenter : mGroup->Center;
}

CellRange PrepareGroup::BoundingCellRange() const {
  const FVector2 corner = BoundingBottomLeft();
  return {{corner.X.ToInt(), corner.Y.ToInt()}, mWidth, mHeight};
}

FVector2 PrepareGroup::MapPos() const { return mGroup->MapPos(); }

void PrepareGroup::SetMapPos(FVector2 position) {
  if (position == mGroup->MapPos()) return;
  mGroup->SetMapPos(position);
  if (UnitGroup* const troop = mGroup->AsUnitGroup()) {
    for (Unit* unit : troop->UnitList()) unit->SetMapPos(troop->CalcFormationMapPos(*unit));
    troop->UpdateCharacterAndHeroCenter();
  } else {
    for (BattleObject* tower : mGroup->MemberList()) tower->SetMapPos(position);
  }
}

CellCoord PrepareGroup::TryToGetSnapToNearestGridBottomLeft() const {
  const auto nearest = [](FInt value) { return static_cast<int>(std::nearbyint(value.ToFloat())); };
  const FVector2 corner = BoundingBottomLeft();
  return {nearest(corner.X), nearest(corner.Y)};
}

FVector2 PrepareGroup::SnapToNearestGrid() {
  const UnitGroup* const troop = mGroup->AsUnitGroup();
  if (!troop) throw std::runtime_error("not implemention");
  const FVector2 corner = TryToGetSnapToNearestGridBottomLeft().GetPosition();
  // Reverses BoundingBottomLeft(). For a corner at X 10, a width of 8 and an offset of 2, the
  // formation's centre is 10 + 4 - 2 = 12.
  const FVector2 formationCenter = corner + HalfSize() - mOffsetCenter;
  SetMapPos(troop->CalculateDesiredGroupPosByFormationPos(troop->Formation().Center(), formationCenter));
  return corner;
}

}  // namespace battle
