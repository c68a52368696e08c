#include <gtest/gtest.h>

#include "data/tables/Buy.h"
#include "data/tables/LevelRewards.h"
#include "data/tables/VIP.h"
#include "engine/base/clock.h"
#include "proto/quests.sproto.h"
#include "state/data_helper.h"
#include "state/game_data.h"
#include "tests/state/tables.h"

namespace state {
namespace {

TEST(Purchases, CostMoreTierByTier) {
  Rows<data::BuyCsvData>()[5] = {.BuyNumFrom = {1, 3, 6},
                                 .BuyNumTo = {2, 5, 10},
                                 .BuyCurrency = {14, 14, 14},
                                 .BuyPrice = {10, 20, 50},
                                 .GetItem = {39, 39, 39},
                                 .GetCount = {1, 1, 2}};
  for (auto [times, price] : {std::pair{0, 10}, {1, 10}, {4, 20}, {10, 50}, {11, 50}}) {
    EXPECT_EQ(DataHelper::FindBuyInfoBuyData(5, times).Price, price) << times;
  }
  DataHelper::BuyInfo info = DataHelper::FindBuyInfoBuyData(5, 4);
  EXPECT_EQ(info.MaxPrice, 50);
  EXPECT_EQ(info.AllTimes, 3);
}

TEST(Purchases, NameTheNextVipLevel) {
  Rows<data::VIPCsvData>() = {{.Recharge = 0, .Treasure = 1},
                              {.Recharge = 100, .Treasure = 1},
                              {.Recharge = 200, .Treasure = 2},
                              {.Recharge = 500, .Treasure = 2},
                              {.Recharge = 900, .Treasure = 3}};
  EXPECT_EQ(DataHelper::GetNextVipLevelByTreasureTicket(1), 2);
  EXPECT_EQ(DataHelper::GetNextVipLevelByTreasureTicket(4), 4);
  EXPECT_EQ(DataHelper::GetNeedPurchaseGemNumNextVip(2, 250), 250);
  EXPECT_EQ(DataHelper::GetNeedPurchaseGemNumNextVip(4, 950), 0);
}

TEST(RecurringRewards, FollowTheDevicesClock) {
  using enum GameData::FreeEnergyState;
  GameData::Init();
  constexpr std::int64_t Day = 24 * 3600;
  int minute = 0;
  engine::Time::deviceTicks = [&] { return engine::Time::UnixEpochTicks + minute * 60 * engine::Time::TicksPerSecond; };
  const std::int64_t summer = engine::Time::UnixEpochTicks + 100 * Day * engine::Time::TicksPerSecond;
  engine::Time::deviceZone = [=](std::int64_t utc) { return utc < summer ? -3600 : 0; };
  for (const int daysAhead : {200, 0}) {  // of the device: where its date is wrong, its summer time is, too
    minute = 0;
    core::TimeClock::SyncTime(daysAhead * Day, 0);
    for (auto [local, state] :
         {std::pair{11 * 60 + 59, NOTTIME}, {12 * 60, AVAILABLE}, {13 * 60 + 59, AVAILABLE}, {14 * 60, MISSED}}) {
      minute = local + 60;
      EXPECT_EQ(GameData::GetFreeEnergyState(1), state) << local;
    }
  }
  minute = 13 * 60;
  GameData::Update(wire::ReceiveFreeEnergy::response{.energy = 9, .energyRegenFrom = minute * 60}, 1);
  EXPECT_EQ(GameData::GetFreeEnergyState(1), RECEIVED);
  EXPECT_EQ(GameData::Player.Energy(), 9);
  engine::Time::deviceTicks = nullptr;
  engine::Time::deviceZone = nullptr;
  core::TimeClock::Restart();
}

TEST(RecurringRewards, WaitUntilClaimed) {
  GameData::Init();
  for (auto [rewarded, days, available] : {std::tuple{2, 3, true}, {3, 3, false}, {7, 9, false}, {0, 0, false}}) {
    GameData::Update(wire::ReplenishLogin::response{.continueDays = days, .rewaredDay = rewarded});
    EXPECT_EQ(GameData::IsLoginSevenRewardAvailable(), available) << rewarded << " of " << days;
  }

  Rows<data::LevelRewardsCsvData>() = {{.Level = 5}, {.Level = 10}, {.Level = 15}};
  GameData::Player.Level = 12;
  GameData::Update(wire::ReceiveLevelupRewards::response{}, 5);
  EXPECT_TRUE(GameData::HasLevelupReward());
  GameData::Update(wire::ReceiveLevelupRewards::response{}, 10);
  EXPECT_FALSE(GameData::HasLevelupReward());

  EXPECT_TRUE(GameData::GetVipRedHints());
  GameData::Player.VIP = 3;
  EXPECT_FALSE(GameData::GetVipRedHints());
  GameData::Update(wire::ReceiveVIPPackage::response{.receivedVIPPackage = {1, 2, 3}});
  EXPECT_TRUE(GameData::GetVipRedHints());
  EXPECT_TRUE(GameData::IsReceiveVIPPackage(2));
}

}  // namespace
}  // namespace state
