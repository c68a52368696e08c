// The balance, measured on real battles with automatic placing and casting. docs/balance.md states the aims.
#pragma once
#include <set>

namespace battle {

int CheckBalance();  // prints what it finds, and returns the number of aims missed
// Parts of it:
int CheckRecommendedPower();  // every level, fought by heroes by chance
int CheckOwnTeams();
int CheckBeaten();  // every level, fought by single players
int CheckDuels();   // one army against another
int CheckTower();   // the guild tower
// For each level, the enemies' strength at which the recommended power wins as often as it should. With
// chapters named, all other levels keep theirs.
int PrintTunedStrengths(const std::set<int>& chapters);

}  // namespace battle
