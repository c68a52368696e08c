#pragma once
#include "localserver/accounts.h"

namespace localserver {

// Gives a fresh account its player, who stands before the first tutorial.
void CreatePlayer(Account& account, std::int64_t id);
// What a new day brings; nothing on the same day. At each login, since clients reset nothing themselves.
void StartDay(Account& account);

}  // namespace localserver
