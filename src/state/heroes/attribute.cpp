/*
 * Translates attribute names to and from their type, rounds and checks numbers, and keeps the
 * running totals. A total has to be Set() before Add() has any effect on it.
 */
#include "state/heroes/attribute.h"

#include <algorithm>
#include <cmath>

#include "state/each.h"

namespace state {

namespace {

// Must keep the order of AttributeType, because parsing casts the place in this list to the type.
constexpr std::array<std::string_view, static_cast<int>(AttributeType::Count)> Names = {
    "None",    "Command",  "Strength",         "Intelligence",     "HP",          "Armor",     "Damage",
    "Magic",   "MagicDef", "ArmorPenetration", "MagicPenetration", "CriticalHit", "MoveSpeed", "CriticalDamage",
    "InitMana"};

// Ignores letter case. Attribute names consist of ASCII letters only.
bool IsSameName(std::string_view a, std::string_view b) {
  // Setting bit 0x20 makes a capital small: 'H' (0x48) becomes 'h' (0x68).
  return std::ranges::equal(a, b, [](char x, char y) { return (x | 0x20) == (y | 0x20); });
}

}  // namespace

AttributeType ParseAttributeType(std::string_view name) {
  auto found = std::ranges::find_if(Names, [=](std::string_view other) { return IsSameName(name, other); });
  return found == Names.end() ? AttributeType::None : AttributeType(found - Names.begin());
}

std::string_view NameOf(AttributeType type) { return Names.at(static_cast<int>(type)); }

// The way through 64 bits keeps floats beyond the range of int defined: 3e9 wraps to -1294967296.
// Negative values go down too, -0.5 to -1.
int FloorToInt(float value) { return static_cast<int>(static_cast<std::int64_t>(std::floor(value))); }

int CheckLevel(std::int64_t level) { return CheckRange("level", level, 0, 10'000); }

// A count of 0 or less gives 0.
int SumOfFirst(const std::vector<int>& gains, int count) {
  int sum = 0;
  for (int i = 0; i < count; ++i) sum += gains.at(i);
  return sum;
}

void AttributeTotals::Set(AttributeType type, const core::Decimal& value) {
  mValues[static_cast<int>(type)] = value;
  mHas[static_cast<int>(type)] = true;
}

void AttributeTotals::Add(AttributeType type, const core::Decimal& value) {
  if (Has(type)) mValues[static_cast<int>(type)] += value;
}

}  // namespace state
