// Steps with which a script sets the world around the player, when the game plays against the server of this machine:
//
//   skip 24 hours, skip to 12 o'clock   move the clock of the whole program
//   skip tutorials                      accounts that are made from now on have them all behind them
//   lose connection                     as in a tunnel; the next call has to log in again
//   use mobile data                     the device says so from now on
//   offer patch 9.0                     at the next title the gateway offers a patch of that version
//   demand version 9.0                  at the next title the gateway turns this program away as too old
#pragma once
#include "localserver/server.h"

namespace tools {

void TeachServerSteps(localserver::Server& server);

}  // namespace tools
