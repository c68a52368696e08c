#include "state/home/mine_data.h"

#include "core/save_store.h"
#include "proto/shops.sproto.h"
#include "state/home/patrol_data.h"
#include "tests/state/opponents.h"

namespace state {
namespace {

using core::TimeUtility;
using testing::ElementsAre;

TEST_F(Opponents, DigForGold) {
  MineData& mine = GameData::GetMineData();
  GameData::UpdateMineData({.status = 1, .lastUpdateTime = Now, .maxTime = 900, .heroes = {Carla}});
  EXPECT_EQ(mine.MineState, GoldMineState::MINEING);
  EXPECT_EQ(TimeUtility::ToServerTime(mine.ExploredEndTime()), Now + 900);
  for (auto [seconds, index] : {std::pair{900, 1}, {7200, 2}, {28800, 3}, {3600, 0}}) {
    mine.ContinueTime = seconds;
    EXPECT_EQ(mine.TimeIndex(), index);
  }

  elapsed = 1000;
  wire::ReceiveGoldMine::response gold{.rewards = Reward(500, 6), .buff = {Make<wire::GoldMineBuff>()}};
  GameData::Update(gold);
  GameData::Update(wire::ReceiveGoldMine::response{});
  EXPECT_EQ(GameData::ItemCount(500), 6);
  EXPECT_EQ(mine.MineState, GoldMineState::NOTMINE);
  EXPECT_EQ(mine.TimeIndex(), 2);
  EXPECT_THAT(mine.MineHeroIds, ElementsAre());
  EXPECT_EQ(mine.MineBuff.size(), 1u) << "the second answer names none";

  mine.UpdateAfterStartMine({Carla, Dora}, 28800);
  EXPECT_EQ(TimeUtility::ToServerTime(mine.ExploredEndTime()), Now + 1000 + 28800);
}

TEST_F(Opponents, WalkAboutAtHome) {
  auto& save = core::VellSave::GetSaveObj(core::VellSave::PATROL_SAVE);
  save.DeleteAll();
  PatrolHeroSaveData patrol = PatrolHeroSaveData::Load();
  EXPECT_EQ(TimeUtility::ToServerTime(patrol.GetDataFromServerTime), Now - 86400);
  patrol.GetDataFromServerTime = TimeUtility::ToClientTime(Now);
  patrol.PatrolingPlayerId = {7, 8};
  patrol.PatroledPlayerId = {std::int64_t{1} << 60};
  patrol.Save();

  patrol = PatrolHeroSaveData::Load();
  EXPECT_EQ(TimeUtility::ToServerTime(patrol.GetDataFromServerTime), Now);
  EXPECT_THAT(patrol.PatrolingPlayerId, ElementsAre(7, 8));
  EXPECT_THAT(patrol.PatroledPlayerId, ElementsAre(std::int64_t{1} << 60));

  engine::LogCapture log;
  save.SetString("PatrolSaveData", R"({"GetDataFromServerTimeString":"99999999999999999"})");
  EXPECT_EQ(TimeUtility::ToServerTime(PatrolHeroSaveData::Load().GetDataFromServerTime), Now - 86400);

  save.SetString("PatrolSaveData", R"({"GetDataFromServerTimeString":"soon","RefreshHeroDataTimeString":"5",
                                       "PatrolingPlayerId":[7],"PatroledPlayerId":[8]})");
  patrol = PatrolHeroSaveData::Load();
  EXPECT_EQ(TimeUtility::ToServerTime(patrol.GetDataFromServerTime), Now - 86400);
  EXPECT_EQ(TimeUtility::ToServerTime(patrol.RefreshHeroDataTimes), 5) << "only the unreadable time is lost";
  EXPECT_THAT(patrol.PatrolingPlayerId, ElementsAre(7));
}

TEST(MineSums, FollowPowerWishesAndLength) {
  const struct {
    int power, met, seconds, expected;
  } cases[] = {{0, 0, 900, 4040},
               {0, 0, 0, 3230},
               {0, 2, 7200, 51600},
               {200'000, 0, 28800, 150620},
               {900'000, 0, 28800, 150620}};
  for (const auto& c : cases) EXPECT_EQ(MineEstimate(c.power, c.met, c.seconds), c.expected) << c.seconds;
  EXPECT_EQ(MineBasicProduce(0), 520);
  EXPECT_EQ(MineBasicProduce(900'000), 1562);
  EXPECT_EQ(MineFloatingGain(900'000), 15);
}

}  // namespace
}  // namespace state
