#pragma once

#include "core/fint.h"

namespace battle {

// By how much a hero's critical hit is stronger: 1.5 at a critical-damage rating of 0, rising ever more slowly to just
// below 3 at 7378 and staying there. Ratings below 0 count as 0.
core::FInt CriticalDamageFactor(std::int32_t rating);

}  // namespace battle
