#pragma once
#include "localserver/player/calls.h"

namespace localserver {

// Records a tutorial as done. The first ones follow each other: returns the next of these, and 0 for all others.
int64_t FinishTutorial(Player& player, int64_t tutorial);

// Ends a tutorial that was not played. The player gets what it would have brought.
void SkipTutorial(Caller& me, int64_t tutorial);
void SkipTutorials(Caller& me);

}  // namespace localserver
