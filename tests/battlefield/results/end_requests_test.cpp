/*
 * Feeds hand-made battle summaries to the builders of the end-of-battle requests and checks the
 * wire records that come out. No server or scene takes part. Lists of records are first flattened
 * to ids or lines of text, so that one ElementsAre checks content and order together.
 */
#include "battlefield/results/end_requests.h"

#include <gmock/gmock.h>

#include "proto/battles.sproto.h"
#include "proto/guild_team.sproto.h"

namespace battlefield {
namespace {

using battle::FInt;
using testing::ElementsAre;
using Kind = TroopSummary::Kind;

// The share left is given in thousandths. 600 itself gives only two stars, while 400 is still
// enough for two; a victory with nothing left has one.
TEST(StarsOfAVictory, CountWhatIsLeft) {
  for (const auto& [left, stars] : {std::pair{1000, 3}, {601, 3}, {600, 2}, {400, 2}, {399, 1}, {0, 1}})
    EXPECT_EQ(StarsOf(FInt(left) / 1000), stars) << left;
}

TEST(EndRequests, ALevelSortsItsKills) {
  // Id 0 lands in neither list. 100 and 9998 count as heroes, their neighbours 99 and 9999 as
  // characters.
  const auto request = LevelEndRequest({.enemy = {.dead = {{0, 1}, {99, 2}, {100, 3}, {9998, 4}, {9999, 5}}}}, 0);
  const auto ids = [](const proto::Records<wire::KillInfo>& kills) {
    std::vector<int> ids;
    for (const auto& kill : kills) ids.push_back(kill->id);
    return ids;
  };
  EXPECT_THAT(ids(request.killedHeroes), ElementsAre(100, 9998));
  EXPECT_THAT(ids(request.killedCharacters), ElementsAre(99, 9999));
  EXPECT_FALSE(request.HasTutorial());
}

TEST(EndRequests, TheCrusadeCountsSoldiersAlikeWithAndWithoutTheirHero) {
  // A soldier without an entry in memberLosses counts as dead: 5 soldiers less 2 entries make 3. A
  // missing heroLoss marks the hero as fallen and leaves that count alone.
  const BattleSummary battle{
      .enemy = {.troops = {{.heroType = 101, .characterNum = 5, .stands = true, .heroLoss = 40, .memberLosses = {0, 1}},
                           {.heroType = 102, .characterNum = 5, .stands = true, .memberLosses = {0, 1}},
                           {.heroType = 103, .characterNum = 5}}}};
  std::vector<std::string> losses;
  // The result follows the order of the ids asked for. Hero 104 has no troop and 103 does not
  // stand, so both are told as wholly dead.
  for (const auto& hero : CrusadeEndRequest(battle, std::array{104, 103, 102, 101}).opponentHeroes)
    losses.push_back(fmt::format("{} hp {} soldiers {}{}{}", +hero->id, +hero->hp, +hero->character,
                                 hero->heroDead ? " fallen" : "", hero->allDead ? " all" : ""));
  EXPECT_THAT(losses, ElementsAre("104 hp 0 soldiers 0 fallen all", "103 hp 0 soldiers 0 fallen all",
                                  "102 hp 0 soldiers 3 fallen", "101 hp 40 soldiers 3"));
}

TEST(EndRequests, TheGuildTowerReportsEachKindOfTroop) {
  const TroopSummary hero{
      .id = 1, .dId = 71, .heroType = 101, .characterNum = 3, .stands = true, .heroLoss = 9, .memberLosses = {4}};
  const BattleSummary battle{
      .player = {.troops = {hero}},
      .enemy = {.troops = {hero,
                           {.kind = Kind::Characters, .id = 2, .characterNum = 4, .stands = true, .memberLosses = {7}},
                           {.kind = Kind::Tower, .id = 3, .stands = true, .memberLosses = {300}},
                           {.kind = Kind::Tower, .id = 4}}}};
  const auto told = [](const proto::Records<wire::GuildBattleTroopLossInfo>& losses) {
    std::vector<std::string> lines;
    for (const auto& loss : losses) {
      lines.push_back(fmt::format("{} dead {}{}:", +loss->id, +loss->deadNum, loss->allDead ? " all" : ""));
      for (const auto points : loss->hpLost) lines.back() += fmt::format(" {}", points);
    }
    return lines;
  };
  const auto request = GuildTeamEndRequest(battle);
  EXPECT_EQ(request.fightHeroes[0]->id, 1);
  // A hero's troop goes by its dId here, though fightHeroes uses its id. The points start with the
  // hero's loss, or 0 without a hero; the members' points follow for the enemy only.
  EXPECT_THAT(told(request.myLost), ElementsAre("71 dead 2: 9"));
  EXPECT_THAT(told(request.enemyLost),
              ElementsAre("71 dead 2: 9 4", "2 dead 3: 0 7", "3 dead 0: 0 300", "4 dead 0 all:"));
}

}  // namespace
}  // namespace battlefield
