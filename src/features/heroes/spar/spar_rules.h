// What the spar page decides, without widgets.
#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "state/heroes/spar_data.h"

namespace features {

using state::HeroSparType;
using SparPtr = std::shared_ptr<state::SparData>;
using SparList = std::vector<SparPtr>;

enum class HeroSparSlotType { Unknown, RED, YELLOW, BLUE };

namespace spar {

enum Rarity { Green = 1, Blue, Purple, Orange };  // of SparData::SparRarity()

// Slots count from 1: upper left, upper right, lower left, lower right.
HeroSparSlotType SlotType(int slot);
int SlotUnlockLevel(int slot);
bool IsSlotUnlocked(int slot);
// A mixed colour fits the slots of both colours that it is mixed from.
bool Fits(HeroSparType spar, HeroSparSlotType slot);
// True if `worn` is purple or better, and `next` is of lower quality or level.
bool IsDowngrade(const state::SparData& worn, const state::SparData& next);

// The spars that no hero wears and that pass the filter, the best first. Spars with the ids `top` and `second` are put
// before the others.
SparList Backpack(HeroSparType filter, std::int64_t top = 0, std::int64_t second = 0);

std::int64_t Granules(const SparList& spars);  // the dust that breaking them down brings
bool IsPrecious(const state::SparData& spar);  // the player is asked before it is broken down
bool IsFinestColor(const state::SparData& spar);

// The three groups of the quick break-down: spars of the type COLOR below the best quality, green ones, blue ones.
using QuickLists = std::array<SparList, 3>;
QuickLists QuickBreakDownLists();

// The rows of SparSuit that these spars reach, without those that a stronger row replaces.
std::vector<int> MarkedSuits(const SparList& worn);

}  // namespace spar
}  // namespace features
