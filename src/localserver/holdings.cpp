/*
 * Keeps a player's accounts: currencies, bag, experience, energy and heroes, along with the
 * strength, chances and prices worked out from the tables. Held, Spend and Gain treat every item
 * alike and leave it to Balance to say whether it lives in a field of the player or in the bag.
 * Gain also turns experience items into levels, and GainHero goes through it when the hero is
 * already there. Apart from the clock and the random numbers, all state is in the player passed
 * in. Spend can refuse, so callers should run it before making changes of their own.
 */
#include "localserver/holdings.h"

#include <numeric>

#include "data/tables/Buy.h"
#include "data/tables/Characters.h"
#include "data/tables/DropGroup.h"
#include "data/tables/Exp.h"
#include "data/tables/FightPower.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/VIP.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"

namespace localserver {

using engine::Time;
using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

static constexpr std::int64_t Day = 86400;
// At this pace a whole day brings 86400 / 360 = 240 energy.
static constexpr std::int64_t EnergyInterval = 360;  // seconds
static constexpr std::int64_t EnergyOfLevelUp = 20;

std::int64_t Now() { return (Time::DeviceTicks() - Time::UnixEpochTicks) / Time::TicksPerSecond; }
// The zone is added before dividing, so that the day turns at local midnight: two hours east of
// UTC, 23:00 UTC is 82800 + 7200 = 90000 seconds and already belongs to day 1.
std::int64_t Today() { return (Now() + Time::DeviceZone(Time::DeviceTicks())) / Day; }
// The zone comes off again to get back to UTC: two hours east, day 0 ends at 86400 - 7200 = 79200.
std::int64_t Midnight() { return (Today() + 1) * Day - Time::DeviceZone(Time::DeviceTicks()); }

// The balance of an item that has a field of its own.
template <class AnyPlayer>
static auto Balance(AnyPlayer& player, std::int64_t item) -> decltype(&player.gold) {
  // The pointer is const when the player is, so one switch serves both reading and writing.
  switch (item) {
    case ITEM_GOLD:
      return &player.gold;
    case ITEM_CRYSTAL:
      return &player.gem;
    case ITEM_BATTLE_SOUL:
      return &player.battleSoul;
    case ITEM_ENERGY:
      return &player.energy;
    default:
      // Null sends the caller to the bag. Experience items end up here too, so Gain has to pick
      // them out beforehand.
      return nullptr;
  }
}

std::int64_t Held(const Player& player, std::int64_t item) {
  if (const proto::Integer* balance = Balance(player, item)) return *balance;
  const auto held = player.items.Find(item);
  return held ? +held->count : 0;
}

proto::Records<Item> Spend(Player& player, const std::vector<Amount>& amounts) {
  // Entries for the same item are added up before the check: 60 and 60 gold against 100 held are
  // refused, though each alone would pass.
  std::map<std::int64_t, std::int64_t> sums;
  for (const auto& [item, count] : amounts)
    if (item != 0 && count > 0) sums[item] += count;
  // Every item is checked before the first is taken; merging this with the loop below would leave
  // a refused call half paid.
  for (const auto& [item, count] : sums) Allow(Held(player, item) >= count, "You don't have enough of that.");
  proto::Records<Item> spent;
  for (const auto& [item, count] : sums) {
    if (proto::Integer* balance = Balance(player, item)) {
      *balance -= count;
    } else {
      // The check above found a positive count, so the record exists.
      const auto held = player.items.Find(item);
      held->count -= count;
      // Used up items leave the bag, so that it holds no records with a count of 0.
      if (held->count == 0) std::erase(player.items, held);
    }
    spent.push_back(proto::Make<Item>({.id = item, .count = count}));
  }
  return spent;
}

static void GainExperience(Player& player, std::int64_t experience) {
  player.exp += experience;
  // Experience is used up level by level and the rest is kept. If the first levels cost 100 and
  // 150, a gain of 270 at level 1 leads to level 3 with 20 over. At the last row of the table the
  // level stays and experience piles up.
  while (player.level < std::ssize(ExpCsvData::Data) && player.exp >= ExpCsvData::TeamEXP(int(player.level) - 1)) {
    player.exp -= ExpCsvData::TeamEXP(int(player.level) - 1);
    player.level += 1;
    // This may lift energy above full; Regenerate doesn't cut it back.
    player.energy += EnergyOfLevelUp;
  }
}

static void GainVipExperience(Player& player, std::int64_t experience) {
  proto::Integer& bought = player.recordInfo->totalPurchasedGem;
  bought += experience;
  // Unlike player levels, these thresholds are compared with a running total that isn't used up:
  // with 100 and 300 in the table, a total of 350 takes a player from 0 to 2.
  while (player.vip + 1 < std::ssize(VIPCsvData::Data) && bought >= VIPCsvData::Recharge(int(player.vip) + 1))
    player.vip += 1;
}

proto::Records<Reward> Gain(Player& player, const std::vector<Amount>& amounts) {
  proto::Records<Reward> rewards;
  for (const auto& [item, count] : amounts) {
    // Blank amounts leave no reward, so the result can be shorter than the request, or empty.
    if (item == 0 || count <= 0) continue;
    if (item == ITEM_KNIGHTS_EXP)
      GainExperience(player, count);
    else if (item == ITEM_VIP_EXP)
      GainVipExperience(player, count);
    else if (proto::Integer* balance = Balance(player, item))
      *balance += count;
    else if (const auto held = player.items.Find(item))
      held->count += count;
    else
      player.items.push_back(proto::Make<Item>({.id = item, .count = count}));
    rewards.push_back(proto::Make<Reward>({.id = item, .count = count}));
  }
  return rewards;
}

std::shared_ptr<Hero> NewHero(std::int64_t id) {
  const HeroesRecord& row = HeroesCsvData::Data.at(int(id));
  // At least one star, since the power tables are read at star - 1.
  auto hero = proto::Make<Hero>({.id = id, .lv = 1, .evl = std::max(row.DefaultStar, 1), .brk = 0, .exp = 0});
  for (const int piece : {row.EqpArmor, row.EqpBoots, row.EqpHelmet, row.EqpWeapon})
    hero->equips.push_back(proto::Make<Equipment>({.id = piece, .lv = 1, .evl = 0}));
  return hero;
}

Amount SummonPrice(std::int64_t hero) {
  const HeroesRecord& row = HeroesCsvData::Data.at(int(hero));
  const HeroEvolveRecord& steps = HeroEvolveCsvData::Data.at(row.EvolveId);
  // Adds up the steps to the hero's starting stars: with steps of 10, 20 and 50 and two stars, the
  // price is 30.
  return {steps.ItemCost1, std::accumulate(steps.ItemNum1.begin(), steps.ItemNum1.begin() + row.DefaultStar, 0)};
}

std::shared_ptr<Reward> GainHero(Player& player, std::int64_t id) {
  const auto hero = NewHero(id);
  if (!player.heroes.Find(id)) {
    player.heroes.push_back(hero);
    return proto::Make<Reward>({.hero = hero});
  }
  // Relies on a price above 0, because Gain skips blank amounts and front() needs an entry.
  const auto reward = Gain(player, {SummonPrice(id)}).front();
  // The fresh hero is only there for the client to show; the one the player has keeps his levels.
  reward->hero = hero;
  return reward;
}

std::int64_t HeroLevelCap(const Player& player) { return ExpCsvData::MaxHeroLv(int(player.level) - 1); }

void GainHeroExperience(const Player& player, Hero& hero, std::int64_t experience) {
  const auto next = [&] { return ExpCsvData::HeroEXP(int(hero.lv) - 1); };
  hero.exp += experience;
  // Each pass pays for the current level before raising it, so next() changes with every round.
  for (; hero.exp >= next() && hero.lv < HeroLevelCap(player); hero.lv += 1) hero.exp -= next();
  // At the cap the surplus is cut to one full level: 400 left over where 200 are needed becomes
  // 200. Once the cap rises, the next gain lifts the hero at once.
  hero.exp = std::min<std::int64_t>(hero.exp, next());
}

void Regenerate(Player& player) {
  const std::int64_t full = player.level + 60, now = Now();
  // A clock that was set back counts as no time passed.
  const std::int64_t grown = std::max<std::int64_t>(0, (now - player.energyRegenFrom) / EnergyInterval);
  if (player.energy < full) {
    player.energy = std::min(full, player.energy + grown);
    // Moves on by whole intervals only, so the remainder isn't lost: after 1000 seconds, 2 energy
    // are added and 280 seconds go on counting.
    player.energyRegenFrom += grown * EnergyInterval;
  }
  // Time spent at full energy earns nothing later.
  if (player.energy >= full) player.energyRegenFrom = now;
}

// The sum over the levels above the first, each worth what its band says.
static double PowerOfLevels(std::int64_t level, const std::vector<int>& bands, const std::vector<int>& power) {
  // With bands ending at 10 and 20 that are worth 5 and 8, level 15 gives (10 - 1) * 5 + (15 - 10)
  // * 8 = 85. Levels past the last band add nothing.
  double sum = 0;
  std::int64_t from = 1;
  for (std::size_t band = 0; band < bands.size(); from = bands[band++])
    sum += double(std::max<std::int64_t>(0, std::min<std::int64_t>(level, bands[band]) - from)) * power[band];
  return sum;
}

static int SumTo(const std::vector<int>& values, std::int64_t count) {
  // Counts below zero or past the end are clamped, so callers may pass a plain rank + 1.
  return std::accumulate(values.begin(), values.begin() + std::clamp<std::int64_t>(count, 0, std::ssize(values)), 0);
}

// As the client counts it, without river glass and crests.
std::int64_t FightPower(const Hero& hero, const proto::Records<SkillTree>& trees) {
  const FightPowerRecord& weights = FightPowerCsvData::Data.at(1);
  const HeroesRecord& row = HeroesCsvData::Data.at(int(hero.id));
  const std::size_t star = std::size_t(std::max<std::int64_t>(hero.evl, 1) - 1);
  const double ratio = weights.StarRatio.at(star).ToDouble();
  const auto levels = [&](const auto& plain, const auto& starred) {
    return PowerOfLevels(hero.lv, weights.HeroLv, plain) + ratio * PowerOfLevels(hero.lv, weights.HeroLv, starred);
  };

  double own = weights.HeroBasePower.at(star) + levels(weights.HeroLvPower, weights.HeroEvolvePower);
  own += SumTo(weights.HeroRarityPower, hero.brk + 1) +
         double(hero.items.size()) * weights.MaterialPower.at(std::size_t(+hero.brk));
  // Falls to the lowest rank among the pieces, so one piece left behind holds back the bonus for
  // the set. 99 is only a start for the minimum.
  std::int64_t master = hero.equips.empty() ? 0 : 99;
  for (const auto& piece : hero.equips) {
    own += PowerOfLevels(piece->lv, weights.EquipmentLv, weights.EquipmentLvPower) +
           SumTo(weights.EquipmentRarityPower, piece->evl + 1);
    master = std::min<std::int64_t>(master, piece->evl);
  }
  own += SumTo(weights.EquipmentMasterPower, master + 1);
  // A and S are both one letter long, so A is given place 0 by name; the length then puts S at 1
  // and SS at 2.
  own *= weights.RankFactor.at(row.Rank == "A" ? 0 : row.Rank.size()).ToDouble();  // A, S, SS

  double troop = weights.CharacterBasePower.at(star) + levels(weights.CharacterLvPower, weights.CharacterEvolvePower);
  troop += SumTo(weights.CharacterRarityPower, hero.brk + 1);
  const int army = CharactersCsvData::Data.at(row.CharacterType).ArmyType;
  for (const auto& tree : trees) {
    // Only the tree of the hero's own army counts.
    if (tree->armyType != army || tree->stage < 1) continue;
    troop += SumTo(weights.CharacterSkillTreeBreakPower, tree->stage);
    for (const std::int64_t level : tree->attributeLevels)
      troop += double(level) * weights.CharacterSkillTreeLvPower.at(std::size_t(tree->stage - 1));
  }
  // Each half is rounded down by itself: 10.6 and 5.6 make 15, not 16.
  return std::int64_t(own) + std::int64_t(troop);
}

std::int64_t FightPower(const Player& player) {
  std::int64_t sum = 0;
  for (const auto& hero : player.heroes) sum += FightPower(*hero, player.skillTree);
  return sum;
}

std::size_t DrawByWeight(const std::vector<int>& weights) {
  int drawn = engine::Random::Int(0, std::accumulate(weights.begin(), weights.end(), 0));
  // Weights are taken off the number until it drops below zero: 5 against 3, 4, 3 leaves 2, then
  // -2, and stops at place 1. The last place takes whatever remains, and an empty list gives 0.
  std::size_t place = 0;
  while (place + 1 < weights.size() && (drawn -= weights[place]) >= 0) ++place;
  return place;
}

Amount Draw(int dropGroup) {
  const DropGroupRecord& row = DropGroupCsvData::Data.at(dropGroup);
  const std::size_t place = DrawByWeight(row.ItemDropWeight);
  return {row.ItemID.at(place), engine::Random::IntBetween(row.ItemMinCount.at(place), row.ItemMaxCount.at(place))};
}

Purchase FindPurchase(int row, std::int64_t times) {
  const BuyRecord& buy = BuyCsvData::Data.at(row);
  // Each tier holds up to its BuyNumTo: with 1, 3 and 10, the second purchase falls into the
  // middle tier. Beyond the last bound the last tier goes on applying.
  std::size_t tier = 0;
  while (tier + 1 < buy.BuyNumTo.size() && times > buy.BuyNumTo[tier]) ++tier;
  return {{buy.BuyCurrency.at(tier), buy.BuyPrice.at(tier)}, {buy.GetItem.at(tier), buy.GetCount.at(tier)}};
}

}  // namespace localserver
