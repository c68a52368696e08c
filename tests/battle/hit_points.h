// For tests that need an object in a certain health. The simulation itself only hurts and heals.
#pragma once
#include "battle/core/battle_object.h"

namespace battle {

// Sets the hit points, but at least 1. More than the maximum raises the maximum, too.
inline void SetHitPoints(BattleObject& object, int points) {
  object.MaxHitPoint = std::max(object.MaxHitPoint, points);
  object.StartWithLoss(object.MaxHitPoint - points);
}

// Sets the maximum, and heals the object completely.
inline void SetMaxHitPoints(BattleObject& object, int points) {
  object.MaxHitPoint = points;
  object.StartWithLoss(0);
}

}  // namespace battle
