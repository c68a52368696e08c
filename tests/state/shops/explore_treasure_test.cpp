#include "state/shops/explore_treasure.h"

#include "data/tables/Item.h"
#include "proto/shops.sproto.h"
#include "state/screen_port.h"
#include "tests/state/analytics.h"
#include "tests/state/opponents.h"

namespace state {
namespace {

using testing::ElementsAre;

class Explore : public Opponents {
 protected:
  ExploreTreasureData& explore = GameData::ExploreTreasureData;
};

TEST_F(Explore, HasATreasureForAWhile) {
  EXPECT_TRUE(explore.isCanFree());
  EXPECT_FALSE(explore.isCanGet());
  EXPECT_EQ(explore.RewardTreasure(), nullptr);
  EXPECT_EQ(explore.WeekHotHero(), 0);

  wire::TreasureOpen::response open;
  open.treasureInfo = Make<wire::ExploreTreasure>({.freeTicketTime = Now + 10, .expireAt = Now + 60, .eventType = 2});
  open.treasureInfo->treasures = {Reward(500, 1)[0], Reward(501, 2)[0]};
  open.treasureInfo->soulbox = {Dora, Carla};
  open.rewards = Reward(500, 6);
  open.consumeItems = {Make<wire::Item>({.id = 500, .count = 1})};
  GameData::UpdateSoulBoxLockIndex({1, 0});
  GameData::Update(open);
  EXPECT_EQ(GameData::ItemCount(500), 5);
  EXPECT_EQ(explore.RewardTreasure()->id, 501);
  EXPECT_EQ(explore.WeekHotHero(), Dora);
  EXPECT_THAT(explore.LockIndex, ElementsAre());
  EXPECT_FALSE(explore.isCanFree());
  elapsed = 10;
  EXPECT_TRUE(explore.isCanFree() && explore.isCanGet());
  elapsed = 60;
  EXPECT_FALSE(explore.isCanGet());

  GameData::Update(wire::TreasureReceiveTicket::response{.freeTicketTime = Now + 90, .rewards = Reward(500, 1)});
  EXPECT_FALSE(explore.isCanFree());
  EXPECT_EQ(GameData::ItemCount(500), 6);
}

TEST_F(Explore, SellsTicketsAndHeroes) {
  struct Purchases : AnalyticsPort {
    void ItemPurchase(std::string_view item, int, double gems) override { last = fmt::format("{} {}", item, gems); }
    void ItemUse(std::string_view item, int count) override { last = fmt::format("{} {}", item, count); }
    std::string last;
  };
  auto* analytics = new Purchases;
  Ports::analytics.reset(analytics);
  GameData::UpdateItem(500, 100);
  wire::TreasureBuyTicket::response ticket{.dailyBuy = 2};
  ticket.consumeItems = {Make<wire::Item>({.id = 500, .count = 50}), Make<wire::Item>({.id = 500, .count = 3})};
  GameData::Update(ticket);
  EXPECT_EQ(GameData::ItemCount(500), 47);
  EXPECT_EQ(GameData::GetBuyTreasureTicket(), 2);
  EXPECT_EQ(analytics->last, "Consume_BuyTreasureTicket 3");

  GameData::UpdateSoulBoxLockIndex({0, 1, 0, 1, 1});
  wire::SoulBoxRefresh::response refresh{.soulbox = {Carla}};
  refresh.consumeItems = {Make<wire::Item>({.id = data::ERId::ITEM_GOLD, .count = 20000})};
  GameData::Update(refresh);
  EXPECT_THAT(explore.SoulBox, ElementsAre(Carla));
  EXPECT_THAT(explore.LockIndex, ElementsAre(1, 3, 4));
  EXPECT_EQ(analytics->last, "Consume_Gold_MealRefresh 20000");
  Ports::analytics = std::make_unique<AnalyticsPort>();

  GameData::Update(wire::SoulBoxBuy::response{.rewards = Reward(500, 3), .dailyBuy = 1});
  EXPECT_EQ(GameData::ItemCount(500), 50);
  EXPECT_EQ(GameData::GetBuyMeal(), 1);
}

TEST_F(Explore, IsTaughtWithoutTheServer) {
  GameData::UpdateOpenExploreReceiveTicketTimeTutorial();
  EXPECT_EQ(explore.FreeTicketTime, Now + 7200);
  GameData::UpdateExploreRewardTutorial(Reward(500, 1));
  EXPECT_EQ(explore.TotalGem, 5315);
  elapsed = 3599;
  EXPECT_TRUE(explore.isCanGet());
  elapsed = 3600;
  EXPECT_FALSE(explore.isCanGet());
}

}  // namespace
}  // namespace state
