// How a battle has ended, as plain values: all that its report and its result screen need to know of the field.
#pragma once
#include <optional>
#include <vector>

#include "battle/core/kinds.h"
#include "battle/core/team_data.h"
#include "battle/setup/start_by_home_data.h"

namespace battlefield {

// A troop that stood on a slot when the battle began.
struct TroopSummary {
  enum class Kind { Hero, Characters, Tower };

  Kind kind = Kind::Hero;
  // In the guild tower these three differ: the troop's id on the map, the id under which its losses are carried, and
  // the hero's row of Heroes.
  int id = 0, dId = 0, heroType = 0;
  int slot = 0;
  int characterNum = 0;  // at full strength, without the hero

  bool stands = false;            // at least one of its members is alive
  std::optional<int> heroLoss;    // hit points lost; none without a living hero
  std::vector<int> memberLosses;  // hit points lost by each other living member
};

struct TeamSummary {
  std::vector<TroopSummary> troops;
  std::vector<battle::TeamData::KillInfo> dead;
  int skillPoints = 0;
  int manaCooldown = 0;  // per cent of the way to the next skill point
};

struct BattleSummary {
  battle::StartByHomeData start;
  bool win = false, isQuit = false;
  int stars = 0;  // 0 when lost, else 1 to 3
  TeamSummary player, enemy;

  static BattleSummary OfField(bool win, bool isQuit);
};

// Returns the stars, 1 to 3, of a victory with this share of the hit points left.
int StarsOf(battle::FInt hitPointRatio);

}  // namespace battlefield
