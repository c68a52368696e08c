// An object with plain numbers and no behaviour, for tests of the damage rules and of the grid.
#pragma once
#include "battle/core/battle_object.h"

namespace battle {

// Each override returns a field that a test can set directly, so no table, buff or level changes a
// number behind its back.
struct Dummy : BattleObject {
  explicit Dummy(ETeamSide side = ETeamSide::Team1, EObjectClass objectClass = EObjectClass::Unit, int rid = 1)
      : BattleObject(rid, objectClass) {
    SetSide(side);
    MaxHitPoint = 10000;
    // Fills the hit points up from the maximum, which therefore has to be set first.
    StartWithLoss(0);
    DamageType = EDamageType::Physical;
    mStatus = EBattleObjStatus::Normal;
    UnitFlag = EUnitFlag::Melee;
  }

  void SetMapPos(FVector2 mapPos) override {
    mMapPos = mapPos;
    // The cell follows the position, so both must be written together.
    Coord = {mapPos.X.ToInt(), mapPos.Y.ToInt()};
  }
  FInt Magic() const override { return BaseMagic; }
  int Damage() const override { return BaseDamage; }
  FInt Armor() const override { return BaseArmor; }
  FInt MagicDef() const override { return BaseMagicDef; }
  FInt AttackSpeed() const override { return 1; }
  // Any factor other than 1 makes every blow critical; there is no chance involved.
  bool IsCriticalAttack() override { return critical != 1; }
  FInt GetCriticalAttackBuff() const override { return critical; }
  bool IsImmunePhysicalDamage() const override { return immuneTo == EDamageType::Physical; }
  bool IsImmuneMagicalDamage() const override { return immuneTo == EDamageType::Magical; }
  bool IsAttackImmune() const override { return immuneToAll; }
  FInt GetDamageBuffer(const IDamageSource&) const override { return takenBuffer; }
  FInt GetAttackDamageBuffer(const BattleObject&) const override { return dealtBuffer; }
  void OnDead(IDamageSource&) override { ++deaths; }
  void Deinit() override {}

  FInt critical = 1;
  FInt takenBuffer, dealtBuffer;
  // Holds one damage type at a time; immuneToAll is separate and leaves this unchanged.
  EDamageType immuneTo = EDamageType::None;
  bool immuneToAll = false;
  // Counts the calls of OnDead, so that a second death shows.
  int deaths = 0;
};

}  // namespace battle
