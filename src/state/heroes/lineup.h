// Line-ups: which heroes fight, and on which cells of the battle's grid.
#pragma once
#include <vector>

#include "state/each.h"
#include "state/heroes/hero_data.h"
#include "state/wire.h"

namespace state {

inline constexpr int DefenderCells = 15;  // 0 to 14; attackers stand on 20 to 34

// Reads a line-up of wire::FightHero or wire::GuildArenaHeroBase.
template <class WireHero>
std::vector<FightHeroData> ReadLineup(const proto::Records<WireHero>& heroes) {
  std::vector<FightHeroData> lineup;
  Each("heroes of a line-up", heroes, [&](const WireHero& hero) {
    lineup.push_back({.Id = static_cast<int>(hero.id), .Pos = static_cast<int>(hero.pos)});
  });
  return lineup;
}

// Removes from a line-up whoever is not among `heroes`, such as a hero whose record was invalid: no battle could set
// him up.
std::vector<FightHeroData> OnlyAmong(const std::vector<std::shared_ptr<HeroData>>& heroes,
                                     std::vector<FightHeroData> lineup);

// Gives everybody a cell of the defending side: those without one take the free ones in order, from `firstFree` on and
// then from 0. Whoever names a cell that does not exist or is taken, or finds none, is logged and left out.
std::vector<FightHeroData> PlaceDefenders(const std::vector<FightHeroData>& lineup, int firstFree = 0);

}  // namespace state
