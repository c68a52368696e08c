/*
 * Decides which items a level is said to drop and whether a battle or a rush may begin. The
 * refusal functions compare a level with a snapshot of the player's means from Supplies::OfPlayer,
 * and their result goes straight into TellRefusal, whose true tells the caller to stop. The drops
 * are table data, joined with the player's accepted quests.
 */
#include "features/worldmap/level/level_rules.h"

#include "data/localisation.h"
#include "data/tables/Feature.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/MainQuest.h"
#include "data/tables/MapLevel.h"
#include "state/game_data.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

std::vector<Drop> GetDropItems(int levelId, const std::vector<std::shared_ptr<state::QuestData>>& quests) {
  const data::MapLevelRecord& level = data::MapLevelCsvData::At(levelId);
  const Drop outputs[] = {{level.OutputItem1, level.OutputItem1Num},
                          {level.OutputItem2, level.OutputItem2Num},
                          {level.OutputItem3, level.OutputItem3Num},
                          {level.OutputItem4, level.OutputItem4Num},
                          {level.OutputItem5, level.OutputItem5Num}};
  std::vector<Drop> drops;
  // Quest items are held back here and come in below, for an accepted quest that wants them. An id
  // of 0 is an empty output column, so it is tested before the item table is asked.
  for (const Drop drop : outputs)
    if (drop.item > 0 && data::ItemCsvData::Category(drop.item) != "Quest") drops.push_back(drop);

  for (const auto& quest : quests) {
    if (!quest->Accepted) continue;
    const data::MainQuestRecord& row = data::MainQuestCsvData::At(quest->Id);
    if (row.ConditionType == "Item") {
      for (const Drop drop : outputs)
        if (drop.item > 0 && drop.item == row.ConditionParamId) drops.push_back(drop);
    } else if (row.ConditionType == "AllItem") {
      // Such a quest names a chapter and a difficulty instead of a level. Its item is added
      // without a look at the level's outputs, with Type_Factor as the count.
      if (row.Chapter == GameData::GetMapId(levelId) && row.Elite == level.EliteLevel)
        drops.push_back({row.ConditionParamId, row.Type_Factor});
    }
  }
  return drops;
}

Supplies Supplies::OfPlayer() {
  return {GameData::Player.Energy(), GameData::ItemCount(ITEM_RUSH_TICKET), GameData::IsRushLevelUnlocked()};
}

int BattleRefusal(const state::LevelData& level, Supplies has) {
  if (has.energy < level.EnergyCost()) return LOC_NO_ENOUGH_ENERGY;
  if (EntriesLeft(level) == 0) return LOC_CANT_BATTLE_TODAY;
  return 0;
}

int SweepRefusal(const state::LevelData& level, Supplies has) {
  if (!has.sweepsUnlocked) return LOC_INSUFFCIENT_LEVEL;
  if (!level.CanRush()) return LOC_INSUFFCIENT_LEVEL_STAR;
  if (has.energy < level.EnergyCost()) return LOC_INSUFFCIENT_HP;
  if (has.tickets < 1) return LOC_INSUFFCIENT_SWEEP;
  if (EntriesLeft(level) == 0) return LOC_NOT_FIGHT;
  return 0;
}

int SweepAgainRefusal(const state::LevelData& level, Supplies has, int count) {
  // Costs grow with the count: at 6 energy a rush, 5 rushes need 30 energy and 5 tickets. A count
  // of 0, which SweepsAtOnce gives without entries, costs nothing, so the last check is the one
  // that stops it.
  if (has.energy < count * level.EnergyCost()) return LOC_NO_ENOUGH_ENERGY_TO_RUSH;
  if (has.tickets < count) return LOC_NO_ENOUGH_TICKET_TO_RUSH;
  if (EntriesLeft(level) == 0) return LOC_CANT_BATTLE_TODAY;
  return 0;
}

bool TellRefusal(int text) {
  if (text == 0) return false;
  const int unlockingLevel = data::FeatureCsvData::IdParam(FEATURE_UNLOCK_RUSH) % 10;
  ui::ViewManager::RedMessage(text == LOC_INSUFFCIENT_LEVEL ? Loc::Str(text, unlockingLevel) : Loc::Str(text));
  return true;
}

// The clamp lets callers test for exactly 0: with 4 entries made of 3 allowed, the result is 0,
// not -1.
int EntriesLeft(const state::LevelData& level) { return std::max(0, level.MaxEntry() - level.Entry); }

int SweepsAtOnce(const state::LevelData& level) {
  constexpr int Most = 5;
  return std::min(EntriesLeft(level), Most);
}

}  // namespace features
