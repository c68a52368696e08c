// Who plays, and the way from the title into the game.
#pragma once
#include <string>

#include "engine/widgets/text_input.h"
#include "proto/player.sproto.h"
#include "state/ask.h"
#include "ui/view.h"

namespace app {

class Landing;

struct LoginMgr {
  // True: the publisher's login names the account. False: the player types account and password.
  static inline bool UsePublisherLoginSDK = false;

  // Both need a connection. When they succeed, the player's whole state is in GameData. What the server sends but the
  // game can't use is an error of the code CLIENT_EXCEPTION.
  static engine::Routine<state::CallOutcome> LoginPlayer(std::string account, std::string password);
  static engine::Routine<state::CallOutcome> CreatePlayer(QuillornSprotoType::PlayerCreate::request account);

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
  PART(engine::Button, buttonLogin, buttonCreate);
  PART(engine::TextInput, inputAccountId, inputPassowrd);
  PART(engine::Label, errorMessage);
  PART(engine::PlayTween, errorMessagePlayer);

  enum class Wish { Login, Create, Back };
  engine::Event<Wish> wished;

  void OnStart() override;
  void OnClose() override { wished.Raise(Wish::Back); }
  bool VerifyInput(std::string& error) const;
  void DisplayErrorMessage(const std::string& message);
};

// The publisher names the account; a failure waits for a tap and tries again.
engine::Routine<> LandingInitSDKLoginPharse(engine::Ref<Landing> landing);

// With that account into the current server, or with the one that the player types. False when the
// player has to choose again.
engine::Routine<bool> LandingSDKLoginPharse(engine::Ref<Landing> landing);
engine::Routine<bool> LandingEditorLoginPharse(engine::Ref<Landing> landing);

}  // namespace app
