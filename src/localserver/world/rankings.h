// Who stands where. Apart from the arena's ladder, which is saved, every ranking is sorted when it is asked for.
#pragma once
#include <functional>

#include "localserver/world/persons.h"

namespace localserver {

inline constexpr size_t BoardLength = 50;  // entries that a board shows

class Ranking {
 public:
  struct Entry {
    int64_t id, score;
  };
  explicit Ranking(std::vector<Entry> entries);

  std::span<const Entry> Top(size_t count = BoardLength) const;
  int64_t RankOf(int64_t id) const;  // from 1; 0 for whoever is not in it
  int64_t ScoreOf(int64_t id) const;

 private:
  std::vector<Entry> mEntries;  // the best first
};

Ranking RankPlayers(const World& world, const std::function<int64_t(const Person&)>& score);
Ranking RankPlayersByPower(const World& world);
Ranking RankMembersByPoints(const World& world);  // of the guild arena
Ranking RankGuildsByPower(const World& world);
Ranking RankGuildsByPoints(const World& world);
Ranking RankGuildsByStars(const World& world);  // both by yesterday's stars on the tower
Ranking RankTeamsByStars(const World& world);

int64_t PointsOf(const Guild& guild);
int64_t ArenaRankOf(const World& world, int64_t player);  // 0 before his first battle

}  // namespace localserver
