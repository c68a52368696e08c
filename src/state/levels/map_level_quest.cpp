/*
 * Indexes the levels by the enemies that appear in them, and picks from that index the level to
 * which a quest leads. Init rebuilds the shared index and has to run before FindMap, which finds
 * nothing in an empty one.
 */
#include "state/levels/map_level_quest.h"

#include <cstdlib>

#include "data/tables/MapLevel.h"
#include "state/game_data.h"
#include "state/levels/level_data.h"

namespace state {
namespace {

// Heroes, troop kinds and towers share these keys.
core::OrderedMap<int, std::vector<int>> levelsByEnemy;

}  // namespace

void MapLevelQuest::Init() {
  levelsByEnemy.clear();
  for (const auto& [id, level] : GameData::GetLevelEnemies()) {
    for (const EnemyData& group : level.enemies) {
      for (int enemy : {group.Id, group.Character, group.Tower}) {
        if (enemy < 1) continue;
        std::vector<int>& levels = levelsByEnemy[enemy];
        // Levels are visited one after another, so a repeat within a level can only be the last
        // entry.
        if (levels.empty() || levels.back() != id) levels.push_back(id);
      }
    }
  }
}

int MapLevelQuest::FindMap(bool isMain, int enemy) {
  auto levels = levelsByEnemy.find(enemy);
  if (levels == levelsByEnemy.end()) return 0;
  const int current = GameData::GetCurrentLevel();
  int nearest = 0;
  // Walks from the end and relies on rising ids. With levels 103, 107 and 110 and the current one
  // 105, `nearest` becomes 110, then 107, until 103 is returned.
  for (auto level = levels->second.rbegin(); level != levels->second.rend(); ++level) {
    if (!data::MapLevelCsvData::IsSignificantBattle(*level)) continue;
    if (*level < current) return *level;
    if (nearest == 0 || std::abs(*level - current) < std::abs(nearest - current)) nearest = *level;
  }
  return isMain ? nearest : 0;
}

}  // namespace state
