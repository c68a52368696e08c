// What time does to the world. It passes in turns of ten minutes, in which invented players act; days and weeks end
// between two turns. Turns that passed while the game was closed are played when it is back.
#pragma once
#include "localserver/world/clock.h"
#include "localserver/world/world.h"

namespace localserver {

inline constexpr int64_t SecondsOfTurn = 600, TurnsOfDay = SecondsOfDay / SecondsOfTurn;

bool IsTurnDue(const World& world);
// Plays the turns up to now. An empty world is peopled first.
void CatchUp(World& world);
// Called before each call of a player: adds the rations that have grown since the last one.
void BeforeCall(Account& account);
// Called at a login. Only the login's answer can tell a client of new counts and quests, so the player's day begins
// nowhere else.
void AtLogin(World& world, Account& account);

}  // namespace localserver
