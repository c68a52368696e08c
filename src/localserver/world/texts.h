// What the server writes, and what it lets players write.
#pragma once
#include "data/tables/LocalizationServer.h"
#include "localserver/world/world.h"

namespace localserver {

// A row of the sheet LocalizationServer in the player's language, with `word` in place of {0}.
std::string Text(int id, const std::string& word = {});

// Whether the screens that ask for the name of a player, a guild or a team would take this one.
bool IsName(const std::string& name);
// Refuses a line of an announcement or a board that no screen would send.
const std::string& CheckedLine(const std::string& line);

std::string ProposeName(World& world);  // for a player

}  // namespace localserver
