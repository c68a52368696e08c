/*
 * Logs a player in over the game connection, either with the account that the publisher's SDK
 * names or with the one typed into a form, and then starts the first scene. Both ways run Connect,
 * then LoginPlayer or CreatePlayer, which fill in the request and hand it to Enter; Enter waits
 * for the answer and lets Apply put it into the game's state. The result travels in a LoginOutcome
 * that the caller owns: success, an error, or neither when no answer came. TextOf and FormTextOf
 * turn a failed outcome into a message. Callbacks share heap-held answers with the waiting
 * routines, because they may fire after a routine has ended.
 */
#include "app/login.h"

#include <nlohmann/json.hpp>

#include "app/analytics.h"
#include "app/game_mgr.h"
#include "app/gateway.h"
#include "app/landing.h"
#include "app/publisher_sdk.h"
#include "app/scene_loading.h"
#include "app/servers.h"
#include "app/waits.h"
#include "core/encrypter.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/settings.h"
#include "engine/device/services.h"
#include "engine/scene/templates.h"
#include "net/errors.h"
#include "net/game_client.h"
#include "net/version.h"
#include "state/game_data.h"
#include "ui/view_manager.h"

namespace app {

using data::Loc;
using engine::Device;
using engine::Routine;
using engine::Settings;
using engine::Until;
using net::GameClient;
using QuillornSprotoType::PlayerCreate;
using QuillornSprotoType::PlayerLogin;
using state::GameData;
using namespace data::ERId;

COMPONENT(app::ViewLogin, ui::View,
          (buttonLogin, buttonCreate, inputAccountId, inputPassowrd, errorMessage, errorMessagePlayer))
VIEW(app::ViewLogin, "View/Landing/ViewLogin")

namespace {

int GetPlatform() {
  const std::string platform = Device::Platform();
  return platform == "iOS" ? 1 : platform == "Android" ? 2 : 0;
}

// What both calls say about the device and the game.
template <class Request>
void AddDevice(Request& request, const std::string& password) {
  // Needs the fields that the login and creation requests have in common. An empty password or
  // push token leaves its field unset, so an SDK login sends no password at all.
  request.version = net::Version::Number;
  request.deviceId = Device::Id();
  request.platform = GetPlatform();
  if (!password.empty()) request.password = password;
  if (const std::string token = engine::Services::push->Token(); !token.empty()) request.pushId = token;
}

template <class Response>
void Apply(const std::string& account, const std::string& password, const Response& response) {
  // Throwing here is caught in Enter, which turns it into a CLIENT_EXCEPTION error, so the player
  // is told of abnormal data.
  if (!response.player) throw std::runtime_error("The login came without a player");
  // The key joins account and player id: account "ann" with id 42 gives "ann42".
  GameLocalSave::Init(account + std::to_string(response.player->id));
  GameData::Player.SetAccount(account, password);
  GameData::Update(response);
  // Without a chosen server an empty ServerInfo stands in, and the login goes on.
  const ServerInfo server = GameServerData::CurrentServer.value_or(ServerInfo{});
  AnalyticsMgr::SetAccountServer(account, server.NameId + "|" + server.Name);
}

// Sends the request and waits until the callback sets `over`. `outcome` is a reference, so it must
// live until the routine has finished.
template <class Call>
Routine Enter(typename Call::request request, std::string password, LoginOutcome& outcome) {
  struct Reply {
    bool over = false;
    std::optional<typename Call::response> response;
  };
  const auto reply = std::make_shared<Reply>();  // an answer may come when nobody waits any more
  // Copied before the request is moved into SendAsync, since Apply needs it afterwards.
  const std::string account = request.accountId;
  GameClient::Instance().SendAsync<Call>(std::move(request), [reply](const Call::response* response, std::string_view) {
    // A null response still ends the wait but leaves `response` empty.
    if (response) reply->response = *response;
    reply->over = true;
  });
  co_await Until([&] { return reply->over; });

  // The outcome then stays without error and without success, which TextOf reads as a timeout.
  if (!reply->response) co_return;
  outcome.error = reply->response->error;
  if (outcome.error) co_return;
  try {
    Apply(account, password, *reply->response);
    outcome.succeeded = true;
  } catch (const std::exception& failure) {
    engine::ReportException("login");
    outcome.error = proto::Make<QuillornSprotoType::Error>({.code = net::CLIENT_EXCEPTION, .msg = failure.what()});
  }
}

// The optional has three states: empty while connecting, then true or false. The wait asks
// has_value(), so a failed connection ends it too.
Routine Connect(std::string account, bool& connected) {
  const auto answer = std::make_shared<std::optional<bool>>();
  GameClient::Instance().SetClientKey(std::move(account));
  GameClient::Instance().Connect([answer](bool done) { *answer = done; });
  co_await Until([&] { return answer->has_value(); });
  connected = **answer;
}

// What the player is told; 0: the server's own words.
int TextOf(const LoginOutcome& outcome) {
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
// Gives two codes a text of their own for the form and leaves the rest to TextOf; a ban, for
// instance, reads the same in both ways of logging in.
int FormTextOf(const LoginOutcome& outcome) {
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

Routine LoginMgr::LoginPlayer(std::string account, std::string password, LoginOutcome& outcome) {
  PlayerLogin::request request{.accountId = std::move(account)};
  AddDevice(request, password);
  return Enter<PlayerLogin>(std::move(request), std::move(password), outcome);
}

Routine LoginMgr::CreatePlayer(PlayerCreate::request account, LoginOutcome& outcome) {
  // Copied out first, because the request that holds it is moved away in the return statement.
  const std::string password = account.password;
  AddDevice(account, password);
  account.channelId = Landing::CHANNEL_ID_NUM;
  return Enter<PlayerCreate>(std::move(account), password, outcome);
}

void LoginMgr::EnterGame() {
  constexpr int LastBattleTutorial = 3;
  const std::string firstBattles = "battle_Boss";
  // Steps 1 to 3 lead into the battle scene; 0 or 4 leads home.
  const int tutorial = GameData::GetCurrentTutorial();
  // Without the scene of the first battles a new player begins at home.
  if (tutorial >= 1 && tutorial <= LastBattleTutorial && engine::Templates::Has("Scenes/" + firstBattles)) {
    GameData::firstEnterHome = false;
    GameLoadingManager::StartLoading("landing", firstBattles, LoadingGameLoadingWorker);
  } else {
    GameLoadingManager::StartLoading("landing", "Home", Landing2HomeGameLoadingWorker);
  }
}

StoredAccount StoredAccount::Load() {
  StoredAccount account{.id = Settings::Text("ACCOUNT_ID")};
  const std::string password = Settings::Text("ACCOUNT_PASSWORD");
  try {
    // The key comes from the device id, so text stored under another id can fail to decrypt. The
    // password then stays empty while the account id is kept.
    if (!password.empty()) account.password = core::DeviceEncrypter(Device::Id()).DecryptText(password);
  } catch (const std::invalid_argument&) {
    // Stored by another device: the player types it again.
  }
  return account;
}

void StoredAccount::Save() const {
  Settings::Set("ACCOUNT_ID", id);
  // An empty password is stored as empty text, which Load recognises and does not try to decrypt.
  Settings::Set("ACCOUNT_PASSWORD", password.empty() ? "" : core::DeviceEncrypter(Device::Id()).EncryptText(password));
  Settings::Flush();
}

// Only the account id is required. An empty password passes and is then left out of the request.
bool ViewLogin::VerifyInput(std::string& error) const {
  if (!inputAccountId->GetText().empty()) return true;
  error = Loc::Str(LOC_USER_NAME_NONE);
  return false;
}

void ViewLogin::DisplayErrorMessage(const std::string& message) {
  errorMessage->text = message;
  errorMessagePlayer->Play();
}

// Repeats the SDK login until it yields an account, with a tap from the player between attempts.
Routine LandingInitSDKLoginPharse(Landing& landing) {
  struct Answer {
    bool over = false;
    std::string data;  // empty: the login failed
  };
  for (;;) {
    // Each round has its own answer, so nothing left from a failed attempt can end the next wait.
    const auto answer = std::make_shared<Answer>();
    OrvSdkInterface::OnLoginSuc = [answer](const std::string& data) { *answer = {true, data}; };
    // Empty text is not valid JSON, so parse throws and a failed login takes the same path as
    // unreadable data.
    OrvSdkInterface::OnLoginFailed = [answer] { *answer = {true, ""}; };
    landing.workable->BeginWork(0);
    OrvSdkInterface::Login();
    co_await Until([&] { return answer->over; });
    landing.workable->EndWork();
    try {
      const nlohmann::json account = nlohmann::json::parse(answer->data);
      SDKPlayerData::UserId1 = Text(account, "PUID");
      SDKPlayerData::UserId2 = Text(account, "srcUID");
      co_return;
    } catch (const std::exception&) {
      // The login failed, or named nobody.
    }
    co_await landing.WaitForTap();
  }
}

// Tries to log in first and creates the player only when the server does not know the account, so
// a newcomer needs no separate step.
Routine LandingSDKLoginPharse(Landing& landing, bool& loggedIn) {
  const std::string account = SDKPlayerData::UserId1;
  landing.workable->BeginWork();
  LoginOutcome outcome;
  bool connected = false;
  co_await Connect(account, connected);
  if (connected) co_await LoginMgr::LoginPlayer(account, "", outcome);
  if (outcome.error && outcome.error->code == net::PLAYER_NOT_EXISTS) {
    // Clears the PLAYER_NOT_EXISTS error. Enter leaves the outcome untouched when no answer comes,
    // so a timeout during creation would otherwise be reported as the old error.
    outcome = {};
    PlayerCreate::request newcomer{.accountId = account};
    newcomer.sdkAccountId = SDKPlayerData::UserId2;
    co_await LoginMgr::CreatePlayer(newcomer, outcome);
  }
  landing.workable->EndWork();
  loggedIn = outcome.succeeded;
  if (loggedIn) co_return;

  if (!connected) GameClient::Instance().Disconnect();
  // Without a connection no request was sent and the outcome is empty, which TextOf would call a
  // timeout; hence the separate text.
  const int text = connected ? TextOf(outcome) : LOC_NETWORK_CONNECT_FAILED;
  // Zero comes only from an outcome with an error, so TellServerError has one to show.
  if (text)
    co_await Tell(Loc::Str(text), LOC_OK);
  else
    co_await TellServerError(outcome.error);
}

// One attempt with what stands in the form.
static Routine TryForm(Landing& landing, ViewLogin& view, bool isNew, bool& loggedIn) {
  std::string wrong;
  if (!view.VerifyInput(wrong)) {
    view.DisplayErrorMessage(wrong);
    co_return;
  }
  // A copy of the fields, so that what is saved after success is what was sent, even if the form
  // changes during the wait.
  const StoredAccount account{view.inputAccountId->GetText(), view.inputPassowrd->GetText()};
  landing.workable->BeginWork();
  LoginOutcome outcome;
  bool connected = false;
  co_await Connect(account.id, connected);
  if (connected && isNew) {
    PlayerCreate::request newcomer{.accountId = account.id};
    newcomer.password = account.password;
    co_await LoginMgr::CreatePlayer(newcomer, outcome);
  } else if (connected) {
    co_await LoginMgr::LoginPlayer(account.id, account.password, outcome);
  }
  landing.workable->EndWork();
  loggedIn = outcome.succeeded;
  if (loggedIn) {
    // Saved only after success, so a mistyped account does not replace the stored one.
    account.Save();
    co_return;
  }
  GameClient::Instance().Disconnect();
  if (!connected)
    co_await Tell(Loc::Str(LOC_NETWORK_CONNECT_FAILED), LOC_OK);
  else if (const int text = FormTextOf(outcome))
    view.DisplayErrorMessage(Loc::Str(text));
  else
    co_await TellServerError(outcome.error);
}

// Shows the form filled with the stored account and makes one attempt per wish, until one succeeds
// or the view is closed.
Routine LandingEditorLoginPharse(Landing& landing, bool& loggedIn) {
  auto& view = ui::ViewManager::Show<ViewLogin>();
  const StoredAccount last = StoredAccount::Load();
  view.inputAccountId->SetText(last.id);
  view.inputPassowrd->SetText(last.password);

  enum class Wish { None, Login, Create, Back };
  // Holds only the latest wish: the handlers overwrite it, and the loop below acts on it.
  const auto wish = std::make_shared<Wish>(Wish::None);
  view.buttonLogin->click.Set([wish] { *wish = Wish::Login; });
  view.inputPassowrd->submitted.Set([wish] { *wish = Wish::Login; });
  view.buttonCreate->click.Set([wish] { *wish = Wish::Create; });
  view.afterClose.Add([wish] { *wish = Wish::Back; });
  while (!loggedIn) {
    co_await Until([&] { return *wish != Wish::None; });
    // Taken and reset before the attempt, so a wish made while TryForm runs is kept for the next
    // round; after a success it is dropped.
    const Wish now = std::exchange(*wish, Wish::None);
    // `loggedIn` is still false here, which tells the caller that the player went back.
    if (now == Wish::Back) co_return;
    co_await TryForm(landing, view, now == Wish::Create, loggedIn);
  }
}

}  // namespace app
