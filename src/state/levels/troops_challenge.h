#pragma once
#include <algorithm>
#include <chrono>
#include <vector>

#include "core/ordered_map.h"
#include "state/heroes/hero_data.h"
#include "state/wire.h"

namespace state {

// One of the drills: a row of PlayModeAttackOn. What a day allows changes only with the next login.
class TroopsLevelData {
 public:
  int CurrentChallengeCount = 0;  // as the server counts today's entries
  int MaxChallengeCount = 0;      // today
  int BonusTimes = 0;             // today's factor for rewards
  std::vector<int> Win;           // difficulties won before, from 1; each once

  TroopsLevelData() = default;
  TroopsLevelData(const wire::TroopsAttack& attack, std::chrono::weekday today);
  bool IsWin(int sublevel) const { return std::ranges::find(Win, sublevel) != Win.end(); }
  void SetWin(int sublevel) {
    if (!IsWin(sublevel)) Win.push_back(sublevel);
  }
};

class TroopsChallengeData {
 public:
  core::OrderedMap<int, TroopsLevelData> LevelsData;  // by mode
  std::vector<FightHeroData> FightHeroes;             // of the last battle

  void Update(const wire::TroopsChallenge& challenge);
};

}  // namespace state
