#pragma once
#include "battle/core/battle_object.h"

namespace battle {

// The two records of the BattleText table that show the sum of many hits.
enum class TotalText { Blast = 12, Skill = 13 };

// Shows what an attack of the player's side has dealt in all, if that is anything. `delay` is in seconds.
inline void ShowDamageTotal(const BattleObject& dealer, TotalText text, int total, FVector2 mapPos, float delay,
                            FInt height = 10) {
  if (total < 1 || dealer.Side != Side::Player) return;
  ShowText({.rid = static_cast<int>(text), .first = {total}, .mapPos = mapPos, .height = height, .delay = delay});
}

}  // namespace battle
