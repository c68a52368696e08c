// Whose heroes visit the base this time, and on which route each of them walks.
#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "state/home/patrol_data.h"

namespace features {

// Leaves the walkers in `memory.PatrolingPlayerId`: `newNum` players who have not walked yet, and some of the last
// visit to make up `allNum`. Without a last visit all are new. Once nine in ten have walked, all may come again.
void ChooseWalkers(const std::vector<std::int64_t>& players, int allNum, int newNum, state::PatrolHeroSaveData& memory);

// A random index below `count` that is not among the used ones; none when all are.
std::optional<int> GetOnlyIndex(const std::vector<int>& used, int count);

}  // namespace features
