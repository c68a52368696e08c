// Accounts for scripts and tests that start in the middle of the game, described in JSON. docs/localserver.md lists the
// keys, and tests/scripts/players/veteran.json uses most of them.
#pragma once
#include <string>
#include <string_view>

namespace localserver {

class Realm;

// Returns the name of the account, which has no password. One that exists already stays as it is. Throws
// std::runtime_error, and changes nothing, for an unknown key or name and for a number out of range.
std::string AddPreparedPlayer(Realm& realm, std::string_view description);

}  // namespace localserver
