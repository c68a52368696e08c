// The player's latest arena battles, kept in his account's save. The server is only asked for newer ones.
#pragma once
#include "state/wire.h"

namespace features::arena_history {

using Battles = proto::Records<state::wire::ArenaBattle>;

constexpr size_t MostKept = 30;

Battles Load();  // the oldest first; empty when the save is missing or damaged
std::int64_t MaxId(const Battles& battles);
Battles Append(const Battles& newer);  // stores them, drops the oldest beyond MostKept, and returns all that is kept

// Marks an attack as avenged in the save: the server never sends an entry a second time.
void MarkRevenged(std::int64_t battleId);

}  // namespace features::arena_history
