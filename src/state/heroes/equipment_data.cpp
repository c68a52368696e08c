/*
 * Works out how far a piece of equipment can go and what it gives at its level and evolve. The
 * evolve table sets the level caps, the equipment table the attributes and the upgrade table the
 * gold for each level. EquipmentHelper builds on those caps and compares the costs with the
 * player's gold and items, but it only reads: it neither pays nor changes a piece.
 */
#include "state/heroes/equipment_data.h"

#include <algorithm>

#include "core/fint.h"
#include "data/tables/Equipment.h"
#include "data/tables/EquipmentEvolve.h"
#include "data/tables/EquipmentUpgrade.h"
#include "state/game_data.h"

namespace state {

int EquipmentData::GetMaxEvolveLevel() { return static_cast<int>(data::EquipmentEvolveCsvData::Data.size()) - 1; }

int EquipmentData::GetEvolveRequireLevel(int evolve) {
  // Capped at the last row, so asking for one evolve past the top gives the top row's level again.
  return data::EquipmentEvolveCsvData::LevelRequire(std::min(evolve, GetMaxEvolveLevel()));
}

int EquipmentData::GetUsualEvolve(int level) {
  int evolve = 0;
  for (int step = 0; step <= GetMaxEvolveLevel(); ++step) {
    // The last step that fits wins, and a level below every requirement leaves 0.
    if (GetEvolveRequireLevel(step) <= level) evolve = step;
  }
  return evolve;
}

int EquipmentData::GetMaxUpgradeLevel() const {
  int needed = GetNextEvolveRequireLevel();
  return Hero ? std::min(Hero->Level, needed) : needed;
}

EquipmentData::Attributes EquipmentData::GetAttributes(int id, int level, int evolve) {
  const data::EquipmentRecord& row = data::EquipmentCsvData::At(id);
  Attributes attributes;
  attributes.reserve(9);
  auto entry = [&](AttributeType type) -> int& {
    auto found = std::ranges::find(attributes, type, &Attributes::value_type::first);
    return found == attributes.end() ? attributes.emplace_back(type, 0).second : found->second;
  };
  auto grow = [&](const std::string& type, int base, const std::vector<core::Decimal>& potential) {
    if (type.empty()) return;
    core::FInt growth = (core::FInt(level) - 1) * core::FInt(potential.at(evolve));
    // Level 1 gives the bare base; base 10 with potential 1.5 gives 10 + 4 * 1.5 = 16 at level 5.
    // This assigns, so the bonuses must be added after it.
    entry(ParseAttributeType(type)) = (base + growth).ToInt();
  };
  grow(row.Attribute1_Type, row.Attribute1_Num, row.Attribute1_Potential);
  grow(row.Attribute2_Type, row.Attribute2_Num, row.Attribute2_Potential);

  auto addBonus = [&](AttributeType type, const std::vector<int>& bonuses) {
    if (int bonus = bonuses.at(evolve); bonus > 0) entry(type) += bonus;
  };
  addBonus(AttributeType::CriticalHit, row.Evolve_CriticalHit);
  addBonus(AttributeType::ArmorPenetration, row.Evolve_ArmorPenetration);
  addBonus(AttributeType::MagicPenetration, row.Evolve_MagicPenetration);
  addBonus(AttributeType::HP, row.Evolve_Hitpoints);
  addBonus(AttributeType::Armor, row.Evolve_Armor);
  addBonus(AttributeType::Magic, row.Evolve_Magic);
  addBonus(AttributeType::MagicDef, row.Evolve_MagicDef);
  return attributes;
}

EquipmentHelper::UpgradeInfo EquipmentHelper::GetUpgradeInfo(const EquipmentData& piece, bool checkGold) {
  UpgradeInfo info;
  for (int level = piece.Level; level < piece.GetMaxUpgradeLevel(); ++level) {
    int gold = info.gold + data::EquipmentUpgradeCsvData::EquipmentUpgradeCost(level);
    // Stops before the level that would overdraw: 250 gold against costs of 100, 120 and 150 gives
    // 2 levels for 220.
    if (checkGold && GameData::Player.Gold < gold) break;
    info = {info.levels + 1, gold};
  }
  return info;
}

std::optional<EquipmentHelper::EvolveInfo> EquipmentHelper::GetEvolveInfo(const EquipmentData& piece) {
  if (piece.Evolve >= EquipmentData::GetMaxEvolveLevel()) return {};
  const data::EquipmentEvolveRecord& next = data::EquipmentEvolveCsvData::At(piece.Evolve + 1);
  return EvolveInfo{next.Gold, ItemData(next.Consume, next.ConsumeNum, 0)};
}

bool EquipmentHelper::IsAtEvolveLevel(const EquipmentData& piece) {
  // At the top the capped requirement can equal the level, so the first test is what rules such a
  // piece out.
  return piece.Evolve < EquipmentData::GetMaxEvolveLevel() && piece.Level == piece.GetNextEvolveRequireLevel();
}

bool EquipmentHelper::CanEvolve(const EquipmentData& piece) {
  auto price = GetEvolveInfo(piece);
  return price && IsAtEvolveLevel(piece) && GameData::Player.Gold >= price->gold &&
         GameData::ItemCount(price->material.Id) >= price->material.Count;
}

}  // namespace state
