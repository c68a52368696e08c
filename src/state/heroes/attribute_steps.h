// Steps that heroes, troops and bosses share when their attributes are added up. Their order is part of a result:
// percentages count what stands there already, and each single-precision step rounds by itself.
#pragma once
#include <array>
#include <string_view>
#include <vector>

#include "data/tables/Badge.h"
#include "data/tables/PassiveSkill.h"
#include "state/heroes/attribute.h"

namespace state {

class CharacterData;
class HeroData;

// The steps of a hero.
AttributeTotals BaseOf(const HeroData& hero);  // from his main stats
AttributeGains EquipmentMasterGains(const HeroData& hero);
AttributeGains CorpsBreakGains(const HeroData& hero);

// The steps of a troop.
AttributeGains CorpsBreakGains(const CharacterData& troop);
// A piece of kit that the troop's hero has fitted towards the next break. What earlier ones gave is part of the breaks.
struct FittedCorpsItem {
  int place;  // 1 to 5
  AttributeType type;
  int amount;
};
std::vector<FittedCorpsItem> FittedCorpsItems(const HeroData& hero);
AttributeGains SkillTreeGains(const CharacterData& troop);

// Sets the base attributes of a troop or boss for its level and star. Level 1 has the row's own values.
template <class Row>
void SetGrown(AttributeTotals& totals, const Row& row, int level, int star) {
  CheckLevel(level);
  CheckLevel(star);
  auto set = [&](AttributeType type, int base, const core::Decimal& potential,
                 const std::vector<core::Decimal>& factors) {
    float growth = static_cast<float>(level - 1) * potential.ToFloat();
    growth = growth * factors.at(star - 1).ToFloat();
    totals.Set(type, core::Decimal::FromFloat(static_cast<float>(base) + growth));
  };
  set(AttributeType::HP, row.Hitpoints, row.HpPotential, row.HpPotentialFactor);
  set(AttributeType::Damage, row.Damage, row.DamagePotential, row.DamagePotentialFactor);
  set(AttributeType::Armor, row.Armor, row.ArmorPotential, row.ArmorPotentialFactor);
  set(AttributeType::MagicDef, row.MagicDef, row.MagicDefPotential, row.MagicDefPotentialFactor);
}

// The five gains of a row of Badge or SparSuit.
template <class Row>
void AddScaled(AttributeTotals& totals, const Row& row, const core::Decimal& factor) {
  totals.Add(AttributeType::HP, row.Hitpoints * factor);
  totals.Add(AttributeType::Damage, row.Damage * factor);
  totals.Add(AttributeType::Armor, row.Armor * factor);
  totals.Add(AttributeType::Magic, row.Magic * factor);
  totals.Add(AttributeType::MagicDef, row.MagicDef * factor);
}

// The factor on the bonuses of spars and emblems, 1 for full. Not exactly SparFactor / 100: 120 gives
// 1.1999969482421875.
core::Decimal SparFactorOf(const HeroData& hero);

// The emblem levels that a hero has reached.
std::vector<const data::BadgeRecord*> BadgesOf(const HeroData& hero);

// One of the two attributes that a passive skill raises.
struct PassiveBonus {
  AttributeType type;
  std::string_view buffer;  // "Constant" or "Percentage"
  int amount;
  int max;  // of what a percentage gives; 0: no limit

  core::Decimal Gain(const AttributeTotals& totals) const;
};
std::array<PassiveBonus, 2> BonusesOf(const data::PassiveSkillRecord& skill);

// A hero's passive skills raise both his own attributes and his troop's.
void AddPassiveSkills(AttributeTotals& totals, const HeroData& hero);

}  // namespace state
