#include "tests/app/app_test.h"

#include "app/game_mgr.h"
#include "app/landing/announcements.h"
#include "app/services/publisher_sdk.h"
#include "core/asset_bundle.h"
#include "engine/base/resources.h"
#include "engine/device/app.h"
#include "engine/device/services.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/interface.h"
#include "net/errors.h"
#include "net/game_client.h"
#include "ui/boxes/system_msg_box.h"

namespace app {
namespace {

using state::GameData;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct LandingTest : AppTest {
  static std::string FocusedField() {
    const engine::TextInput* field = engine::TextInput::Focused();
    return field ? field->GetObject().name : "";
  }
};

TEST_F(LandingTest, LeadsANewPlayerHomeAndRemembersOnlyTheAccount) {
  GoHome();
  EXPECT_EQ(GameData::Player.AccountId, "anna");
  EXPECT_THAT(gateway.asked,
              testing::Contains("/getserverlist?group=0&channel=10003&sdk=ORV&sdk_channel=CHANNEL_10003"));
  EXPECT_EQ(engine::Settings::Text("ACCOUNT_ID"), "anna");
  EXPECT_THAT(engine::Files::Read(folder / "settings.json").value(), testing::Not(HasSubstr("PASSWORD")));

  GameMgr::RestartGame();
  GoOnToForm();
  EXPECT_FALSE(GameData::IsLoaded());
  EXPECT_TRUE(Until([] { return FocusedField() == "inputPassowrd"; }));
  EXPECT_EQ(Scenes::Find("inputAccountId")->Get<engine::TextInput>()->GetText(), "anna");
  EXPECT_EQ(engine::TextInput::Focused()->GetText(), "");
  Type("inputPassowrd", "secret");
  Tap("ViewLogin/card/buttonLogin");
  EXPECT_TRUE(Until([] { return Scenes::Current() == "Home"; }));
  EXPECT_TRUE(GameData::IsLoaded());
}

TEST_F(LandingTest, RemovesAPasswordThatAnEarlierVersionStored) {
  engine::Settings::Set("ACCOUNT_PASSWORD", "c2VjcmV0");
  engine::Settings::Flush();
  OpenTitle();
  ASSERT_TRUE(See("goContinue"));
  engine::Settings::Reload();
  EXPECT_FALSE(engine::Settings::Has("ACCOUNT_PASSWORD"));
}

// Every fault of the gateway's answer shows one box, and closing the box asks the gateway again.
TEST_F(LandingTest, AsksTheGatewayAgain) {
  struct Case {
    const char* path;
    ScriptedGateway::Answer wrong;
    std::string box;
  };
  const Case cases[] = {
      {"/getversion", {"", 500}, Str(LOC_GET_VEISION_FAIL)},
      {"/getversion", {"<html>"}, Str(LOC_GET_VEISION_FAIL)},
      {"/getversion", {R"({"error":-1})"}, Str(LOC_GET_VEISION_FAIL)},
      {"/getversion", {"", 0}, Str(LOC_GET_VEISION_FAIL)},
      {"/getpatch", {"", 404}, Str(LOC_NETWORK_CONNECT_FAILED)},
      {"/getpatch", {R"({"error":3,"content":"no disk"})"}, data::Loc::Str(LOC_ALERT_ERROR_CODE, 5)},
      {"/getpatch", {R"({"size":"big"})"}, data::Loc::Str(LOC_ALERT_ERROR_CODE, 2)},
      {"/getpatch", {R"({"size":1e300})"}, data::Loc::Str(LOC_ALERT_ERROR_CODE, 2)},
      {"/getgroupannouncement", {"{}"}, Str(LOC_PARSE_ANNOUNCEMENT_FAILED)},
      {"/getgroupannouncement", {"", 0}, Str(LOC_GET_ANNOUNCEMENT_TIME_OUT)},
      {"/getserverlist", {"", 500}, Str(LOC_GET_SERVER_FAILED)},
      {"/getserverlist", {R"([{"id":1}])"}, Str(LOC_PARSE_SERVER_FAILED)},
      {"/getserverlist",
       {R"([{"id":18446744073709551615,"name_id":"","area":1,"name":"","ip":"","port":1,"chat_ip":"","chat_port":1,
             "status":"","flag":"","online_user_num_state":""}])"},
       Str(LOC_PARSE_SERVER_FAILED)},
      {"/getserverlist", {std::string(2 << 20, ' ') + "[]"}, Str(LOC_GET_SERVER_FAILED)},
      {"/getserverlist", {"[]"}, "No active servers"},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.path + (": " + one.wrong.body));
    const auto good = std::exchange(gateway.answers[one.path], one.wrong);
    OpenTitle();
    Until([] { return ui::SystemMsgBox::IsExist() || Scenes::Find("goContinue"); });
    if (!ui::SystemMsgBox::IsExist()) Tap("buttonContinue");
    if (std::string(one.path) == "/getserverlist") Tap("ViewAnnouncement/card/buttonClose");
    ASSERT_TRUE(Until([] { return ui::SystemMsgBox::IsExist(); }));
    gateway.answers[one.path] = good;
    EXPECT_EQ(CloseBox(), one.box);
    EXPECT_TRUE(Until([] { return Scenes::Find("goContinue") || Scenes::Find("ViewSelectServer"); }));
  }
}

TEST_F(LandingTest, AnOldVersionGetsTheAddressOfTheNewOne) {
  std::vector<std::string> opened;
  engine::Device::openAddress = [&](const std::string& address) {
    opened.push_back(address);
    return true;
  };
  gateway.answers["/getversion"] = {
      R"({"error":1,"client_ver":"0.9.10","latest_ver":"1.0","download_url":"https://example.org/new"})"};
  OpenTitle();
  ASSERT_TRUE(See("UpgradeMessageBox"));
  EXPECT_THAT(Scenes::Find("lineMsg1")->Get<engine::Label>()->text, HasSubstr("1.0"));
  Tap("buttonOk");
  Tap("buttonOk");
  Pass(1);
  EXPECT_THAT(opened, ElementsAre("https://example.org/new", "https://example.org/new"));
  EXPECT_TRUE(Scenes::Find("UpgradeMessageBox"));
  EXPECT_THAT(gateway.asked, ElementsAre(HasSubstr("/getversion?version=0.9.10&group=0&platform=Linux&channel=10003")));
  engine::Device::openAddress = {};
}

TEST_F(LandingTest, APatchIsDownloadedWhole) {
  const std::string patch = core::AssetBundle::Write({{"assets/resources/version.txt", "9.0"}});
  const uint32_t crc = core::AssetBundle::Read(patch)->Checksum();
  gateway.answers["/getpatch"] = {fmt::format(R"({{"version":"9.0","url":"{}/patch","size":{},"crc":{},"error":0}})",
                                              gateway.Address(), patch.size(), crc)};
  gateway.answers["/patch"] = {patch + "more than was declared"};
  engine::Device::reachability = [] { return engine::Device::Network::Carrier; };
  OpenTitle();
  Tap("ViewNewPatch/card/buttonOk");
  Tap("ViewConfirmCarrierDownload/card/buttonCancel");  // without the patch nobody can play, so the question comes back
  Tap("ViewNewPatch/card/buttonOk");
  Tap("ViewConfirmCarrierDownload/card/buttonOk");
  for (const std::string& next : {std::string("damaged on the way"), patch}) {
    ASSERT_TRUE(Until([] { return ui::SystemMsgBox::IsExist(); }));
    gateway.answers["/patch"] = {next};
    EXPECT_EQ(CloseBox(), data::Loc::Str(LOC_ALERT_ERROR_CODE, 3));
  }
  EXPECT_TRUE(See("goContinue"));
  EXPECT_TRUE(core::AssetBundleMgr::ContainsFile("assets/resources/version.txt"));
  engine::Device::reachability = {};
  core::AssetBundleMgr::CheckExpire("");
}

TEST_F(LandingTest, ADamagedTableIsToldAndReadAgain) {
  ExpectError("VIP");
  const std::filesystem::path broken = folder / "broken";
  engine::Files::WriteWhole(broken / "CsvBin/VIP.bytes", "no table");
  auto& roots = engine::Resources::Roots();
  roots.insert(roots.begin(), broken);
  data::CsvManager::isInit = false;
  OpenTitle();
  ASSERT_TRUE(Until([] { return ui::SystemMsgBox::IsExist(); }));
  roots.erase(roots.begin());
  EXPECT_EQ(CloseBox(), Str(LOC_GAME_FILES_DAMAGED));
  EXPECT_TRUE(See("goContinue"));
}

TEST_F(LandingTest, ATapAsksForTheNewsAgain) {
  const auto good = std::exchange(gateway.answers["/getgroupannouncement"], {"", 500});
  OpenTitle();
  ASSERT_TRUE(See("goContinue"));
  Tap("buttonContinue");
  EXPECT_EQ(CloseBox(), Str(LOC_GET_ANNOUNCEMENT_FAILED));
  ASSERT_TRUE(See("ViewSelectServer"));
  Tap("buttonContinue");
  EXPECT_EQ(CloseBox(), Str(LOC_GET_ANNOUNCEMENT_FAILED));
  gateway.answers["/getgroupannouncement"] = good;
  Tap("buttonContinue");
  EXPECT_TRUE(See("ViewAnnouncement"));
}

TEST_F(LandingTest, FetchesTheNewsOfAServer) {
  Landing::GATEWAY_URL = gateway.Address();
  GameServerData::ChannelAnnouncements = {};
  GameServerData::CurrentServer = ServerInfo{.NameId = "realm2"};
  const auto fetch = [&] {
    const engine::RoutineRef run = engine::Engine::Run(LandingGetServerAnnouncementPharse());
    EXPECT_TRUE(Until([&] { return run.Completed(); }));
    return GameServerData::GetActiveAllAnnounments().size();
  };
  gateway.answers["/getserverannouncement"] = {News("The bridge is shut")};
  EXPECT_EQ(fetch(), 1u);
  gateway.answers["/getserverannouncement"] = {"", 500};
  EXPECT_EQ(fetch(), 0u);
  EXPECT_THAT(gateway.asked, testing::Contains(testing::EndsWith("/getserverannouncement?group=0&server=realm2")));
}

TEST_F(LandingTest, ReadsNewsWithAnyUsualDate) {
  Landing::GATEWAY_URL = gateway.Address();
  const std::pair<const char*, int64_t> dates[] = {{"2016-03-05 18:07:09", 1457201229},
                                                   {"2016/3/5 18:07", 1457201220},
                                                   {"2016-03-05", 1457136000},
                                                   {"2016-03-05T18:07:09Z", 1457201229},
                                                   {"2016-03-05T18:07:09.123+08:00", 1457172429},
                                                   {"2016-03-05 18:07:09 -0130", 1457206629},
                                                   {"03/05/2016 18:07:09", 1457201229},
                                                   {"3/5/2016 6:07:09 PM", 1457201229},
                                                   {"3/5/2016 12:07:09 AM", 1457136429},
                                                   {"Sat, 05 Mar 2016 18:07:09 GMT", 1457201229},
                                                   {"tomorrow", 0},
                                                   {"2016-02-30", 0},
                                                   {"2016-03-05 25:00", 0}};
  std::string list;
  for (const auto& [date, seconds] : dates)
    list += fmt::format(R"({}{{"id":1,"category":"","title":"{}","content":"","start_time":"{}",
                            "end_time":"2099-01-01","hide":0,"order":1}})",
                        list.empty() ? "" : ",", seconds, date);
  gateway.answers["/getserverannouncement"] = {"[" + list + "]"};
  const engine::RoutineRef run = engine::Engine::Run(LandingGetServerAnnouncementPharse());
  ASSERT_TRUE(Until([&] { return run.Completed(); }));
  EXPECT_THAT(GameServerData::ServerAnnouncements, testing::SizeIs(10)) << "only those whose date nobody can read";
  for (const AnnouncementInfo& one : GameServerData::ServerAnnouncements)
    EXPECT_EQ(std::to_string(core::TimeUtility::ToServerTime(one.StartTime)), one.Title);
}

TEST_F(LandingTest, TheFormSaysWhatIsWrong) {
  GoToForm();
  const auto message = [] { return Scenes::Find("errorMessage")->Get<engine::Label>()->text; };
  const auto tries = [&](const char* account, const char* password, const char* button, int text) {
    Type("inputAccountId", account);
    Type("inputPassowrd", password);
    Tap(std::string("ViewLogin/card/") + button);
    EXPECT_TRUE(Until([&] { return message() == Str(text); })) << message() << " instead of " << Str(text);
  };
  EXPECT_TRUE(Until([] { return FocusedField() == "inputAccountId"; }));
  tries("", "x", "buttonLogin", LOC_USER_NAME_NONE);
  tries("anna", "x", "buttonLogin", LOC_ALREADY_PASSWORD);
  tries("  \u3000", "x", "buttonCreate", LOC_USER_NAME_NONE);
  server->game.faults.error = net::PLAYER_EXISTS;
  tries("anna", "x", "buttonCreate", LOC_ALREADY_USERNAME);
  server->game.faults.error = net::PLAYER_BAN_LOGIN;
  tries("anna", "x", "buttonLogin", LOC_ACCOUNT_BAN);

  server->game.faults.error = net::SERVER_ERROR;  // this error is shown in the server's own words
  Tap("ViewLogin/card/buttonLogin");
  EXPECT_THAT(CloseBox(), testing::HasSubstr("As asked for."));

  server->game.faults.badHandshake = true;
  Tap("ViewLogin/card/buttonLogin");
  EXPECT_EQ(CloseBox(), Str(LOC_NETWORK_CONNECT_FAILED));
  server->game.faults.badHandshake = false;

  Tap("ViewLogin/card/buttonClose");  // the player goes back to choose another server
  Tap("buttonLogin");
  Type("inputAccountId", "anna");
  Tap("ViewLogin/card/buttonCreate");
  EXPECT_TRUE(Until([] { return Scenes::Current() == "Home"; }));
}

TEST_F(LandingTest, TheTitleGoesOnWhenTheFormClosesDuringAnAttempt) {
  GoToForm();
  Type("inputAccountId", "nobody");
  Pass(1);
  // Two fingers lift in one frame: only the first button answers.
  const auto place = [](const char* name) { return engine::Interface::ScreenPlace(*Scenes::Find(name)).Centre(); };
  using Kind = engine::InputEvent::Kind;
  for (const Kind kind : {Kind::Press, Kind::Release}) {
    engine::Input::Send({.kind = kind, .touch = 0, .position = place("ViewLogin/card/buttonLogin")});
    engine::Input::Send({.kind = kind, .touch = 1, .position = place("ViewLogin/card/buttonClose")});
    Step();
  }
  EXPECT_TRUE(Until([] { return Seen().find(Str(LOC_ALREADY_PASSWORD)) != std::string::npos; }));

  Tap("ViewLogin/card/buttonLogin");
  Scenes::Find("ViewLogin")->Get<ViewLogin>()->Close();  // closed by code instead of a tap
  EXPECT_TRUE(See("ViewSelectServer"));
  Tap("buttonLogin");
  EXPECT_TRUE(See("inputAccountId"));
}

TEST_F(LandingTest, ThePublisherCanNameTheAccount) {
  ExpectError("not installed");
  engine::Settings::Set("USE_PUBLISHER_LOGIN", 1);
  OpenTitle();
  ASSERT_TRUE(See("goContinue"));
  struct Broken : engine::PublisherLogin {
    void Initialise() override {}
    void Show() override { throw std::runtime_error("not installed"); }
  };
  auto login = std::exchange(engine::Services::login, std::make_unique<Broken>());
  Tap("buttonContinue");
  ASSERT_TRUE(See("goContinue"));
  engine::Services::login = std::move(login);
  Tap("buttonContinue");
  Tap("ViewAnnouncement/card/buttonClose");
  Tap("buttonLogin");
  EXPECT_TRUE(Until([] { return Scenes::Current() == "Home"; }));
  EXPECT_EQ(GameData::Player.AccountId, "local");
}

TEST_F(LandingTest, RestartsWhateverIsUnderWay) {
  GoHome();
  // Thrown out by another device: one box, and it leads to the title.
  ui::SystemMsgBox::ShowServerError({.code = net::PLAYER_KICKOFF, .msg = "out"});
  EXPECT_EQ(CloseBox(), Str(LOC_PLAYER_KICKOFF));
  EXPECT_TRUE(See("goContinue"));

  // The server closes for repairs in the middle of a change of scenes.
  GoOnToForm();
  Type("inputPassowrd", "secret");
  Tap("ViewLogin/card/buttonLogin");
  ASSERT_TRUE(See("LoadingWorker"));
  server->game.Push(1);
  EXPECT_EQ(CloseBox(), Str(LOC_SERVER_WILL_CLOSE_TO_MAINTAIN));
  ASSERT_TRUE(See("goContinue"));
  Pass(3);
  EXPECT_EQ(Scenes::Current(), "landing");
  EXPECT_FALSE(Scenes::Find("LoadingWorker"));
}

TEST_F(LandingTest, ANewDayBeginsAtTheTitle) {
  constexpr int64_t Hour = 3600 * engine::Time::TicksPerSecond;
  GoHome();
  ticks += 16 * Hour;  // 04:00
  engine::App::Pause();
  ticks += Hour / 2;
  engine::App::Resume();
  Step();
  EXPECT_EQ(Scenes::Current(), "Home");
  for (const bool isInBattle : {true, false}) {  // the day cuts no battle off
    GameMgr::isInBattle = [=] { return isInBattle; };
    engine::App::Pause();
    ticks += 24 * Hour;
    engine::App::Resume();
    EXPECT_EQ(See("goContinue"), !isInBattle);
  }
  EXPECT_FALSE(net::GameClient::Instance().IsConnected());
}

TEST_F(LandingTest, ALongPauseEndsTheConnectionButNotInAFight) {
  GoHome();
  for (const bool isInBattle : {true, false}) {
    GameMgr::isInBattle = [=] { return isInBattle; };
    engine::App::Pause();
    ticks += 20 * 60 * engine::Time::TicksPerSecond;
    engine::App::Resume();
    Pass(1);
    EXPECT_EQ(net::GameClient::Instance().IsConnected(), isInBattle);
  }
}

}  // namespace
}  // namespace app
