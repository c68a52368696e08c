/*
 * Stores the running battle's recording as JSON with two level ids added, and reads such a file
 * back into a recording. On loading, the ids go into battle::startByHomeData while the recording
 * is returned to the caller. Both directions share the keys, so they must be renamed together.
 */
#include "battlefield/flow/replay_file.h"

#include "battle/run/battle_run.h"
#include "battle/setup/files/json_reader.h"
#include "battle/setup/start_by_home_data.h"
#include "core/json.h"
#include "data/csv_manager.h"
#include "data/tables/MapLevel.h"
#include "engine/base/files.h"
#include "engine/run/script.h"

namespace battlefield {

void SaveReplay(const std::filesystem::path& file) {
  core::JSONObject json = battle::BattleRun::Recording().ToJsonObject();
  json.Add("level", battle::startByHomeData.LevelId);
  json.Add("crusade_level", battle::startByHomeData.CrusadeChallengeId);
  if (!engine::Files::WriteWhole(file, json.ToString())) throw std::runtime_error("Can not write " + file.string());
}

battle::BattleRecording LoadReplay(const std::filesystem::path& file) {
  const std::optional<std::string> text = engine::Files::Read(file);
  if (!text) throw std::runtime_error("Can not read " + file.string());
  data::CsvManager::Init();
  const battle::BattleFile content{file.string(), *text};
  battle::BattleRecording recording = battle::BattleRecording::Read(content);

  // Cleared first, so that a file without "level" does not inherit the ids of an earlier battle.
  battle::startByHomeData = {};
  const battle::JsonReader json(content);
  if (!json.Has("level")) return recording;
  battle::startByHomeData = {.LevelId = json["level"].RowOrNone<data::MapLevelCsvData>(),
                             .CrusadeChallengeId = json["crusade_level"].Int()};
  return recording;
}

static engine::Routine<> SaveReplayStep(engine::Script::Values values) {
  SaveReplay(values.at(0));
  co_return;
}

// The initialiser is there for its side effect: it teaches the step without a call from elsewhere.
[[maybe_unused]] static const bool scriptsSaveReplays = [] {
  engine::Script::Teach("save replay FILE", SaveReplayStep);
  return true;
}();

}  // namespace battlefield
