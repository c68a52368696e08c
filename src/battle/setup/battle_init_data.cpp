/*
 * Gathers the files and the ids of what is played around a battle into one BattleInitData.
 * ForLevel() starts from an empty record and calls the Take functions, which can also be used one
 * by one on a record that is partly filled. Each of them overwrites only its own fields. A level's
 * map and a trial's rules must exist, or an exception stops the setup.
 */
#include "battle/setup/battle_init_data.h"

#include <stdexcept>

#include "core/save_store.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/Cutscene.h"
#include "data/tables/MapLevel.h"
#include "state/game_data.h"

namespace battle {

BattleInitData BattleInitData::ForLevel(const StartByHomeData& start) {
  BattleInitData input;
  // Taken whether or not the player has seen it; TakeUnseenCutscene() is the variant that looks at
  // the save.
  input.StartBattleCutsceneId = data::MapLevelCsvData::Cutscene(start.LevelId);
  input.TakeLevelRules(start);
  input.TakeLevelDialogs(start.LevelId);
  input.TakeLevelMap(start.LevelId);
  return input;
}

void BattleInitData::TakeLevelRules(const StartByHomeData& start) {
  // Without a trial the record keeps whatever rules file it had.
  if (start.CorpsBattleId <= 0) return;
  JammingRuleDataFile =
      BattleFile::Find("Map/JammingRule/" + data::CorpsBattleCsvData::JammingRule(start.CorpsBattleId));
  if (!JammingRuleDataFile)
    throw std::runtime_error(fmt::format("Can not find jamming rule file for corps battle id {}", start.CorpsBattleId));
}

void BattleInitData::TakeLevelDialogs(int levelId) {
  using state::GameData;
  StartBattleDialogId = GameData::GetBeforeLevelDialog(levelId);
  BeforeWinDialogId = GameData::GetLevelWinBeforeResultDialog(levelId);
  BeforeLoseDialogId = GameData::GetLevelLoseBeforeResultDialog(levelId);
  AfterWinDialogId = GameData::GetLevelWinAfterResultDialog(levelId);
  AfterLoseDialogId = GameData::GetLevelLoseAfterResultDialog(levelId);
  BattleHintId = data::MapLevelCsvData::Hint(levelId);
}

void BattleInitData::TakeLevelMap(int levelId) {
  const std::string path = "Map/BattleMap/" + data::MapLevelCsvData::MapFileName(levelId);
  std::optional<BattleFile> map = BattleFile::Find(path);
  if (!map) throw std::runtime_error("Can not load map " + path);
  // Changed only after the map has been found, so a missing file leaves the record as it was.
  // Dropping PlayerDataFile goes with UseServerPlayerData: the line-up then has a single source.
  BattleMapFile = std::move(*map);
  PlayerDataFile.reset();
  UploadBattleResult = true;
  UseServerPlayerData = true;
}

void BattleInitData::TakeUnseenCutscene(int levelId) {
  const int cutscene = data::MapLevelCsvData::Cutscene(levelId);
  const auto& seen = core::VellSave::GetSaveObj(core::VellSave::BATTLE_SAVE);
  // The test for a positive id must come first, since at() would be asked for a row that 0 does
  // not have. A cutscene whose key is in the save becomes 0, which means none.
  StartBattleCutsceneId = cutscene > 0 && seen.HasKey(data::CutsceneCsvData::RecordIdValue.at(cutscene)) ? 0 : cutscene;
}

}  // namespace battle
