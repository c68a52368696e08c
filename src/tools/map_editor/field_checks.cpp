/*
 * Turns typed text into numbers, and refuses a wrong one by throwing the caller's complaint. The
 * checks end in Require, so the first failed condition leaves the function and later code can rely
 * on what came before. Integer does the parsing for the whole-number fields, and the functions
 * after it add the range that the level, star or break tables allow. The helpers outside checks
 * derive values from a level and throw no complaint of their own.
 */
#include "tools/map_editor/field_checks.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "data/tables/Characters.h"
#include "data/tables/CorpsBreak.h"
#include "data/tables/Exp.h"
#include "engine/base/strings.h"
#include "state/heroes/equipment_data.h"

namespace tools {

using state::EquipmentData;

void checks::Require(bool holds, const std::string& complaint) {
  if (!holds) throw std::runtime_error(complaint);
}

// The number of rows in the Exp table serves as the highest level: 120 rows would allow levels 1
// to 120.
int checks::MaxLevel() { return static_cast<int>(data::ExpCsvData::Data.size()); }

int checks::Integer(std::string_view text, const std::string& complaint) {
  const std::optional<int> number = engine::ParseNumber<int>(text);
  Require(number.has_value(), complaint);
  // Require has thrown if the text did not parse, so the optional holds a value here.
  return *number;
}

int checks::Percent(std::string_view factor, const std::string& complaint) {
  const std::optional<float> number = engine::ParseNumber<float>(factor);
  // The bound keeps the product below 1e9, which fits an int; a larger float could not be
  // converted. NaN fails the comparison too and gets the same complaint.
  Require(number && std::abs(*number) < 1e7f, complaint);
  return static_cast<int>(std::nearbyint(*number * 100));
}

int checks::Level(std::string_view text, std::string_view whose) {
  const int level = Integer(text, fmt::format("{} Level is Invaild", whose));
  Require(level >= 1 && level <= MaxLevel(), fmt::format("{} Level must be between 1 to {}", whose, MaxLevel()));
  return level;
}

int checks::HeroStar(std::string_view text, std::string_view remark) {
  const int star = Integer(text, "hero star number is invaild");
  Require(star >= 1 && star <= MaxStar, fmt::format("hero star value is invaild: {}{}", star, remark));
  return star;
}

int checks::HeroBreak(std::string_view text, int level, std::string_view tooHigh) {
  const int breakCount = Integer(text, "hero break number is invaild");
  Require(breakCount <= GetMaxBreakCount(level), fmt::format("{}{}", tooHigh, GetMaxBreakCount(level)));
  return breakCount;
}

void checks::CharacterExists(int kind) {
  Require(data::CharactersCsvData::Data.contains(kind), fmt::format("Can not Find Character Type {}", kind));
}

void checks::HeroCanLead(int kind) {
  Require(kind < 10, "Hero only accept character rid < 10, not include wide monster and boss");
}

void checks::Equipment(TroopRecord& troop, std::string_view levelText, std::string_view evolveText) {
  const int level = Integer(levelText, "equipment level is invaild");
  Require(level <= troop.HeroLevel, "equipment level can not be larger than hero's level");
  Require(level >= 1, "equipment level can not be less than zero");

  const int evolve = Integer(evolveText, "equipment evolve is invaild");
  const int highest = EquipmentData::GetMaxEvolveLevel();
  Require(evolve <= highest, fmt::format("equipment evolve can not be larger than {}", highest));
  if (evolve >= 1) {
    // Evolve 0 has no level to reach, so the lookup starts at 1.
    const int needed = EquipmentData::GetEvolveRequireLevel(evolve);
    Require(level >= needed, fmt::format("equipment level does not reach the evolve level {}", needed));
  }
  // The gear is written only after the last check, so a complaint leaves the troop's pieces as
  // they were.
  Equip(troop, level, evolve);
}

void checks::CheckEquipmentLevelValidation(int equipmentLevel, int equipmentEvolve, int heroLevel) {
  const std::string all = fmt::format("hero level: {}, equipment level: {}, equipment evolve: {}", heroLevel,
                                      equipmentLevel, equipmentEvolve);
  Require(std::min({equipmentLevel, equipmentEvolve, heroLevel}) >= 0, "Has negative number " + all);
  Require(equipmentLevel <= heroLevel, "Maximum equipment level equals hero level, " + all);

  const int highest = EquipmentData::GetMaxEvolveLevel();
  Require(equipmentEvolve <= highest, fmt::format("Maximum equipment evolve equals to {}", highest));
  const int low = EquipmentData::GetEvolveRequireLevel(equipmentEvolve);
  // The level may run from this evolve's requirement up to the next one's, both included. If
  // evolve 1 needs 10 and evolve 2 needs 20, evolve 1 accepts 10 to 20. The min keeps the lookup
  // from going past the highest evolve.
  const int high = EquipmentData::GetEvolveRequireLevel(std::min(equipmentEvolve + 1, highest));
  Require(equipmentLevel >= low && equipmentLevel <= high,
          fmt::format("Equipment level should be in range from {} to {} when equipment evolve is {}", low, high,
                      equipmentEvolve));
}

int GetMaxBreakCount(int level) {
  const auto& needed = data::CorpsBreakCsvData::At(1).HeroLevel1;
  // The list must rise for the index to count the breaks within reach. With needs of 1, 10 and 20,
  // level 12 stops at 20 and gives 2.
  const auto tooHigh = std::ranges::find_if(needed, [&](int other) { return other > level; });
  return tooHigh == needed.end() ? 0 : static_cast<int>(tooHigh - needed.begin());
}

int CountFor(int housingSpace, int kind) {
  const int each = data::CharactersCsvData::HousingSpace(kind);
  // Whole soldiers only: a space of 10 holds 3 of a kind that takes 3. The test also prevents a
  // division by zero.
  return each > 0 ? housingSpace / each : 0;
}

void Equip(TroopRecord& troop, int level, int evolve) {
  troop.HeroArmorLevel = troop.HeroHelmetLevel = troop.HeroWeaponLevel = troop.HeroBootsLevel = level;
  troop.HeroArmorEvolve = troop.HeroHelmetEvolve = troop.HeroWeaponEvolve = troop.HeroBootsEvolve = evolve;
}

void PrefillForLevel(int level, std::string& equipmentLevel, std::string& equipmentEvolve, std::string& breakCount) {
  equipmentLevel = std::to_string(level);
  equipmentEvolve = std::to_string(EquipmentData::GetUsualEvolve(level));
  if (level > 0) breakCount = std::to_string(GetMaxBreakCount(level));
}

bool TakeChange(std::string_view text, int& last) {
  // Text that does not parse falls back to `last`, so a half-typed field counts as no change and
  // keeps the stored number. With `last` at 10, "12" stores 12 and gives true; the same text again
  // gives false.
  const int number = engine::ParseNumber<int>(text).value_or(last);
  return std::exchange(last, number) != number;
}

}  // namespace tools
