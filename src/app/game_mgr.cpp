/*
 * Reacts to what happens around a running game: pauses, notices from the server, failed writes and
 * a new day. Created subscribes the one GameMgr to these events. Maintenance and a new game day
 * lead to RestartGame, which resets the connections and enters the landing again; after other
 * pauses CheckConnections tests whether they still answer. mSyncing, mLastSyncTime and mWork
 * describe calls to the server, so a restart clears them. GameLocalSave stands apart and empties
 * saves that a new version or language has made stale.
 */
#include "app/game_mgr.h"

#include "app/landing/landing.h"
#include "app/landing/servers.h"
#include "app/loading/scene_loading.h"
#include "app/services/analytics.h"
#include "app/services/device_time.h"
#include "app/services/notify.h"
#include "app/services/reports.h"
#include "core/save_store.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_system.h"
#include "engine/base/files.h"
#include "engine/device/app.h"
#include "engine/device/services.h"
#include "engine/scene/engine.h"
#include "net/chat_manager.h"
#include "net/game_client.h"
#include "net/version.h"
#include "proto/player.sproto.h"
#include "state/game_data.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "state/quests/activity_info.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/ports/ports.h"
#include "ui/sound/bgm_manager.h"

namespace app {

using core::VellSave;
using data::Loc;
using net::ChatManager;
using net::GameClient;
using state::GameData;
using namespace data::ERId;
using namespace std::chrono_literals;

COMPONENT(app::GameMgr, engine::Component)

namespace {

// Lets the network code restart the game and upload logs through an interface, without knowing the
// app's classes.
struct AppScreen : ui::NetScreen {
  void RestartGame() override { GameMgr::RestartGame(); }
  void UploadUserLog(const std::string& type, const std::string& log) override {
    FatalErrorMgr::UploadUserLog(type, log);
  }
};

constexpr uint64_t Maintenance = 1;

}  // namespace

void GameMgr::Created() {
  mWorkable = &GetObject().Add<ui::Workable>();
  net::Ports::screen = std::make_unique<AppScreen>();
  state::Ports::screen = std::make_unique<ui::StateScreen>();
  GameClient::Instance().OnReceiveNotify.Add(this, &GameMgr::OnNotify);
  engine::App::paused.Add(this, &GameMgr::OnPaused);
  engine::App::resumed.Add(this, &GameMgr::OnResumed);
  engine::App::quit.Add(this, &GameMgr::OnQuit);
  engine::Files::writeFailed.Add(this, &GameMgr::OnWriteFailed);
  // A write may have failed before this object subscribed. The stored error makes up for the
  // missed event.
  if (engine::Files::writeError) Run(OnWriteFailed());
  engine::App::focused.Add(
      this, [](bool gained) { engine::Services::advertising->Send({gained ? "activateApp" : "deactivateApp", {}}); });
}

void GameMgr::Synchronize(engine::Callback<> onComplete, bool force) {
  using Call = QuillornSprotoType::Synchronize;
  // If the last answer came at 12:00:30, a call at 12:01:10 is dropped and one at 12:01:30 goes
  // out, as exactly a minute is no longer below the limit. The absolute value keeps a device clock
  // that was set back from blocking calls until it catches up. `force` also passes over a call
  // still under way.
  if (!force && (mSyncing || (mLastSyncTime && std::chrono::abs(DeviceTime::Now() - *mLastSyncTime) < 1min))) return;
  mSyncing = true;
  const auto answered = [this, onComplete](const Call::response* answer, std::string_view) {
    mSyncing = false;
    // Set for a failed answer too, so the next unforced attempt waits a minute as well.
    mLastSyncTime = DeviceTime::Now();
    if (answer && !answer->HasError()) {
      if (answer->serverTime.Has()) core::TimeClock::SyncTime(answer->serverTime, answer->timezoneOffset);
      GameData::ActivityInfo.hasRewardSynServer = answer->hasCompleteActivity;
      GameData::GuildData.OpenGuildTeam = answer->guildTeamIsOpen;
      GameData::GuildData.GuildArenaBattleCount = int(answer->guildArenaCount);
      GameData::GetGuildCurrentTeamData().IsEstablishedSynchronize = answer->guildTeamIsEstablished;
      // Raised after the clock and the flags are set, so listeners already see the new state;
      // `onComplete` comes after them.
      synchronized.Raise(*answer);
    }
    onComplete();
  };
  GameClient::Instance().SendAsync<Call>({.maxMailId = maxMailId()}, {this, answered});
}

void GameMgr::OnNotify(uint64_t code) {
  constexpr uint64_t NoGuild = 1002;
  if (code == NoGuild) state::GameData::UpdateGuildId(0);
  if (code != Maintenance) return;
  GameClient::Instance().Disconnect("got notify to exit");
  GameClient::Instance().Reset();  // a call that has just gone out would lock the box until its time is up
  ui::SystemMsgBox::Force(Loc::Str(LOC_SERVER_WILL_CLOSE_TO_MAINTAIN), Loc::Str(LOC_OK), RestartGame);
}

void GameMgr::RestartGame() {
  GameLoadingManager::Stop();
  if (ChatManager::IsExist()) ChatManager::Instance().Disconnect();
  GameClient::Instance().Reset();
  // If the answer to a running call no longer comes, a flag left at true would stop every later
  // unforced Synchronize.
  Instance().mSyncing = false;
  Instance().mLastSyncTime.reset();  // the next login must hear of its mail, also within the minute
  Instance().mWork.EndWork();
  restarting.Raise();
  ui::BGMManager::Instance().Stop(0, 0.1f);
  GameServerData::SaveLoggedServers();
  engine::Engine::Run(Landing::Enter());
}

// The box must outlive a change of scenes, as a login is often the first to write.
engine::Routine<> GameMgr::OnWriteFailed() {
  // Read before the wait, since another write could change the error while a box is still open.
  const bool isFull = engine::Files::IsDiskFull(engine::Files::writeError);
  co_await engine::Until([] { return !ui::SystemMsgBox::IsExist(); });
  ui::SystemMsgBox::Force(Loc::Str(isFull ? LOC_SAVE_DISK_FULL : LOC_SAVE_FOLDER_LOCKED), Loc::Str(LOC_OK), {});
}

// Saves as thoroughly as OnQuit does, because a mobile system may end a paused app without telling
// it.
void GameMgr::OnPaused() {
  mPauseAt = DeviceTime::Now();
  NotifyMgr::RegisterAllEvents();
  GameServerData::SaveLoggedServers();
  VellSave::SaveAll();
  AnalyticsMgr::StopReporting();
}

void GameMgr::OnResumed() {
  AnalyticsMgr::StartReporting();
  const core::DateTime now = DeviceTime::Now();
  // Does nothing about connections or the day if no pause was noted or the device's clock was set
  // back meanwhile. The scheduled notifications are cancelled in any case.
  if (mPauseAt && *mPauseAt < now) {
    // A new game day during a battle doesn't restart the game; the connections are checked
    // instead.
    if (DeviceTime::GameDay(*mPauseAt) < DeviceTime::GameDay(now) && !isInBattle())
      RestartGame();
    else
      CheckConnections();
  }
  NotifyMgr::CancelAllEvents();
}

void GameMgr::OnQuit() {
  GameServerData::SaveLoggedServers();
  VellSave::SaveAll();
}

void GameMgr::CheckConnections() {
  GameClient& client = GameClient::Instance();
  const core::TimeSpan idle(engine::Time::DeviceTicks() - client.LastSendTime());
  // After 16 idle minutes outside a battle the connection is closed without a ping. In a battle
  // the same pause leads to the ping below, which closes it only if no answer comes.
  if (client.IsConnected() && idle >= 15min && !isInBattle()) {  // a fight in the arena ends with its connection
    client.Disconnect("idle for too long");
  } else if (client.IsConnected() && !mWorkable->Working()) {
    // The work is held until the ping is answered or given up, and RestartGame ends it too. If
    // other work is already under way, no ping is sent.
    mWork = mWorkable->BeginWork();
    client.Ping({this, [this](bool answered) {
                   mWork.EndWork();
                   if (!answered) GameClient::Instance().Disconnect("no answer after a pause");
                 }});
  }
  if (!ChatManager::IsExist() || !ChatManager::Instance().IsConnected()) return;
  // Chat is tested separately from the game connection and, unlike it, is connected again at once
  // when the ping fails.
  ChatManager::Instance().Ping([](bool answered) {
    if (answered) return;
    ChatManager::Instance().Disconnect();
    ChatManager::Instance().Connect();
  });
}

// Empties these saves unless the default object holds the same value under this key.
static void Renew(std::string_view key, std::string_view value, std::initializer_list<std::string_view> saves) {
  if (VellSave::GetString(key) == value) return;
  if (!VellSave::WasDefaultBroken())  // a damaged file has lost the key, which says nothing of the others
    for (const std::string_view name : saves)
      if (VellSave::HasSaveObj(name)) VellSave::GetSaveObj(name).DeleteAll();
  // Stored even when the saves were spared, so the next login finds the value equal and leaves
  // them alone.
  VellSave::SetString(key, value);
}

void GameLocalSave::Init(const std::string& accountId) {
  // Has to come first, as Renew reads its keys from the saves that this opens.
  VellSave::Init(accountId);
  Renew(
      "#GameVersion#", net::Version::Number,
      {VellSave::MAIL_SAVE, VellSave::QUEST_SAVE, VellSave::ARENA_SAVE, VellSave::GUILDARENA_SAVE,
       VellSave::PROMOTE_SAVE, VellSave::BATTLE_SAVE, VellSave::GAME_SAVE, VellSave::RANK_SAVE, VellSave::PATROL_SAVE});
  Renew("#GameLanguage#", data::LocalizationMgr::LanguageNameDic.at(data::LocalizationMgr::CurrentLanguage()),
        {VellSave::MAIL_SAVE, VellSave::ARENA_SAVE, VellSave::RANK_SAVE, VellSave::PATROL_SAVE});
  VellSave::SaveAll();
  // Auto battle starts at 0 after every login, whether or not the game save was emptied above.
  VellSave::GetSaveObj(VellSave::GAME_SAVE).SetInt("AutoBattle", 0);
}

}  // namespace app
