// What the screens of the day's quests and of the first seven days compute.
#pragma once
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "state/quests/quest_data.h"

namespace features {

const char* TreasureSprite(bool isBig, bool isOpen);

// The day's quests, sorted into rows and boxes.
struct DailyPlan {
  static constexpr size_t Boxes = 4;
  using Quest = std::shared_ptr<state::QuestData>;

  std::vector<Quest> rows;              // completed ones first; without those that the player cannot do yet
  std::array<Quest, Boxes> boxes;       // null: claimed
  std::array<int, Boxes> thresholds{};  // completed quests that open each box
  bool allDone = true;                  // nothing but boxes is left

  static DailyPlan Of(std::vector<Quest> quests, int dailyQuestsLevel);
  float BarShare() const;  // each box ends a quarter of the bar
};

std::string GetItemSpriteName(int itemId);  // the small icon beside a count

// One of the first seven days.
struct SevenDayPlan {
  static constexpr size_t Tabs = 3;  // two of missions, then the offer

  std::array<std::string, Tabs> tabNames;                           // empty: the day has nothing on that tab
  std::array<std::vector<state::MissionProgressData>, 2> missions;  // claimable ones first, claimed ones last
  int offer = 0;                                                    // row of DailyQuest; 0: none

  static SevenDayPlan Of(int day);
};

std::vector<int> SevenDayBoxes();  // rows of DailyQuest
std::shared_ptr<state::MissionProgressData> HeldMission(int id);

}  // namespace features
