#pragma once
#include "battle/core/battle_object.h"
#include "core/shapes.h"
#include "data/tables/Towers.h"

namespace battle {

class Unit;
struct BattleTowerParam;

// A building that shoots at the enemies in a ring around it and pushes all units out of its body, even as a ruin.
// BattleObjectManager makes and steps it. It has no action until its group wakes it (tower_actions.h).
class Tower : public BattleObject {
 public:
  // The records of the Towers table that have rules of their own.
  static constexpr int ArrowRid = data::ERId::TOWER_ARROW;    // answers archers from beyond its range
  static constexpr int CannonRid = data::ERId::TOWER_CANNON;  // turns its gun before it fires

  explicit Tower(int rid) : BattleObject(rid, EObjectClass::Tower) {}

  // `data` must live as long as the battle. Throws unless the side is one of the two teams.
  void Init(ETeamSide side, int id, const BattleTowerParam& data, FVector2 mapPos, FVector2 direction);
  void Deinit() override;
  void GameUpdate();
  void Walk(StateWalk& walk) const override;

  const BattleTowerParam& DataParam() const { return *mData; }
  void SetMapPos(FVector2 mapPos) override;  // a position on or beyond the border of the map is refused

  FInt Magic() const override { return 0; }
  int Damage() const override { return BaseDamage; }
  FInt Armor() const override { return BaseArmor; }
  FInt MagicDef() const override { return BaseMagicDef; }
  FInt AttackSpeed() const override { return BaseAttackSpeed; }
  bool IsTargetShowHP() const override { return true; }

  // Whether the unit's body reaches into the outer circle and stays clear of the inner one.
  bool IsInAttackRange(const Unit& unit) const;
  // Whether the tower's body reaches into the area. Its centre must also lie within a sector's angle.
  bool IsInColliderRange(const core::Circle& circle) const { return circle.IsIntersect({mMapPos, mColliderRadius}); }
  bool IsInColliderRange(const core::Sector& sector) const;

  // Returns an angle in degrees, as the view draws it: 0 is -X, 90 is +Y and 180 is +X.
  static FInt GunAngleOf(FVector2 direction);
  void UpdateGunAngle(FVector2 direction) { GunAngle = GunAngleOf(direction); }
  void PlayAttackAnimation(int index) const;  // 0 or 1; any other plays nothing

  FInt GunAngle;
  FInt MiniAttackRadius;       // inner radius of the ring; 0: none
  FInt SecondsToChangeTarget;  // after this time the tower changes its target at the end of an attack

 protected:
  void OnDead(IDamageSource& source) override;

 private:
  void InitAttributes();
  void PushUnitsOut() const;

  const BattleTowerParam* mData = nullptr;
};

}  // namespace battle
