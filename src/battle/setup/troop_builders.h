// Troop records out of what describes a troop elsewhere. BattleDatabase stores what these make.
#pragma once
#include "battle/setup/battle_troop.h"

namespace state {
struct BattleLossGuildEnemyData;
}

namespace battle {

struct BattleMapJsonData;
struct BattleMapJsonTroopData;
struct BattleMapPlayerHeroData;

// An enemy of a map file, with the file's skill trees and the entry's factors.
BattleTroopData CreateTroopDataByGameData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map);
BattleTroopData CreateTroopDataByOfflineHeroData(const BattleMapPlayerHeroData& entry);
// An enemy on the guild teams' tower, as he was before any loss.
BattleTroopData CreateTroopDataByGuildEnemy(const state::BattleLossGuildEnemyData& enemy);

}  // namespace battle
