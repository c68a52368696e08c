/*
 * Answers the spar page's questions about slots, colours, the backpack and breaking down, from
 * GameData and the tables. The functions keep no state between calls, so each answer reflects the
 * data of that moment. The lists of spars hold shared pointers and not copies, so a change to a
 * listed spar is seen by everyone who holds it.
 */
#include "features/heroes/spar/spar_rules.h"

#include <algorithm>

#include "data/tables/Feature.h"
#include "data/tables/SparSuit.h"
#include "state/data_helper.h"
#include "state/game_data.h"

namespace features::spar {

using state::GameData;

HeroSparSlotType SlotType(int slot) {
  using enum HeroSparSlotType;
  // Slot 3 reads index 2, BLUE. Numbers outside 1 to 4 make at() throw.
  return std::array{RED, YELLOW, BLUE, RED}.at(slot - 1);
}

int SlotUnlockLevel(int slot) {
  // The upper two slots share one level, the lower two another.
  return data::FeatureCsvData::Param(slot <= 2 ? data::ERId::FEATURE_UNLOCK_SPAR_1 : data::ERId::FEATURE_UNLOCK_SPAR_2);
}

bool IsSlotUnlocked(int slot) { return slot <= 2 ? GameData::IsSparSlotUpUnlock() : GameData::IsSparSlotDownUnlock(); }

bool Fits(HeroSparType spar, HeroSparSlotType slot) {
  using enum HeroSparType;
  // COLOR stands in no case, so it fits no slot, and an Unknown slot takes nothing.
  switch (slot) {
    case HeroSparSlotType::RED:
      return spar == RED || spar == PURPLE || spar == ORANGE;
    case HeroSparSlotType::YELLOW:
      return spar == YELLOW || spar == GREEN || spar == ORANGE;
    case HeroSparSlotType::BLUE:
      return spar == BLUE || spar == GREEN || spar == PURPLE;
    default:
      return false;
  }
}

bool IsDowngrade(const state::SparData& worn, const state::SparData& next) {
  // Pairs compare quality first, then level. Against a worn purple spar of level 5, a purple one
  // of level 4 is a downgrade, but an orange one of level 1 is not.
  return worn.SparRarity() >= Purple &&
         std::pair(next.SparRarity(), next.Level) < std::pair(worn.SparRarity(), worn.Level);
}

SparList Backpack(HeroSparType filter, std::int64_t top, std::int64_t second) {
  SparList spars;
  for (const auto& [id, spar] : GameData::SparDatasBackpack())
    if (filter == HeroSparType::ALL || spar->SparType() == filter) spars.push_back(spar);
  std::ranges::sort(spars, [](const SparPtr& a, const SparPtr& b) { return *a < *b; });
  const auto pin = [&spars](std::int64_t id, size_t place) {
    const auto found = std::ranges::find(spars, id, [](const SparPtr& spar) { return spar->Id; });
    // Ignores an id that is 0 or that the filter removed, and the second place in a list of one.
    if (id == 0 || found == spars.end() || place >= spars.size()) return;
    // Copied before erase(), which invalidates `found`.
    const SparPtr pinned = *found;
    spars.erase(found);
    spars.insert(spars.begin() + place, pinned);
  };
  pin(top, 0);
  // Must follow the first pin, which would push this spar on to the third place. With A B C D, top
  // C and second D, the list becomes C A B D and then C D A B.
  pin(second, 1);
  return spars;
}

std::int64_t Granules(const SparList& spars) {
  std::int64_t sum = 0;
  for (const SparPtr& spar : spars) sum += spar->BreakDownGranuleNum();
  return sum;
}

bool IsPrecious(const state::SparData& spar) {
  // Level does not count for the type COLOR; only its quality does.
  return spar.SparRarity() >= Purple || (spar.Level >= 2 && spar.SparType() != HeroSparType::COLOR);
}

bool IsFinestColor(const state::SparData& spar) {
  return spar.SparType() == HeroSparType::COLOR && spar.SparRarity() == Orange;
}

QuickLists QuickBreakDownLists() {
  QuickLists lists;
  auto& [colour, green, blue] = lists;
  // Orange spars land in no list, nor do purple ones of the other types, so the quick break-down
  // cannot take them.
  for (const auto& [id, spar] : GameData::SparDatasBackpack()) {
    const int rarity = spar->SparRarity();
    if (spar->SparType() == HeroSparType::COLOR) {
      if (rarity >= Green && rarity <= Purple) colour.push_back(spar);
    } else if (rarity == Green || rarity == Blue) {
      (rarity == Green ? green : blue).push_back(spar);
    }
  }
  return lists;
}

std::vector<int> MarkedSuits(const SparList& worn) {
  std::vector<int> marked;
  int best = 0, bestRow = 0;
  for (const auto& [id, row] : data::SparSuitCsvData::Data) {
    const int rarity = state::DataHelper::SparRarity(row.RequireRarity);
    const auto counts = [rarity](const SparPtr& spar) { return spar->SparRarity() >= rarity; };
    // Better spars count for lower rows too: an orange one also counts where green is required.
    if (std::ranges::count_if(worn, counts) < row.RequireNum) continue;
    marked.push_back(id);
    if (row.Hitpoints <= best) continue;
    // Hitpoints alone decide which row is stronger. If rows with 100 and then 200 are both
    // reached, the second removes the first and stays marked alone.
    std::erase(marked, bestRow);
    best = row.Hitpoints;
    bestRow = id;
  }
  return marked;
}

}  // namespace features::spar
