#include "localserver/world/rankings.h"

namespace localserver {

Ranking::Ranking(std::vector<Entry> entries) : mEntries(std::move(entries)) {
  std::ranges::stable_sort(mEntries, std::greater(), &Entry::score);
}

std::span<const Ranking::Entry> Ranking::Top(size_t count) const {
  return std::span(mEntries).first(std::min(count, mEntries.size()));
}

int64_t Ranking::RankOf(int64_t id) const {
  const auto found = std::ranges::find(mEntries, id, &Entry::id);
  return found == mEntries.end() ? 0 : found - mEntries.begin() + 1;
}

int64_t Ranking::ScoreOf(int64_t id) const {
  const int64_t rank = RankOf(id);
  return rank == 0 ? 0 : Nth(mEntries, rank).score;
}

Ranking RankPlayers(const World& world, const std::function<int64_t(const Person&)>& score) {
  std::vector<Ranking::Entry> entries;
  for (const auto& account : world.accounts) entries.push_back({account->id, score(PersonOf(*account))});
  for (int64_t number = 1; number <= InventedCount; ++number)
    entries.push_back({InventedId(number), score(Invented(number))});
  return Ranking(std::move(entries));
}

Ranking RankPlayersByPower(const World& world) {
  return RankPlayers(world, [](const Person& person) { return person.Power(); });
}

Ranking RankMembersByPoints(const World& world) {
  std::vector<Ranking::Entry> entries;
  for (const auto& guild : world.guilds)
    for (const auto& member : guild->members) entries.push_back({member->id, member->points});
  return Ranking(std::move(entries));
}

static Ranking RankGuilds(const World& world, const std::function<int64_t(const Guild&)>& score) {
  std::vector<Ranking::Entry> entries;
  for (const auto& guild : world.guilds) entries.push_back({guild->id, score(*guild)});
  return Ranking(std::move(entries));
}

Ranking RankGuildsByPower(const World& world) {
  return RankGuilds(world, [&](const Guild& guild) {
    int64_t power = 0;
    for (const auto& member : guild.members) power += PersonOf(world, member->id).Power();
    return power;
  });
}

Ranking RankGuildsByPoints(const World& world) { return RankGuilds(world, PointsOf); }

Ranking RankGuildsByStars(const World& world) {
  return RankGuilds(world, [](const Guild& guild) {
    int64_t stars = 0;
    for (const auto& team : guild.teams) stars += team->lastStars;
    return stars;
  });
}

Ranking RankTeamsByStars(const World& world) {
  std::vector<Ranking::Entry> entries;
  for (const auto& guild : world.guilds)
    for (const auto& team : guild->teams)
      if (team->lastStars > 0) entries.push_back({team->id, team->lastStars});
  return Ranking(std::move(entries));
}

int64_t PointsOf(const Guild& guild) {
  int64_t points = 0;
  for (const auto& member : guild.members) points += member->points;
  return points;
}

int64_t ArenaRankOf(const World& world, int64_t player) {
  const auto found = std::ranges::find(world.ladder, player);
  return found == world.ladder.end() ? 0 : found - world.ladder.begin() + 1;
}

}  // namespace localserver
