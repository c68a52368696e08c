#include "features/arena/main/arena_rules.h"

#include "data/tables/ArenaRankReward.h"
#include "data/tables/Buy.h"
#include "data/tables/VIP.h"
#include "state/data_helper.h"

namespace features::arena_rules {

std::array<Pay, 3> DailyReward(int rank) {
  const auto& row = data::ArenaRankRewardCsvData::At(data::ERId::ARENA_RANK_REWARD);
  size_t band = 0;
  // Whoever has no place yet sees the last band, which is the least that he will get.
  while (band + 1 < row.RankingFrom.size() && (rank < row.RankingFrom[band] || rank > row.RankingTo.at(band))) ++band;
  return {{{row.OutputItem1.at(band), row.OutputItem1Num.at(band)},
           {row.OutputItem2.at(band), row.OutputItem2Num.at(band)},
           {row.OutputItem3.at(band), row.OutputItem3Num.at(band)}}};
}

const data::ArenaTargetRecord& TargetOf(int rank) {
  for (const auto& row : data::ArenaTargetCsvData::Data)
    if (row.RankingFrom <= rank && rank <= row.RankingTo) return row;
  return data::ArenaTargetCsvData::Data.back();
}

std::string WinPointText(int playerRank, std::int64_t opponentRank, std::int64_t winPoint) {
  constexpr int Best = 50;
  return playerRank <= Best && opponentRank > playerRank ? "--" : fmt::format("+{}", winPoint);
}

bool IsBonusRunning(core::TimeSpan left) { return left >= std::chrono::seconds(3) && left < std::chrono::hours(1); }

TicketOffer OfferOfTickets(int vip, int boughtToday) {
  const int allowed = data::VIPCsvData::ArenaTicket(vip);
  const auto next = state::DataHelper::FindBuyInfoBuyData(data::ERId::BUY_ARENA_TICKET, boughtToday + 1);
  return {.count = next.Count,
          .price = allowed != 0 && boughtToday >= allowed ? next.MaxPrice : next.Price,
          .purchasesLeft = std::clamp(allowed - boughtToday, 0, allowed)};
}

}  // namespace features::arena_rules
