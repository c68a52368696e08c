#include "features/guild/team/team_rules.h"

#include <gmock/gmock.h>

#include "proto/guild_team.sproto.h"

namespace features::team {
namespace {

using testing::ElementsAre;

Member Numbered(int64_t id) { return proto::Make<wire::GuildTeamPlayer>({.id = id}); }

template <class Records>
std::vector<int64_t> IdsIn(const Records& records) {
  std::vector<int64_t> ids;
  for (const auto& record : records) ids.push_back(record->id);
  return ids;
}

TEST(TeamRules, TheListIsFilledInPairsAndNeverShorterThanEight) {
  const struct {
    int teams;
    bool hasTeam;
    int cells, empty;
  } cases[] = {{0, false, 8, 7},  {3, false, 8, 4}, {7, false, 8, 0},
               {8, false, 10, 1}, {8, true, 8, 0},  {9, true, 10, 1}};
  for (const auto& c : cases) {
    const auto ids = IdsIn(ListCells(std::vector(size_t(c.teams), proto::Make<wire::GuildTeam>({.id = 5})), c.hasTeam));
    EXPECT_EQ(std::ssize(ids), c.cells) << c.teams;
    EXPECT_EQ(std::ranges::count(ids, EmptyCell), c.empty) << c.teams;
    EXPECT_EQ(ids.front() == CreateCell, !c.hasTeam) << c.teams;
  }
}

TEST(TeamRules, SeatsKeepTheirOrderBehindTheLeader) {
  wire::GuildTeam team{.leaderIndex = 3, .playerInfo1 = Numbered(1), .playerInfo3 = Numbered(3)};
  EXPECT_THAT(IdsIn(LeaderFirst(team)), ElementsAre(3, 1));
  EXPECT_THAT(IdsIn(MembersOf(team)), ElementsAre(1, 3));
  EXPECT_EQ(FirstFreeSeat(team), 2);
  for (const int noLeader : {0, 2, 4}) {
    team.leaderIndex = noLeader;
    EXPECT_THAT(IdsIn(LeaderFirst(team)), ElementsAre(1, 3));
  }
  team.playerInfo2 = Numbered(2);
  EXPECT_EQ(FirstFreeSeat(team), 0);
}

TEST(TeamRules, TheFirstOfTheStrongestHeroesStandsForHisOwner) {
  TeamHeroes heroes;
  EXPECT_EQ(CalcBestTeamHeroId(heroes), StandInHero);
  for (const auto& [id, power] : {std::pair(101, 5), {102, 9}, {103, 9}})
    heroes.push_back(proto::Make<wire::GuildTeamPlayerHero>({.id = id, .battlePower = power}));
  EXPECT_EQ(CalcBestTeamHeroId(heroes), 102);
}

TEST(TeamRules, OnlyTheBoardsOwnColoursWork) {
  const std::pair<std::string, std::string> cases[] = {
      {"[31b1e6]Ann : [-]hello", "[31b1e6]Ann : [-]hello"},
      {"[647277][now][-][31b1e6]Ann : [-][e10802]no", "[647277][now][-][31b1e6]Ann : [-][\u200Be10802]no"},
      {"[31b1e6][-]Ann : [-]a : [-]b", "[31b1e6][\u200B-]Ann : [-]a : [\u200B-]b"},
      {"[e10802]Ann has joined.", "[\u200Be10802]Ann has joined."},
      {"[31b1e6]Ann has joined.", "[\u200B31b1e6]Ann has joined."}};
  for (const auto& [line, safe] : cases) EXPECT_EQ(SafeBoardLine(line), safe);
}

}  // namespace
}  // namespace features::team
