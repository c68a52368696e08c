// Who plays, and the way from the title into the game.
#pragma once
#include <string>

#include "engine/widgets/input_lock.h"
#include "engine/widgets/text_input.h"
#include "state/ask.h"
#include "state/wire.h"
#include "ui/view.h"

namespace app {

class Landing;

struct LoginMgr {
  // True: the publisher's login names the account. False: the player types account and password. Each
  // landing sets it from the scene and the stored settings (Landing::usePublisherLogin).
  static inline bool UsePublisherLoginSDK = false;

  // Both need a connection. After a success, GameData holds the player's whole state. An answer that the game cannot
  // use is reported as the error CLIENT_EXCEPTION.
  static engine::Routine<state::CallOutcome> LoginPlayer(std::string account, std::string password);
  static engine::Routine<state::CallOutcome> CreatePlayer(QuillornSprotoType::PlayerCreate::request account);

  // Loads the first tutorial battle, or the home scene.
  static void EnterGame();
};

// The account that last logged in through the form on this device. Its password is never stored.
struct StoredAccount {
  static std::string Id();  // empty when there is none
  static void Save(const std::string& id);
  static void RemovePassword();  // earlier versions of the game stored one
};

class ViewLogin : public ui::View {
 public:
  PART(engine::Button, buttonLogin, buttonCreate);
  PART(engine::TextInput, inputAccountId, inputPassowrd);
  PART(engine::Label, errorMessage, hint);  // the hint stands in the message's place until there is one
  PART(engine::PlayTween, errorMessagePlayer);

  enum class Wish { Login, Create, Back };
  // Carries an input lock from the click on, so that no other button can be pressed before a listener has handled it.
  engine::Event<Wish, engine::InputLock> wished;

  void OnStart() override;
  void OnStartTweenFinished() override { FocusFirstEmpty(); }
  void OnClose() override { Ask(Wish::Back); }
  bool VerifyInput(std::string& error) const;
  void DisplayErrorMessage(const std::string& message);

 private:
  void Ask(Wish wish) { wished.Raise(wish, engine::InputLock()); }
  void FocusFirstEmpty();  // the account field, or the password field when an account is filled in
};

// Logs in with the publisher's SDK, which names the account. After a failure it waits for a tap and tries again.
engine::Routine<> LandingInitSDKLoginPharse(engine::Ref<Landing> landing);

// These log in to the current server: the first with the publisher's account, the second through the form. False: the
// player goes back to the choice of servers.
engine::Routine<bool> LandingSDKLoginPharse(engine::Ref<Landing> landing);
engine::Routine<bool> LandingEditorLoginPharse(engine::Ref<Landing> landing);

}  // namespace app
