// These make the report of a battle to the server: one request for each kind of battle.
#pragma once
#include <span>

#include "battlefield/results/battle_summary.h"
#include "state/guild/guild_arena_data.h"
#include "state/wire.h"

namespace battlefield {

namespace wire = state::wire;

// `tutorial` is the tutorial that this battle completes; 0: none.
wire::LevelEndBattle::request LevelEndRequest(const BattleSummary& battle, int tutorial);
wire::TroopsChallengeEndBattle::request TroopsEndRequest(const BattleSummary& battle);
// `keptLineup` is the player's own line-up, for a battle whose rules limit who may fight: it is reported instead
// of those who fought, so that he keeps it.
wire::CorpsChallengeEndBattle::request CorpsEndRequest(const BattleSummary& battle,
                                                       const std::vector<state::FightHeroData>* keptLineup);
// `opponentHeroes` are all heroes of the enemy's team, also those who died in an earlier battle.
wire::CrusadeChallengeEndBattle::request CrusadeEndRequest(const BattleSummary& battle,
                                                           std::span<const int> opponentHeroes);
wire::GuildTeamEndBattle::request GuildTeamEndRequest(const BattleSummary& battle);
wire::ArenaEndBattle::request ArenaEndRequest(const BattleSummary& battle);

}  // namespace battlefield
