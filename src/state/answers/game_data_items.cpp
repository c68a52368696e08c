/*
 * Books what the player gains, spends and sells. Gold, gems and battle soul are balances in
 * Player, and other things lie in mItems; Balance decides between the two. Additions are turned
 * into new totals and end in UpdateItem, as does spending from a balance, so that limits and the
 * gem activities are handled in one place. Rewards are first sorted by kind in UpdateAddReward.
 * Listings have to skip entries with a count of zero, since using up an item doesn't remove its
 * entry.
 */
#include "data/tables/Item.h"
#include "proto/player.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/quests/activity_info.h"
#include "state/screen_port.h"

namespace state {

using namespace data::ERId;

namespace {

// The balance of a currency that the player's own record holds; null for what lies in the bag.
Amount* Balance(int id) {
  switch (id) {
    case ITEM_GOLD:
      return &GameData::Player.Gold;
    case ITEM_CRYSTAL:
      return &GameData::Player.Gem;
    case ITEM_BATTLE_SOUL:
      return &GameData::Player.BattleSoul;
    default:
      return nullptr;
  }
}

// Experience and rations arrive in fields of their own.
bool IsIgnored(int id) { return id == ITEM_KNIGHTS_EXP || id == ITEM_ENERGY; }

}  // namespace

void GameData::UpdateAddItem(int id, std::int64_t count) {
  // This one has no bag entry: it adds to the total of purchased gems. The sum goes through
  // Amount, so it stops at the largest int.
  if (id == ITEM_VIP_EXP) {
    Amount total(mRecordInfo->totalPurchasedGem);
    total += count;
    mRecordInfo->totalPurchasedGem = int{total};
    return;
  }
  auto item = mItems.find(id);
  // Keeps the time stamp of an item already in the bag; a new one gets 0.
  UpdateAddItem(id, count, item == mItems.end() ? 0 : item->second.TimeStamp);
}

void GameData::UpdateAddItem(int id, std::int64_t count, std::int64_t timeStamp) {
  const Amount* balance = Balance(id);
  // Balance is asked first because Item prefers a bag entry, which must not stand in for the real
  // balance of a currency.
  Amount held(balance ? *balance : ItemCount(id));
  // The sum stops at the limits of int: 2147483600 and 100 more give 2147483647.
  held += count;
  UpdateItem(id, int{held}, timeStamp);
}

void GameData::UpdateAddItems(const proto::Records<wire::Item>& items) {
  Each("items", items, [](const wire::Item& item) { UpdateAddItem(item.id, item.count, item.t); });
}

void GameData::UpdateRemoveItem(int id, std::int64_t count) {
  if (const Amount* balance = Balance(id)) {
    // Subtracts from a copy. UpdateItem must still find the old balance to notice that gems were
    // spent.
    UpdateItem(id, int{Amount(*balance) -= count});
  } else if (auto item = mItems.find(id); item != mItems.end() && !IsIgnored(id)) {
    // An item that isn't in the bag is passed over, and one that is used up stays as an entry with
    // its count.
    item->second.Count -= count;
  }
}

void GameData::UpdateRemoveItems(const proto::Records<wire::Item>& items) {
  Each("consumed items", items, [](const wire::Item& item) { UpdateRemoveItem(item.id, item.count); });
}

void GameData::UpdateRemoveItems(const proto::Records<wire::Item>& items,
                                 std::initializer_list<std::pair<int, std::string_view>> uses) {
  UpdateRemoveItems(items);
  // Reports the amounts named in the answer, for those ids that the caller gave a label.
  for (const auto& item : items) {
    for (auto [id, use] : uses) {
      if (item->id == id) Ports::analytics->ItemUse(use, static_cast<int>(item->count));
    }
  }
}

void GameData::UpdateItem(int id, const proto::Integer& count) {
  auto item = mItems.find(id);
  UpdateItem(id, count, item == mItems.end() ? 0 : item->second.TimeStamp);
}

void GameData::UpdateItem(int id, const proto::Integer& count, std::int64_t timeStamp) {
  // A field that wasn't sent is no zero: what is held stays as it is.
  if (IsIgnored(id) || !count.Has()) return;
  if (Amount* balance = Balance(id)) {
    // Must come before the new balance is stored. A fall from 100 to 80 marks both activity types;
    // a rise or an equal balance marks none.
    if (id == ITEM_CRYSTAL && count < *balance)
      for (int gemsSpent : {3, 4}) ActivityInfo.SetDirtyByType(gemsSpent, true);
    *balance = count;
  } else if (auto item = mItems.find(id); item != mItems.end()) {
    item->second.Count = count;
    item->second.TimeStamp = timeStamp;
  } else if (count > 0) {
    // A new entry needs a positive count, while an existing one may be set to zero above.
    mItems.try_emplace(id, id, count, timeStamp);
  }
}

void GameData::UpdateAddReward(const wire::Reward& reward) {
  // One reward gives one kind of thing. A hero counts if there is no id; spars count if there is
  // no hero, even beside an id; otherwise the id and count are used, so a hero sent with an id
  // adds just the item.
  if (reward.hero && !reward.id.Has()) {
    AddHero(*reward.hero);
  } else if (!reward.hero && reward.spars.Has()) {
    Each("reward spars", reward.spars, UpdateAddSpar);
  } else if (reward.id.Has()) {
    UpdateAddItem(reward.id, reward.count);
  }
}

void GameData::UpdateAddRewards(const proto::Records<wire::Reward>& rewards) {
  Each("rewards", rewards, UpdateAddReward);
}

void GameData::UpdateReward(const proto::Records<wire::Reward>& rewards) {
  Each("rewards", rewards, [](const wire::Reward& reward) {
    // Leaves out the spars, so a reward with both spars and an id adds the item here, where
    // UpdateAddReward would add the spars.
    UpdateAddReward({.id = reward.id, .count = reward.count, .hero = reward.hero});
  });
}

std::optional<ItemData> GameData::Item(int id) {
  // Returns a copy, so changes to it don't reach the bag. A currency without a bag entry still
  // gives an item, even at a balance of zero.
  if (auto item = mItems.find(id); item != mItems.end()) return item->second;
  if (const Amount* balance = Balance(id)) return ItemData(id, *balance, 0);
  return {};
}

int GameData::ItemCount(int id) {
  auto item = Item(id);
  return item ? item->Count : 0;
}

std::vector<ItemData> GameData::Items(ItemData::Category category) {
  using enum ItemData::Category;
  std::vector<ItemData> items;
  for (const auto& [id, item] : mItems) {
    // Currencies stay hidden even when the category asked for is Currency; None stands for all the
    // others.
    if (item.Count > 0 && item.Cat != Currency && (category == None || item.Cat == category)) items.push_back(item);
  }
  return items;
}

std::vector<ItemData> GameData::GetPackageExchangeItems() {
  std::vector<ItemData> items;
  for (const auto& [id, item] : mItems) {
    auto row = data::ItemCsvData::Data.find(id);
    // Items that are used up, are packages or have no table row can't be exchanged.
    if (item.Count <= 0 || item.Cat == ItemData::Category::Package || row == data::ItemCsvData::Data.end()) continue;
    int exchange = row->second.ExchangeItem;
    if (exchange == ITEM_BATTLE_SOUL || exchange == ITEM_GOLD) items.push_back(item);
  }
  return items;
}

bool GameData::HasPackageItems() {
  using enum ItemData::Category;
  for (const auto& [id, item] : mItems) {
    if (item.Count <= 0) continue;
    if (item.Cat == Consumables || item.Cat == RandomPackage || item.Cat == OptionalPackage) return true;
    // The energy bottle alone doesn't count as a package to open.
    if (item.Cat == Package && id != ITEM_ENERGY_BOTTLE) return true;
  }
  return false;
}

void GameData::Update(const wire::SellItem::response& res, int itemId, int itemCount) {
  UpdateAddRewards(res.rewards);
  if (res.energy.Has()) Player.UpdateEnergy(res);
  UpdateRemoveItem(itemId, itemCount);
}

void GameData::Update(const wire::SellItem::response& res, const std::vector<ItemData>& items) {
  UpdateAddRewards(res.rewards);
  // The count in each given item is the number sold, not necessarily all that the bag holds.
  for (const ItemData& item : items) UpdateRemoveItem(item.Id, item.Count);
}

void GameData::Update(const wire::MailReceiveAttachments::response& res, std::int64_t mailId) {
  Ports::screen->DeleteMail(mailId);
  UpdateAddRewards(res.rewards);
  Player.UpdateLevel(res.level, res.exp);
  Player.UpdateEnergy(res);
  Player.Gem += res.vipExp;
  Player.UpdateVIP(res.vip);

  std::int64_t gems = 0;
  bool hasGems = false, fromArena = false;
  for (const auto& reward : res.rewards) {
    if (reward->id == ITEM_CRYSTAL) {
      gems = reward->count;
      hasGems = true;
    }
    fromArena |= reward->id == ITEM_ARENA_COIN;
  }
  // Waits until the loop has seen all rewards, since an arena coin may come after the gems and
  // decides the label.
  if (hasGems) Ports::analytics->Reward(gems, fromArena ? "Reward_ArenaMail" : "Reward_MonthCardMail");
}

}  // namespace state
