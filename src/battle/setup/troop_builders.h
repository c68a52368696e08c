// Makes troop records from other descriptions of a troop. BattleDatabase stores them.
#pragma once
#include "battle/setup/battle_troop.h"

namespace state {
class CharacterData;
class HeroData;
struct BattleLossGuildEnemyData;
}  // namespace state

namespace battle {

struct BattleMapJsonData;
struct BattleMapJsonTroopData;
struct BattleMapPlayerHeroData;

// Return the hero of a map file's entry, and the soldiers of an entry without a hero, both before the entry's factors.
state::HeroData CreateHeroData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map);
state::CharacterData CreateCharacterData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map);

// Returns an enemy of a map file, with the file's skill trees and the entry's factors applied.
BattleTroopData CreateTroopDataByGameData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map);
BattleTroopData CreateTroopDataByOfflineHeroData(const BattleMapPlayerHeroData& entry);
// Returns an enemy of the guild tower as he was before any loss.
BattleTroopData CreateTroopDataByGuildEnemy(const state::BattleLossGuildEnemyData& enemy);

}  // namespace battle
