// Who has won. Without a rule, the side whose enemy has no group left. Of the rules that change this, the first of
// these counts: survive for a time, win within a time, keep a share of the hit points.
#pragma once
#include "battle/run/battle_run.h"

namespace battle {

// Returns None while nobody has won. When both sides fall in one step, a win comes before a loss.
EBattleOutcome CheckBattleOutcome();

// Returns the share, 0 to 1, that the player's units and towers have left of the hit points with which they began.
FInt PlayerHitPointRatio();

}  // namespace battle
