// A replay record with the hash of each step beside it, and the check that a replay repeats its original.
#pragma once
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "battle/run/recording_origin.h"
#include "battle/setup/replay_data.h"

namespace battle {

// These return the state of the running battle: as a hash, and as text with a line for each object. The text is
// complete. The hash always covers the draws, the counters and every position and hit point, and the rest in turns
// (state_walk.h).
std::uint64_t HashBattleState();
std::string DumpBattleState();

struct BattleRecording {
  ReplayJsonData Replay;
  // Entry 0 is the hash at the start, entry n that after step n. The countdown's steps count; the last one is the
  // decision.
  std::vector<std::uint64_t> StepHashes;
  std::vector<std::string> StepStates;  // the same states as text; kept only on request, and not part of the JSON form
  RecordingOrigin MadeWith;             // empty in a recording of an older version

  // Says that a replay takes another course from a step on, and before that what has changed in the game since.
  std::string DescribeDifference(int step) const;

  // {"replay": the record, "step_hashes": ["16 hex digits", ...], "made_with": {name: digest, ...}}
  core::JSONObject ToJsonObject() const;
  // Also reads a replay record without hashes. Throws an error that names the file and the key.
  static BattleRecording Read(const BattleFile& file);
};

struct ReplayDifference {
  int Step = 0;                    // the first that differs
  std::string Recorded, Replayed;  // the two states; of a recording without states, only its hash
  std::string Description;         // a sentence for the reader

  // Writes NAME.recorded.txt and NAME.replayed.txt for a diff, and returns a line that says so.
  std::string Write(const std::filesystem::path& name) const;
};

// Plays the recording in the battle that is set up, as far as its hashes go. Returns the first step that differs, if
// any.
std::optional<ReplayDifference> CheckReplay(const BattleRecording& recording);

}  // namespace battle
