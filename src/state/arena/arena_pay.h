// What the two arenas pay. The screens tell it to the player and the game's server pays it, so both read it here.
#pragma once
#include <array>
#include <cstdint>

namespace state::arena_pay {

struct Pay {
  int item, count;
};
// What a place on the ladder pays each day: gems, gold and arena coins. A place outside all bands, such as 0 for none,
// gets the pay of the last one.
std::array<Pay, 3> OfDay(std::int64_t rank);

// Whether a win brings honour. The best fifty win none from those below them, and somebody without a place, whose rank
// is 0, none at all.
bool HasHonour(std::int64_t rank, std::int64_t opponentRank);

// The percentage by which the coins of a won match rise for a guild that was at this place yesterday.
int GuildBonus(std::int64_t lastRank);

}  // namespace state::arena_pay
