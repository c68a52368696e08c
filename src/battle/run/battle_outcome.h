// Who has won. Without a rule, the side whose enemy has no group left. Of the rules that change this, the first of
// these counts: survive for a time, win within a time, keep a share of the hit points.
#pragma once
#include "battle/run/battle_run.h"

namespace battle {

// None while the fight is open. When both sides fall in one step, a win comes before a loss.
EBattleOutcome CheckBattleOutcome();

// What the player's units and towers have left of the hit points that they began with, from 0 to 1.
FInt PlayerHitPointRatio();

}  // namespace battle
