// The numbers from which a unit, a hero or a tower is made. They are worked out before the battle, read once when the
// object is made, and never written by the simulation. All records are plain values: a copy shares nothing.
#pragma once
#include <vector>

#include "battle/core/kinds.h"

namespace state {
class BossData;
class CharacterData;
class HeroData;
}  // namespace state

namespace battle {

struct BattleObjectParam {
  static constexpr int MaxHitPoint = 100'000'000;  // files and the server may ask for no more

  int RId = 0;  // row of Characters, Heroes, Boss or Towers
  int HitPoint = 0;
  FInt Damage;
  FInt Armor;
  FInt MagicDef;
  FInt AttackSpeed;  // seconds from one attack to the next
  FInt AttackRadius;
  FInt DamageRadius;
  bool IsRanged = false;
  FInt ColliderRadius;
  int Stars = 0;
  EArmyType ArmyType = EArmyType::None;
  FInt Height;            // before ScaleFactor
  int ProjectileRId = 0;  // 0: none
  int Level = 0;
  int DifferentLevel = 0;  // the level that counts when troops of unequal level fight
  FInt ScaleFactor;        // of the body and its view
  // The factors are already multiplied into the values above; these only record them.
  FInt DamageFactor, ArmorFactor, HPFactor, MagicFactor, MagicDefFactor;

  // An entry for each attack clip: the step at which the blow lands, and the clip's length in steps.
  std::vector<int> AttackAnimationDamageFrame, TotalAttackAnimationFrame;

  void ResetFactors();  // all six to 1
  bool operator==(const BattleObjectParam&) const = default;
};

// A soldier or a boss.
struct BattleUnitParam : BattleObjectParam {
  BattleUnitParam() { RId = -1; }
  explicit BattleUnitParam(int rid) { InitAttributeByCsv(rid); }
  explicit BattleUnitParam(const state::CharacterData& troop);
  explicit BattleUnitParam(const state::BossData& boss);

  FInt MoveSpeed;
  FInt MoveSpeedAccele;
  FInt MagicDamage;
  FInt CriticalHit;        // chance, 0 to 1
  int CriticalDamage = 0;  // index into the table of critical factors
  FInt ArmorPenetration;
  FInt MagicPenetration;
  FInt PerceptionRadius;
  int SkillRId = 0;  // 0: none
  // Steps of the skill's clip: where it takes effect, its length, and where the slow motion begins and ends.
  int SkillAnimationDamageFrame = 0;
  int TotalSkillAnimationFrame = 0;
  int BeginSlowSkillAnimationFrame = 0;
  int EndSlowSkillAnimationFrame = 0;
  bool IsBoss = false;
  std::vector<int> CharacterHPLose;  // hit points lost before the battle, by member; a missing entry is no loss
  int BreakCount = 0;

  // Takes the table's values, as level 1 with three stars. Throws for an id that is no soldier, hero or boss.
  void InitAttributeByCsv(int rid);
  bool operator==(const BattleUnitParam&) const = default;
};

struct BattleHeroParam : BattleUnitParam {
  BattleHeroParam() = default;
  // Makes a hero from the tables alone, with made-up attributes: for summoned heroes, tools and tests.
  explicit BattleHeroParam(int rid, int level = 99) : BattleHeroParam(-1, rid, level) {}
  BattleHeroParam(int did, int rid, int level);
  explicit BattleHeroParam(const state::HeroData& hero);

  int DId = -1;  // id of his troop in the battle database; -1: none
  int Command = 0, Strength = 0, Intelligence = 0;
  int ArmorLevel = 0, ArmorEvolve = 0;
  int WeaponLevel = 0, WeaponEvolve = 0;
  int BootsLevel = 0, BootsEvolve = 0;
  int HelmetLevel = 0, HelmetEvolve = 0;
  int SkillLevel = 0;
  int AuraEffect = 0;  // 1 to 3: which aura the hero shows; 0: none
  int InitHPLose = 0;  // hit points lost before the battle
  FInt InitMana;

  bool operator==(const BattleHeroParam&) const = default;
};

struct BattleTowerParam : BattleObjectParam {
  BattleTowerParam() = default;
  BattleTowerParam(int rid, int level, int star);  // stars count from 1

  FInt MiniAttackRadius;
  FInt SecondsToChangeTarget;
  bool IsDead = false;  // destroyed before the battle
  int InitHPLose = 0;

  bool operator==(const BattleTowerParam&) const = default;
};

}  // namespace battle
