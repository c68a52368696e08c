// Whose heroes visit the base this time, and on which route each of them walks.
#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "state/home/patrol_data.h"

namespace features {

// Stores the chosen players in `memory.PatrolingPlayerId`: `newNum` who have not walked yet, and enough of the last
// visit's to make `allNum`. If there was no last visit, all are new. Once nine in ten players have walked, all may be
// chosen again.
void ChooseWalkers(const std::vector<std::int64_t>& players, int allNum, int newNum, state::PatrolHeroSaveData& memory);

// A random index below `count` that is not among the used ones; none when all are.
std::optional<int> GetOnlyIndex(const std::vector<int>& used, int count);

}  // namespace features
