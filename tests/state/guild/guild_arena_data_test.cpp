#include "state/guild/guild_arena_data.h"

#include "data/tables/GuildAthletic.h"
#include "proto/guild_arena.sproto.h"
#include "tests/state/opponents.h"

namespace state {
namespace {

using testing::ElementsAre;

// A line-up is won without a fight from 51 per cent on.
class GuildArena : public Opponents {
 protected:
  GuildArena() {
    Rows<data::GuildAthleticCsvData>()[10] = {.ConditionParam1 = {100}};
    Rows<data::GuildAthleticCsvData>()[13] = {.ConditionParam1 = {50}};
  }

  static std::shared_ptr<wire::GuildArenaTroopBase> Troop(int id, int power, std::vector<int> cells = {0}) {
    auto troop = Make<wire::GuildArenaTroopBase>({.id = id, .battlePower = power});
    for (int cell : cells) troop->heroes.push_back(Make<wire::GuildArenaHeroBase>({.id = Carla, .pos = cell}));
    return troop;
  }
  void Match(std::array<int, 3> player, std::array<int, 3> opponent) {
    arena.UpdatePlayerLineup({Troop(1, player[0]), Troop(2, player[1]), Troop(3, player[2])});
    wire::GuildArenaStartBattle::response start;
    start.fightHeroes = {Troop(1, opponent[0]), Troop(2, opponent[1]), Troop(3, opponent[2])};
    start.opponentHeroes = {HeroOf(Dora), HeroOf(Carla)};
    GameData::Update(start);
    arena.UpdateBattlePreviewResult();
  }
  std::vector<bool> Skipped() {
    std::vector<bool> skipped;
    for (const auto& battle : arena.GetBattlePreviewInfo()) skipped.push_back(battle.IsSkipBattle);
    return skipped;
  }

  GuildArenaData& arena = GameData::GetGuildArenaData();
};

TEST_F(GuildArena, ReadsLineups) {
  engine::LogCapture log;
  arena.UpdatePlayerLineup({Troop(1, 100, {3, -1, -1, 0}), Troop(2, 200, {}), Troop(3, 300, {14, 99}), Troop(4, 400)});
  EXPECT_EQ(Text(arena.GetPlayerLineup(1)), "721@3 721@1 721@2 721@0");
  EXPECT_EQ(Text(arena.GetPlayerLineup(3)), "721@14");
  EXPECT_EQ(log.entries.size(), 2u);
  EXPECT_FALSE(arena.IsReadyToBattle()) << "nobody is in the second";
  EXPECT_THROW(arena.UpdateBattlePreviewResult(), std::runtime_error);
}

TEST_F(GuildArena, SkipsWhatIsDecidedByPower) {
  struct {
    std::array<int, 3> player, opponent;
    std::vector<bool> skipped;
  } cases[] = {
      {{150, 151, 100}, {100, 100, 100}, {false, true, false}},
      {{1000, 1, 1}, {0, 1000, 1}, {true, false, false}},
      {{2'000'000'000, 2'000'000'000, 2'000'000'000}, {1'900'000'000, 1'000'000, 2'000'000'000}, {false, true, false}},
  };
  for (const auto& c : cases) {
    Match(c.player, c.opponent);
    EXPECT_EQ(Skipped(), c.skipped);
    EXPECT_FALSE(arena.CanSkipBattle());
  }
  Match({100, 300, 300}, {100, 100, 100});
  EXPECT_TRUE(arena.CanSkipBattle());
  EXPECT_TRUE(arena.DoesAllBattleComplete());
  EXPECT_EQ(arena.GetCurrentBattle()->Order, 1);
}

TEST_F(GuildArena, IsWonByTwoBattles) {
  Match({300, 100, 100}, {100, 100, 100});
  EXPECT_TRUE(arena.ContainsAnySkipBattle());
  EXPECT_EQ(Text(arena.GetNextBattlePlayerLineup()), "721@30");
  EXPECT_EQ(Text(arena.GetNextBattleOpponentLineup()), "721@0");
  EXPECT_EQ(GameData::GetGuildArenaOpponentHeroesData()[0]->Id, Dora);
  EXPECT_EQ(arena.BattleOpponentData.FindHero(Carla)->Id, Carla);
  EXPECT_EQ(arena.BattleOpponentData.FindHero(Nobody), nullptr);

  auto fight = [&](bool win) {
    auto* battle = arena.GetCurrentBattle();
    battle->WaitingToBattle = false;
    battle->IsWin = win;
  };
  EXPECT_TRUE(arena.DoesNotStartFirstBattle());
  fight(false);
  EXPECT_FALSE(arena.DoesNotStartFirstBattle());
  EXPECT_FALSE(arena.DoesAllBattleComplete());
  fight(true);
  EXPECT_TRUE(arena.DoesAllBattleComplete());
  EXPECT_EQ(arena.Score(true), 2);
  EXPECT_EQ(arena.Score(false), 1);
  EXPECT_EQ(arena.GetCurrentBattle(), nullptr);
  EXPECT_EQ(Text(arena.GetNextBattlePlayerLineup()), "");
}

TEST_F(GuildArena, AttacksFromTheOtherEnd) {
  arena.UpdatePlayerLineup({Troop(1, 100, {0, 4, 5, 9, 10, 14}), Troop(2, 100), Troop(3, 100)});
  arena.UpdateBattlePreviewResult();
  EXPECT_EQ(arena.GetCurrentBattle(), nullptr) << "there is no opponent";
  wire::GuildArenaStartBattle::response start;
  start.fightHeroes = {Troop(1, 100)};
  GameData::Update(start);
  arena.UpdateBattlePreviewResult();
  EXPECT_EQ(Text(arena.GetNextBattlePlayerLineup()), "721@30 721@34 721@25 721@29 721@20 721@24");
}

TEST_F(GuildArena, RewardsOnce) {
  arena.SetOpponentPlayerInfo({.id = 12, .playerName = "Ugo", .playerLevel = 30}, 55);
  EXPECT_EQ(arena.BattleOpponentData.OpponentData->name, "Ugo");
  EXPECT_EQ(arena.BattleOpponentData.RevengeBattleId, 55);

  wire::GuildArenaEndBattle::response end;
  end.rewards = Reward(500, 6);
  GameData::Update(end, {});
  EXPECT_EQ(GameData::ItemCount(500), 6);
  EXPECT_EQ(arena.LastBattleRewards.size(), 1u);
  GameData::Update(wire::GuildArenaEndBattle::response{}, {});
  EXPECT_TRUE(arena.LastBattleRewards.empty());
}

}  // namespace
}  // namespace state
