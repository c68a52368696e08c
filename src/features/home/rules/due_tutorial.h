// Which tutorial the player's state calls for.
#pragma once
#include <string_view>

namespace features {

// The player has seen that row of the table Tutorial, or the game has no such tutorial to wait for.
bool Introduced(int tutorial);

// The class of the next one; empty: none. `comesFromTower`: a battle on the guild's tower is under way or just over.
std::string_view DueTutorial(bool comesFromTower);
bool IsGuildTeamDue();
bool IsGuildSportsDue(bool comesFromTower);
bool IsGuildSecondDayDue();

}  // namespace features
