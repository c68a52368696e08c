#include "localserver/player/holdings.h"

#include <numeric>

#include "data/tables/Buy.h"
#include "data/tables/DropGroup.h"
#include "data/tables/Exp.h"
#include "data/tables/Feature.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/VIP.h"
#include "localserver/world/clock.h"
#include "state/data_helper.h"
#include "state/player_data.h"

namespace localserver {

namespace {

constexpr int64_t EnergyOfLevelUp = 20;
constexpr int64_t MostOfItem = 2'000'000'000;  // clients count in 32 bits
constexpr int64_t MostSpars = 600;             // each is a record of the login's answer, which must fit one frame

// The balance of an item that has a field of its own.
template <class AnyPlayer>
auto Balance(AnyPlayer& player, int64_t item) -> decltype(&player.gold) {
  switch (item) {
    case ITEM_GOLD:
      return &player.gold;
    case ITEM_CRYSTAL:
      return &player.gem;
    case ITEM_BATTLE_SOUL:
      return &player.battleSoul;
    case ITEM_ENERGY:
      return &player.energy;
    case ITEM_KNIGHTS_EXP:
      return &player.exp;
    case ITEM_VIP_EXP:
      return &player.recordInfo->totalPurchasedGem;
    default:
      return nullptr;
  }
}

void RaiseLevels(Player& player) {
  while (player.level < std::ssize(ExpCsvData::Data) && player.exp >= ExpCsvData::TeamEXP(int(player.level) - 1)) {
    player.exp -= ExpCsvData::TeamEXP(int(player.level) - 1);
    player.level += 1;
    player.energy += EnergyOfLevelUp;
  }
  // At the last level the bar stays full, and does not count on beyond its end.
  if (player.level == std::ssize(ExpCsvData::Data)) player.exp = ExpCsvData::Data.back().TeamEXP;
  while (player.vip + 1 < std::ssize(VIPCsvData::Data) &&
         Held(player, ITEM_VIP_EXP) >= VIPCsvData::Recharge(int(player.vip) + 1))
    player.vip += 1;
}

int64_t RoomFor(const Player& player, int64_t item) {
  const int64_t room = IsSpar(item) ? MostSpars - std::ssize(player.sparInfo->spars) : MostOfItem - Held(player, item);
  return std::max<int64_t>(0, room);
}

Records<Spar> AddSpars(SparInfo& bag, Amount amount) {
  Records<Spar> stones;
  for (int64_t i = 0; i < amount.count; ++i)
    stones.push_back(Make<Spar>({.id = bag.maxId += 1, .type = amount.item, .exp = 0, .level = 1}));
  AppendAll(bag.spars, stones);
  return stones;
}

}  // namespace

Amounts Summed(const Amounts& amounts) {
  Amounts sums;
  for (const Amount& amount : amounts) {
    if (amount.item == None || amount.count <= 0) continue;
    if (const auto sum = std::ranges::find(sums, amount.item, &Amount::item); sum != sums.end())
      sum->count += amount.count;
    else
      sums.push_back(amount);
  }
  return sums;
}

Amounts AmountsOf(const std::vector<int>& items, const std::vector<int>& counts) {
  Amounts amounts;
  for (size_t i = 0; i < items.size(); ++i) amounts.push_back({items[i], counts.at(i)});
  return amounts;
}

Records<Item> AsItems(const Amounts& amounts) {
  Records<Item> items;
  for (const auto& [item, count] : Summed(amounts)) items.push_back(Make<Item>({.id = item, .count = count}));
  return items;
}

int64_t Held(const Player& player, int64_t item) {
  if (const proto::Integer* balance = Balance(player, item)) return *balance;
  const auto held = player.items.Find(item);
  return held ? +held->count : 0;
}

// An item that is used up keeps its entry, as it does in the client.
void Take(Player& player, Amount amount) {
  Allow(Held(player, amount.item) >= amount.count, LOC_REFUSED_TOO_LITTLE);
  proto::Integer* balance = Balance(player, amount.item);
  (balance ? *balance : player.items.Find(amount.item)->count) -= amount.count;
}

bool HasRoom(const Player& player, Amount goods) { return goods.count <= RoomFor(player, goods.item); }

void CheckRoom(const Player& player, Amount goods) {
  Allow(HasRoom(player, goods), IsSpar(goods.item) ? LOC_REFUSED_GLASS_FULL : LOC_REFUSED_TOO_MUCH);
}

std::shared_ptr<Reward> Add(Player& player, Amount amount) {
  amount.count = std::min(amount.count, RoomFor(player, amount.item));
  const auto reward = Make<Reward>({.id = amount.item, .count = amount.count});
  if (IsSpar(amount.item)) {
    reward->spars = AddSpars(*player.sparInfo, amount);
    return reward;
  }
  proto::Integer* balance = Balance(player, amount.item);
  if (!balance && !player.items.Find(amount.item)) player.items.push_back(Make<Item>({.id = amount.item}));
  (balance ? *balance : player.items.Find(amount.item)->count) += amount.count;
  RaiseLevels(player);
  return reward;
}

bool IsSpar(int64_t item) { return Row<ItemCsvData>(item).SparItemId != None; }

void Regrow(proto::Integer& count, proto::Integer& since, int64_t full, int64_t interval) {
  const int64_t grown = std::max<int64_t>(0, (Now() - since) / interval);
  if (count < full) {
    count = std::min(full, count + grown);
    since += grown * interval;
  }
  if (count >= full) since = Now();
}

void RegrowEnergy(Player& player) {
  const int64_t full = ExpCsvData::MaxStamina(int(player.level) - 1);
  Regrow(player.energy, player.energyRegenFrom, full, state::PlayerData::SecondsPerEnergy);
}

Hero& HeroOf(const Player& player, int64_t id) { return Need(player.heroes, id, "You don't have this hero."); }

Amount SummonPrice(int64_t hero) {
  const HeroesRecord& row = Row<HeroesCsvData>(hero);
  const HeroEvolveRecord& steps = HeroEvolveCsvData::At(row.EvolveId);
  return {steps.ItemCost1, std::accumulate(steps.ItemNum1.begin(), steps.ItemNum1.begin() + row.DefaultStar, 0)};
}

int64_t HeroLevelCap(const Player& player) { return ExpCsvData::MaxHeroLv(int(player.level) - 1); }

int64_t UnlockLevel(int feature) { return FeatureCsvData::Param(feature); }

Amount Draw(World& world, int dropGroup) {
  const DropGroupRecord& row = DropGroupCsvData::At(dropGroup);
  const size_t place = DrawByWeight(world, row.ItemDropWeight);
  return {row.ItemID.at(place), Roll(world, row.ItemMinCount.at(place), row.ItemMaxCount.at(place))};
}

Purchase FindPurchase(int row, int64_t times) {
  const BuyRecord& buy = BuyCsvData::At(row);
  const size_t tier = state::DataHelper::PriceTier(row, int(times));
  return {{buy.BuyCurrency.at(tier), buy.BuyPrice.at(tier)}, {buy.GetItem.at(tier), buy.GetCount.at(tier)}};
}

}  // namespace localserver
