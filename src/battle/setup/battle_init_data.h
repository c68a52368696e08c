// The input of one battle: its files, and what the screen plays around it.
//
//   startByHomeData = {.LevelId = 101};
//   const BattleInitData input = BattleInitData::ForLevel(startByHomeData);
//   JammingRuleManager::Init(input);  // first: the rules limit the line-up
//   mapData.Init(input);
#pragma once
#include <optional>

#include "battle/setup/files/battle_file.h"
#include "battle/setup/start_by_home_data.h"

namespace battle {

struct BattleInitData {
  // Rows of Cutscene, Dialog and BattleHint; 0: none.
  int StartBattleCutsceneId = 0;
  int StartBattleDialogId = 0;
  int BeforeWinDialogId = 0, BeforeLoseDialogId = 0;
  int AfterWinDialogId = 0, AfterLoseDialogId = 0;
  bool SkipBattlePreparation = false;
  bool SkipBattleEndGUI = false;
  bool UploadBattleResult = false;
  bool UseServerPlayerData = false;  // false: the player's troops are those of PlayerDataFile
  int BattleHintId = 0;
  BattleFile BattleMapFile;
  std::optional<BattleFile> PlayerDataFile;
  std::optional<BattleFile> JammingRuleDataFile;
  int TutorialId = 0;

  // The input for a level without a tutorial, with the player's own heroes. Throws when one of its files is missing.
  static BattleInitData ForLevel(const StartByHomeData& start);

  // The parts of ForLevel(), for a tutorial that brings its own map or line-up.
  void TakeLevelRules(const StartByHomeData& start);  // only corps trials have some
  void TakeLevelDialogs(int levelId);                 // the dialogues that have not been shown, and the hint
  void TakeLevelMap(int levelId);
  void TakeUnseenCutscene(int levelId);
};

}  // namespace battle
