// A call to the local server and back, stepped without waiting for frames, beside the same bytes on plain blocking
// sockets.
#include <benchmark/benchmark.h>

#include "data/csv_manager.h"
#include "data/localisation.h"
#include "engine/base/files.h"
#include "engine/scene/engine.h"
#include "localserver/server.h"
#include "net/game_client.h"
#include "proto/protocol.h"
#include "tests/bench/net/bare_sockets.h"

namespace localserver {
namespace {

using namespace QuillornSprotoType;

// The process id in the name keeps runs at the same time apart. The folder and its contents go
// with the object.
struct Folder {
  ~Folder() { std::filesystem::remove_all(path); }
  const std::filesystem::path path = std::filesystem::temp_directory_path() / fmt::format("localserver_{}", getpid());
};

// A player who is logged in.
struct Session {
  Session() {
    engine::Files::SetDataDir(folder.path);
    data::LocalizationMgr::Init();
    // Skips the loading when an earlier Session has already done it.
    for (auto tables = data::CsvManager::ForeachDeserialize(); !data::CsvManager::isInit && tables.Step();) {
    }
    client.SetClientKey("anna");
    client.Connect("127.0.0.1", server.game.Port(), [](bool) {});
    Play();
    // The first Play gives the connection time to form; only then can the player be created.
    Ask<PlayerCreate>({.accountId = "anna"});
    Play();
  }
  ~Session() { engine::Engine::Reset(); }

  void Play() {
    // Client and server share this thread, so neither gets on unless it is stepped. Taking turns
    // lets messages go back and forth several times.
    for (int i = 0; i < 8; ++i) engine::Engine::Step(0.01f), server.Step();
  }
  template <class Call>
  bool Ask(const typename Call::request& request) {
    // Cleared first, so a missing answer counts as a failure, just like one with an error.
    answered = false;
    client.SendAsync<Call>(
        request, engine::Unowned([this](const auto* response, auto) { answered = response && !response->HasError(); }));
    server.Step();
    for (int i = 0; i < 2; ++i) client.Update();  // receives, then handles the frame
    return answered;
  }

  // Declared before the server, so it is made first and deleted last, when the server no longer
  // uses it.
  const Folder folder;
  Server server{folder.path};
  bool answered = false;
  net::GameClient& client = net::GameClient::Instance();
};

const Synchronize::request Question{.maxMailId = 3};

void CallAndAnswer(benchmark::State& state) {
  Session session;
  for (auto _ : state)
    if (!session.Ask<Synchronize>(Question)) return state.SkipWithError("lost an answer");
}
BENCHMARK(CallAndAnswer);

void SameBytesOnBlockingSockets(benchmark::State& state) {
  const Synchronize::response reply{.serverTime = 1'800'000'000, .hasNewMail = false, .timezoneOffset = 3600};
  // Uses the same Question as CallAndAnswer, with a reply built by hand, so no server or game
  // client takes part.
  net::SendBytesBothWays(state, Question, reply);
}
BENCHMARK(SameBytesOnBlockingSockets);

void IdleStep(benchmark::State& state) {
  Session session;
  // The player stays connected but sends nothing, which leaves the server's cost per step when no
  // call is waiting.
  for (auto _ : state) session.server.Step();
}
BENCHMARK(IdleStep);

}  // namespace
}  // namespace localserver
