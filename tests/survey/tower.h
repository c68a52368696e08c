// The guild tower, whose enemies come from the local server and not from a map.
#pragma once
#include <vector>

#include "tests/battle/survey/trial.h"

namespace battle {

// The battle of every tour, with the enemies and the dice that the server deals on each of so many climbs.
std::vector<Trial> TrialsOfTower(int climbs);

}  // namespace battle
