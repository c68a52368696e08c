// A troop is what stands on one slot of the map: a hero with soldiers, soldiers or a boss on their own, a lone hero, or
// a tower. The records are plain values: a copy shares nothing.
#pragma once
#include <optional>
#include <vector>

#include "battle/setup/battle_param.h"

namespace battle {

struct BattleTroopParam {
  static constexpr int MaxCharacterNum = 100;  // two larger troops of archers would halt before they see each other

  BattleTroopParam() = default;
  // Throws "Can not handle" for nobody at all, and for a tower that does not stand alone.
  BattleTroopParam(std::optional<BattleHeroParam> hero, std::optional<BattleUnitParam> character,
                   std::optional<BattleTowerParam> tower, int characterNum, EFormationType formationType);
  explicit BattleTroopParam(BattleTowerParam tower);
  explicit BattleTroopParam(const state::HeroData& hero);  // with his soldiers, in a square
  // Like BattleTroopParam(hero), but takes only the hero's fighting values; stars, promotions and skill level are
  // placeholders.
  static BattleTroopParam InitFromHeroData(const state::HeroData& hero);

  int DId = 0;  // id in the battle database, where losses are carried
  std::optional<BattleHeroParam> HeroParam;
  std::optional<BattleUnitParam> CharacterParam;  // every member but the hero is made from it
  std::optional<BattleTowerParam> TowerParam;
  int CharacterNum = 0;      // without the hero
  int DeadCharacterNum = 0;  // of those, dead before the battle
  EFormationType FormationType = EFormationType::None;
  FInt FormationSpaceX, FormationSpaceY;
  FInt MoveSpeed, MoveSpeedAccele;
  FInt ChargeMaxSpeed, ChargeAccele;
  EArmyType ArmyType = EArmyType::None;
  bool IsRanged = false;
  FInt AttackRadius;
  int CharacterType = 0;  // record id of the members; 0: none
  int HeroType = 0;       // record id of the hero; 0: none
  bool IsBoss = false;
  std::vector<int> PassiveSkills;  // the hero's
  bool IsHeroDead = false;         // these two come from an earlier battle of the series
  bool IsTroopDead = false;

  bool operator==(const BattleTroopParam&) const = default;
};

// A record with the id under which the battle database and the map know it.
struct BattleTroopData {
  int Id = 0;
  BattleTroopParam Param;
};
struct BattleHeroData {
  int Id = 0;
  BattleHeroParam Param;
};
struct BattleUnitData {
  int Id = 0;
  BattleUnitParam Param;
};

// Returns a number below 0 when `a` comes first. Two heroes are compared by promotions, level, stars and record id, the
// weaker first; others by id.
int CompareTo(const BattleTroopData& a, const BattleTroopData& b);

}  // namespace battle
