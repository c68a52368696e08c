// The locks in front of the features that are opened from home.
#pragma once

namespace features {

enum class Gate { Troops, Corps, Crusade, Arena, Shop, DailyQuest, Equipment, Guild };

bool IsOpen(Gate gate);
int LevelOf(Gate gate);  // the player's level at which it opens; 0: a won battle opens it
bool Passes(Gate gate);  // a closed one tells the player why

}  // namespace features
