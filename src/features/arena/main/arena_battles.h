// The ways from the arena's screen into a battle.
#pragma once
#include <cstdint>

#include "engine/base/event.h"
#include "engine/scene/routine.h"

namespace features::arena {

// Both spend a ticket and leave the home base, or tell the player why not. When the ranks have changed since the
// opponents were offered, a box says so and its OK runs `refresh`.
engine::Routine<> Challenge(std::int64_t opponent, engine::Callback<> refresh);
engine::Routine<> Revenge(int battle, std::int64_t attacker);

void SetDefence();  // the battle's preparation edits and stores the line-up

}  // namespace features::arena
