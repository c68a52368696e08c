// What stands behind a card of the roster, and the order of the cards.
#pragma once
#include "state/heroes/hero_data.h"

namespace features {

struct HeroListData {
  explicit HeroListData(std::shared_ptr<state::HeroData> data);
  HeroListData(int id, int emblems);  // of a hero whom the player does not own

  int id;
  std::shared_ptr<state::HeroData> heroData;
  int emblemsCount;
  int summonEmblemsCount = 0;  // the price of all stars that he begins with

  bool CanSummoned() const;
  float SummonEmblemsPercentage() const;  // 0 to 1; -1 for none of none
};

// An entry for each hero that players can have, in the order of the table.
std::vector<HeroListData> RosterEntries();

// First those who can be summoned, by id; then the player's, the strongest first; then the others, by their emblems.
// The pinned one goes before all.
void SortRoster(std::vector<HeroListData>& entries, int topHeroId = 0);

}  // namespace features
