/*
 * Keeps the spars a player owns and the state of the boxes they are drawn from. mAllSpars holds
 * them by id whether worn or not, and the backpack is derived from it by leaving out what the
 * heroes wear. Server answers add, change or remove entries there, book the costs and hand on
 * quest progress. Draws also write their history and counters to mSparInfo, which the getters at
 * the end read.
 */
#include <algorithm>
#include <ranges>

#include "data/tables/Item.h"
#include "data/tables/Spar.h"
#include "data/tables/VIP.h"
#include "proto/heroes.sproto.h"
#include "state/each.h"
#include "state/game_data.h"

namespace state {

GameData::Spars GameData::SparDatasBackpack() {
  // A copy of the map, so the erasing below leaves the owned spars intact. The entries still point
  // to the same SparData objects.
  Spars spars = mAllSpars;
  for (const auto& [heroId, hero] : mHeroes) {
    for (std::int64_t worn : hero->GetSparId()) spars.erase(worn);
  }
  return spars;
}

int GameData::SparGranuleNum() { return ItemCount(data::ERId::ITEM_GRANILE); }

int GameData::SparColorFourNum() {
  return static_cast<int>(std::ranges::count_if(
      mAllSpars, [](const auto& entry) { return entry.second->SparId() == data::ERId::SPAR_COLOR_4; }));
}

void GameData::UpdateAddSpar(const wire::Spar& spar) {
  // A spar already owned keeps its object, and the new values are dropped. Changes to it go
  // through UpdateSpar instead.
  if (mAllSpars.contains(spar.id)) return;
  mAllSpars.try_emplace(spar.id, std::make_shared<SparData>(spar));
}

void GameData::UpdateRemoveSpar(std::int64_t sparId) { mAllSpars.erase(sparId); }

// None of these functions changes a hero: the screen that sent the call does so, by the hero's setters.

void GameData::Update(const wire::SparUpgrade::response& res) {
  UpdateRemoveItems(res.consumeItems);
  IfPresent("upgraded spars", res.spar, [](const wire::Spar& spar) {
    // Changed in place, so whoever shares the pointer sees the upgrade. A spar that is not owned
    // is not added.
    if (auto owned = mAllSpars.find(spar.id); owned != mAllSpars.end()) owned->second->UpdateSpar(spar);
  });
  for (std::int64_t fed : res.consumeSparIds) UpdateRemoveSpar(fed);
  UpdateQuests(res);
}

void GameData::Update(const wire::SparDecompose::response& res, const std::vector<std::int64_t>& sparIds) {
  UpdateAddRewards(res.rewards);
  for (std::int64_t id : sparIds) UpdateRemoveSpar(id);
}

void GameData::Update(const wire::SparEmbed::response& res) { UpdateQuests(res); }

void GameData::Update(const wire::SparUnload::response& res) {
  UpdateRemoveItems(res.consumeItems);
  UpdateQuests(res);
}

void GameData::Update(const wire::SparReplace::response& res) {
  UpdateRemoveItems(res.consumeItems);
  UpdateQuests(res);
}

void GameData::Update(const wire::BadgeUpgrade::response& res) {
  UpdateRemoveItems(res.consumeItems);
  UpdateQuests(res);
}

// --- The boxes that spars are drawn from ---

namespace {

void Remember(wire::SparInfo& info, const wire::Spar& spar) {
  if (!GameData::SparDatas().contains(spar.id)) return;  // it was skipped
  // Appended at the end, which keeps the history ordered from oldest to newest, as
  // GetSparHistoryRecentNum needs.
  info.sparDrawRewardRecords.Set().push_back(proto::Make<wire::SparDrawRecord>({.id = spar.id, .type = spar.type}));
}

}  // namespace

// A box may hold several spars; the history shows the first.
void GameData::Update(const wire::SparDrawOpen::response& res) {
  UpdateRemoveItems(res.consumeItems);
  // Must run before Remember, which leaves out spars that are not yet among the owned ones.
  Each("drawn spars", res.rewardSpars, UpdateAddSpar);
  if (!res.rewardSpars.empty()) Remember(*mSparInfo, *res.rewardSpars.front());
  TakeIfSent(mSparInfo->sparDrawTimeVipFree, res.sparDrawTimeVipFree);
  TakeIfSent(mSparInfo->sparDrawTimeUsingGold, res.sparDrawTimeUsingGold);
  TakeIfSent(mSparInfo->sparDrawBoxId, res.nextBoxId);
  UpdateDailyQuests(res.updatedDailyQuests);
}

void GameData::Update(const wire::SparDrawUnlock::response& res) {
  UpdateRemoveItems(res.consumeItems);
  UpdateAddRewards(res.rewards);
  for (const auto& reward : res.rewards) {
    // Unlike an opened box, an unlocked one puts each owned spar of its rewards into the history.
    for (const auto& spar : reward->spars) Remember(*mSparInfo, *spar);
  }
  TakeIfSent(mSparInfo->sparDrawBoxId, res.boxId);
}

bool GameData::isHasDrawVipFreeTime() { return SparDrawVipFreeTime() < data::VIPCsvData::SparDrawNum(Player.VIP); }
int GameData::SparDrawVipFreeTime() { return mSparInfo->sparDrawTimeVipFree; }
int GameData::SparDrawUsingGoldTime() { return mSparInfo->sparDrawTimeUsingGold; }
int GameData::SparDrawCurrentBoxIndex() { return mSparInfo->sparDrawBoxId; }
bool GameData::SparDrawBoxIsSpecail() { return mSparInfo->openSpecailType != 0; }
const proto::Records<wire::SparDrawRecord>& GameData::GetSparHistory() { return mSparInfo->sparDrawRewardRecords; }

std::vector<std::shared_ptr<wire::SparDrawRecord>> GameData::GetSparHistoryRecentNum(int num) {
  // Newest first: from records 1, 2, 3 a num of 2 gives 3, 2. A larger num returns the whole
  // history, a negative one nothing.
  auto newest = GetSparHistory() | std::views::reverse | std::views::take(std::max(num, 0));
  return {newest.begin(), newest.end()};
}

}  // namespace state
