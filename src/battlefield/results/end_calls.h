// From the end of a battle to its result screen. Each kind of battle has its own call and its own form of the screen.
// What the call changes in the player's state is told by GameData::Update(response, request).
#pragma once
#include "battlefield/results/battle_summary.h"
#include "engine/scene/routine.h"

namespace battlefield {

// Reports the battle of the scene's BattleManager and shows its result. A report that gets no answer can be sent again
// as often as the player likes. When he gives up, or when the server refuses it, he is led home.
engine::Routine<> ReportBattle(BattleSummary battle);

// Shows the result of a battle that is not reported to the server: stars, but no spoils.
void ShowUnreportedResult(const BattleSummary& battle);

}  // namespace battlefield
