/*
 * Connects to the chosen server, logs the player in or creates him, and starts the first scene.
 * Both ways in, the publisher's SDK and the account form, meet in EnterServer, which connects and
 * then calls LoginPlayer, CreatePlayer or both. A successful answer goes through TakePlayer, which
 * fills GameData before the landing calls EnterGame. Failures travel back as an Entry, and TextOf
 * or FormTextOf finds the words for them.
 */
#include "app/landing/login.h"

#include <nlohmann/json.hpp>

#include "app/game_mgr.h"
#include "app/landing/gateway.h"
#include "app/landing/landing.h"
#include "app/landing/servers.h"
#include "app/loading/scene_loading.h"
#include "app/services/analytics.h"
#include "app/services/publisher_sdk.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Tutorial.h"
#include "engine/base/settings.h"
#include "engine/device/services.h"
#include "net/errors.h"
#include "net/game_client.h"
#include "net/version.h"
#include "proto/player.sproto.h"
#include "state/game_data.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/ports/guide_port.h"
#include "ui/ui_helper.h"
#include "ui/view_manager.h"

namespace app {

using data::Loc;
using engine::Device;
using engine::Ref;
using engine::Routine;
using engine::Settings;
using net::GameClient;
using QuillornSprotoType::PlayerCreate;
using QuillornSprotoType::PlayerLogin;
using state::CallOutcome;
using state::GameData;
using ui::SystemMsgBox;
using namespace data::ERId;

VIEW(app::ViewLogin, ui::View, "View/Landing/ViewLogin")

namespace {

int GetPlatform() {
  const std::string platform = Device::Platform();
  return platform == "iOS" ? 1 : platform == "Android" ? 2 : 0;
}

// What both calls say about the device and the game.
template <class Request>
void AddDevice(Request& request, const std::string& password) {
  request.version = net::Version::Number;
  request.deviceId = Device::Id();
  request.platform = GetPlatform();
  // Logins through the publisher's SDK have no password, and the push token may not be there yet;
  // such fields are left alone.
  if (!password.empty()) request.password = password;
  if (const std::string token = engine::Services::push->Token(); !token.empty()) request.pushId = token;
}

template <class Response>
void TakePlayer(const Response& response, const std::string& account, const std::string& password) {
  // Checked before anything is changed, since the player's id is needed for the name of the local
  // save.
  if (!response.player) throw std::runtime_error("The login came without a player");
  // Account "anna" with player id 42 gets the save "anna42", so two players with the same account
  // name on different servers stay apart as long as their ids differ.
  GameLocalSave::Init(account + std::to_string(response.player->id));
  GameData::Player.SetAccount(account, password);
  GameData::Update(response);
  const ServerInfo server = GameServerData::CurrentServer.value_or(ServerInfo{});
  AnalyticsMgr::SetAccountServer(account, server.NameId + "|" + server.Name);
}

template <class Call>
Routine<CallOutcome> Enter(typename Call::request request, std::string password) {
  // Copied first, because the request is moved away in the next statement while TakePlayer still
  // needs the account.
  const std::string account = request.accountId;
  return state::Ask<Call>(std::move(request), TakePlayer<typename Call::response>, account, std::move(password))
      .InBackground()
      .Quietly()
      .Start();
}

// The id of the text that explains a failure; 0: the server's own message is shown.
int TextOf(const CallOutcome& outcome) {
  // Call this only after a failure: an outcome without an error is taken for a server that did not
  // answer.
  if (!outcome.error) return LOC_NETWORK_TIMEOUT;
  switch (outcome.error->code) {
    case net::PLAYER_BAN_LOGIN:
      return LOC_ACCOUNT_BAN;
    case net::CLIENT_EXCEPTION:
      return LOC_DATA_ABNORMAL;
    default:
      return 0;
  }
}
// Adds the two errors that the player can mend in the form, a name already taken and an account
// that does not exist. The rest is left to TextOf.
int FormTextOf(const CallOutcome& outcome) {
  if (!outcome.error) return TextOf(outcome);
  switch (outcome.error->code) {
    case net::PLAYER_EXISTS:
      return LOC_ALREADY_USERNAME;
    case net::PLAYER_NOT_EXISTS:
      return LOC_ALREADY_PASSWORD;
    default:
      return TextOf(outcome);
  }
}

}  // namespace

Routine<CallOutcome> LoginMgr::LoginPlayer(std::string account, std::string password) {
  PlayerLogin::request request{.accountId = std::move(account)};
  AddDevice(request, password);
  return Enter<PlayerLogin>(std::move(request), std::move(password));
}

Routine<CallOutcome> LoginMgr::CreatePlayer(PlayerCreate::request account) {
  // A copy, because account is moved from in the return statement below.
  const std::string password = account.password;
  AddDevice(account, password);
  // Sent only at creation. The number is there by now, as the landing waits for the SDK before its
  // first phase.
  account.channelId = Landing::CHANNEL_ID_NUM;
  return Enter<PlayerCreate>(std::move(account), password);
}

void LoginMgr::EnterGame() {
  const std::string firstBattles = "battle_Boss";
  const int tutorial = GameData::GetCurrentTutorial();
  // Without the tutorials of the first battles a new player begins at home.
  if (tutorial >= 1 && tutorial <= TUTORIAL_PROLOGUE_BOSS_BATTLE && ui::GuidePort::instance->HasTutorial(tutorial)) {
    // The landing has set this to true; it stays so only for a player who goes straight home.
    GameData::firstEnterHome = false;
    GameLoadingManager::StartLoading("landing", firstBattles, LoadingGameLoadingWorker);
  } else {
    GameLoadingManager::StartLoading("landing", "Home", Landing2HomeGameLoadingWorker);
  }
}

std::string StoredAccount::Id() { return Settings::Text("ACCOUNT_ID"); }

void StoredAccount::Save(const std::string& id) {
  Settings::Set("ACCOUNT_ID", id);
  Settings::Flush();
}

void StoredAccount::RemovePassword() {
  constexpr const char* Key = "ACCOUNT_PASSWORD";
  // Leaves early so that the settings are written only when there was something to remove.
  if (!Settings::Has(Key)) return;
  Settings::Remove(Key);
  Settings::Flush();
}

void ViewLogin::OnStart() {
  hint->Show(StoredAccount::Id().empty());
  buttonLogin->click.Set(this, [this] { Ask(Wish::Login); });
  inputPassowrd->submitted.Set(this, [this] { Ask(Wish::Login); });
  buttonCreate->click.Set(this, [this] { Ask(Wish::Create); });
}

void ViewLogin::FocusFirstEmpty() {
  (ui::UIHelper::IsBlank(inputAccountId->GetText()) ? inputAccountId : inputPassowrd)->Focus();
}

bool ViewLogin::VerifyInput(std::string& error) const {
  // Only the name is checked here; the password is for the server to judge.
  if (!ui::UIHelper::IsBlank(inputAccountId->GetText())) return true;
  error = Loc::Str(LOC_USER_NAME_NONE);
  return false;
}

void ViewLogin::DisplayErrorMessage(const std::string& message) {
  hint->Show(false);
  errorMessage->text = message;
  errorMessagePlayer->Play();
  FocusFirstEmpty();
}

Routine<> LandingInitSDKLoginPharse(Ref<Landing> landing) {
  // The answer is the account as JSON; empty when the login failed.
  const auto logIn = [](engine::Callback<const std::string&> answer) {
    OrvSdkInterface::OnLoginSuc = answer;
    // A failure calls the same callback as a success, so the Await ends either way and the catch
    // below deals with both.
    OrvSdkInterface::OnLoginFailed = engine::Unowned([answer] { answer(""); });
    OrvSdkInterface::Login();
  };
  for (;;) {
    ui::Work work = landing->workable->BeginWork(0);
    const std::optional<std::string> answer = co_await engine::Await<const std::string&>(logIn);
    // Ended by hand, because the object lives until the end of the loop's body and the work would
    // otherwise last through the wait for a tap.
    work.EndWork();
    try {
      const nlohmann::json account = nlohmann::json::parse(answer.value_or(""));
      SDKPlayerData::UserId1 = Text(account, "PUID");
      SDKPlayerData::UserId2 = Text(account, "srcUID");
      co_return;
    } catch (const std::exception&) {
      // The login failed, or its answer had no account: a tap tries again.
    }
    co_await landing->WaitForTap();
  }
}

namespace {

// The form's two buttons lead to Login and Create. An SDK account uses LoginOrCreate, since nobody
// has said whether it is already known to this server.
enum class Way { Login, Create, LoginOrCreate };

// How an attempt to get into the game has ended. True: the player is logged in.
struct Entry {
  // Kept apart from the outcome, which stays empty without a connection and would then read like a
  // timeout.
  bool connected = false;
  CallOutcome outcome;
  explicit operator bool() const { return bool(outcome); }
};

// Connects to the current server and logs in. After a failure the connection is closed.
Routine<Entry> EnterServer(Ref<Landing> landing, PlayerCreate::request player, Way way) {
  // Held until the routine returns, so it spans connecting, login and creation.
  const ui::Work work = landing->workable->BeginWork();
  GameClient::Instance().SetClientKey(player.accountId);
  const auto connect = [](engine::Callback<bool> done) { GameClient::Instance().Connect(done); };
  Entry entry{.connected = (co_await engine::Await<bool>(connect)).value_or(false)};
  if (entry.connected && way != Way::Create)
    entry.outcome = co_await LoginMgr::LoginPlayer(player.accountId, player.password);
  // With LoginOrCreate an unknown account first gets PLAYER_NOT_EXISTS from LoginPlayer; that
  // makes isNew true, and the outcome of CreatePlayer replaces the error. Any other login error
  // stands, and nothing is created.
  const bool isNew =
      way == Way::Create || (way == Way::LoginOrCreate && entry.outcome.ErrorCode() == net::PLAYER_NOT_EXISTS);
  if (entry.connected && isNew) entry.outcome = co_await LoginMgr::CreatePlayer(player);
  // The next attempt may go to another server and has to connect anew.
  if (!entry) GameClient::Instance().Disconnect();
  co_return entry;
}

// Tells in a box why the login has failed. `text` explains a failure after the connection was made; 0: the server's own
// message.
Routine<> TellFailure(Entry entry, int text) {
  // Comes first, because without a connection the text handed in rests on an empty outcome.
  if (!entry.connected) text = LOC_NETWORK_CONNECT_FAILED;
  if (text) return SystemMsgBox::Tell(Loc::Str(text), LOC_OK);
  // The error is sure to exist here: TextOf returns 0 only for an outcome that has one, and a
  // failed connection has been given its text above.
  return SystemMsgBox::TellServerError(*entry.outcome.error);
}

// One attempt with what stands in the form, which may close before the answer. True: the player is logged in.
Routine<bool> TryForm(Ref<Landing> landing, Ref<ViewLogin> view, bool isNew, engine::InputLock lock) {
  std::string wrong;
  if (!view->VerifyInput(wrong)) {
    view->DisplayErrorMessage(wrong);
    co_return false;
  }
  // Name and password are copied before the wait, as the form may be gone when the answer comes.
  PlayerCreate::request player{.accountId = view->inputAccountId->GetText()};
  player.password = view->inputPassowrd->GetText();
  const Entry entry = co_await EnterServer(landing, player, isNew ? Way::Create : Way::Login);
  // Released before any message, so that the player can answer a box or correct the form.
  lock.Release();
  if (entry) {
    // Saved only after success, so a mistyped name is not offered next time.
    StoredAccount::Save(player.accountId);
    co_return true;
  }
  // A name already taken gives a text and appears in the form. A failed connection, or an error
  // without a text of its own, gives 0 and appears in a box.
  const int text = entry.connected ? FormTextOf(entry.outcome) : 0;
  if (!text)
    co_await TellFailure(entry, 0);
  else if (view)
    view->DisplayErrorMessage(Loc::Str(text));
  co_return false;
}

}  // namespace

Routine<bool> LandingSDKLoginPharse(Ref<Landing> landing) {
  PlayerCreate::request player{.accountId = SDKPlayerData::UserId1};
  player.sdkAccountId = SDKPlayerData::UserId2;
  // The password stays empty, so AddDevice adds none.
  const Entry entry = co_await EnterServer(landing, player, Way::LoginOrCreate);
  if (!entry) co_await TellFailure(entry, TextOf(entry.outcome));
  co_return bool(entry);
}

Routine<bool> LandingEditorLoginPharse(Ref<Landing> landing) {
  using Wish = ViewLogin::Wish;
  const Ref<ViewLogin> view = &ui::ViewManager::Show<ViewLogin>();
  view->inputAccountId->SetText(StoredAccount::Id());
  // Ends when the form closes, and the false below sends the landing back to the choice of server.
  // After a failed attempt the form stays open for another.
  while (view && !view->IsClosing()) {
    auto heard = co_await Next(view->wished);
    if (!heard) break;
    auto& [wish, lock] = *heard;
    // The lock moves into TryForm, which holds it until the server has answered. Back is not tried
    // at all; the loop's condition then sees whether the form is closing.
    if (wish != Wish::Back && co_await TryForm(landing, view, wish == Wish::Create, std::move(lock))) co_return true;
  }
  co_return false;
}

}  // namespace app
