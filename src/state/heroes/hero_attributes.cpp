/*
 * Computes a hero's final attributes from his table rows, gear and skills.
 * HeroData::UpdateAttributes() first settles the derived fields, then collects one
 * AttributeTotals: the base from command, strength and intelligence, then equipment, master,
 * breaks, spars, badges and passive skills. At last it writes the sums back to the hero. The
 * helpers read the hero's fields rather than compute them, so they give current results only after
 * those fields are set. Passive skills come last because their percentages are taken from the
 * totals so far.
 */
#include <algorithm>

#include "core/fint.h"
#include "data/tables/CorpsBreakHeroAttribute.h"
#include "data/tables/EquipmentMaster.h"
#include "data/tables/HeroBadge.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Spar.h"
#include "data/tables/SparSuit.h"
#include "state/data_helper.h"
#include "state/heroes/attribute_steps.h"
#include "state/heroes/hero_data.h"

namespace state {

using enum AttributeType;

constexpr core::Decimal OnePerCent(1, 2, false);

// Turns a percentage into a factor, 150 into 1.5; 100 gives an exact 1 without a division.
core::Decimal SparFactorOf(const HeroData& hero) {
  return hero.SparFactor == 100 ? core::Decimal(1) : (core::FInt(hero.SparFactor) / 100).ToDecimal();
}

std::vector<const data::BadgeRecord*> BadgesOf(const HeroData& hero) {
  std::vector<const data::BadgeRecord*> badges;
  int heroBadge = data::HeroesCsvData::HeroBadge(hero.Id);
  if (heroBadge < 1) return badges;
  for (int i = 0; i < hero.BadgeLevel; ++i) {
    int badge = data::HeroBadgeCsvData::AddBadgeAttributeFromArray(heroBadge, i);
    // A level whose badge id is below 1 gives nothing and is left out. The pointers refer to rows
    // that the badge table keeps owning.
    if (badge >= 1) badges.push_back(&data::BadgeCsvData::At(badge));
  }
  return badges;
}

// A constant is not capped, and an unknown kind gives 0. For an amount of 10 percent and a total
// of 500 the gain is 50, or 30 if max is 30; a max below 1 means no cap.
core::Decimal PassiveBonus::Gain(const AttributeTotals& totals) const {
  if (buffer == "Constant") return amount;
  if (buffer != "Percentage") return 0;
  core::Decimal gain = amount * OnePerCent * totals[type];
  return max >= 1 && gain > max ? core::Decimal(max) : gain;
}

std::array<PassiveBonus, 2> BonusesOf(const data::PassiveSkillRecord& skill) {
  return {
      {{ParseAttributeType(skill.Attribute1Type), skill.Attribute1BuffType, skill.Attribute1Num, skill.Attirbute1Max},
       {ParseAttributeType(skill.Attribute2Type), skill.Attribute2BuffType, skill.Attribute2Num, skill.Attirbute2Max}}};
}

void AddPassiveSkills(AttributeTotals& totals, const HeroData& hero) {
  for (int id : hero.GetPassiveSkills()) {
    const data::PassiveSkillRecord& skill = data::PassiveSkillCsvData::At(id);
    if (!skill.IsAttributeSkill) continue;
    // Each gain is added before the next is computed, so percentages compound and the order
    // matters: 10 percent twice on 1000 gives 1100, then 1210.
    for (const PassiveBonus& bonus : BonusesOf(skill)) totals.Add(bonus.type, bonus.Gain(totals));
  }
}

namespace {

// The level of the equipment master: one more than the lowest refinement.
int MasterOf(const HeroData::Equipments& equipments) {
  // 1 for no equipment keeps Master - 1 a valid index for EquipmentMasterGains().
  if (equipments.empty()) return 1;
  return 1 + (*std::ranges::min_element(equipments, {}, &EquipmentData::Evolve))->Evolve;
}

// The strongest suit that the spars make up; the first of equals.
int SparSuitOf(const HeroData::Spars& spars) {
  std::vector<int> rarities;
  for (const auto& [slot, spar] : spars) rarities.push_back(spar->SparRarity());
  const data::SparSuitRecord* best = nullptr;
  for (const auto& [id, suit] : data::SparSuitCsvData::Data) {
    int required = DataHelper::SparRarity(suit.RequireRarity);
    // A spar also counts for suits of a lower rarity: rarities 4, 3, 3 fit a suit that asks for
    // three of rarity 3.
    auto fitting = std::ranges::count_if(rarities, [=](int rarity) { return rarity >= required; });
    // Strength is judged by hitpoints alone.
    if (fitting >= suit.RequireNum && (!best || best->Hitpoints < suit.Hitpoints)) best = &suit;
  }
  return best ? best->_VALUE : 0;
}

// Growth already counts at level 1: base 80 with potential 2.55 at level 10 gives 105.5, floored
// to 105.
int Stat(int base, int level, float potential) {
  float growth = static_cast<float>(level) * potential;
  return FloorToInt(static_cast<float>(base) + growth);
}

}  // namespace

AttributeTotals BaseOf(const HeroData& hero) {
  float command = static_cast<float>(hero.Command), strength = static_cast<float>(hero.Strength);
  float intelligence = static_cast<float>(hero.Intelligence);
  AttributeTotals totals;
  totals.Set(HP, core::Decimal(hero.Command) * 16 + 150);
  totals.Set(Damage, core::Decimal(hero.MainDamage()) + 20);
  totals.Set(Armor, FloorToInt(command * 0.43f + strength * 0.12f));
  totals.Set(Magic, FloorToInt(intelligence * 1.5f));
  totals.Set(MagicDef, FloorToInt(intelligence * 0.55f));
  totals.Set(CriticalHit, FloorToInt(strength * 0.4f));
  totals.Set(ArmorPenetration, 0);
  totals.Set(MagicPenetration, 0);
  totals.Set(MoveSpeed, data::HeroesCsvData::Speed(hero.Id));
  totals.Set(CriticalDamage, 0);
  totals.Set(InitMana, 0);
  return totals;
}

AttributeGains EquipmentMasterGains(const HeroData& hero) {
  const auto& row = data::EquipmentMasterCsvData::At(static_cast<int>(hero.Type));
  // Takes the single entry for the master level, while CorpsBreakGains() sums an entry for each
  // break.
  int i = hero.Master - 1;
  return {{HP, row.Hitpoints.at(i)},
          {Damage, row.Damage.at(i)},
          {Armor, row.Armor.at(i)},
          {Magic, row.Magic.at(i)},
          {MagicDef, row.MagicDef.at(i)}};
}

AttributeGains CorpsBreakGains(const HeroData& hero) {
  if (hero.Break <= 0) return {};
  const auto& row = data::CorpsBreakHeroAttributeCsvData::At(static_cast<int>(hero.Type));
  return {{HP, SumOfFirst(row.HitpointsPerBreak, hero.Break)},
          {Damage, SumOfFirst(row.DamagePerBreak, hero.Break)},
          {Armor, SumOfFirst(row.ArmorPerBreak, hero.Break)},
          {Magic, SumOfFirst(row.MagicPerBreak, hero.Break)},
          {MagicDef, SumOfFirst(row.MagicDefPerBreak, hero.Break)}};
}

namespace {

void AddSpars(AttributeTotals& totals, const HeroData& hero) {
  core::Decimal factor = SparFactorOf(hero);
  for (const auto& [slot, spar] : hero.SparsData()) {
    const data::SparRecord& row = data::SparCsvData::At(spar->SparId());
    if (spar->HasAttribute01()) totals.Add(ParseAttributeType(row.Attribute1_Type), spar->AttributeValue01() * factor);
    if (spar->HasAttribute02()) totals.Add(ParseAttributeType(row.Attribute2_Type), spar->AttributeValue02() * factor);
  }
  if (hero.SparSuiteId >= 1) AddScaled(totals, data::SparSuitCsvData::At(hero.SparSuiteId), factor);
}

void AddBadges(AttributeTotals& totals, const HeroData& hero) {
  core::Decimal factor = SparFactorOf(hero);
  for (const data::BadgeRecord* badge : BadgesOf(hero)) {
    if (badge->Type == "HeroAttribute") {
      AddScaled(totals, *badge, factor);
    } else if (badge->Type == "InitialMana") {
      totals.Add(InitMana, badge->Parameter1);
    } else if (badge->Type == "SparSuitMultiple" && hero.SparSuiteId >= 1) {
      // With a factor of 1.5 and a parameter of 2 this is 2 * 1.5 - 1.5 = 1.5, which brings the
      // suit to 3 times its row.
      core::Decimal more = badge->Parameter1 * factor - factor;  // the suit itself has been counted once
      if (more > 0) AddScaled(totals, data::SparSuitCsvData::At(hero.SparSuiteId), more);
    }
  }
}

}  // namespace

void HeroData::UpdateAttributes() {
  CheckLevel(Level);
  CheckLevel(Star);
  // Both must be set before the gains are collected: EquipmentMasterGains() reads Master, and
  // AddSpars() and AddBadges() read SparSuiteId.
  Master = MasterOf(mEquipments);
  SparSuiteId = SparSuitOf(mSparsData);
  if (Character) Character->UpdateAttributes();
  CharacterCount = GetCharacterCount();

  const data::HeroesRecord& row = data::HeroesCsvData::At(Id);
  float starFactor = StarFactor();
  // Stars scale the growth per level, not the base value.
  CommandPotential = row.CmdPotential_Base.ToFloat() * starFactor;
  StrengthPotential = row.StrPotential_Base.ToFloat() * starFactor;
  IntelligencePotential = row.IntPotential_Base.ToFloat() * starFactor;
  Command = Stat(row.Cmd_Base, Level, CommandPotential);
  Strength = Stat(row.Str_Base, Level, StrengthPotential);
  Intelligence = Stat(row.Int_Base, Level, IntelligencePotential);

  AttributeTotals totals = BaseOf(*this);
  for (const auto& equipment : mEquipments) totals.Add(equipment->GetAttributes());
  totals.Add(EquipmentMasterGains(*this));
  totals.Add(CorpsBreakGains(*this));
  AddSpars(totals, *this);
  AddBadges(totals, *this);
  AddPassiveSkills(totals, *this);

  SetValues(totals, totals[MoveSpeed], row);
  // Inside HeroData the bare names mean its fields, so the enum has to be spelled out.
  Magic = totals.Floor(AttributeType::Magic);
  CriticalHit = totals.Floor(AttributeType::CriticalHit);
  ArmorPenetration = totals.Floor(AttributeType::ArmorPenetration);
  MagicPenetration = totals.Floor(AttributeType::MagicPenetration);
  CriticalDamage = totals.Floor(AttributeType::CriticalDamage);
  InitMana = totals[AttributeType::InitMana];

  float resistance = static_cast<float>(Level) / 6.0f + 13.0f;
  // The same critical hit is worth less at a higher level: at level 30 the divisor is 30 / 6 + 13
  // = 18, so 90 gives 90 / 18 / 100 = 0.05.
  Critical = core::Decimal::FromFloat(static_cast<float>(CriticalHit) / resistance / 100.0f);
}

float HeroData::StarFactor() const {
  int evolveId = data::HeroesCsvData::EvolveId(Id);
  // An evolve id of 0 selects the shared factors; stars count from 1 in both tables.
  if (evolveId == 0) return STAR_FACTORS.at(Star - 1);
  return data::HeroEvolveCsvData::GrowthFactorFromArray(evolveId, Star - 1).ToFloat();
}

int HeroData::MainDamage() const {
  switch (Type) {
    case HeroType::Command:
      return Command;
    case HeroType::Strength:
      return FloorToInt(static_cast<float>(Strength) * 1.2f);
    case HeroType::Intelligence:
      return Intelligence;
    default:
      return 0;
  }
}

void HeroData::SetSparFactor(int percent) {
  SparFactor = percent;
  // The factor enters the totals of spars, suit and badges, so everything is computed anew, the
  // troop included.
  UpdateAttributes();
}

}  // namespace state
