/*
 * Looks up daily pay, honour and the guild's bonus by rank, without keeping any state.
 */
#include "state/arena/arena_pay.h"

#include "data/tables/ArenaRankReward.h"
#include "data/tables/GuildAthletic.h"

namespace state::arena_pay {

std::array<Pay, 3> OfDay(std::int64_t rank) {
  const auto& row = data::ArenaRankRewardCsvData::At(data::ERId::ARENA_RANK_REWARD);
  // The loop stops at the last band without testing it, which makes that band the fallback. With
  // bands 1-1, 2-10 and 11-100, rank 5 ends at index 1, and both 0 and 500 end at index 2.
  size_t band = 0;
  while (band + 1 < row.RankingFrom.size() && (rank < row.RankingFrom[band] || rank > row.RankingTo.at(band))) ++band;
  return {{{row.OutputItem1.at(band), row.OutputItem1Num.at(band)},
           {row.OutputItem2.at(band), row.OutputItem2Num.at(band)},
           {row.OutputItem3.at(band), row.OutputItem3Num.at(band)}}};
}

bool HasHonour(std::int64_t rank, std::int64_t opponentRank) {
  constexpr int Best = 50;
  // Rank 60 gets honour from any win; rank 30 gets it against rank 20, but not against 40.
  return rank > Best || opponentRank <= rank;
}

int GuildBonus(std::int64_t lastRank) {
  const auto& bands = data::GuildAthleticCsvData::At(data::ERId::GUILD_ATHLETIC_GUILD_RANK_BUFF);
  for (size_t i = 0; i < bands.ConditionParam1.size(); ++i)
    if (bands.ConditionParam2.at(i) <= lastRank && lastRank <= bands.ConditionParam3.at(i))
      return bands.ConditionParam1[i];
  return 0;
}

}  // namespace state::arena_pay
