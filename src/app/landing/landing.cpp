/*
 * Prepares the services, then leads the player from the title to the game. Started fills the
 * static settings that later phases read and ends by running Land, which runs StartLanding as a
 * routine of its own, so that a throw in a phase shows up as Failed(). The phases follow strictly:
 * SDK, version, patch, tables, tap, news, server list, then server choice and login until one
 * succeeds.
 */
#include "app/landing/landing.h"

#include "app/game_mgr.h"
#include "app/landing/announcements.h"
#include "app/landing/login.h"
#include "app/landing/patch.h"
#include "app/landing/server_views.h"
#include "app/landing/version_check.h"
#include "app/services/analytics.h"
#include "app/services/publisher_sdk.h"
#include "app/services/reports.h"
#include "core/asset_bundle.h"
#include "core/forbid_words.h"
#include "data/csv_manager.h"
#include "data/localisation.h"
#include "data/tables/BGM.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "engine/base/settings.h"
#include "engine/device/app.h"
#include "engine/device/services.h"
#include "engine/scene/engine.h"
#include "engine/scene/scenes.h"
#include "net/version.h"
#include "state/game_data.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/sound/bgm_manager.h"
#include "ui/sound/sfx_manager.h"
#include "ui/sound/sound_settings.h"

namespace app {

using engine::Frames;
using engine::Routine;
using engine::Seconds;
using engine::Until;
using state::GameData;

COMPONENT(app::Landing, engine::Component)

void Landing::Started() {
  engine::App::frameRate = 30;
  FatalErrorMgr::Init();
  LoginMgr::UsePublisherLoginSDK = engine::Settings::Number("USE_PUBLISHER_LOGIN", usePublisherLogin) != 0;
  // Only the account id is kept between runs; a password still in the settings is deleted here.
  StoredAccount::RemovePassword();
  SERVER_GROUP_NUM = serverGroup;
  ANALYTICS_APP_ID = analyticsAppId;
  // Must come before Land() runs, because AskGateway builds each address from GATEWAY_URL.
  UpdateGateway();
  InitPublisherSDK();
  engine::Services::push->Register();
  GameMgr::Init();
  core::AssetBundleMgr::Init();
  ui::SoundSettings::Init();
  GameServerData::ReadLoggedServers();
  GameServerData::Init();
  // After a restart the tables are still loaded, and LandingStartLoadCsv returns before its own
  // GameData::Init(). The state is therefore reset here.
  if (data::CsvManager::isInit) GameData::Init();
  GameData::firstEnterHome = true;
  started.Raise();

  ui::BGMManager::Instance().Play(data::ERId::BGM_HOME);
  version->text = net::Version::Number;
  goContinue->SetActive(false);
  slider->Show(false);
  StartPlayTitleAnimation();
  Run(Land());
}

static void TellDamagedFiles() {
  ui::SystemMsgBox::Force(data::Loc::Str(data::ERId::LOC_GAME_FILES_DAMAGED),
                          data::Loc::Str(data::ERId::LOC_RESTART_GAME), GameMgr::RestartGame);
}

Routine<> Landing::Enter() {
  // Run as a separate routine, so that a failed load can be asked for afterwards with Failed().
  const engine::RoutineRef built = engine::Engine::Run(engine::Scenes::Load("landing"));
  co_await built;
  if (built.Failed()) TellDamagedFiles();
}

// When a phase throws, as on a damaged table, the player is told.
Routine<> Landing::Land() {
  const engine::RoutineRef phases = Run(StartLanding());
  co_await phases;
  if (phases.Failed()) TellDamagedFiles();
}

// The SDK is initialised once per run; a restart of the game only reports the start again.
void Landing::InitPublisherSDK() {
  if (IsInitPublisherSDK) return AnalyticsMgr::OnEvent(AnalyticsEventType::GameStart);
  OrvSdkInterface::OnInitSuc = [](const std::string&) {
    SDK_CHANNEL_ID = "CHANNEL_10003";
    CHANNEL_ID_NUM = 10003;
    AnalyticsMgr::Init();
    AnalyticsMgr::OnEvent(AnalyticsEventType::GameStart);
    // Set last: StartLanding waits for this flag, and by then the channel number and the analytics
    // must be ready.
    IsInitPublisherSDK = true;
  };
  OrvSdkInterface::Init();
}

// An address set in gatewayAddress wins. Otherwise the enum's value is the index: REGIONAL_TEST is
// 3 and picks the fourth entry, so both orders must stay the same.
void Landing::UpdateGateway() { GATEWAY_URL = gatewayAddress.empty() ? gateways[size_t(gateway)] : gatewayAddress; }

void Landing::StartPlayTitleAnimation() {
  playTween->Play(100);
  playTween->finished.Once(this, [this] { playTween->Play(101); });
}

Routine<> Landing::StartLanding() {
  co_await Until([] { return IsInitPublisherSDK; });
  if (data::LocalizationMgr::IsSubstitute())
    co_await ui::SystemMsgBox::Tell(data::Loc::Str(data::ERId::LOC_LANGUAGE_DAMAGED), data::ERId::LOC_OK);
  co_await LandingCheckUpgradePharse();
  co_await LandingAutoUpdate();
  ui::SFXManager::Instance().Play(data::ERId::SFX_LANDING);
  co_await LandingStartLoadCsv();
  co_await WaitForTap();
  if (LoginMgr::UsePublisherLoginSDK) co_await LandingInitSDKLoginPharse(this);
  co_await LandingGetGroupAnnouncementPharse(this);
  co_await LandingGetServersPharse();
  // A false result means that the player left the form or the login failed. Either way he chooses
  // a server again, so he can try another one.
  for (bool loggedIn = false; !loggedIn;) {
    co_await LandingSelectServerPharse();
    if (LoginMgr::UsePublisherLoginSDK)
      loggedIn = co_await LandingSDKLoginPharse(this);
    else
      loggedIn = co_await LandingEditorLoginPharse(this);
  }
  LoginMgr::EnterGame();
}

// The bar shows a hundredth for each table, and fills up when the last ones are there.
Routine<> Landing::LandingStartLoadCsv() {
  constexpr int TablesInFrame = 28;  // about 15 ms of work; with 3 the bar alone took 1.3 s
  constexpr float Share = 0.01f;
  core::ForbidWordsManager::Init();  // also when the server of this machine has loaded the tables already
  if (data::CsvManager::isInit) co_return;
  slider->SetValue(0);
  slider->Show(true);
  auto tables = data::CsvManager::ForeachDeserialize();
  // Each step loads one table. With 60 tables the routine lets a frame pass after the 28th and the
  // 56th.
  for (int loaded = 1; tables.Step(); ++loaded) {
    slider->SetValue(slider->Value() + Share);
    if (loaded % TablesInFrame == 0) co_await Frames(1);
  }
  ui::SFXManager::Instance().Init();
  co_await Frames(1);
  // On a first start Started had to skip this call, as the tables were not there yet.
  GameData::Init();
  // Covers the share that the tables left over: 60 tables bring the bar to about 0.6, and the
  // other 40 frames take some 1.3 seconds at 30 frames per second.
  while (slider->Value() < 1) {
    slider->SetValue(slider->Value() + Share);
    co_await Frames(1);
  }
  co_await Seconds(0.5f);
  slider->Show(false);
}

Routine<> Landing::WaitForTap() {
  goContinue->SetActive(true);
  co_await Next(buttonContinue->click);
  goContinue->SetActive(false);
}

}  // namespace app
