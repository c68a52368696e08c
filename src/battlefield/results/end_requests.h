// What the server is told of a battle: one request for each kind.
#pragma once
#include <span>

#include "battlefield/results/battle_summary.h"
#include "proto/arena.sproto.h"
#include "proto/battles.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "proto/guild_team.sproto.h"
#include "state/guild/guild_arena_data.h"
#include "state/wire.h"

namespace battlefield {

namespace wire = state::wire;

// `tutorial` is the one that this battle completes; 0: none.
wire::LevelEndBattle::request LevelEndRequest(const BattleSummary& battle, int tutorial);
wire::TroopsChallengeEndBattle::request TroopsEndRequest(const BattleSummary& battle);
// A battle with a line-up of its rules reports the player's own, `keptLineup`, so that he keeps it.
wire::CorpsChallengeEndBattle::request CorpsEndRequest(const BattleSummary& battle,
                                                       const std::vector<state::FightHeroData>* keptLineup);
// `opponentHeroes` are all of the enemy's team, also those who fell in an earlier battle.
wire::CrusadeChallengeEndBattle::request CrusadeEndRequest(const BattleSummary& battle,
                                                           std::span<const int> opponentHeroes);
wire::GuildTeamEndBattle::request GuildTeamEndRequest(const BattleSummary& battle);
wire::ArenaEndBattle::request ArenaEndRequest(const BattleSummary& battle);

}  // namespace battlefield
