/*
 * Answers the map's questions by going through the tables and asking GameData anew at each call;
 * no result is kept here. A search that finds nothing returns 0, an empty list or a chest with id
 * 0, so callers test the result.
 */
#include "features/worldmap/map/map_rules.h"

#include "data/tables/Dialog.h"
#include "data/tables/Feature.h"
#include "data/tables/MainQuest.h"
#include "data/tables/MapLevel.h"
#include "data/tables/MapLevelChest.h"
#include "state/game_data.h"
#include "state/quests/quest_data.h"

namespace features {

using data::MapLevelCsvData;
using state::GameData;

std::vector<int> GetLevels(int chapter, bool elite) {
  constexpr int FirstElite = 10000, MostLevels = 50;
  // Chapter 2 covers the ids 200 to 249, and in elite mode 10200 to 10249. Ids that the table
  // lacks are skipped.
  const int first = chapter * 100 + (elite ? FirstElite : 0);
  std::vector<int> levels;
  for (int id = first; id < first + MostLevels; ++id)
    if (MapLevelCsvData::Data.contains(id)) levels.push_back(id);
  return levels;
}

NodeLook LookOfLevel(int levelId, int star) {
  const data::MapLevelRecord& level = MapLevelCsvData::At(levelId);
  const bool passed = star > 0;
  // A significant battle can be tapped again after a victory and shows its stars. Any other level
  // is tappable only until it is won.
  NodeLook look{.tappable = !passed || level.IsSignificantBattle, .stars = level.IsSignificantBattle ? star : 0};
  // A boss level that is no significant battle gets flags too, but once won it shows no stars and
  // takes no taps.
  if (level.IsSignificantBattle || level.BossBattle) {
    look.spot = passed ? "Map_Spot_Flag_BlueSpot" : "Map_Spot_Flag_RedSpot";
    look.mark = passed ? "Map_Spot_Flag_Blue" : level.BossBattle ? "Map_Spot_Boss" : "Map_Spot_Flag_Red";
  } else if (passed) {
    look.spot = level.EliteLevel ? "Map_Spot_Finished_Elite" : "Map_Spot_Finished_Normal";
  } else {
    look.spot = level.EliteLevel ? "Map_Spot_Locked_Elite" : "Map_Spot_Locked_Normal";
  }
  return look;
}

int HeroUnlockedBy(int levelId) {
  for (const auto& [id, dialog] : data::DialogCsvData::Data)
    if (dialog.UnlockHero != 0 && dialog.TriggerParam == levelId) return dialog.UnlockHero;
  return 0;
}

int FeatureUnlockedBy(int levelId) {
  for (const auto& [id, feature] : data::FeatureCsvData::Data)
    if (feature.FeatureUnlockDescKey != 0 && feature.IdParam == levelId) return feature.FeatureUnlockDescKey;
  return 0;
}

int OpeningDialogOf(int chapter) {
  for (const auto& [id, dialog] : data::DialogCsvData::Data)
    if (dialog.TriggerType == "chapter" && dialog.TriggerParam == chapter) return id;
  return 0;
}

std::vector<int> GetNeedLevels(int from, int to) {
  std::vector<int> levels;
  if (!MapLevelCsvData::Data.contains(from)) return levels;
  // Both ends count. With 201 to 203 all won and only 203 a significant battle, the result is 203
  // alone.
  for (int id = from; id <= to; ++id)
    if (MapLevelCsvData::Data.contains(id) && (MapLevelCsvData::IsSignificantBattle(id) || !GameData::IsPassLevel(id)))
      levels.push_back(id);
  return levels;
}

std::vector<int> GetMainMissionLevels() {
  std::vector<int> levels;
  for (const auto& quest : GameData::GetMainQuests()) {
    if (!quest->IsMainQuest()) continue;
    const data::MainQuestRecord& row = data::MainQuestCsvData::At(quest->Id);
    // Each main quest replaces the list, so the last one decides; if that one is completed, the
    // list is empty.
    levels = quest->Completed() ? std::vector<int>() : GetNeedLevels(row.Target_Level_From, row.Target_Level_To);
  }
  return levels;
}

ChapterChest ChestOf(int chapter, bool elite, int place) {
  const auto chests = GameData::GetMapLevelTreasureIDs(chapter, elite);
  // Places count from 0, the keys of the chests from 1.
  const auto found = chests.find(place + 1);
  if (found == chests.end()) return {};
  ChapterChest chest{.id = found->second};
  chest.stars = GameData::GetAllMapStarNum(elite)[chapter];
  chest.starsNeeded = data::MapLevelChestCsvData::Stars(chest.id);
  if (GameData::isLevelMapTreasureReceived(chest.id))
    chest.status = ChapterChest::Status::DONE;
  else if (chest.stars >= chest.starsNeeded)
    chest.status = ChapterChest::Status::TODO;
  return chest;
}

bool HasChestToClaim(int firstChapter, int lastChapter, bool elite) {
  // Looks only at the chest in place 0 of each chapter. A range that ends before it starts gives
  // false, which ViewMap's arrows rely on at the first and the last chapter.
  for (int chapter = firstChapter; chapter <= lastChapter; ++chapter)
    if (ChestOf(chapter, elite).status == ChapterChest::Status::TODO) return true;
  return false;
}

}  // namespace features
