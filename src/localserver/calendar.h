// What time does to the world. It passes in turns of ten minutes, in which invented players act; days and weeks end
// between two turns. Turns that passed while the game was closed are played when it is back. The world waits while the
// clock is a few hours behind it. When it is more, the world's days go on from the clock's.
#pragma once
#include "localserver/world/world.h"

namespace localserver {

bool IsTurnDue(const World& world);
// Plays the turns up to now. An empty world is peopled first.
void CatchUp(World& world);
// Called before each call of a player: adds the rations that have grown since the last one.
void BeforeCall(Account& account);
// Called at a login. Only the login's answer can tell a client of new counts and quests, so the player's day begins
// nowhere else.
void AtLogin(World& world, Account& account);

}  // namespace localserver
