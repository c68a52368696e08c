// What a player may simply take: for coming back, for his level, for his stars, from the old pit.
#include "data/tables/DailyRewards.h"
#include "data/tables/Item.h"
#include "data/tables/LevelRewards.h"
#include "data/tables/MapLevel.h"
#include "data/tables/MapLevelChest.h"
#include "data/tables/SevenDaysRewards.h"
#include "data/tables/VipReward.h"
#include "engine/base/clock.h"
#include "localserver/calls.h"
#include "localserver/heroes.h"

namespace localserver {

using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

namespace {

// The energy is for one meal, the emblems for one heart and the stones for one missed day.
constexpr std::int64_t FreeEnergy = 60, MostHearts = 3, EmblemsOfHeart = 5, StonesOfMissedDay = 100;

// Notes something as taken; Refused when it was already.
void TakeOnce(proto::List<std::int64_t>& taken, std::int64_t id) {
  Allow(!Has(taken, id), "You have taken that already.");
  taken.push_back(id);
}

// loginDays counts from 1 and wraps around the table: with 30 rows, day 30 reads row 29 and day 31
// row 0 again. The cleared flag makes a second call fail.
void SignIn(Account& account, const ReceiveLoginRewards::request&, ReceiveLoginRewards::response& response) {
  DailyInfo& today = *account.player->dailyInfo;
  Allow(today.loginRewardAvailable, "Come back tomorrow.");
  today.loginRewardAvailable = false;
  const auto& rows = DailyRewardsCsvData::Data;
  const DailyRewardsRecord& row = rows.at(std::size_t(today.loginDays - 1) % rows.size());
  // A Vip of 0 in the row means that nobody gets double; without the first test it would mean
  // everybody.
  const bool isDouble = row.Vip > 0 && account.player->vip >= row.Vip;
  response.rewards = Gain(*account.player, {{row.Reward1, row.RewardNum1 * (isDouble ? 2 : 1)}});
}

void Dine(Account& account, const ReceiveFreeEnergy::request& request, ReceiveFreeEnergy::response& response) {
  static constexpr std::int64_t From[] = {12, 17, 21};  // o'clock, for two hours
  // Meals follow the player's local hour. Now() is in UTC, so the zone is added before the
  // division: 10:30 UTC with an offset of 7200 seconds gives hour 12 and opens the first meal.
  const std::int64_t ticks = engine::Time::DeviceTicks(), hour = (Now() + engine::Time::DeviceZone(ticks)) / 3600 % 24;
  // The id is tested before it indexes From, and the end is exclusive: meal 1 is served from 12:00
  // to 13:59.
  const bool isServed =
      request.id >= 1 && request.id <= 3 && hour >= From[request.id - 1] && hour < From[request.id - 1] + 2;
  Allow(isServed, "The kitchen is closed.");
  TakeOnce(account.player->dailyInfo->receivedFreeEnergyIds, request.id);
  response.rewards = Gain(*account.player, {{ITEM_ENERGY, FreeEnergy}});
}

void OpenMapChest(Account& account, const ReceiveMapChest::request& request, ReceiveMapChest::response& response) {
  const MapLevelChestRecord& row = MapLevelChestCsvData::Data.at(int(request.chestId));
  std::int64_t stars = 0;
  for (const auto& level : account.player->levels) {
    const MapLevelRecord& place = MapLevelCsvData::Data.at(int(level->id));
    // The third and fourth digits from the right of a level's id tell its map: 10305 / 100 % 100
    // is 3. Ordinary and elite levels are added up apart, and lesser battles don't count.
    if (place.IsSignificantBattle && place.EliteLevel == row.IsElite && level->id / 100 % 100 == row.Map)
      stars += level->str;
  }
  // Stars are compared and not spent, so the same ones count again for another chest of the map.
  Allow(stars >= row.Stars, "More stars, please.");
  TakeOnce(account.player->recordInfo->rewardedMapChests, request.chestId);
  response.rewards =
      Gain(*account.player, {{row.Item1, row.Item1Num}, {row.Item2, row.Item2Num}, {row.Item3, row.Item3Num}});
}

void CelebrateLevel(Account& account, const ReceiveLevelupRewards::request& request,
                    ReceiveLevelupRewards::response& response) {
  Player& player = *account.player;
  // Finds the row by its Level and not by its place, so a level without a row is refused like one
  // not yet reached. The test for the end has to stand before row-> is used.
  const auto row = std::ranges::find(LevelRewardsCsvData::Data, +request.level, &LevelRewardsRecord::Level);
  Allow(row != LevelRewardsCsvData::Data.end() && player.level >= row->Level, "Not yet.");
  TakeOnce(player.recordInfo->rewardedLevel, request.level);
  if (row->Hero != 0) response.rewards.push_back(GainHero(player, row->Hero));
  for (const auto& reward : Gain(player, {{row->Reward1, row->RewardNum1},
                                          {row->Reward2, row->RewardNum2},
                                          {row->Reward3, row->RewardNum3},
                                          {row->Reward4, row->RewardNum4}}))
    response.rewards.push_back(reward);
}

void VisitInnkeeper(Account& account, const ReceiveLoveHeroHeart::request&, ReceiveLoveHeroHeart::response& response) {
  DailyInfo& today = *account.player->dailyInfo;
  Allow(today.loveHeroAvailable, "Come back tomorrow.");
  today.loveHeroAvailable = false;
  response.heart = today.loveHeroHeart = std::min<std::int64_t>(today.loveHeroHeart + 1, MostHearts);
}

void ThankInnkeeper(Account& account, const ReceiveLoveHeroReward::request&,
                    ReceiveLoveHeroReward::response& response) {
  DailyInfo& today = *account.player->dailyInfo;
  // loveHeroRewardHeart counts the hearts already paid for and may not pass loveHeroHeart. One
  // call pays for one heart: with 2 hearts and none paid, two calls succeed and the third is
  // refused.
  Allow(today.loveHeroRewardHeart < today.loveHeroHeart, "Visit her first.");
  today.loveHeroRewardHeart += 1;
  response.rewards = Gain(*account.player, {{ITEM_EMBLEM_VADIDA, EmblemsOfHeart}});
}

void OpenVipPackage(Account& account, const ReceiveVIPPackage::request& request,
                    ReceiveVIPPackage::response& response) {
  Player& player = *account.player;
  // The packages of all levels up to the player's own may be taken, each by itself and in any
  // order.
  Allow(request.vip >= 1 && request.vip <= player.vip, "Not yet.");
  TakeOnce(player.recordInfo->receivedVIPPackage, request.vip);
  const VipRewardRecord& row = VipRewardCsvData::Data.at(std::size_t(+request.vip));
  for (std::size_t i = 0; i < row.VipReward.size(); ++i)
    for (const auto& reward : Gain(player, {{row.VipReward[i], row.VipRewardNum.at(i)}}))
      response.rewards.push_back(reward);
  response.receivedVIPPackage = player.recordInfo->receivedVIPPackage;
}

void TakeWeekReward(Account& account, const ReceiveContinousLoginReward::request&,
                    ReceiveContinousLoginReward::response& response) {
  ContinuousLogin& week = *account.player->dailyInfo->continuousLogin;
  // rewaredDay is the number of rewards taken and thereby the index of the next row. With 3
  // continueDays and 2 taken, row 2 is given and the next call is refused. The table's size keeps
  // the index inside it.
  Allow(week.rewaredDay < std::min<std::int64_t>(week.continueDays, std::ssize(SevenDaysRewardsCsvData::Data)),
        "Come back tomorrow.");
  const SevenDaysRewardsRecord& row = SevenDaysRewardsCsvData::Data[std::size_t(+week.rewaredDay)];
  response.rewards = Gain(*account.player, {{row.Reward1, row.RewardNum1}});
  response.rewaredDay = week.rewaredDay += 1;
  response.continueDays = week.continueDays;
}

void MakeUpMissedDays(Account& account, const ReplenishLogin::request&, ReplenishLogin::response& response) {
  ContinuousLogin& week = *account.player->dailyInfo->continuousLogin;
  // The last of totalDays is left out, and no more than 7 count. With totalDays 6 and continueDays
  // 3 the player pays for 5 - 3 = 2 days, 200 stones. Afterwards nothing is missed. The rewards
  // themselves are still to be fetched through TakeWeekReward.
  const std::int64_t missed = std::min<std::int64_t>(week.totalDays - 1, 7) - week.continueDays;
  Allow(missed > 0, "You have missed nothing.");
  response.consumeItems = Spend(*account.player, {{ITEM_HILL_STONE, missed * StonesOfMissedDay}});
  response.continueDays = week.continueDays += missed;
  week.stopped = false;
}

// The old pit works for whoever sends five heroes, and a little by itself.
std::int64_t GoldOfPit(const Player& player, const GoldMineInfo& pit) {
  // An idle pit gathers for an hour at most, a shift for its maxTime. At level 30 the full hour
  // gives 3600 * 30 / 60 = 1800 gold, a shift of 7200 seconds 7200 * 30 / 12 = 18000. Multiplying
  // first keeps the division from losing gold.
  const std::int64_t seconds =
      std::min<std::int64_t>(Now() - pit.lastUpdateTime, pit.status == 0 ? 3600 : +pit.maxTime);
  return std::max<std::int64_t>(1, seconds * player.level / (pit.status == 0 ? 60 : 12));
}

void StartPit(Account& account, const StartGoldMine::request& request, StartGoldMine::response&) {
  static constexpr std::int64_t Shifts[] = {900, 7200, 28800};  // seconds
  GoldMineInfo& pit = *account.player->recordInfo->goldMineInfo;
  Allow(pit.status == 0 && request.heroes.size() == 5, "Five heroes make a shift.");
  Allow(std::ranges::find(Shifts, +request.maxTime) != std::end(Shifts), "There is no such shift.");
  for (const std::int64_t hero : request.heroes) HeroOf(account, hero);
  // lastUpdateTime starts anew, so the gold of the idle pit must be fetched through EmptyPit
  // before the shift begins.
  pit = {.status = 1, .lastUpdateTime = Now(), .maxTime = request.maxTime, .heroes = request.heroes};
}

void EmptyPit(Account& account, const ReceiveGoldMine::request&, ReceiveGoldMine::response& response) {
  GoldMineInfo& pit = *account.player->recordInfo->goldMineInfo;
  // An idle pit may be emptied at any time, a shift only when it is complete, so that it pays for
  // its whole maxTime.
  Allow(pit.status == 0 || pit.lastUpdateTime + pit.maxTime <= Now(), "The shift isn't over yet.");
  response.rewards = Gain(*account.player, {{ITEM_GOLD, GoldOfPit(*account.player, pit)}});
  pit = {.status = 0, .lastUpdateTime = Now(), .maxTime = 7200};
}

}  // namespace

CallList RewardCalls() {
  return {On<ReceiveLoginRewards>(SignIn),
          On<ReceiveFreeEnergy>(Dine),
          On<ReceiveMapChest>(OpenMapChest),
          On<ReceiveLevelupRewards>(CelebrateLevel),
          On<ReceiveLoveHeroHeart>(VisitInnkeeper),
          On<ReceiveLoveHeroReward>(ThankInnkeeper),
          On<ReceiveVIPPackage>(OpenVipPackage),
          On<ReceiveContinousLoginReward>(TakeWeekReward),
          On<ReplenishLogin>(MakeUpMissedDays),
          On<GetActivities>(Nothing),
          On<StartGoldMine>(StartPit),
          On<ReceiveGoldMine>(EmptyPit)};
}

}  // namespace localserver
