/*
 * Wraps a tower in a group whose facing, ranges and collision shapes come from the tower's record,
 * and steps the group's action while the group lives.
 */
#include "battle/towers/tower_group.h"

#include "battle/core/battle_object.h"
#include "battle/setup/battle_troop.h"

namespace battle {

void TowerGroup::Init(FVector2 startPosition, FVector2 startDirection, const BattleTroopParam& troopParam) {
  // Throws if the record has no tower part, before the group has been changed.
  const BattleTowerParam& tower = troopParam.TowerParam.value();
  mData = &troopParam;
  StartDirection = startDirection;
  mDirection = startDirection.Normalize();
  InitPos = startPosition;
  IsLongRange = troopParam.IsRanged;
  ArmyType = troopParam.ArmyType;

  const FInt size = tower.ColliderRadius * 2;
  BoxColliderRange = core::Box2D(startPosition, size, size, mDirection);
  SelectedColliderRange = BoxColliderRange;
  ColliderRange.Radius = tower.ColliderRadius;
  SightRange.Radius = tower.AttackRadius;
  // Comes last because the circles have only their radii so far; this call gives them their
  // centres.
  SetMapPos(startPosition);
}

void TowerGroup::LaterInit() {
  UpdateAABBBoundingBox();
  MaxHitPoint = 0;
  for (const BattleObject* member : MemberList()) MaxHitPoint += member->MaxHitPoint;
}

void TowerGroup::GameUpdate() {
  if (!IsDead() && mAction) mAction->Update();
}

// Every shape keeps its own centre, so all must move together, and a new shape has to be added
// here.
void TowerGroup::SetMapPos(FVector2 position) {
  mMapPos = position;
  Center = position;
  ColliderRange.Center = position;
  SightRange.Center = position;
  BoxColliderRange.Center = position;
  SelectedColliderRange.Center = position;
}

}  // namespace battle
