// The game's own client and a local server, stepped in turn. Time passes only in Play().
#pragma once
#include <gmock/gmock.h>

#include "data/csv_manager.h"
#include "data/localisation.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/engine.h"
#include "localserver/server.h"
#include "net/errors.h"
#include "net/game_client.h"
#include "net/ports.h"
#include "proto/player.sproto.h"
#include "tests/localserver/standing_clock.h"

namespace localserver {

// The tables, an empty folder and a clock that stands. Any warning in the log fails the test.
struct WorldTest : testing::Test, StandingClock {
  static void SetUpTestSuite() {
    engine::Files::SetDataDir(folder);
    data::LocalizationMgr::SetSetting(data::Language::EN);
    data::LocalizationMgr::Init();
    // isInit is asked before each step, so a second suite in the same process finds the tables
    // loaded and skips the work.
    for (auto tables = data::CsvManager::ForeachDeserialize(); !data::CsvManager::isInit && tables.Step();) {
    }
  }
  static void TearDownTestSuite() { std::filesystem::remove_all(folder); }
  // Every test starts without the folder and with the same seed, so neither depends on which tests
  // ran before. This runs before the constructors of derived fixtures, so a server made there
  // finds no old files.
  WorldTest() {
    std::filesystem::remove_all(folder);
    engine::Random::Seed(1);
  }
  // Members of derived fixtures are gone by now, so warnings from their shutdown count too. A test
  // that provokes warnings must clear errors.entries before it ends.
  ~WorldTest() override {
    for (const engine::LogEntry& entry : errors.entries) ADD_FAILURE() << entry.text;
  }

  // The process id keeps test programs that run at the same time out of each other's files. The
  // path is computed once, so a forked child still uses its parent's folder.
  static inline const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / fmt::format("localserver_test_{}", getpid());
  engine::LogCapture errors{engine::LogLevel::Warning};
};

struct ServerTest : WorldTest {
  // What the player sees, in one line a thing.
  struct Screen : net::ScreenPort {
    // The box closes at once, as if the player had dismissed it. The text is noted first, so
    // whatever closed() shows comes after it.
    void ShowBox(const std::string& text, const std::string&, std::function<void()> closed) override {
      seen.push_back(text);
      if (closed) closed();
    }
    void RestartGame() override { seen.push_back("restart"); }
    std::vector<std::string> seen;
  };
  struct Player : net::PlayerPort {
    std::string AccountId() override { return "anna"; }
    std::string Password() override { return password; }
    int SeqNum() override { return seqNum; }
    void IncSeqNum() override { ++seqNum; }
    std::string password;
    int seqNum = 0;
  };

  ServerTest() {
    // The ports own both objects, and the raw pointers only let the tests look into them.
    net::Ports::screen.reset(screen = new Screen);
    net::Ports::player.reset(player = new Player);
    server = std::make_unique<Server>(folder);
    client = &net::GameClient::Instance();
    // The server must exist by now, because the client needs the port it listens on.
    client->SetServerAddress("127.0.0.1", server->game.Port());
    client->SetClientKey("anna");
  }
  // The engine is reset while the server and the ports still exist. Putting in plain ports then
  // deletes the Screen and Player of this test.
  ~ServerTest() override {
    engine::Engine::Reset();
    server.reset();
    net::Ports::screen = std::make_unique<net::ScreenPort>();
    net::Ports::player = std::make_unique<net::PlayerPort>();
  }

  // The client steps before the server, so an answer reaches it in the next frame at the earliest.
  // The defaults give 8 frames of 0.01 seconds, 0.08 in all.
  void Play(int frames = 8, float seconds = 0.01f) {
    while (frames-- > 0) {
      ticks += int64_t(seconds * engine::Time::TicksPerSecond);
      engine::Engine::Step(seconds);
      server->Step();
    }
  }

  // A call that nobody waits for, such as a login, and its answer.
  template <class Call>
  typename Call::response Ask(typename Call::request request = {}) {
    // The callback writes to this local, so the answer has to arrive during Play(). If none comes,
    // the response is returned as it was made.
    typename Call::response answer;
    client->SendAsync<Call>(std::move(request), engine::Unowned([&](const auto* response, std::string_view error) {
                              EXPECT_EQ(error, "");
                              if (response) answer = *response;
                            }));
    Play();
    return answer;
  }
  // What the player does; the answer must be no error.
  template <class Call>
  typename Call::response Do(typename Call::request request = {}) {
    typename Call::response answer;
    // An untouched response has no error and would look like success, so the arrival of the answer
    // is tracked separately.
    bool answered = false;
    client->Send<Call>(std::move(request), engine::Unowned([&](const auto& response) {
                         answer = response;
                         answered = true;
                       }));
    Play();
    EXPECT_TRUE(answered);
    EXPECT_FALSE(answer.HasError()) << answer.error->msg;
    return answer;
  }
  void Connect() {
    client->Connect([](bool connected) { EXPECT_TRUE(connected); });
    Play();
  }
  // Connects and makes the account "anna".
  std::shared_ptr<QuillornSprotoType::Player> Begin(const std::string& password = "") {
    Connect();
    QuillornSprotoType::PlayerCreate::request request{.accountId = "anna"};
    if (!password.empty()) request.password = player->password = password;
    const auto me = Ask<QuillornSprotoType::PlayerCreate>(request).player;
    // The client goes on counting from the number that the server holds for this account.
    player->seqNum = int(me->seqNum);
    return me;
  }
  // Unlike Begin(), it leaves player->password alone, so a test can try a different one. An answer
  // without a player leaves seqNum as it was.
  QuillornSprotoType::PlayerLogin::response LogIn(const std::string& password = "") {
    QuillornSprotoType::PlayerLogin::request request{.accountId = "anna"};
    if (!password.empty()) request.password = password;
    const auto answer = Ask<QuillornSprotoType::PlayerLogin>(request);
    if (answer.player) player->seqNum = int(answer.player->seqNum);
    return answer;
  }
  // The list is emptied as it is handed over, so each call returns only what appeared since the
  // one before.
  std::vector<std::string> Seen() { return std::exchange(screen->seen, {}); }

  std::unique_ptr<Server> server;
  net::GameClient* client;
  Screen* screen;
  Player* player;
};

}  // namespace localserver
