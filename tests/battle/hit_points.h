// For tests that need an object in a certain health. The simulation itself only hurts and heals.
#pragma once
#include "battle/core/battle_object.h"

namespace battle {

// At least one point stays. More than the maximum raises that too.
inline void SetHitPoints(BattleObject& object, int points) {
  object.MaxHitPoint = std::max(object.MaxHitPoint, points);
  object.StartWithLoss(object.MaxHitPoint - points);
}

// Unhurt, with this maximum.
inline void SetMaxHitPoints(BattleObject& object, int points) {
  object.MaxHitPoint = points;
  object.StartWithLoss(0);
}

}  // namespace battle
