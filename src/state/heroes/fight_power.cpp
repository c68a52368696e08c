/*
 * Turns heroes, troops, equipment and towers into power numbers by adding up entries of one
 * weights row. Levels go through bands, while stars, breaks and evolves pick or sum entries from
 * columns, and a hero's own sum is scaled by his rank before his troop is added. The hero lists
 * are then summed or ranked from these per-hero results. A hero's Master and SparSuiteId are read
 * as stored, so his UpdateAttributes() must have run first.
 */
#include "state/heroes/fight_power.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "data/tables/FightPower.h"
#include "data/tables/Heroes.h"
#include "state/game_data.h"
#include "state/heroes/attribute.h"
#include "state/heroes/skill_tree_data.h"

namespace state {
namespace {

using Column = std::vector<int>;

const data::FightPowerRecord& Weights() { return data::FightPowerCsvData::At(data::ERId::FIGHT_POWER); }

float Single(const Column& column, int index) { return static_cast<float>(column.at(index)); }

// A count past the column's end throws, while a count of 0 or less adds nothing.
void AddFirst(float& power, const Column& column, int count) {
  for (int i = 0; i < count; ++i) power += Single(column, i);
}

// Levels count by bands, each with a power for each step in it and another that stars multiply.
void AddLevels(float& power, int level, const Column& perStep, const Column& perStarredStep, int star) {
  const data::FightPowerRecord& weights = Weights();
  const Column& limits = weights.HeroLv;
  float starRatio = weights.StarRatio.at(star - 1).ToFloat();
  auto add = [&](int steps, int band) {
    float ofStep = Single(perStep, band) + Single(perStarredStep, band) * starRatio;
    power += static_cast<float>(steps) * ofStep;
  };
  // With limits 20, 40 and 60, level 30 counts 19 steps in band 0, as level 1 is free, and 10 in
  // band 1. Levels above the last limit add nothing.
  add(std::min(level, limits.at(0)) - 1, 0);
  for (std::size_t i = 0; i + 1 < limits.size() && level >= limits[i]; ++i) {
    add(std::min(level, limits[i + 1]) - limits[i], static_cast<int>(i) + 1);
  }
}

float SparPower(const SparData& spar) {
  const data::FightPowerRecord& weights = Weights();
  switch (spar.SparRarity()) {
    case 1:
      return Single(weights.GreenPower, spar.Level - 1);
    case 2:
      return Single(weights.BluePower, spar.Level - 1);
    case 3:
      return Single(weights.PurplePower, spar.Level - 1);
    case 4:
      return Single(weights.OrangePower, spar.Level - 1);
    default:
      return 0;
  }
}

// Ranks other than A, S and SS leave the power as it is.
float RankFactor(int heroId) {
  const std::string& rank = data::HeroesCsvData::Rank(heroId);
  const auto& factors = Weights().RankFactor;
  if (rank == "A") return factors.at(0).ToFloat();
  if (rank == "S") return factors.at(1).ToFloat();
  return rank == "SS" ? factors.at(2).ToFloat() : 1;
}

}  // namespace

// Each part is floored on its own, and the rank factor touches only the hero's part, not his
// troop's.
int FightPowerHelper::CalculateHeroFightPower(const HeroData& hero) {
  return CalculateHeroFightPowerWithoutCharacter(hero) + CalculateCharacterPower(hero.Character.get());
}

int FightPowerHelper::CalculateHeroFightPowerWithoutCharacter(const HeroData& hero) {
  const data::FightPowerRecord& weights = Weights();
  float power = Single(weights.HeroBasePower, hero.Star - 1);
  AddLevels(power, hero.Level, weights.HeroLvPower, weights.HeroEvolvePower, hero.Star);
  // A hero without breaks already counts the first entry, hence the + 1.
  AddFirst(power, weights.HeroRarityPower, hero.Break + 1);
  int corpsItems = static_cast<int>(hero.GetCorpsItems().size());
  // Items count at the rate of the current break alone, unlike the running sum above.
  power += static_cast<float>(corpsItems * weights.MaterialPower.at(hero.Break));
  AddFirst(power, weights.EquipmentMasterPower, hero.Master);
  for (const auto& equipment : hero.GetAllEquipments()) power += CalculateEquipmentPower(*equipment);
  for (const auto& [slot, spar] : hero.SparsData()) power += SparPower(*spar);

  float suit = hero.SparSuiteId == 0 ? 0 : Single(weights.SparSuitPower, hero.SparSuiteId - 1);
  power += suit;
  constexpr int SuitBadge = 5;  // the emblem level that strengthens the suit
  for (int i = 0; i < hero.BadgeLevel; ++i) {
    float badge = Single(weights.BadgePower, i);
    // Entry 5, reached from badge level 6, is a multiplier: a suit of 200 with an entry of 2 adds
    // 400 to the 200 already counted. Without a suit it adds 0.
    power += i == SuitBadge ? suit * badge : badge;
  }
  return FloorToInt(power * RankFactor(hero.Id));
}

int FightPowerHelper::CalculateCharacterPower(const CharacterData* troop) {
  if (!troop) return 0;
  const data::FightPowerRecord& weights = Weights();
  float power = Single(weights.CharacterBasePower, troop->Star - 1);
  AddLevels(power, troop->Level, weights.CharacterLvPower, weights.CharacterEvolvePower, troop->Star);
  AddFirst(power, weights.CharacterRarityPower, troop->Break + 1);
  if (const SkillTreeData* tree = troop->SkillTree.get()) {
    AddFirst(power, weights.CharacterSkillTreeBreakPower, tree->Stage);
    int steps = std::accumulate(tree->AttributeLevels.begin(), tree->AttributeLevels.end(), 0);
    // All attribute levels count at the rate of the current stage, which must be at least 1 for
    // the index to hold.
    power += static_cast<float>(weights.CharacterSkillTreeLvPower.at(tree->Stage - 1) * steps);
  }
  return FloorToInt(power);
}

float FightPowerHelper::CalculateEquipmentPower(const EquipmentData& equipment) {
  const data::FightPowerRecord& weights = Weights();
  const Column &limits = weights.EquipmentLv, &perStep = weights.EquipmentLvPower;
  const int level = equipment.Level;
  // The same bands as in AddLevels(), but without a part for stars.
  float power = static_cast<float>(perStep.at(0) * (std::min(level, limits.at(0)) - 1));
  for (std::size_t i = 0; i + 1 < limits.size() && level >= limits[i]; ++i) {
    power += static_cast<float>(perStep.at(i + 1) * (std::min(level, limits[i + 1]) - limits[i]));
  }
  AddFirst(power, weights.EquipmentRarityPower, equipment.Evolve + 1);
  return power;
}

// Uses a troop's weights, leaving out breaks and skill tree.
int FightPowerHelper::CalculateTowePower(int level, int star) {
  const data::FightPowerRecord& weights = Weights();
  float power = Single(weights.CharacterBasePower, star - 1);
  AddLevels(power, level, weights.CharacterLvPower, weights.CharacterEvolvePower, star);
  return FloorToInt(power);
}

namespace {

// In single precision, as all that follows: beyond 16777216 totals move in steps.
std::vector<float> PowersOf(const FightPowerHelper::Heroes& heroes) {
  std::vector<float> powers;
  for (const auto& hero : heroes)
    powers.push_back(static_cast<float>(FightPowerHelper::CalculateHeroFightPower(*hero)));
  return powers;
}

}  // namespace

int FightPowerHelper::CalculateFightPower(const Heroes& heroes) {
  std::vector<float> powers = PowersOf(heroes);
  // 0.0f keeps the sum in float; with a plain 0, accumulate would convert to int after each
  // addition.
  return FloorToInt(std::accumulate(powers.begin(), powers.end(), 0.0f));
}

int FightPowerHelper::CalculateTotalFightPower() { return CalculateFightPower(GameData::GetHeroes()); }

int FightPowerHelper::CalculateTopFiveFightPower(const Heroes& heroes) {
  std::vector<float> powers = PowersOf(heroes);
  std::ranges::sort(powers, std::greater());
  // With fewer than five heroes all of them count.
  auto end = powers.begin() + std::min<std::ptrdiff_t>(5, std::ssize(powers));
  return FloorToInt(std::accumulate(powers.begin(), end, 0.0f));
}

std::vector<int> FightPowerHelper::CalculateTopFightPower(int count) {
  const Heroes heroes = GameData::GetHeroes();
  const std::vector<float> powers = PowersOf(heroes);
  std::vector<int> order(heroes.size());
  std::iota(order.begin(), order.end(), 0);
  // Sorts positions by negated power, then by position, so equals keep the order of the list:
  // powers 500, 900, 900 give 1, 2, 0.
  std::ranges::sort(order, {}, [&](int i) { return std::pair(-powers[i], i); });
  // A negative count gives an empty list, and one that is too large gives all heroes.
  order.resize(std::clamp<std::ptrdiff_t>(count, 0, std::ssize(order)));
  for (int& place : order) place = heroes[place]->Id;
  return order;
}

}  // namespace state
