// Which tutorial the player's state calls for.
#pragma once
#include <string_view>

#include "proto/guild_team.sproto.h"
#include "state/wire.h"

namespace features {

// The player has seen that row of the table Tutorial, or the game has no such tutorial to wait for.
bool Introduced(int tutorial);

// The class of the next one; empty: none. `comesFromTower`: a battle on the guild's tower is under way or just over.
std::string_view DueTutorial(bool comesFromTower);
bool IsGuildTeamDue();
bool IsGuildSportsDue(bool comesFromTower);
bool IsGuildSecondDayDue();
// Follows the first team's tutorial, or comes at a later visit to the tower if that one was cut short.
bool IsTowerLessonDue(const state::wire::GuildBattleInfo& tour);

}  // namespace features
