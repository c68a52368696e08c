// What comes next on the player's way up the tower. It follows from his tour alone, so the screen only plays it.
#pragma once
#include "state/wire.h"

namespace features {

enum class TowerStep {
  Fight,  // the fate is known, and the battle may start
  Box,    // the tour has been won, and its box is still closed
  Top,    // nobody is left to fight
  Climb,  // to the next tour, which is to be fetched
  Retry   // the fetch of the next tour has failed; the player tries again with the dice button
};

TowerStep NextStep(const state::wire::GuildBattleInfo& tour);

constexpr int BoxWaits = 1, BoxOpened = -1;  // `rewardBox` of a tour

}  // namespace features
