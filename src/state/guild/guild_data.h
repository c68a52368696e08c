#pragma once
#include "state/wire.h"

namespace state {

// The player's guild, as its screens see it.
class GuildData {
 public:
  std::int64_t Id = 0;            // 0: in none; only GameData::UpdateGuildId() changes it
  int GuildArenaBattleCount = 0;  // challenges left in the guild arena
  bool OpenGuildTeam = false;     // the season of the guild teams is on
  bool OpenGuildArena = false;
};

}  // namespace state
