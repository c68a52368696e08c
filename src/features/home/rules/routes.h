// Where a "go to" leads. The HUD follows it.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "features/home/screens.h"

namespace features {

struct Route {
  enum class To {
    Nowhere,
    Refusal,
    Levels,
    Chapter,
    Hero,
    Troops,
    TroopsMode,
    Arena,
    Crusade,
    Corps,
    // The strongest hero's pages, and screens that only the first seven days lead to:
    Ability,
    Equipment,
    Spar,
    SkillTree,
    Treasure,
    BuyGold,
    DailyQuest,
    QuestBoard
  };
  To to = To::Nowhere;
  std::string refusal;
  std::vector<int> levels;
  int number = 0;  // of the chapter or the mode
  bool elite = false;
  screen::HeroInfo hero;

  static Route ToLevels(std::vector<int> levels);
  static Route ToChapter(int chapter, bool elite);
  static Route OfQuest(const state::QuestData& quest, std::string_view type, const std::vector<int>& targetLevels);
  static Route OfDailyQuest(std::string_view type);
  static Route OfMission(std::string_view type);  // a target of the first seven days
};

}  // namespace features
