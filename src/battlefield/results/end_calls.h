// From the end of a battle to its result screen. Each kind of battle has its own call and its own form of the screen.
// What the call changes in the player's state is told by GameData::Update(response, request).
#pragma once
#include "battlefield/results/battle_summary.h"
#include "engine/scene/routine.h"

namespace battlefield {

// For the battle of the scene's BattleManager. A report that gets no answer can be sent again as often as
// the player likes. When he gives up, or when the server refuses it, the way leads home.
engine::Routine<> ReportBattle(BattleSummary battle);

// For a battle of which the server does not hear: stars, but no spoils.
void ShowUnreportedResult(const BattleSummary& battle);

}  // namespace battlefield
