// The publisher's login, and the account it named.
#pragma once
#include <string>

#include "engine/base/event.h"

namespace app {

// Each handler is the only one: setting it replaces the one before. Answers come in later frames.
struct OrvSdkInterface {
  static inline engine::Callback<const std::string&> OnInitSuc;   // also when it failed: nobody waits for ever
  static inline engine::Callback<const std::string&> OnLoginSuc;  // JSON with "PUID" and "srcUID"
  static inline engine::Callback<> OnLoginFailed;

  static void Init();
  static void Login();
};

struct SDKPlayerData {
  static inline std::string UserId1, UserName1;  // the publisher's account
  static inline std::string UserId2, UserName2;  // that of the shop behind it
};

}  // namespace app
