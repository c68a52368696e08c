// What stands behind a card of the roster, and the order of the cards.
#pragma once
#include "state/heroes/hero_data.h"

namespace features {

struct HeroListData {
  explicit HeroListData(std::shared_ptr<state::HeroData> data);
  HeroListData(int id, int emblems);  // for a hero whom the player does not have

  int id;
  std::shared_ptr<state::HeroData> heroData;
  int emblemsCount;
  int summonEmblemsCount = 0;  // pennants that recruit him, with all the stars that he begins with

  bool CanSummoned() const;
  float SummonEmblemsPercentage() const;  // 0 to 1; -1 if he needs no pennants and the player has none
};

// An entry for each hero that players can have, in the order of the table.
std::vector<HeroListData> RosterEntries();

// Order: the hero `topHeroId`, if any; those who can be recruited, by id; the player's own, the strongest first; the
// others, by their share of the needed pennants.
void SortRoster(std::vector<HeroListData>& entries, int topHeroId = 0);

}  // namespace features
