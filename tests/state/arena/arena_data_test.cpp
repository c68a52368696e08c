#include "state/arena/arena_data.h"

#include "proto/player.sproto.h"
#include "tests/state/opponents.h"

namespace state {
namespace {

using data::ERId::ITEM_ARENA_TICKET;

class Arena : public Opponents {
 protected:
  ArenaData& arena = GameData::GetArenaData();
};

TEST_F(Arena, BeginsWithTheLogin) {
  wire::Player player{.arenaPoint = 1200, .arenaTotalPoint = 5000};
  player.arenaInfo = Make<wire::ArenaInfo>({.dailyBuyTicket = 2, .historyHighRank = 40, .checkNewWeekTime = 99});
  player.arenaInfo->fightHeroes = {Make<wire::FightHero>({.id = Carla, .pos = 21})};
  player.arenaInfo->defendHeroes = {Make<wire::FightHero>({.id = Dora, .pos = 4})};
  arena.Update(player);
  EXPECT_EQ(arena.TotalPoint, 5000);
  EXPECT_EQ(arena.HistoryHighRank, 40);
  EXPECT_EQ(Text(arena.FightHeroes), "721@21");
  EXPECT_EQ(Text(arena.DefenderHeroes), "722@4");
  EXPECT_FALSE(arena.Battle);
  EXPECT_EQ(GameData::GetArenaTicketCount(), 0);

  GameData::Update(wire::ArenaBuyTicket::response{.arenaTicket = 3, .arenaBuy = 1, .gemBalance = 70});
  EXPECT_EQ(GameData::GetArenaTicketCount(), 3);
  EXPECT_EQ(GameData::Player.Gem, 70);

  GameData::Update(wire::ArenaCheckedNewWeekRank::response{});
  EXPECT_EQ(arena.CheckNewWeekTime, 99);
}

TEST_F(Arena, CostsATicketAndBringsRewards) {
  GameData::UpdateItem(ITEM_ARENA_TICKET, 3);
  wire::ArenaStartBattle::response start;
  start.consumeItems = {Make<wire::Item>({.id = ITEM_ARENA_TICKET, .count = 1})};
  start.opponentHeroes = {HeroOf(Dora), HeroOf(Carla)};
  for (int cell : {-1, 3, 11, -1})
    start.opponentDefendHeroes.push_back(Make<wire::FightHero>({.id = Dora, .pos = cell}));
  GameData::Update(start);
  EXPECT_EQ(GameData::GetArenaTicketCount(), 2);
  EXPECT_EQ(arena.Battle->heroes.size(), 2u);
  EXPECT_EQ(Text(arena.Battle->fightHeroes), "722@10 722@3 722@11 722@12");

  wire::ArenaEndBattle::response end{.arenaPoint = 1230, .arenaRank = 38, .earnPoint = 30, .earnRank = 2};
  end.newHighRank = 38;
  end.rewards = Reward(500, 6);
  end.newHighRankRewards = {Make<wire::Item>({.id = 500, .count = 50})};
  GameData::Update(end, {.fightHeroes = {Make<wire::FightHero>({.id = 721, .pos = 22})}});
  EXPECT_EQ(Text(arena.FightHeroes), "721@22");
  EXPECT_EQ(arena.Point, 1230);
  EXPECT_EQ(arena.HistoryHighRank, 38);
  EXPECT_TRUE(arena.EndBattleData.HasData && arena.EndBattleData.HasBreakHistoryRecord());
  EXPECT_EQ(GameData::ItemCount(500), 56) << "what the new rank brings does not wait for its popup";

  GameData::Update(wire::ArenaEndBattle::response{.arenaPoint = 1200}, {});
  EXPECT_FALSE(arena.EndBattleData.HasBreakHistoryRecord());
}

TEST_F(Arena, DescribesItselfForDevelopers) {
  GameData::UpdateItem(ITEM_ARENA_TICKET, 3);
  EXPECT_THAT(ArenaData{.Point = 40}.DebugInfo(), testing::EndsWith("Challenge Count: 3\nArena Point: 40\n"));
}

}  // namespace
}  // namespace state
