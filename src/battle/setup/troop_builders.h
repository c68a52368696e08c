// Troop records out of what describes a troop elsewhere. BattleDatabase stores what these make.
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

// The hero of a map file's entry, and the soldiers of one without a hero, both before the entry's factors.
state::HeroData CreateHeroData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map);
state::CharacterData CreateCharacterData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map);

// An enemy of a map file, with the file's skill trees and the entry's factors.
BattleTroopData CreateTroopDataByGameData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map);
BattleTroopData CreateTroopDataByOfflineHeroData(const BattleMapPlayerHeroData& entry);
// An enemy on the guild teams' tower, as he was before any loss.
BattleTroopData CreateTroopDataByGuildEnemy(const state::BattleLossGuildEnemyData& enemy);

}  // namespace battle
