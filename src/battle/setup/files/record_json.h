// The JSON form of the parameter and troop records, as replays hold them.
//
// It does not carry DifferentLevel, the factors other than a unit's ScaleFactor, a troop's DId, a hero's InitHPLose or
// what only towers have. A record that was read has them zero; see CompleteForBattle().
#pragma once
#include "battle/setup/battle_troop.h"
#include "battle/setup/files/json_reader.h"

namespace battle {

// These work for the four Battle...Param records and the three Battle...Data ones. Reading throws for what no battle
// can use.
template <class Record>
core::JSONObject ToJsonObject(const Record& record);
template <class Record>
Record FromJsonObject(const JsonReader& json);

// Fills in what a troop from a file lacks for a fight: its levels count as they are, and a tower takes the rest from
// its table row.
void CompleteForBattle(BattleTroopParam& troop);

}  // namespace battle
