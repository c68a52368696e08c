#include "features/quests/quest_common.h"

#include "data/tables/DailyQuest.h"
#include "data/tables/MainQuest.h"
#include "features/home/hud/home_hud.h"
#include "features/worldmap/map/map_rules.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using ui::ViewManager;
using namespace data::ERId;

QuestRewards NamedItems(std::initializer_list<std::pair<int, int>> columns) {
  QuestRewards rewards;
  for (const auto& [id, count] : columns)
    if (id > 0) rewards.push_back({.id = id, .count = count});
  return rewards;
}

QuestRewards RewardsOf(const data::MainQuestRecord& row) {
  return NamedItems({{row.Reward1, row.RewardNum1},
                     {row.Reward2, row.RewardNum2},
                     {row.Reward3, row.RewardNum3},
                     {row.Reward4, row.RewardNum4},
                     {row.Reward5, row.RewardNum5}});
}

QuestRewards RewardsOf(const data::DailyQuestRecord& row) {
  return NamedItems({{row.Reward1, row.RewardNum1}, {row.Reward2, row.RewardNum2}, {row.Reward3, row.RewardNum3}});
}

void FillRewardSlots(const RewardSlots& slots, const QuestRewards& rewards) {
  for (size_t i = 0; i < slots.size(); ++i) {
    slots[i]->Show(i < rewards.size());
    if (i < rewards.size()) slots[i]->SetItemInfo(int(rewards[i].id), int(rewards[i].count));
  }
}

bool IsBeyondLastChapter(int levelId) {
  constexpr int EliteOffset = 10000, LastLevel = state::GameData::MAX_CHAPTER * 100 + 100;
  return levelId < 2 * EliteOffset && levelId % EliteOffset > LastLevel;
}

void GoToQuest(const state::QuestData& quest, engine::Callback<> onSuccess) {
  const data::MainQuestRecord& row = data::MainQuestCsvData::At(quest.Id);
  if (IsBeyondLastChapter(row.Target_Level_From)) return ViewManager::RedMessage(Loc::Str(LOC_MAPLEVEL_MAX));
  if (HomeHUD* hud = HomeHUD::Find())
    hud->GotoForQuest(quest, row.ConditionType, GetNeedLevels(row.Target_Level_From, row.Target_Level_To), onSuccess);
}

}  // namespace features
