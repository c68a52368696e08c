/*
 * Answers the arena's questions about places, points, bonus time and ticket prices from the data
 * tables and the arguments. The functions keep no state of their own, so the screens can call them
 * in any order.
 */
#include "features/arena/main/arena_rules.h"

#include "data/tables/Buy.h"
#include "data/tables/VIP.h"
#include "state/arena/arena_pay.h"
#include "state/data_helper.h"

namespace features::arena_rules {

const data::ArenaTargetRecord& TargetOf(int rank) {
  // Both ends of a band belong to it. The fallback needs a table with at least one row.
  for (const auto& row : data::ArenaTargetCsvData::Data)
    if (row.RankingFrom <= rank && rank <= row.RankingTo) return row;
  return data::ArenaTargetCsvData::Data.back();
}

std::string PlaceText(std::int64_t rank) { return rank == 0 ? "---" : std::to_string(rank); }

std::string WinPointText(int playerRank, std::int64_t opponentRank, std::int64_t winPoint) {
  return state::arena_pay::HasHonour(playerRank, opponentRank) ? fmt::format("+{}", winPoint) : "--";
}

// Exactly 3 seconds left still count, exactly one hour does not.
bool IsBonusRunning(core::TimeSpan left) { return left >= std::chrono::seconds(3) && left < std::chrono::hours(1); }

TicketOffer OfferOfTickets(int vip, int boughtToday) {
  const int allowed = data::VIPCsvData::ArenaTicket(vip);
  // Purchases are numbered from 1, so after two today the third one is looked up.
  const auto next = state::DataHelper::FindBuyInfoBuyData(data::ERId::BUY_ARENA_TICKET, boughtToday + 1);
  // With 5 allowed and 5 bought, the price is MaxPrice and nothing is left; 7 bought also give 0,
  // not -2. An allowance of 0 keeps the normal price but leaves no purchases.
  return {.count = next.Count,
          .price = allowed != 0 && boughtToday >= allowed ? next.MaxPrice : next.Price,
          .purchasesLeft = std::clamp(allowed - boughtToday, 0, allowed)};
}

}  // namespace features::arena_rules
