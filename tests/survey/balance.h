// The balance, measured on real battles with automatic placing and casting. docs/balance.md states the aims.
#pragma once

namespace battle {

int CheckBalance();  // prints what it finds, and returns the number of aims missed
// For each level, the enemies' strength at which the recommended power wins as often as it should.
int PrintTunedStrengths();

}  // namespace battle
