// What the inn's pages compute from the tables and the player's state.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/time_clock.h"
#include "state/game_data.h"
#include "state/terms.h"

namespace features::explore {

constexpr int MAX_DAILY_EXPLORE = state::terms::DigsOfDay;
// Bits of a treasure's event type; several may be set.
constexpr int EVENT_TYPE_NORMAL = 0, EVENT_TYPE_HALF = 2, EVENT_TYPE_DOUBLE = 4, EVENT_TYPE_GREAT = 8;

// "01:02:03", without whole days. Empty below one second: the countdown has finished.
std::string TimeText(core::TimeSpan left);
int TreasurePrice(int eventType);  // gems

// A reward as far as the tables know it. With both ids set, it is a hero whom the player had already and who came as
// pennants.
struct Piece {
  int hero = 0, item = 0, count = 0;
};
std::vector<Piece> PiecesOf(const proto::Records<state::wire::Reward>& rewards);  // logs unknown ids, and leaves them 0
bool IsKnownHero(std::int64_t id);

struct CornerMark {
  bool doubled = false, rare = false;
  bool operator==(const CornerMark&) const = default;
};
CornerMark MarkOf(int item, int eventType);

// The first seat of the feast is never locked, and at most two others are. A locked seat can always be unlocked.
bool CanToggleSeat(const std::vector<int>& lockedSeats, int seat);

struct PennantProgress {
  int owned = 0, needed = 0;
  bool fullStar = false;  // then both numbers are the price of the last star
};
std::optional<PennantProgress> PennantProgressOf(int hero);  // none: the player does not have him

int SparBoxPrice(int freeOpensLeft, int paidOpensToday);  // gold
// One spar of level 1 for every spar item of a colour, the best first.
std::vector<state::SparData> SparsOfType(state::HeroSparType type);
// The player's own spar, or a new one of level 1 when he no longer has it. Null for an unknown item.
std::optional<state::SparData> SparOfRecord(std::int64_t id, std::int64_t item);

}  // namespace features::explore
