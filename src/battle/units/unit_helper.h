// What the tables say about a kind of unit. A record id (rid) names a row of the Characters, Heroes or Boss table; an
// id that none of them holds throws std::runtime_error. These are table look-ups: not for every unit in every step.
#pragma once
#include <string>
#include <vector>

#include "battle/core/kinds.h"
#include "core/decimal.h"
#include "data/tables/Characters.h"

namespace battle {

class Unit;

// The troop characters that the rules name.
namespace chara {
inline constexpr int Swordman = data::ERId::CHARA_SWORDMAN;
inline constexpr int Archer = data::ERId::CHARA_ARCHER;
inline constexpr int MaceKnight = data::ERId::CHARA_MACE_KNIGHT;
inline constexpr int GhostRider = data::ERId::CHARA_GHOST_RIDER;
inline constexpr int HeavyWarrior = data::ERId::CHARA_HEAVY_WARRIOR;
inline constexpr int HolyKnight = data::ERId::CHARA_HOLY_KNIGHT;
inline constexpr int Crossbowman = data::ERId::CHARA_CROSSBOWMAN;
inline constexpr int WarWolf = data::ERId::CHARA_WAR_WOLF;
inline constexpr int SteamTank = data::ERId::CHARA_STEAM_TANK;
inline constexpr int Ballista = data::ERId::CHARA_BALLISTA;
inline constexpr int Saboteur = data::ERId::CHARA_SABOTEUR;
inline constexpr int Skeleton = data::ERId::CHARA_SKELETON;
// This one and all after it are big, and fight alone or in small packs.
inline constexpr int FirstMonster = data::ERId::CHARA_ILLUSION_BLUE;
}  // namespace chara

struct UnitHelper {
  // Makes a unit of the class for the record, not yet initialised (unit_factory.cpp).
  static Unit* CreateInstance(int rid);

  static const std::string& GetName(int rid);
  static EUnitTargetType GetUnitTargetType(int rid);
  static bool GetIsBoss(int rid);
  static EUnitFlag GetUnitFlag(int rid);
  static EUnitFlag GetChooseEnemyUnitFlag(int rid);
  static bool IsRangedAttack(int rid);
  static EArmyType GetUnitArmyType(int rid);  // None for heroes and bosses
  static EDamageType GetDamageType(int rid);
  static int GetSkillType(int rid);
  static int GetProjectile(int rid);

  // A hero's real values come from its level and equipment; for heroes these four give placeholders.
  static int GetMaxHitPoint(int rid);
  static int GetDamage(int rid);
  static int GetArmor(int rid);
  static int GetMagicDef(int rid);

  static FInt GetMoveSpeed(int rid);
  static FInt GetMoveSpeedAccele(int rid);
  static FInt GetAttackSpeed(int rid);  // seconds for one attack
  static core::Decimal GetAttackRadius(int rid);
  static FInt GetDamageRadius(int rid);
  static FInt GetColliderRadius(int rid);
  static FInt GetPerceptionRadius(int rid);
  static FInt GetHeight(int rid);
  static FInt GetFormationSpaceX(int rid);
  static FInt GetFormationSpaceY(int rid);
  static FInt GetSteeringForce(int rid);
  static FInt GetMaxSteeringForce(int rid);

  // In battle steps. The lists have an entry for each attack animation.
  static std::vector<int> GetTotalAttackAnimationFrame(int rid);
  static std::vector<int> GetAttackAnimationDamageFrame(int rid);
  static int GetTotalSkillAnimationFrame(int rid);
  static int GetSkillAnimationDamageFrame(int rid);
  static int GetBeginSlowSkillAnimationFrame(int rid);
  static int GetEndSlowSkillAnimationFrame(int rid);

  static int GetUnitDeadEffect(int rid);
  static int GetAttackEffectId(int rid);
  static const std::vector<int>& GetNormalAttackEffectId(int rid);
  static int GetSfxAttackStart(int rid);
  static int GetSfxAttackEnd(int rid);
  static int GetDeadSfxRecordId(int rid);

  // Of characters only.
  static int GetHousingSpace(int rid);
  // Of towers only.
  static std::vector<int> GetTowerTotalAttackAnimationFrame(int rid);
  static std::vector<int> GetTowerAttackAnimationDamageFrame(int rid);
};

}  // namespace battle
