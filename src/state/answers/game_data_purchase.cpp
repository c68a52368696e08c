/*
 * Applies the server's answers about purchases, gifts and sign-in rewards to the player's state,
 * and tells the screens what can still be bought or claimed. An Update overload takes one kind of
 * answer, books its costs and rewards through the shared item functions, and notes in mDailyInfo
 * or mRecordInfo what was bought or received. The getters further down mostly read those same two
 * records, so a claim that is noted here is what turns its hint off. Some of them also weigh the
 * records against the player's level, the local hour or the data tables.
 */
#include <algorithm>

#include "data/tables/GiftPackages.h"
#include "data/tables/Item.h"
#include "data/tables/LevelRewards.h"
#include "data/tables/RechargeProduct.h"
#include "proto/player.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/quests/activity_info.h"
#include "state/screen_port.h"
#include "state/shops/explore_treasure.h"
#include "state/shops/shop_data.h"

namespace state {
namespace {

bool Contains(const std::vector<std::int64_t>& list, std::int64_t value) {
  return std::ranges::find(list, value) != list.end();
}

// Makes the record on first use and stores it in `daily`, so writes through the returned reference
// stay there. Even a getter such as SevenDaysRewards may therefore create it.
wire::ContinuousLogin& ContinuousLoginOf(wire::DailyInfo& daily) {
  if (!daily.continuousLogin) daily.continuousLogin = std::make_shared<wire::ContinuousLogin>();
  return *daily.continuousLogin;
}

// The count of the last consumed entry stands for the price, and an empty list gives 0. Counts of
// 5 and 20 yield 20, not 25. The result goes to analytics only.
int PriceOf(const proto::Records<wire::Item>& consumed) { return consumed.empty() ? 0 : int(consumed.back()->count); }

int LocalHour() {
  const core::DateTime now = core::TimeClock::OnWall(core::TimeClock::Now());
  // Subtracting the start of the day leaves the time since midnight, which is cut to whole hours:
  // 13:45 gives 13.
  return int(std::chrono::floor<std::chrono::hours>(now - std::chrono::floor<std::chrono::days>(now)).count());
}

}  // namespace

void GameData::Update(const wire::BuyEnergy::response& res) {
  UpdateRemoveItems(res.consumeItems);
  TakeIfSent(mDailyInfo->buyEngery, res.dailyBuy);
  Player.UpdateEnergy(res);
}

void GameData::Update(const wire::BuyGold::response& res) {
  UpdateRemoveItems(res.consumeItems);
  UpdateAddRewards(res.rewards);
  UpdateDailyQuests(res.updatedDailyQuests);
  TakeIfSent(mDailyInfo->buyGold, res.dailyBuy);
  TakeIfSent(mDailyInfo->buyGoldCritProb, res.nextCritProb);
  Ports::analytics->ItemPurchase("Consume_BuyGold", 1, PriceOf(res.consumeItems));
}

void GameData::Update(const wire::BuyRunePackage::response& res, int soldId) {
  UpdateAddRewards(res.rewards);
  UpdateRemoveItems(res.consumeItems);
  // The check keeps an id from entering the list twice when the same package is bought again.
  if (!IsPurchasedRunePackage(soldId)) mRecordInfo->purchasedRunePackage.Set().push_back(soldId);
  Ports::analytics->ItemPurchase("Consume_BuyRunePackage", 1, PriceOf(res.consumeItems));
}

void GameData::Update(const wire::ReceiveContinousLoginReward::response& res) {
  wire::ContinuousLogin& login = ContinuousLoginOf(*mDailyInfo);
  TakeIfSent(login.rewaredDay, res.rewaredDay);
  UpdateAddRewards(res.rewards);
  TakeIfSent(login.continueDays, res.continueDays);
}

void GameData::Update(const wire::ReplenishLogin::response& res) {
  UpdateRemoveItems(res.consumeItems);
  UpdateAddRewards(res.rewards);
  wire::ContinuousLogin& login = ContinuousLoginOf(*mDailyInfo);
  TakeIfSent(login.continueDays, res.continueDays);
  TakeIfSent(login.rewaredDay, res.rewaredDay);
  // No field of the answer is asked for this: the arrival of the answer is itself the reason to
  // clear the flag.
  login.stopped = false;
}

void GameData::Update(const wire::ReceiveFirst50RechargeReward::response& res) {
  UpdateAddRewards(res.rewards);
  mRecordInfo->receiveFirst50RechargeReward = true;
}

// The free rations are part of `energy` already.
void GameData::Update(const wire::ReceiveFreeEnergy::response& res, int id) {
  // The id is the caller's. Once it is in this list, GetFreeEnergyState answers RECEIVED for it,
  // whatever the hour.
  mDailyInfo->receivedFreeEnergyIds.Set().push_back(id);
  Player.UpdateEnergy(res);
}

void GameData::Update(const wire::ReceiveGiftPackage::response& res) {
  UpdateReward(res.rewards);
  TakeIfSent(mRecordInfo->receivedGiftPackage, res.receivedGiftPackage);
  UpdateDailyQuests(res.updatedDailyQuests);
  UpdateMainQuests(res.updatedMainQuests);
}

void GameData::Update(const wire::ReceiveLevelupRewards::response& res, int level) {
  // IsLevelupRewardReceived searches this list, so this entry stops HasLevelupReward from counting
  // the level again.
  mRecordInfo->rewardedLevel.Set().push_back(level);
  UpdateAddRewards(res.rewards);
}

void GameData::Update(const wire::ReceiveLoginRewards::response& res) {
  mDailyInfo->loginRewardAvailable = false;
  UpdateAddRewards(res.rewards);
  for (const auto& reward : res.rewards) {
    // Only the first crystal entry is reported to analytics. All rewards, crystals included, were
    // already booked above.
    if (reward->id != data::ERId::ITEM_CRYSTAL) continue;
    Ports::analytics->Reward(reward->count, "Reward_DailySignIn");
    break;
  }
}

void GameData::Update(const wire::ReceiveLoveHeroHeart::response& res) {
  TakeIfSent(mDailyInfo->loveHeroHeart, res.heart);
  mDailyInfo->loveHeroAvailable = false;
}

void GameData::Update(const wire::ReceiveLoveHeroReward::response& res) {
  // Counted up here by one for an answer, whereas the heart count of the answer above is taken
  // from the server.
  mDailyInfo->loveHeroRewardHeart += 1;
  UpdateAddRewards(res.rewards);
}

void GameData::Update(const wire::ReceiveVIPPackage::response& res) {
  TakeIfSent(mRecordInfo->receivedVIPPackage, res.receivedVIPPackage);
  UpdateAddRewards(res.rewards);
}

// A code may count as a purchase, so the events that reward buying gems must be fetched again.
void GameData::Update(const wire::RedeemCode::response& res) {
  UpdateAddRewards(res.reward);
  for (const int type : {1, 2, 5}) ActivityInfo.SetDirtyByType(type, true);
}

void GameData::Update(const wire::ShopBuyItem::response& res) {
  UpdateAddRewards(res.rewards);
  UpdateRemoveItems(res.consumeItems);
}

void GameData::Update(const wire::ShopRefresh::response& res) {
  // An answer without a shop leaves the shown goods as they are, but its cost is still booked.
  if (res.shop) ShopData.UpdateShop(res.shop);
  UpdateRemoveItems(res.consumeItems);
}

int GameData::LoginDay() { return mDailyInfo->loginDays; }
bool GameData::IsLoginRewardAvailable() { return mDailyInfo->loginRewardAvailable; }
const wire::ContinuousLogin& GameData::SevenDaysRewards() { return ContinuousLoginOf(*mDailyInfo); }

bool GameData::IsLoginSevenRewardAvailable() {
  const wire::ContinuousLogin& login = SevenDaysRewards();
  // A reward waits while the rewarded day lags behind the login days, which count up to 7.
  // Rewarded day 3 with 4 login days gives true; rewarded day 7 with 9 login days compares 7 with
  // 7 and gives false. A negative rewarded day counts as 0.
  return std::max<std::int64_t>(login.rewaredDay, 0) < std::min<std::int64_t>(login.continueDays, 7);
}

GameData::FreeEnergyState GameData::GetFreeEnergyState(int id) {
  // Tested before the hours, so a ration that was taken stays RECEIVED after its window has
  // closed.
  if (Contains(mDailyInfo->receivedFreeEnergyIds, id)) return FreeEnergyState::RECEIVED;
  // Ids start at 1 and must follow the order of FREE_ENERGY, as the id is used as an index without
  // a range check.
  const FreeEnergyWindow& window = FREE_ENERGY[id - 1];
  int hour = LocalHour();
  // The end hour lies outside the window. One from 12 to 14 is open at 12:00 and at 13:59, and
  // missed from 14:00 on.
  if (hour >= window.endHour) return FreeEnergyState::MISSED;
  return hour < window.startHour ? FreeEnergyState::NOTTIME : FreeEnergyState::AVAILABLE;
}

bool GameData::HasFreeEnergyAvailable() {
  return std::ranges::any_of(FREE_ENERGY, [](const FreeEnergyWindow& window) {
    return GetFreeEnergyState(window.id) == FreeEnergyState::AVAILABLE;
  });
}

bool GameData::IsLevelupRewardReceived(int level) { return Contains(mRecordInfo->rewardedLevel, level); }

bool GameData::HasLevelupReward() {
  return std::ranges::any_of(data::LevelRewardsCsvData::Data, [](const data::LevelRewardsRecord& row) {
    // One reached level whose reward was not taken is enough, even if the player has long passed
    // it.
    return row.Level <= Player.Level && !IsLevelupRewardReceived(row.Level);
  });
}

bool GameData::CanLoveHero() { return mDailyInfo->loveHeroAvailable; }
int GameData::GetLoveHeroHeart() { return mDailyInfo->loveHeroHeart; }
int GameData::GetLoveHeroRewardable() { return mDailyInfo->loveHeroRewardHeart; }
int GameData::GetBuyEnergy() { return mDailyInfo->buyEngery; }
int GameData::GetBuyGold() { return mDailyInfo->buyGold; }
int GameData::GetBuyGoldCritProb() { return mDailyInfo->buyGoldCritProb; }
// This counter and the next are kept by ExploreTreasureData, not in mDailyInfo like their
// neighbours.
int GameData::GetBuyTreasureTicket() { return ExploreTreasureData.DailyBuyTicket; }
int GameData::GetBuyMeal() { return ExploreTreasureData.DailyBuySoulbox; }
int GameData::GetHomeClaimPromotePlayerRewardCount() { return mDailyInfo->claimPromotePlayerRewardCount; }
int GameData::GetTotalPurchasedGem() { return mRecordInfo->totalPurchasedGem; }
int GameData::GetMonthCardDays() { return mDailyInfo->monthCardDays; }

bool GameData::GetVipRedHints() {
  // Compares how many packages were received with the VIP level, not which ones. At VIP 3, three
  // entries give true and two give false; below VIP 1 the list is not looked at.
  return Player.VIP < 1 || static_cast<int>(mRecordInfo->receivedVIPPackage.size()) == Player.VIP;
}

bool GameData::IsReceiveVIPPackage(int level) { return Contains(mRecordInfo->receivedVIPPackage, level); }
bool GameData::IsPurchasedRunePackage(int id) { return Contains(mRecordInfo->purchasedRunePackage, id); }

bool GameData::CanGetFirstPurchaseGiftPackage() { return mRecordInfo->totalPurchasedGem > 0; }
bool GameData::HadFirstPurchaseGiftPackage() {
  return Contains(mRecordInfo->receivedGiftPackage, data::ERId::FIRST_PAY);
}
bool GameData::CanGetMonthCardGiftPackage() { return mDailyInfo->monthCardLastSendTime > 0; }
bool GameData::HadMonthCardGiftPackage() {
  return Contains(mRecordInfo->receivedGiftPackage, data::ERId::FIRST_MONTH_CARD);
}

bool GameData::HasFirstPurchaseReward() {
  // Two separate packages share this hint: one is earned by any purchased gems, the other by a
  // month card that has been sent at least once. Either counts until its id is in
  // receivedGiftPackage.
  return (CanGetFirstPurchaseGiftPackage() && !HadFirstPurchaseGiftPackage()) ||
         (CanGetMonthCardGiftPackage() && !HadMonthCardGiftPackage());
}

bool GameData::CanGetFirst50RechargeReward() {
  return std::ranges::any_of(data::RechargeProductCsvData::Data, [](const data::RechargeProductRecord& row) {
    // The table decides which products count, so a new product joins by its EarnsFirstReward flag
    // without a change here.
    return row.EarnsFirstReward && Contains(mRecordInfo->purchasedIAPProduct, row.Product);
  });
}

bool GameData::ReceivedFirst50RechargeReward() { return mRecordInfo->receiveFirst50RechargeReward; }
bool GameData::HasFirst50RechargeReward() { return CanGetFirst50RechargeReward() && !ReceivedFirst50RechargeReward(); }

}  // namespace state
