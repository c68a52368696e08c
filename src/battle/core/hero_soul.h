// The soul of a fallen enemy hero flies to the player's bar, where it becomes a skill point.
#pragma once
#include "battle/core/kinds.h"

namespace battle {

class StateWalk;

struct HeroSoulManager {
  static void Clear();  // souls in flight are lost
  // Does nothing while the player's bar is full.
  static void Create(FVector2 startPosition);
  static void GameUpdate();
  static void Walk(StateWalk& walk);
};

}  // namespace battle
