/*
 * Copies the server's answers about the dig into GameData::ExploreTreasureData and passes rewards
 * and used-up items on to the rest of GameData. A full record replaces the state through
 * ExploreTreasureData::Update, while the narrower answers touch only the fields that they carry.
 * The two tutorial methods fill the same fields from the client's clock and fixed values, so the
 * readers in the header work the same way for both.
 */
#include "state/shops/explore_treasure.h"

#include "data/tables/Item.h"
#include "proto/shops.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/screen_port.h"

namespace state {

void ExploreTreasureData::Update(const wire::ExploreTreasure& treasure) {
  ExploreCount = treasure.exploreCount;
  DailyExplore = treasure.dailyExplore;
  FreeTicketTime = treasure.freeTicketTime;
  DailyBuyTicket = treasure.dailyBuyTicket;
  DailyBuySoulbox = treasure.dailyBuySoulbox;
  Treasures = treasure.treasures;
  ExpireAt = treasure.expireAt;
  TotalGem = treasure.totalGem;
  TreasureResultLevel = treasure.eventType;
  SoulBox.assign(treasure.soulbox.begin(), treasure.soulbox.end());
  // Locks are kept by slot and not by hero. Left over from the former feast, they would hold
  // whichever heroes now stand in those slots.
  LockIndex.clear();
}

void ExploreTreasureData::CheckHasFreeTicket() const {
  // Passes on false as well as true, so a call also takes away a dot that no longer applies.
  Ports::screen->ShowExploreHint(isCanFree() || (GameData::IsSparSlotUpUnlock() && GameData::isHasDrawVipFreeTime()));
}

namespace {

// Opening a treasure and buying its content end alike.
template <class Response>
void ApplyTreasure(const Response& res) {
  // Without the record the dig keeps its former state; the rewards, quests and used-up items are
  // still booked.
  if (res.treasureInfo) GameData::ExploreTreasureData.Update(*res.treasureInfo);
  GameData::UpdateAddRewards(res.rewards);
  GameData::UpdateQuests(res);
  GameData::UpdateRemoveItems(res.consumeItems);
}

}  // namespace

void GameData::Update(const wire::TreasureOpen::response& res) { ApplyTreasure(res); }
void GameData::Update(const wire::TreasureBuy::response& res) { ApplyTreasure(res); }

void GameData::Update(const wire::TreasureReceiveTicket::response& res) {
  TakeIfSent(ExploreTreasureData.FreeTicketTime, res.freeTicketTime);
  UpdateAddRewards(res.rewards);
}

void GameData::Update(const wire::TreasureBuyTicket::response& res) {
  TakeIfSent(ExploreTreasureData.DailyBuyTicket, res.dailyBuy);
  UpdateAddRewards(res.rewards);
  UpdateRemoveItems(res.consumeItems);
  // The reported price is the count of the last item consumed, or 0 if the list is empty, where
  // back() must not be called.
  int price = res.consumeItems.empty() ? 0 : static_cast<int>(res.consumeItems.back()->count);
  Ports::analytics->ItemPurchase("Consume_BuyTreasureTicket", 1, price);
}

void GameData::Update(const wire::SoulBoxRefresh::response& res) {
  // LockIndex is not touched here, unlike in a full update, so the locked slots stay locked from
  // one refresh to the next.
  if (res.soulbox.Has()) ExploreTreasureData.SoulBox.assign(res.soulbox.begin(), res.soulbox.end());
  UpdateRemoveItems(res.consumeItems);
  for (const auto& item : res.consumeItems) {
    if (item->id == data::ERId::ITEM_GOLD) Ports::analytics->ItemUse("Consume_Gold_MealRefresh", item->count);
  }
}

void GameData::Update(const wire::SoulBoxBuy::response& res) {
  UpdateAddRewards(res.rewards);
  UpdateRemoveItems(res.consumeItems);
  TakeIfSent(ExploreTreasureData.DailyBuySoulbox, res.dailyBuy);
}

void GameData::UpdateSoulBoxLockIndex(const std::vector<int>& lockState) {
  ExploreTreasureData.LockIndex.clear();
  for (int slot = 0; slot < static_cast<int>(lockState.size()); ++slot) {
    // Only the value 1 means locked: {1, 0, 1} gives the slots 0 and 2.
    if (lockState[slot] == 1) ExploreTreasureData.LockIndex.push_back(slot);
  }
}

// The tutorial digs without the server.
void GameData::UpdateOpenExploreReceiveTicketTimeTutorial() {
  ExploreTreasureData.FreeTicketTime = core::TimeUtility::ToServerTime(core::TimeClock::Now() + std::chrono::hours(2));
}

void GameData::UpdateExploreRewardTutorial(const proto::Records<wire::Reward>& rewards) {
  ExploreTreasureData.Treasures = rewards;
  // isCanGet compares this with the clock, so a moment ahead of now is what makes the treasure
  // count as open.
  ExploreTreasureData.ExpireAt = core::TimeUtility::ToServerTime(core::TimeClock::Now() + std::chrono::hours(1));
  // 1 has none of the bits 2, 4 and 8, so this treasure is neither half price, doubled nor rare.
  ExploreTreasureData.TreasureResultLevel = 1;
  ExploreTreasureData.TotalGem = 5315;
}

}  // namespace state
