#pragma once

namespace state {

// One bit each, so that rules can name several. The sheets number them 1, 2 (riders), 3 (ranged).
enum class EArmyType { None = 0, Melee = 1, Ranged = 2, Rider = 4, All = 7 };

}  // namespace state
