// Finds units that wait for something that never comes.
#pragma once
#include <map>

#include "battle/core/battle_object_manager.h"
#include "battle/units/unit.h"

namespace battle {

// Notes the step in which each unit last moved, swung or was held by a state.
class IdleWatch {
 public:
  // A unit that has done none of these for half a minute; null when there is none.
  const Unit* FindIdler(int step) {
    for (const Unit* unit : BattleObjectManager::FindUnit(ETeamSide::All)) {
      Seen& seen = mSeen[unit->Id];
      const bool isActive = unit->Status != EBattleObjStatus::Normal || unit->MapPos() != seen.position ||
                            unit->AttackCounter != seen.swings;
      if (isActive) seen = {unit->MapPos(), unit->AttackCounter, step};
      if (step - seen.step > 30 * 25) return unit;
    }
    return nullptr;
  }

 private:
  struct Seen {
    FVector2 position;
    int swings = 0;
    int step = 0;
  };
  std::map<int, Seen> mSeen;
};

}  // namespace battle
