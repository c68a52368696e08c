// A battle in a file, for developers: its recording (battle/run/battle_recording.h), and beside it the level, the map
// and the rules that a replay must set up first. The script step `save replay FILE` writes one, `--replay FILE` plays
// it. Skill points and buffs that the crusade and the guild tower carry over are not part of it.
#pragma once
#include <filesystem>

namespace battlefield {

class BattleManager;

// Both throw when the file cannot be written, or read.
void SaveReplay(const std::filesystem::path& file, const BattleManager& manager);
// Before StartInit(). A bare recording is played on the map and under the rules that the manager has.
void LoadReplay(const std::filesystem::path& file, BattleManager& manager);

}  // namespace battlefield
