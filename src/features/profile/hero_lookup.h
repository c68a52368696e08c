// The sheet of a hero as some player owns him.
#pragma once
#include <cstdint>

#include "engine/scene/routine.h"

namespace features {

// Asks the server for the hero in full, and opens his sheet. A hero whom the tables do not know opens nothing.
engine::Routine<> ShowHeroOfPlayer(std::int64_t playerId, int heroId);

}  // namespace features
