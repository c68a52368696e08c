// The arena's numbers, without screens.
#pragma once
#include <string>

#include "core/time_clock.h"
#include "data/tables/ArenaTarget.h"

namespace features::arena_rules {

constexpr int MostWinStreak = 10;
constexpr int TooManyTickets = 3;  // whoever holds so many cannot buy more

// The band of places that holds `rank`; the last one when none does.
const data::ArenaTargetRecord& TargetOf(int rank);

std::string PlaceText(std::int64_t rank);  // "---" for a player who has no place yet

// "+12", or "--" for an opponent who brings no honour.
std::string WinPointText(int playerRank, std::int64_t opponentRank, std::int64_t winPoint);

// Whether to show the button of a win streak's bonus: in the bonus's last hour, until 3 seconds before its end.
bool IsBonusRunning(core::TimeSpan left);

struct TicketOffer {
  int count, price;  // of the next purchase
  int purchasesLeft;
};
TicketOffer OfferOfTickets(int vip, int boughtToday);

}  // namespace features::arena_rules
