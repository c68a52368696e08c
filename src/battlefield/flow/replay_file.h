// A battle in a file, for developers: its recording (battle/run/battle_recording.h) and the level on which it was
// fought, which only chooses landscape, music and interface. The script step `save replay FILE` writes one,
// `--replay FILE` plays it, whatever kind of battle it was and whoever is logged in.
#pragma once
#include <filesystem>

#include "battle/run/battle_recording.h"

namespace battlefield {

// Both throw when the file cannot be written, or read.
void SaveReplay(const std::filesystem::path& file);  // saves the battle that is being fought
// Writes the level into battle::startByHomeData, from which the battle scene takes its ground: call it before the scene
// is loaded.
battle::BattleRecording LoadReplay(const std::filesystem::path& file);

}  // namespace battlefield
