// The files that describe a level: its map with the enemies on it, and for scripted battles the player's heroes. The
// readers refuse what no battle could be made of, with an error that names the file and the key.
#pragma once
#include <string>
#include <vector>

#include "battle/core/kinds.h"
#include "battle/setup/files/battle_file.h"
#include "core/ordered_map.h"

namespace core {
class JSONObject;
}

namespace battle {

class JsonReader;

// Where a troop starts. Files hold whole numbers only.
struct BattleMapSlot {
  FVector2 StartPosition;
  FVector2 StartDirection;

  bool operator==(const BattleMapSlot&) const = default;
};

// An enemy troop. A type below 1 means that it lacks that part. Factors are per cent.
struct BattleMapJsonTroopData {
  int Id = 0;  // counts from 1

  int HeroType = 0, HeroLevel = 0, HeroStar = 0, HeroBreak = 0;
  int HeroArmorLevel = 0, HeroArmorEvolve = 0;
  int HeroHelmetLevel = 0, HeroHelmetEvolve = 0;
  int HeroWeaponLevel = 0, HeroWeaponEvolve = 0;
  int HeroBootsLevel = 0, HeroBootsEvolve = 0;
  int HeroScaleFactor = 100, HeroHpFactor = 100, HeroDamageFactor = 100, HeroArmorFactor = 100;
  int HeroMagicFactor = 100, HeroMagicDefFactor = 100;
  int HeroAuraEffect = 0;

  // Soldiers or a boss. Soldiers of a hero have his level, stars and promotions, whatever stands here.
  int CharacterType = 0, CharacterNum = 0, CharacterLevel = 0, CharacterStar = 3, CharacterBreak = 0;
  EFormationType FormationType = EFormationType::Square;
  int CharacterScaleFactor = 100, CharacterHpFactor = 100, CharacterDamageFactor = 100, CharacterArmorFactor = 100;
  int CharacterMagicDefFactor = 100;

  int TowerType = 0, TowerLevel = 0, TowerStar = 3;
  int TowerScaleFactor = 100, TowerHpFactor = 100, TowerDamageFactor = 100, TowerArmorFactor = 100;
  int TowerMagicDefFactor = 100;

  static BattleMapJsonTroopData FromJsonObject(const JsonReader& json);
  core::JSONObject ToJsonObject() const;
  bool operator==(const BattleMapJsonTroopData&) const = default;
};

struct BattleMapJsonEnemyData {
  int Id = 0;  // of a troop of the same file
  BattleMapSlot Slot;
};

struct BattleMapJsonWaveData {
  std::vector<BattleMapJsonEnemyData> Enemies;
  float StartTime = 0;  // never used, but kept when the file is written
};

// A tower on its own, for editors. No key of a map file holds one.
struct BattleMapJsonTowerData {
  int TowerType = 0, Id = 0, Level = 0;
  FVector2 Position, Direction;

  static BattleMapJsonTowerData FromJsonObject(const JsonReader& json);
  core::JSONObject ToJsonObject() const;
};

struct BattleMapJsonData {
  std::string FileName;  // for errors
  int Version = 0;
  std::vector<int> AvaliableGrid;  // the cells of the preparation grid that the player may use
  int Width = 0, Height = 0;
  bool IsBossBattle = false;
  int FightPower = 0;
  int MaxFightingHeroNum = 5;
  core::OrderedMap<int, int> EnemyHeroesCastSkillWeight;  // by troop id
  std::vector<BattleMapJsonWaveData> WavesData;           // only the first is ever placed
  std::vector<BattleMapJsonTroopData> EnemyTroopsData;
  int SkillTreeInfantry = 0, SkillTreeKnight = 0, SkillTreeArcher = 0;  // how many steps the enemy has learned

  static BattleMapJsonData Read(const BattleFile& file);
  core::JSONObject ToJsonObject() const;
};

// A hero of a scripted battle. His soldiers share his level, stars and promotions.
struct BattleMapPlayerHeroData {
  int Id = 0;
  int HeroType = 0, CharacterType = 0, CharacterNum = 0;
  int Level = 0, Star = 1, Break = 0;
  int EquipmentLv = 1, EquipmentEvolve = 0;  // of all four pieces
  EFormationType FormationType = EFormationType::Square;
};

struct BattleMapPlayerJsonData {
  std::string FileName;  // for errors
  std::vector<BattleMapPlayerHeroData> heroes;
  std::vector<BattleMapPlayerHeroData> fighting_heroes;

  // Reads a player file. It names those who fight by their `key`. One whom `heroes` does not list is logged and left
  // out.
  static BattleMapPlayerJsonData Read(const BattleFile& file,
                                      int BattleMapPlayerHeroData::* key = &BattleMapPlayerHeroData::Id);
};

// A summary of a level's enemies: an element of the list that state::GameData reads.
struct BattleMapOverviewObject {
  int HeroId = 0, CharacterId = 0, TowerId = 0, Level = 0, BreakCount = 0, Stars = 0, Count = 0;
};
struct BattleMapOverview {
  int MapId = 0;
  std::vector<BattleMapOverviewObject> overviewObjects;
  int Leader = 0;  // a hero's record id
  int FightPower = 0;

  core::JSONObject ToJsonObject() const;
};

}  // namespace battle
