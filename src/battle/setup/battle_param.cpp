/*
 * Works out the numbers of soldiers, bosses, heroes and towers before a battle. Units start from
 * their table row through InitAttributeByCsv(), and the constructors that take client state then
 * put the player's real values over it. That order matters, because reading the table resets the
 * whole unit record. Towers do not share this path: their constructor computes level and star
 * growth itself.
 */
#include "battle/setup/battle_param.h"

#include "battle/units/unit_helper.h"
#include "data/tables/Towers.h"
#include "engine/base/strings.h"
#include "state/heroes/boss_data.h"
#include "state/heroes/hero_data.h"

namespace battle {
namespace {

// Puts what the client state has worked out for a fighter in the place of the table's values.
template <class Fighter>
void TakeFighter(BattleUnitParam& param, const Fighter& fighter) {
  // What is not replaced here, such as the collider, the clip frames, the projectile and the
  // skill, stays as the table gave it.
  param.HitPoint = fighter.HP;
  param.Damage = fighter.Damage;
  param.Armor = fighter.Armor;
  param.MagicDef = fighter.MagicDef;
  param.MoveSpeed = FInt(fighter.Speed);
  param.AttackSpeed = FInt(fighter.AttackSpeed);
  param.AttackRadius = FInt(fighter.AttackRadius);
  param.Level = fighter.Level;
  param.DifferentLevel = fighter.Level;
  param.Stars = fighter.Star;
}

// Case and surrounding spaces do not matter: " Ranged " is read as Ranged. An unknown or empty
// word gives None and no error.
EArmyType ArmyTypeNamed(std::string_view text) {
  const std::string name = engine::LowerCase(engine::Trim(text));
  if (name == "melee") return EArmyType::Melee;
  if (name == "ranged") return EArmyType::Ranged;
  if (name == "rider") return EArmyType::Rider;
  return name == "all" ? EArmyType::All : EArmyType::None;
}

}  // namespace

// Default-made records do not pass through here, so each way of filling a record from a table has
// to call it.
void BattleObjectParam::ResetFactors() {
  ScaleFactor = DamageFactor = ArmorFactor = HPFactor = MagicFactor = MagicDefFactor = 1;
}

void BattleUnitParam::InitAttributeByCsv(int rid) {
  *this = {};
  // Set after the reset above, which puts RId back to -1 and removes everything left from an
  // earlier row. If a lookup below throws, the record stays partly filled.
  RId = rid;
  HitPoint = UnitHelper::GetMaxHitPoint(rid);
  Damage = UnitHelper::GetDamage(rid);
  Armor = UnitHelper::GetArmor(rid);
  MagicDef = UnitHelper::GetMagicDef(rid);
  MoveSpeed = UnitHelper::GetMoveSpeed(rid);
  MoveSpeedAccele = UnitHelper::GetMoveSpeedAccele(rid);
  AttackSpeed = UnitHelper::GetAttackSpeed(rid);
  AttackRadius = FInt(UnitHelper::GetAttackRadius(rid));
  DamageRadius = UnitHelper::GetDamageRadius(rid);
  PerceptionRadius = UnitHelper::GetPerceptionRadius(rid);
  ColliderRadius = UnitHelper::GetColliderRadius(rid);
  Height = UnitHelper::GetHeight(rid);
  IsRanged = UnitHelper::IsRangedAttack(rid);
  AttackAnimationDamageFrame = UnitHelper::GetAttackAnimationDamageFrame(rid);
  TotalAttackAnimationFrame = UnitHelper::GetTotalAttackAnimationFrame(rid);
  ArmyType = UnitHelper::GetUnitArmyType(rid);
  SkillRId = UnitHelper::GetSkillType(rid);
  SkillAnimationDamageFrame = UnitHelper::GetSkillAnimationDamageFrame(rid);
  TotalSkillAnimationFrame = UnitHelper::GetTotalSkillAnimationFrame(rid);
  BeginSlowSkillAnimationFrame = UnitHelper::GetBeginSlowSkillAnimationFrame(rid);
  EndSlowSkillAnimationFrame = UnitHelper::GetEndSlowSkillAnimationFrame(rid);
  ProjectileRId = UnitHelper::GetProjectile(rid);
  IsBoss = UnitHelper::GetIsBoss(rid);
  Level = 1;
  DifferentLevel = 1;
  Stars = 3;
  ResetFactors();
}

// The delegated constructor reads the table first; TakeFighter() then replaces level 1 and three
// stars with the real ones.
BattleUnitParam::BattleUnitParam(const state::CharacterData& troop) : BattleUnitParam(troop.Id) {
  TakeFighter(*this, troop);
  BreakCount = troop.Break;
}

BattleUnitParam::BattleUnitParam(const state::BossData& boss) : BattleUnitParam(boss.Id) { TakeFighter(*this, boss); }

BattleHeroParam::BattleHeroParam(int did, int rid, int level) : BattleUnitParam(rid), DId(did) {
  // The base constructor has set level 1, three stars and no magic damage or critical values. What
  // follows overrides only part of that, so the critical values and penetrations stay at their
  // defaults.
  Level = level;
  DifferentLevel = level;
  MagicDamage = 10;
  BreakCount = 9;
  Command = Strength = Intelligence = 999;
  Stars = 8;
  SkillLevel = 1;
  // Clears what the table row may have set, so that a hero made from a boss's id does not count as
  // a boss.
  IsBoss = false;
}

// DId starts as the hero's own id. Whoever puts the same hero into two troops must give each a
// different one afterwards.
BattleHeroParam::BattleHeroParam(const state::HeroData& hero) : BattleUnitParam(hero.Id), DId(hero.Id) {
  TakeFighter(*this, hero);
  MagicDamage = hero.Magic;
  CriticalDamage = hero.GetCriticalDamage();
  CriticalHit = FInt(hero.Critical);
  ArmorPenetration = hero.ArmorPenetration;
  MagicPenetration = hero.MagicPenetration;
  InitMana = FInt(hero.InitMana);
  BreakCount = hero.Break;
  Command = hero.Command;
  Strength = hero.Strength;
  Intelligence = hero.Intelligence;
  SkillLevel = hero.SkillLevel();

  using Piece = state::EquipmentData::Type;
  // A slot without a piece leaves level and evolve at their default of 0.
  const auto wear = [&](Piece type, int& level, int& evolve) {
    if (const auto piece = hero.GetEquipment(type)) {
      level = piece->Level;
      evolve = piece->Evolve;
    }
  };
  wear(Piece::Armor, ArmorLevel, ArmorEvolve);
  wear(Piece::Weapon, WeaponLevel, WeaponEvolve);
  wear(Piece::Boots, BootsLevel, BootsEvolve);
  wear(Piece::Helmet, HelmetLevel, HelmetEvolve);
}

BattleTowerParam::BattleTowerParam(int rid, int level, int star) {
  using Towers = data::TowersCsvData;
  const data::TowersRecord& row = Towers::At(rid);
  const auto floor = [](const core::Decimal& value) { return state::FloorToInt(value.ToFloat()); };
  // Stars count from 1 and the factor arrays from 0, so a tower with one star reads entry 0. A
  // star of 0 would ask for entry -1.
  const int entry = star - 1;

  RId = rid;
  // Hit points round the whole sum, the others only what the level adds.
  HitPoint = floor(row.HitPoints + level * row.HpPotential * Towers::HpPotentialFactorFromArray(rid, entry));
  // Example with base 100.5, level 3, potential 2.3 and factor 1, so that the level adds 6.9: as
  // hit points this makes floor(107.4) = 107, as damage 100.5 + 6 = 106.5. The base keeps its
  // fraction here.
  Damage = FInt(row.Damage) + floor(level * row.DamagePotential * Towers::DamagePotentialFactorFromArray(rid, entry));
  Armor = FInt(row.Armor) + floor(level * row.ArmorPotential * Towers::ArmorPotentialFactorFromArray(rid, entry));
  MagicDef =
      FInt(row.MagicDef) + floor(level * row.MagicDefPotential * Towers::MagicDefPotentialFactorFromArray(rid, entry));
  AttackSpeed = FInt(row.AttackSpeed);
  AttackRadius = FInt(row.AttackRadius);
  MiniAttackRadius = FInt(row.MiniAttackRadius);
  DamageRadius = FInt(row.DamageRadius);
  ColliderRadius = FInt(row.ColliderRadius);
  Height = FInt(row.Height);
  SecondsToChangeTarget = row.SecondsToChangeTarget;
  IsRanged = row.IsRanged;
  ArmyType = ArmyTypeNamed(row.ArmyType);
  ProjectileRId = row.Projectile;
  Level = level;
  DifferentLevel = level;
  Stars = star;
  // Needed here because a tower never goes through InitAttributeByCsv(), which does this for
  // units.
  ResetFactors();
  TotalAttackAnimationFrame = UnitHelper::GetTowerTotalAttackAnimationFrame(rid);
  AttackAnimationDamageFrame = UnitHelper::GetTowerAttackAnimationDamageFrame(rid);
}

}  // namespace battle
