/*
 * Builds a tower from its parameter record, keeps units out of its body and answers questions
 * about range and aim. Each step pushes first and then runs the current action, which a dead tower
 * no longer gets. The range tests serve the attack actions, which give up a target that fails
 * them.
 */
#include "battle/towers/tower.h"

#include "battle/core/battle_object_manager.h"
#include "battle/map/map_helper.h"
#include "battle/setup/battle_param.h"
#include "battle/state_walk.h"
#include "battle/units/unit_helper.h"
#include "data/tables/Towers.h"

namespace battle {

void Tower::Init(ETeamSide side, int id, const BattleTowerParam& data, FVector2 mapPos, FVector2 direction) {
  SetSide(side);
  Id = id;
  mData = &data;
  mMapPos = mapPos;
  Coord = MapHelper::MapToCellCoord(mapPos);
  mStatus = EBattleObjStatus::Normal;
  Direction = direction;
  UpdateGunAngle(direction);
  // This reads mData and mMapPos, so both must be set before it.
  InitAttributes();
  Show(cue::Appear{this});
  // InitAttributes has already started the tower with no loss. The record's loss must come after
  // that, or it would be overwritten.
  StartWithLoss(data.InitHPLose);
}

void Tower::InitAttributes() {
  const BattleTowerParam& data = *mData;
  ArmyType = data.ArmyType;
  DamageType = EDamageType::Physical;
  DeadEffect = data::TowersCsvData::DeadEffect(RID);
  Level = data.Level;
  DifferentLevel = data.DifferentLevel;
  MaxHitPoint = data.HitPoint;
  StartWithLoss(0);
  BaseDamage = data.Damage.ToInt();
  BaseAttackSpeed = data.AttackSpeed;
  BaseArmor = data.Armor.ToInt();
  BaseMagicDef = data.MagicDef;

  AttackRadius = data.AttackRadius;
  MiniAttackRadius = data.MiniAttackRadius;
  DamageRadius = data.DamageRadius;
  SecondsToChangeTarget = data.SecondsToChangeTarget;
  IsRanged = data.IsRanged;
  ProjectileRId = data.ProjectileRId;
  TotalAttackAnimationFrame = data.TotalAttackAnimationFrame;
  AttackAnimationDamageFrame = data.AttackAnimationDamageFrame;

  Height = data.Height * data.ScaleFactor;
  mColliderRadius = data.ColliderRadius;
  Encircle = Make<battle::Encircle>(mMapPos, mColliderRadius, 10);
}

void Tower::Deinit() {
  Show(cue::Vanish{this});
  CurAction = nullptr;
}

void Tower::GameUpdate() {
  PushUnitsOut();
  if (!IsDead() && CurAction) CurAction->Update();
}

// The push turns into a pull for a unit that is slow and far from the centre. Recorded battles depend on that.
void Tower::PushUnitsOut() const {
  BattleObjectManager::FindAllUnit(mMapPos, 0, mColliderRadius, ETeamSide::All, EUnitFlag::All, [&](Unit& unit) {
    const FVector2 offset = unit.MapPos() - mMapPos;
    // A unit almost on the centre has no usable direction and gets no push. Otherwise the strength
    // is 1.2 times its speed less its distance: speed 2 at distance 1 gives 1.4 outwards, speed
    // 0.5 at the same place gives 0.4 inwards.
    if (offset.SqrMagnitude() > FInt::_0_0_1)
      unit.Forces.Tower += offset.Normalize(1.2_fi * unit.MoveSpeed() - offset.Magnitude());
  });
}

void Tower::OnDead(IDamageSource&) {
  if (CurAction) CurAction->Exit();
}

void Tower::SetMapPos(FVector2 mapPos) {
  const bool isInside =
      mapPos.X > 0 && mapPos.X < MapHelper::MapWidth() && mapPos.Y > 0 && mapPos.Y < MapHelper::MapHeight();
  if (!isInside) return;
  mMapPos = mapPos;
  // A ruin takes the new position only; its cell and its Encircle stay as they were.
  if (IsDead()) return;
  Coord = MapHelper::MapToCellCoord(mMapPos);
  Encircle->Center = mMapPos;
}

bool Tower::IsInAttackRange(const Unit& unit) const {
  // This matches the target choice of TowerArrowFindTargetAction. Without it, an archer picked
  // from beyond the ring would be given up at the end of the first attack.
  if (RID == ArrowRid && unit.RID == chara::Archer && unit.AttackTarget == this) return true;
  const core::Circle body{unit.MapPos(), unit.ColliderRadius()};
  if (!body.IsIntersect({mMapPos, AttackRadius})) return false;
  return MiniAttackRadius.IsZero() || !body.IsIntersect({mMapPos, MiniAttackRadius});
}

bool Tower::IsInColliderRange(const core::Sector& sector) const {
  if (!IsInColliderRange(core::Circle{sector.Center, sector.Radius})) return false;
  const FVector2 offset = mMapPos - sector.Center;
  // The dot product is the distance times the cosine of the angle, so this compares angles without
  // dividing, given a direction of length 1. A tower centred exactly on the sector's centre yields
  // 0 > 0 and is not hit.
  return offset.Dot(sector.Direction()) > offset.Magnitude() * sector.CosHalfTheta();
}

// The direction -Y gives 270, so results go beyond 180 and the difference of two angles has to be
// wrapped, as TurnGun does.
FInt Tower::GunAngleOf(FVector2 direction) { return 180 - FInt::Atan2(direction.Y, direction.X) * FInt::OneRadian; }

void Tower::PlayAttackAnimation(int index) const {
  if (index == 0 || index == 1) Show(cue::Clip{.object = this, .name = index ? "Attack2" : "Attack1", .restart = true});
}

void Tower::Walk(StateWalk& walk) const {
  BattleObject::Walk(walk);
  walk("gunAngle", GunAngle);
  if (CurAction) CurAction->WalkChain(walk);
}

}  // namespace battle
