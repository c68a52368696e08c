/*
 * Turns quest tables and the player's state into plain plans that the screens draw, without
 * touching a widget. DailyPlan::Of splits the day's quests into rows and boxes, and BarShare reads
 * the result. SevenDayPlan::Of walks the quest table for one day and lays what the player holds,
 * found by HeldMission, over each mission's row. The plans are snapshots, so a screen builds a new
 * one after a change.
 */
#include "features/quests/daily/daily_rules.h"

#include "data/tables/DailyQuest.h"
#include "data/tables/DailyQuestReward.h"
#include "data/tables/Item.h"
#include "state/game_data.h"

namespace features {

using data::DailyQuestCsvData;
using data::Loc;
using state::GameData;
using namespace data::ERId;

const char* TreasureSprite(bool isBig, bool isOpen) {
  if (isBig) return isOpen ? "ui_Crusade_TreasureBox_Open" : "ui_Crusade_TreasureBox_Close";
  return isOpen ? "ui_Crusade_TreasureBox_Silver_Open" : "ui_Crusade_TreasureBox_Silver_Close";
}

// A condition not named here counts as within reach, so a new locked kind of quest needs its own
// line.
static bool IsWithinReach(std::string_view condition) {
  if (condition == "CompleteEliteLevel") return GameData::IsEliteLevelUnlocked();
  if (condition == "CorpsBattle") return GameData::IsCorpsChallengeUnlocked();
  if (condition == "ArenaBattle" || condition == "ArenaWin") return GameData::IsArenaUnlocked();
  if (condition == "CrusadeBattle") return GameData::IsCrusadeChallengeUnlocked();
  if (condition == "VIP4") return GameData::Player.VIP >= 4;
  if (condition == "VIP6") return GameData::Player.VIP >= 6;
  return true;
}

DailyPlan DailyPlan::Of(std::vector<Quest> quests, int dailyQuestsLevel) {
  DailyPlan plan;
  // Both groups keep their order. The vector is the function's own, so the caller's order is
  // untouched, though the quests themselves are shared.
  std::ranges::stable_partition(quests, &state::QuestData::Completed);
  for (const Quest& quest : quests) {
    const std::string& condition = DailyQuestCsvData::AccomplishCondition_Type(quest->Id);
    if (condition != "CompleteNum") {
      // Cleared even for a quest beyond reach: it gets no row, yet the day does not count as done.
      plan.allDone = false;
      if (IsWithinReach(condition)) plan.rows.push_back(quest);
    } else if (quest->Id >= DAILY_QUEST_COMPLETE_1 && quest->Id <= DAILY_QUEST_COMPLETE_4) {
      // The id's distance from the first box is the index, so the four ids must be consecutive. A
      // box without a quest in the list stays null.
      plan.boxes[size_t(quest->Id - DAILY_QUEST_COMPLETE_1)] = quest;
    }
  }
  for (const auto& [id, band] : data::DailyQuestRewardCsvData::Data) {
    // Both ends of a band belong to it, and the first match wins. With no match the thresholds
    // stay 0.
    if (dailyQuestsLevel < band.LevelMin || dailyQuestsLevel > band.LevelMax) continue;
    std::copy_n(band.QuestNum.begin(), std::min(Boxes, band.QuestNum.size()), plan.thresholds.begin());
    break;
  }
  return plan;
}

// With thresholds 3, 6, 9, 12, the first box claimed and 5 quests done, the boxes give 1, (5 - 3)
// / (6 - 3) = 0.67, 0 and 0, so the bar stands at 1.67 / 4, about 0.42.
float DailyPlan::BarShare() const {
  float filled = 0;
  for (size_t i = 0; i < Boxes; ++i) {
    const int from = i > 0 ? thresholds[i - 1] : 0;
    if (!boxes[i] || boxes[i]->Completed())
      filled += 1;
    else if (boxes[i]->Progress >= from)
      filled += float(boxes[i]->Progress - from) / float(boxes[i]->ProgressTotal - from);
  }
  return filled / Boxes;
}

std::string GetItemSpriteName(int itemId) {
  const data::ItemRecord& item = data::ItemCsvData::At(itemId);
  switch (itemId) {
    case ITEM_GOLD:
    case ITEM_ENERGY:
    case ITEM_CRYSTAL:
    case ITEM_BATTLE_SOUL:
      return item.UISpriteIcon + "2";
    case ITEM_KNIGHTS_EXP:
      // Every language but CN takes the "_EN" icon.
      return item.UIShopIcon + (data::LocalizationMgr::CurrentLanguage() == data::Language::CN ? "" : "_EN");
    case ITEM_RUSH_TICKET:
      return "Icon_Currency_RushTickets_M2";
    case ITEM_ENERGY_BOTTLE:
      return "Icon_EnergyBottle_M2";
    case ITEM_NORMAL_RUNE:
      return "icon_Rune_Green";
    default:
      return item.UISpriteIcon;
  }
}

static std::string TextOrNothing(int text) { return text == 0 ? "" : Loc::Str(text); }

static state::MissionProgressData MissionOf(const data::DailyQuestRecord& row) {
  const auto held = HeldMission(row._VALUE);
  state::MissionProgressData mission{.Id = row._VALUE, .ProgressTotal = row.Condition_Factor_1};
  // Replaces the whole struct, so the name and condition from the table must be set after it.
  if (held) mission = *held;
  mission.MissionName = TextOrNothing(row.DesKey);
  mission.AccomplishConditionType = row.AccomplishCondition_Type;
  return mission;
}

SevenDayPlan SevenDayPlan::Of(int day) {
  SevenDayPlan plan;
  for (const auto& [id, row] : DailyQuestCsvData::Data) {
    // Tabs count from 1 in the table. A 0 becomes a huge unsigned number and fails the `tab >=
    // Tabs` test like any tab too high.
    const size_t tab = size_t(row.Type_Factor_2 - 1);
    if (row.Type != "Sevenday" || row.Type_Factor_1 != day || tab >= Tabs) continue;
    plan.tabNames[tab] = TextOrNothing(row.NameKey);
    if (tab < plan.missions.size())
      plan.missions[tab].push_back(MissionOf(row));
    else if (plan.offer == 0)
      plan.offer = id;
  }
  for (auto& missions : plan.missions) std::sort(missions.begin(), missions.end());
  return plan;
}

std::vector<int> SevenDayBoxes() {
  std::vector<int> boxes;
  for (const auto& [id, row] : DailyQuestCsvData::Data)
    if (row.AccomplishCondition_Type == "SevenDayBox") boxes.push_back(id);
  // The order is the table's, and the seven-day screen takes the last box as the big one and the
  // end of its bar.
  return boxes;
}

std::shared_ptr<state::MissionProgressData> HeldMission(int id) {
  for (const auto& mission : GameData::GetSevenDailyQuests())
    if (mission->Id == id) return mission;
  return nullptr;
}

}  // namespace features
