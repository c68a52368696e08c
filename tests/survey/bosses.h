// Bosses against one or two heroes, who can neither be sure to win nor to lose.
#pragma once

namespace battle {

int CheckBosses();  // prints what it finds, and returns the number of aims missed

}  // namespace battle
