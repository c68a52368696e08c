// What one tap on a button of the equipment page takes and brings. Planning changes nothing. The rules of a single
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
  Pieces pieces;            // the pieces that gain levels
  std::vector<int> levels;  // the levels that each of them gains
  bool belowCap = false;    // some piece is below its cap, whether the gold pays for it or not
};
// Each piece in turn rises as far as the gold that is left pays for.
UpgradePlan PlanUpgrade(const Pieces& pieces, int gold);

// The pieces that are ready to evolve and that the player can pay for, one after the other.
Pieces PlanEvolve(const Pieces& pieces);

// The price of evolving those of the pieces that are ready for it, whether the player can pay or not.
struct EvolvePrice {
  int gold = 0, stones = 0;
};
EvolvePrice PriceOfEvolving(const Pieces& pieces);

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
