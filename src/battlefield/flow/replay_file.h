// A battle in a file, for developers: its recording (battle/run/battle_recording.h) and, for the eye alone, the level
// on which it was fought. The script step `save replay FILE` writes one, `--replay FILE` plays it, whatever kind of
// battle it was and whoever is logged in.
#pragma once
#include <filesystem>

#include "battle/run/battle_recording.h"

namespace battlefield {

// Both throw when the file cannot be written, or read.
void SaveReplay(const std::filesystem::path& file);  // of the battle that is being fought
// Names the level in battle::startByHomeData: call it before the battle scene is loaded, which takes its ground from
// there.
battle::BattleRecording LoadReplay(const std::filesystem::path& file);

}  // namespace battlefield
