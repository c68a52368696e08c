// What the map editor works out from one troop: its entry in the file, its power, and the texts that describe it.
#pragma once
#include <string>

#include "tools/map_editor/field_checks.h"

namespace battle {
struct BattleTroopParam;
}

namespace tools {

// The same troop as a file holds it: the parts that it lacks have neutral values, and soldiers have their hero's rank.
TroopRecord AsWritten(const TroopRecord& troop);

// The factors do not count. `trees` is the map whose skill trees hold, or null for none.
int FightPowerOf(const TroopRecord& troop, const battle::BattleMapJsonData* trees);

std::string TitleOf(const TroopRecord& troop);  // "Marla + 24 Spearman"
int LevelOf(const TroopRecord& troop);
std::string InfoOf(const battle::BattleTroopParam& troop);  // its fighting values, one a line

}  // namespace tools
