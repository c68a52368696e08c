// The publisher's login, and the account it named.
#pragma once
#include <string>

#include "engine/base/event.h"

namespace app {

// Each event has one callback: setting it replaces the one before. Callbacks run in a later frame than the call.
struct OrvSdkInterface {
  static inline engine::Callback<const std::string&> OnInitSuc;   // also runs on a failure, so that the landing goes on
  static inline engine::Callback<const std::string&> OnLoginSuc;  // JSON with "PUID" and "srcUID"
  static inline engine::Callback<> OnLoginFailed;

  static void Init();
  static void Login();
};

struct SDKPlayerData {
  static inline std::string UserId1, UserName1;  // the publisher's account
  static inline std::string UserId2, UserName2;  // the account at the app store behind the publisher
};

}  // namespace app
