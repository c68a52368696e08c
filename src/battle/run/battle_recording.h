// A replay record with the hash of each step beside it, and the check that a replay repeats its original.
#pragma once
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "battle/setup/replay_data.h"

namespace battle {

// The running battle as one number, and as a line for each thing. The dump is complete. The hash always covers the
// draws, the counters and every position and hit point, and the rest in turns (state_walk.h).
std::uint64_t HashBattleState();
std::string DumpBattleState();

struct BattleRecording {
  ReplayJsonData Replay;
  // Entry 0 is the start, entry n the state after step n. The countdown's steps count; the last one is the decision.
  std::vector<std::uint64_t> StepHashes;
  std::vector<std::string> StepStates;  // alike; kept only on request, and not part of the JSON form

  // {"replay": the record, "team1_extras": [...], "team2_extras": [...], "step_hashes": ["16 hex digits", ...]}
  // The extras hold, for each group, what the record's own form leaves out: losses, compared levels, a tower's scale.
  core::JSONObject ToJsonObject() const;
  // Takes a bare replay record too. Throws an error that names the file and the key.
  static BattleRecording Read(const BattleFile& file);
};

struct ReplayDifference {
  int Step = 0;                    // the first that differs
  std::string Recorded, Replayed;  // the two states; of a recording without states, only its hash

  // Writes NAME.recorded.txt and NAME.replayed.txt for a diff, and returns a line that says so.
  std::string Write(const std::filesystem::path& name) const;
};

// Plays the recording in the battle that is set up, as far as its hashes go or up to the first step that differs.
std::optional<ReplayDifference> CheckReplay(const BattleRecording& recording);

}  // namespace battle
