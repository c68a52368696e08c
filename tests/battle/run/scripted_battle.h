// Whole battles on the game's own maps, fought by a line-up that needs no logged-in player.
#pragma once
#include <fmt/ranges.h>

#include <string>
#include <vector>

#include "battle/setup/battle_init_data.h"

namespace battle {

// The input for a map under Map/BattleMap/. The heroes, rows of Heroes, bring their own troops.
inline BattleInitData ScriptedBattle(const std::string& map, const std::vector<int>& heroes, int level, int stars = 1,
                                     int breaks = 0) {
  std::vector<std::string> entries;
  for (const int hero : heroes) {
    entries.push_back(
        fmt::format(R"({{"id": {0}, "rid": {0}, "level": {1}, "star": {2}, "break": {3}, "equipment_level": {1}, )"
                    R"("formation_type": "Square"}})",
                    hero, level, stars, breaks));
  }
  const std::string player =
      fmt::format(R"({{"heroes": [{}], "fighting_heroes": [{}]}})", fmt::join(entries, ", "), fmt::join(heroes, ", "));
  return {.BattleMapFile = BattleFile::Load("Map/BattleMap/" + map), .PlayerDataFile = BattleFile{"line-up", player}};
}

}  // namespace battle
