// A prepared player at home, with a server that can be made to misbehave:
//
//   TEST_F(MailTest, ARefusedClaimCanBeRepeated) {
//     LogIn();
//     ...
//     Refused([&] { Tap("buttonClaim"); });
//     Lost([&] { Tap("buttonClaim"); });
//     AnsweredAfter([&] { Tap("buttonClaim"); }, [&] { view.Close(); });
//     ExpectSameAfterLogin();
//   }
#pragma once
#include "app/game_mgr.h"
#include "core/save_store.h"
#include "net/errors.h"
#include "proto/player.sproto.h"
#include "state/ask.h"
#include "tests/app/app_test.h"
#include "tests/state/client_state.h"
#include "ui/view_manager.h"

namespace features {

class FeatureTest : public app::AppTest {
 protected:
  using Action = std::function<void()>;

  FeatureTest() { core::VellSave::ClearAllSave({}); }  // the test before has left its saves in memory

  // A file of tests/scripts/players. Returns when the home base stands.
  void LogIn(const std::string& player = "veteran") {
    account = server->AddPlayer("tests/scripts/players/" + player + ".json");
    GoToForm();
    EnterAccount();
  }
  void LogInAgain() {
    app::GameMgr::RestartGame();
    GoOnToForm();
    EnterAccount();
  }
  void EnterAccount() {
    Type("inputAccountId", account);
    Tap("ViewLogin/card/buttonLogin");
    ASSERT_TRUE(Until([] { return engine::Scenes::Current() == "Home" && !engine::Scenes::Find("LoadingWorker"); }));
    Pass(5);
  }
  // The clock passes the next 05:00 while the player is busy, so the server lets him play on.
  void PlayOverFive() {
    using namespace std::chrono_literals;
    localserver::MoveClockTo(5h - 1min);
    engine::Engine::Run(state::Ask<state::wire::PlayerRandomName>({}).Start());
    Pass(1);
    localserver::MoveClock(2min);
    Pass(1);
  }
  // What the screens have made of the answers is what the server holds. Closes all screens.
  void ExpectSameAfterLogin() {
    const std::set<std::string> before = state::ClientState();
    const int energy = state::GameData::Player.Energy();
    LogInAgain();
    EXPECT_THAT(state::Differences(before, state::ClientState()), testing::IsEmpty());
    EXPECT_NEAR(state::GameData::Player.Energy(), energy, 1);  // one may grow back meanwhile
  }

  void HitEscape() {
    for (const auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp})
      engine::Input::Send({.kind = kind, .key = engine::Key::Escape});
    Pass(1);
  }

  template <class View>
  static View* Shown() {
    return ui::ViewManager::GetView<View>();
  }
  template <class View>
  bool Opens() {
    return Until([] { return Shown<View>() && !engine::InputLock::Locked(); });
  }
  template <class View>
  bool Closes() {
    return Until([] { return !Shown<View>(); });
  }

  // The server refuses the call that `send` makes; the box that says so is closed.
  void Refused(const Action& send, int64_t code = net::SERVER_ERROR) {
    server->game.faults.error = code;
    send();
    EXPECT_NE(CloseBox(), "no box");
    server->game.faults = {};
    ExpectInput();
  }
  // The connection breaks before the call arrives. Returns when the client has given the call up.
  void Lost(const Action& send) {
    server->game.faults.in = 0;
    send();
    Pass(1);
    server->game.faults = {};
    const auto boxed = [] { return engine::Scenes::Find("LAB_Content") != nullptr; };
    Until([&] { return boxed() || !engine::InputLock::Locked(); });
    if (boxed()) CloseBox();
    ExpectInput();
  }
  // The call is done, but its answer waits until `meanwhile` has happened.
  void AnsweredAfter(const Action& send, const Action& meanwhile) {
    server->game.faults.hold = true;
    send();
    Pass(0.3f);
    meanwhile();
    Pass(1);
    server->game.faults = {};
    Pass(1);
    ExpectInput();
  }
  void ExpectInput() {
    EXPECT_TRUE(Until([] { return !engine::InputLock::Locked(); })) << "input stays locked";
  }

  std::string account;
};

}  // namespace features
