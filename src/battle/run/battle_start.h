// The one way in which a fight begins, live or replayed: from a replay record.
#pragma once
#include "battle/run/battle_run.h"
#include "battle/setup/replay_data.h"

namespace battle {

// Returns the record of the groups on the field, still without terms. Each starts a few paces behind its place and
// marches up.
ReplayJsonData RecordOfField(int seed, const StartPaths& paths, const MapData& map);

// Puts the record's terms in force, seeds the battle's generator, makes the record's groups on an empty field and
// begins the countdown.
void StartFight(const ReplayJsonData& record);

// Gives a group the action with which it begins a fight.
void GiveStartAction(BattleGroup& group, const BattleGroupData& data);

}  // namespace battle
