// What the buttons of the equipment page ask for and what they cost. Planning changes nothing. The rules of a single
// piece are those of state::EquipmentHelper.
#pragma once
#include <vector>

#include "state/heroes/hero_data.h"

namespace features::equipment {

using Piece = std::shared_ptr<state::EquipmentData>;
using Pieces = state::HeroData::Equipments;

constexpr int FullLevel = 80;

Pieces SelectedFirst(const state::HeroData& hero, const Piece& selected);

struct UpgradePlan {
  Pieces pieces;            // those that rise
  std::vector<int> levels;  // by how many each
  bool belowCap = false;    // some piece could rise, given the gold
};
// Each piece in turn rises as far as the gold that is left pays for.
UpgradePlan PlanUpgrade(const Pieces& pieces, int gold);

// The pieces that stand at their evolve level and, taken in turn, can be paid from what the player holds.
Pieces PlanEvolve(const Pieces& pieces);

// Gold for all levels up to the cap. A piece at its cap shows the price of its next level.
struct UpgradePrices {
  int one = 0, all = 0;
};
UpgradePrices PricesOfUpgrade(const state::HeroData& hero, const state::EquipmentData& selected);

// Of all pieces that stand at their evolve level, affordable or not.
struct EvolvePrice {
  int gold = 0, stones = 0;
};
EvolvePrice PriceOfEvolveAll(const state::HeroData& hero);

struct AttributeChange {
  state::AttributeType type;
  int before = 0, after = 0;
  bool isNew = false;

  bool operator==(const AttributeChange&) const = default;
};
using AttributeChanges = std::vector<AttributeChange>;
// Every attribute of `after`, in its order.
AttributeChanges Compare(const state::EquipmentData::Attributes& before, const state::EquipmentData::Attributes& after);
// The attributes that have changed, then the new ones.
AttributeChanges OnlyGains(AttributeChanges changes);
// The five bonuses of a hero type's equipment master at two levels, from 1.
AttributeChanges MasterBonuses(int heroType, int oldLevel, int newLevel);

}  // namespace features::equipment
