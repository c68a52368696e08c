// Who plays, and the way from the title into the game.
#pragma once
#include <string>

#include "engine/widgets/text_input.h"
#include "proto/player.sproto.h"
#include "ui/view.h"

namespace app {

class Landing;

struct LoginOutcome {
  bool succeeded = false;
  std::shared_ptr<QuillornSprotoType::Error> error;  // of a failed one; null: no answer came
};

struct LoginMgr {
  // True: the publisher's login names the account. False: the player types account and password.
  static inline bool UsePublisherLoginSDK = false;

  // Both need a connection. When they succeed, the player's whole state is in GameData. What the server sends but the
  // game can't use is an error of the code CLIENT_EXCEPTION.
  static engine::Routine LoginPlayer(std::string account, std::string password, LoginOutcome& outcome);
  static engine::Routine CreatePlayer(QuillornSprotoType::PlayerCreate::request account, LoginOutcome& outcome);

  // Into the first battles, or home.
  static void EnterGame();
};

// The account and password that were last typed on this device. The password is stored so that only this device can
// read it.
struct StoredAccount {
  std::string id, password;
  static StoredAccount Load();
  void Save() const;
  static std::string Id() { return Load().id; }
};

class ViewLogin : public ui::View {
 public:
  engine::Ref<engine::Button> buttonLogin, buttonCreate;
  engine::Ref<engine::TextInput> inputAccountId, inputPassowrd;
  engine::Ref<engine::Label> errorMessage;
  engine::Ref<engine::PlayTween> errorMessagePlayer;

  bool VerifyInput(std::string& error) const;
  void DisplayErrorMessage(const std::string& message);
};

// The publisher names the account; a failure waits for a tap and tries again.
engine::Routine LandingInitSDKLoginPharse(Landing& landing);

// With that account into the current server, or with the one that the player types. `loggedIn` stays false when the
// player has to choose again.
engine::Routine LandingSDKLoginPharse(Landing& landing, bool& loggedIn);
engine::Routine LandingEditorLoginPharse(Landing& landing, bool& loggedIn);

}  // namespace app
