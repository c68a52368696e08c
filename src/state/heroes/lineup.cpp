/*
 * Filters line-ups and assigns defenders' cells. PlaceDefenders() takes two passes, so that heroes
 * with a cell of their own claim it before the others fill the gaps.
 */
#include "state/heroes/lineup.h"

#include <algorithm>
#include <array>

namespace state {

std::vector<FightHeroData> OnlyAmong(const std::vector<std::shared_ptr<HeroData>>& heroes,
                                     std::vector<FightHeroData> lineup) {
  std::erase_if(lineup,
                [&](const FightHeroData& place) { return std::ranges::count(heroes, place.Id, &HeroData::Id) == 0; });
  return lineup;
}

std::vector<FightHeroData> PlaceDefenders(const std::vector<FightHeroData>& lineup, int firstFree) {
  std::array<const FightHeroData*, DefenderCells> cells{};
  for (const FightHeroData& hero : lineup) {
    // The first hero to name a cell keeps it.
    if (hero.Pos >= 0 && hero.Pos < DefenderCells && !cells[hero.Pos]) cells[hero.Pos] = &hero;
  }
  std::vector<FightHeroData> placed;
  for (const FightHeroData& hero : lineup) {
    if (hero.Pos < 0) {
      // `firstFree` must lie between 0 and DefenderCells. With 10, the search tries cells 10 to 14
      // and then starts over at 0.
      auto free = std::find(cells.begin() + firstFree, cells.end(), nullptr);
      if (free == cells.end()) free = std::ranges::find(cells, nullptr);
      if (free != cells.end()) *free = &hero;
    }
    // Compares addresses, not ids, so each entry finds just the cell it claimed itself.
    if (auto cell = std::ranges::find(cells, &hero); cell != cells.end()) {
      placed.push_back({.Id = hero.Id, .Pos = static_cast<int>(cell - cells.begin())});
    } else {
      engine::Log::Warning("Left hero {} out of a line-up: no cell {} for him", hero.Id, hero.Pos);
    }
  }
  return placed;
}

}  // namespace state
