// What the gold mine's screen shows of its conditions, heroes and time. Its sums are those of state/home/mine_data.h.
#pragma once
#include <string>
#include <vector>

#include "state/heroes/player_hero_data.h"
#include "state/home/mine_data.h"

namespace features {

// A wish of the day. Each one that the five heroes meet adds half of the basic yield.
struct MineCondition {
  std::string type;  // GoldMine.ConditionType
  int count = 0;     // how many heroes must match
  int hero = 0;      // for the type "Hero"
  int percent = 0;   // as it is shown
  std::string text;

  // A hero whom the player does not own matches nothing.
  bool IsMet(const std::vector<int>& heroes) const;
};
// A condition that the table lacks is logged and left out.
std::vector<MineCondition> MineConditions(const proto::Records<state::wire::GoldMineBuff>& buffs);

// The player's heroes, the most advanced first, then the heroes that he does not have.
std::vector<state::PlayerHeroData> MinePickerHeroes();

std::string MineTimeLeft(const state::MineData& mine);  // "HH:mm:ss", never below zero

}  // namespace features
