// Whether this device keeps the promotion pictures and the first-purchase tip away from an account. Prepared players
// have it so, because scripts and tests would have to close them at every login.
#pragma once
#include <string>

#include "engine/base/settings.h"

namespace state {

struct Offers {
  static bool AreMuted(const std::string& account) { return engine::Settings::Number(Key(account)) != 0; }
  static void Mute(const std::string& account, bool muted) { engine::Settings::Set(Key(account), int(muted)); }

 private:
  static std::string Key(const std::string& account) { return "OffersMuted_" + account; }
};

}  // namespace state
