// Players who live from day to day, and so raise their heroes unevenly: the best ones first, and by what they find.
#pragma once
#include <vector>

#include "tests/battle/survey/trial.h"

namespace battle {

// Each level of the story by day and night, from the second chapter on, fought by each of these players with the heroes
// that he has when he first dares to attack it.
std::vector<Trial> TrialsOfDailyPlayers();

}  // namespace battle
