// What the screens of all kinds of quests share.
#pragma once
#include <string>
#include <vector>

#include "proto/shared.sproto.h"
#include "state/quests/quest_data.h"
#include "ui/items/item_slots.h"

namespace data {
struct DailyQuestRecord;
struct MainQuestRecord;
}  // namespace data

namespace features {

using QuestRewards = std::vector<state::wire::Item>;
using RewardSlots = std::vector<engine::Ref<ui::WidgetItemInfo>>;

// The reward columns that name an item.
QuestRewards NamedItems(std::initializer_list<std::pair<int, int>> columns);  // ids and counts
QuestRewards RewardsOf(const data::MainQuestRecord& row);
QuestRewards RewardsOf(const data::DailyQuestRecord& row);
void FillRewardSlots(const RewardSlots& slots, const QuestRewards& rewards);  // hides those that are left over

bool IsBeyondLastChapter(int levelId);  // for normal and elite levels
// Leads to where a quest of the board is played, or says why not. `onSuccess` runs just before that place opens.
void GoToQuest(const state::QuestData& quest, engine::Callback<> onSuccess = {});

}  // namespace features
