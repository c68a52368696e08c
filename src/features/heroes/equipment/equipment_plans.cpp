/*
 * Works out what upgrading or evolving a set of pieces would take and bring, without touching the
 * pieces or the player's goods. The two planners walk the pieces in the given order and keep a
 * running account of what is left, so the order decides who is served first; SelectedFirst() puts
 * the chosen piece at the front. The rest compares attributes or master levels and returns changes
 * ready to be listed.
 */
#include "features/heroes/equipment/equipment_plans.h"

#include <algorithm>
#include <map>

#include "data/tables/EquipmentMaster.h"
#include "data/tables/EquipmentUpgrade.h"
#include "state/game_data.h"

namespace features::equipment {

using data::EquipmentUpgradeCsvData;
using state::EquipmentData;
using state::EquipmentHelper;

Pieces SelectedFirst(const state::HeroData& hero, const Piece& selected) {
  Pieces pieces = hero.GetAllEquipments();
  // Compares pointers, so `selected` has to be the hero's own piece and not a copy. The others
  // keep their order.
  std::ranges::stable_partition(pieces, [&](const Piece& piece) { return piece == selected; });
  return pieces;
}

UpgradePlan PlanUpgrade(const Pieces& pieces, int gold) {
  UpgradePlan plan;
  for (const Piece& piece : pieces) {
    const int cap = piece->GetMaxUpgradeLevel();
    plan.belowCap |= piece->Level < cap;
    int level = piece->Level;
    // The cost is looked up by the level being left. With 100 gold and costs of 30, 40 and 50 a
    // piece gains two levels, and the next piece starts with 30 gold.
    for (; level < cap && EquipmentUpgradeCsvData::EquipmentUpgradeCost(level) <= gold; ++level)
      gold -= EquipmentUpgradeCsvData::EquipmentUpgradeCost(level);
    if (level == piece->Level) continue;
    // `pieces` and `levels` grow together, so one index fits both.
    plan.pieces.push_back(piece);
    plan.levels.push_back(level - piece->Level);
  }
  return plan;
}

Pieces PlanEvolve(const Pieces& pieces) {
  Pieces chosen;
  int gold = state::GameData::Player.Gold;
  std::map<int, int> spent;  // by material
  for (const Piece& piece : pieces) {
    if (!EquipmentHelper::IsAtEvolveLevel(*piece)) continue;
    const auto [price, material] = EquipmentHelper::GetEvolveInfo(*piece).value();
    // A piece that is too dear is passed over and does not end the search, as a later one may be
    // cheaper or need another material. With 5 stones and two pieces that need 3 each, the second
    // fails on 3 + 3 > 5.
    if (price > gold || spent[material.Id] + material.Count > state::GameData::ItemCount(material.Id)) continue;
    gold -= price;
    spent[material.Id] += material.Count;
    chosen.push_back(piece);
  }
  return chosen;
}

EvolvePrice PriceOfEvolving(const Pieces& pieces) {
  EvolvePrice sum;
  for (const Piece& piece : pieces) {
    if (!EquipmentHelper::IsAtEvolveLevel(*piece)) continue;
    const auto [gold, material] = EquipmentHelper::GetEvolveInfo(*piece).value();
    sum.gold += gold;
    // Adds up the counts of all materials, whatever their ids.
    sum.stones += material.Count;
  }
  return sum;
}

AttributeChanges Compare(const EquipmentData::Attributes& before, const EquipmentData::Attributes& after) {
  AttributeChanges changes;
  for (const auto& [type, value] : after) {
    const auto old = std::ranges::find(before, type, &EquipmentData::Attributes::value_type::first);
    const bool isNew = old == before.end();
    changes.push_back({type, isNew ? 0 : old->second, value, isNew});
  }
  return changes;
}

AttributeChanges OnlyGains(AttributeChanges changes) {
  // Despite the name a value that has fallen stays in; what goes is an old attribute with an equal
  // value.
  std::erase_if(changes, [](const AttributeChange& change) { return !change.isNew && change.before == change.after; });
  std::ranges::stable_partition(changes, [](const AttributeChange& change) { return !change.isNew; });
  return changes;
}

AttributeChanges MasterBonuses(int heroType, int oldLevel, int newLevel) {
  using enum state::AttributeType;
  const data::EquipmentMasterRecord& row = data::EquipmentMasterCsvData::At(heroType);
  const auto line = [&](state::AttributeType type, const std::vector<int>& byLevel) {
    // Level 1 is at index 0. A level of 0 or past the end of the table makes at() throw.
    return AttributeChange{type, byLevel.at(oldLevel - 1), byLevel.at(newLevel - 1)};
  };
  return {line(HP, row.Hitpoints), line(Damage, row.Damage), line(Armor, row.Armor), line(Magic, row.Magic),
          line(MagicDef, row.MagicDef)};
}

}  // namespace features::equipment
