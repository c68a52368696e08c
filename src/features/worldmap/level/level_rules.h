// What a level may bring, and why it cannot be entered.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "state/levels/level_data.h"
#include "state/quests/quest_data.h"

namespace features {

struct Drop {
  bool operator==(const Drop&) const = default;
  int item, count;
};
// The level's own drops, then those that accepted quests of the board ask for here.
std::vector<Drop> GetDropItems(int levelId, const std::vector<std::shared_ptr<state::QuestData>>& quests);

// What the player has to pay with.
struct Supplies {
  std::int64_t energy = 0;
  int tickets = 0;  // for rushes
  bool sweepsUnlocked = false;

  static Supplies OfPlayer();
};

// These give the id of the text that tells the first thing missing, or 0 when nothing is.
int BattleRefusal(const state::LevelData& level, Supplies has);
int SweepRefusal(const state::LevelData& level, Supplies has);
int SweepAgainRefusal(const state::LevelData& level, Supplies has, int count);
// Shows the text of a refusal to the player. Returns false for 0, which is no refusal.
bool TellRefusal(int text);

int EntriesLeft(const state::LevelData& level);   // today
int SweepsAtOnce(const state::LevelData& level);  // how many rushes one tap asks for; 0 without entries

}  // namespace features
