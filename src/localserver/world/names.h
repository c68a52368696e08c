// The names that the server has made up for people. Like its texts they exist in every language.
#pragma once
#include "localserver/world/world.h"

namespace localserver {

inline constexpr int64_t InventedCount = 3000;

std::string InventedName(int64_t number, int64_t language);  // of an invented player, see persons.h
bool IsInventedName(const std::string& name);                // of any of them, in any language

// Guilds, teams and logs keep names as they were written down. This puts those that the server has made up into the
// language that is spoken now, and so its mottos.
void TranslateNames(World& world);

}  // namespace localserver
