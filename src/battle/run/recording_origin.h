// A replay repeats its original only with the same simulation and the same data: sheets, skill settings, battle
// settings. A recording carries a digest of each, so that a replay which takes another course can say what has changed
// since.
#pragma once
#include <map>
#include <string>

namespace battle {

// Digests by name: "simulation" for the code, "CsvBin/Skill", "SkillConfigFiles/Tornado" or "-BattleConfig" for a file.
using RecordingOrigin = std::map<std::string, std::string>;

RecordingOrigin OriginOfThisGame();
// Names what differs in this game: "SkillConfigFiles/Tornado, simulation". Empty when all is as it was.
std::string ChangesSince(const RecordingOrigin& recorded);

extern const char* const SimulationDigest;  // of the source files; the build writes it

}  // namespace battle
