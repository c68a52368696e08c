#include "battlefield/flow/replay_file.h"

#include "battle/setup/files/json_reader.h"
#include "battlefield/flow/battle_manager.h"
#include "core/json.h"
#include "data/tables/MapLevel.h"
#include "engine/base/files.h"
#include "engine/run/script.h"

namespace battlefield {

void SaveReplay(const std::filesystem::path& file, const BattleManager& manager) {
  const battle::BattleInitData& input = manager.initData;
  core::JSONObject json = battle::BattleRun::Recording().ToJsonObject();
  json.Add("level", battle::startByHomeData.LevelId);
  json.Add("map", input.BattleMapFile.Name);
  if (input.JammingRuleDataFile) json.Add("rules", input.JammingRuleDataFile->Name);
  if (!engine::Files::WriteWhole(file, json.ToString())) throw std::runtime_error("Can not write " + file.string());
}

void LoadReplay(const std::filesystem::path& file, BattleManager& manager) {
  const std::optional<std::string> text = engine::Files::Read(file);
  if (!text) throw std::runtime_error("Can not read " + file.string());
  const battle::BattleFile recording{file.string(), *text};
  manager.replay = battle::BattleRecording::Read(recording);

  const battle::JsonReader json(recording);
  if (!json.Has("map")) return;
  const int level = json["level"].Int();
  if (level != 0) data::MapLevelCsvData::At(level);
  battle::startByHomeData = {.LevelId = level};
  manager.initData.BattleMapFile = battle::BattleFile::Load(json["map"].Text());
  manager.initData.JammingRuleDataFile.reset();
  if (json.Has("rules")) manager.initData.JammingRuleDataFile = battle::BattleFile::Load(json["rules"].Text());
}

static engine::Routine<> SaveReplayStep(engine::Script::Values values) {
  SaveReplay(values.at(0), BattleManager::Instance());
  co_return;
}

[[maybe_unused]] static const bool scriptsSaveReplays = [] {
  engine::Script::Teach("save replay FILE", SaveReplayStep);
  return true;
}();

}  // namespace battlefield
