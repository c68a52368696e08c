/*
 * Finds the levels that drop an item and prepares the request for rushing a level. Both searches
 * go through the MapLevel table with Drops. The request combines the enemies that GameData knows
 * for the level with the number of rushes, and AddKills merges them into one record for each id.
 */
#include "state/quests/goto_data.h"

#include <algorithm>

#include "data/tables/MapLevel.h"
#include "proto/battles.sproto.h"
#include "state/data_helper.h"
#include "state/game_data.h"
#include "state/levels/level_data.h"

namespace state {
namespace {

bool Drops(const data::MapLevelRecord& level, int itemId) {
  const int items[] = {level.OutputItem1, level.OutputItem2, level.OutputItem3, level.OutputItem4, level.OutputItem5};
  return std::ranges::count(items, itemId) > 0;
}

// Adds to the record of this id if there is one: 30 and then 20 kills give a single record of 50.
void AddKills(proto::Records<wire::KillInfo>& kills, int id, std::int64_t count) {
  auto known = std::ranges::find_if(kills, [=](const auto& kill) { return kill->id == id; });
  if (known == kills.end())
    kills.push_back(proto::Make<wire::KillInfo>({.id = id, .count = count}));
  else
    (*known)->count += count;
}

}  // namespace

// Stops at the first match in the table's order; 0 means that no level drops the item.
int DataHelper::FindDropItemLevel(int itemId) {
  for (const auto& [id, row] : data::MapLevelCsvData::Data) {
    if (Drops(row, itemId)) return id;
  }
  return 0;
}

std::vector<int> DataHelper::FindDropItemLevels(int itemId) {
  std::vector<int> levels;
  for (const auto& [id, row] : data::MapLevelCsvData::Data) {
    if (Drops(row, itemId)) levels.push_back(id);
  }
  return levels;
}

// Lists the enemies that the rushes defeat, for quests that count them. In each rush a hero falls once, however many
// groups he leads, and all soldiers fall.
wire::RushLevel::request DataHelper::CreateRushLevelRequest(int levelId, int count) {
  wire::RushLevel::request request{.levelId = levelId, .count = count};
  // Both lists count as set even if no kill is added, as for a level without known enemies.
  request.killedHeroes.Set();
  request.killedCharacters.Set();
  const std::vector<EnemyData>* enemies = GameData::LevelEnemy(levelId);
  if (!enemies) return request;
  for (const EnemyData& group : *enemies) {
    // AddKills alone would add the count again for each group that the same hero leads.
    bool isKnown = std::ranges::any_of(request.killedHeroes, [&](const auto& kill) { return kill->id == group.Id; });
    if (group.Id > 0 && !isKnown) AddKills(request.killedHeroes, group.Id, count);
    // A tower counts only in a group without a troop kind, and goes into the same list.
    int soldiers = group.Character >= 1 ? group.Character : group.Tower;
    // Widened before multiplying, so the product cannot overflow an int. Three rushes against 20
    // soldiers add 60.
    if (soldiers >= 1) AddKills(request.killedCharacters, soldiers, std::int64_t{count} * group.Count);
  }
  return request;
}

}  // namespace state
