/*
 * Runs two trials against a server: many accounts that log in and out, and repeated timing of a
 * TCP connect. NetworkTest runs the Test() of the derived class as a routine and calls Stop()
 * after it, so a trial that ends and one that is broken off are cleaned up the same way. In the
 * load test each account has its own routine and its own slot in mClients; Update() processes the
 * connections in those slots and Stop() disconnects them.
 */
#include "tools/harness/network_tests.h"

#include <imgui.h>

#include <chrono>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "net/dev_client.h"
#include "net/errors.h"
#include "net/version.h"
#include "proto/player.sproto.h"
#include "state/game_data.h"
#include "tools/playground/panel_rows.h"

namespace tools {

using engine::Random;
using engine::RealSeconds;
using engine::Routine;
using engine::Time;

COMPONENT(tools::TestClient, engine::Component)
COMPONENT(tools::TestPing, engine::Component)

TestAddress TestAddress::local;

void NetworkTest::Start() {
  // Ends a trial that is still running, so there are never two at once.
  Stop();
  if (address.IsValid()) Run(TestAndStop());
}

void NetworkTest::Stop() {
  mIsTesting = false;
  StopRoutines();
}

Routine<> NetworkTest::TestAndStop() {
  mIsTesting = true;
  co_await Test(address);
  // Must stay the last step: Stop() ends the routines of this object, and this is one of them.
  Stop();
}

void NetworkTest::DrawControls() {
  // Only the fields are locked during a trial; the button comes after EndDisabled(), so it can
  // still stop it.
  ImGui::BeginDisabled(IsTesting());
  TextField("Address", address.host, 240);
  ImGui::SetNextItemWidth(240);
  ImGui::InputInt("Port", &address.port, 0);
  ImGui::EndDisabled();
  if (!ImGui::Button(IsTesting() ? "Stop" : "Start")) return;
  if (IsTesting())
    Stop();
  else
    Start();
}

Routine<> TestClient::Test(TestAddress to) {
  mLoginNum = 0;
  // The limits hold even if the fields were not set by the sliders: 500 clients become 200. The
  // list gets its full size before the routines start, as each writes to its slot by index.
  mClients.resize(size_t(std::clamp(concurrency, 0, MaxClients)));
  for (size_t i = 0; i < mClients.size(); ++i) Run(KeepVisiting(to, i));
  // Only the time ends the trial. Accounts still visiting then are cut off by the Stop() that
  // follows.
  co_await RealSeconds(std::clamp(duration, 0.0f, MaxSeconds));
}

// Returns the code of the answer's error, 0 if it has none, and nothing when no answer came.
template <class Call>
Routine<std::optional<int64_t>> TestClient::Ask(ClientPtr client, std::string accountId) {
  // Shared with the callback, because an answer may come after this routine has given up and must
  // still find a place to write to.
  const auto code = std::make_shared<std::optional<int64_t>>();
  client->Send<Call>({.accountId = accountId, .version = net::Version::Number},
                     [code](const auto& answer) { *code = answer.error ? +answer.error->code : 0; });
  const double end = Time::realNow + timeout;
  co_await engine::Until([&] { return code->has_value() || !client->IsReady() || Time::realNow > end; });
  co_return *code;
}

Routine<> TestClient::KeepVisiting(TestAddress to, size_t index) {
  const std::string accountId = fmt::format("Test-{}", index);
  while (true) {
    // Spreads the accounts out, so they do not all connect in the same moment.
    co_await RealSeconds(Random::Float(0, 2));
    const ClientPtr client = std::make_shared<net::Client>();
    mClients[index] = client;  // the handshake needs Update() already
    co_await client->Open(to.host, to.port, accountId, timeout);
    if (!client->IsReady()) {
      engine::Log::Info("{} gives up: {}", accountId, client->GetLastError());
      co_return;
    }
    std::optional<int64_t> code = co_await Ask<state::wire::PlayerLogin>(client, accountId);
    if (code == net::PLAYER_NOT_EXISTS) code = co_await Ask<state::wire::PlayerCreate>(client, accountId);
    // An empty code differs from 0 as well, so silence ends the account's visits just as an error
    // does.
    if (code != 0) {
      engine::Log::Info("{} gives up: {}", accountId, code ? fmt::format("error {}", *code) : "no answer");
      client->Disconnect();
      co_return;
    }
    // Counts visits and not accounts: one account that comes three times adds 3.
    ++mLoginNum;
    co_await RealSeconds(Random::Float(2, 4));
    client->Disconnect();
  }
}

int TestClient::ConnectNum() const {
  // A slot is null until its account's first visit begins.
  return int(std::ranges::count_if(mClients, [](const ClientPtr& client) { return client && client->IsReady(); }));
}

void TestClient::Stop() {
  // Start() calls this too, so the total is logged only after a real trial. It has to come before
  // NetworkTest::Stop(), which clears the flag.
  if (IsTesting()) engine::Log::Info("Login: {}", mLoginNum);
  for (const ClientPtr& client : std::exchange(mClients, {}))
    if (client) client->Disconnect();
  NetworkTest::Stop();
}

void TestClient::Update() {
  for (const ClientPtr& client : mClients)
    if (client) client->Process();
}

void TestClient::Draw() {
  BeginCorner("Load test");
  ImGui::Text("Connect: %d", ConnectNum());
  ImGui::Text("Login: %d", mLoginNum);
  ImGui::Separator();
  ImGui::BeginDisabled(IsTesting());
  ImGui::PushItemWidth(240);
  ImGui::SliderInt("Clients", &concurrency, 0, MaxClients);
  ImGui::SliderFloat("Seconds", &duration, 1, MaxSeconds, "%.0f");
  ImGui::PopItemWidth();
  ImGui::EndDisabled();
  DrawControls();
  ImGui::End();
}

Routine<> TestPing::Test(TestAddress to) {
  using Clock = std::chrono::steady_clock;
  constexpr float Patience = 2, Pause = 0.25f;  // seconds
  mDelay = 0;
  // Without any reply, 40 rounds of 2 seconds and a pause of 0.25 take about 90 seconds.
  for (int round = 0; round < rounds; ++round) {
    engine::TcpSocket socket;
    const Clock::time_point begun = Clock::now();
    const double end = Time::realNow + Patience;
    socket.Connect(to.host, to.port);
    while (socket.Connecting() && Time::realNow < end) co_await engine::Frames();
    // Rounding up makes a reply after 0.3 ms count as 1, which keeps 0 free to mean that none
    // came.
    mDelay = socket.Connected() ? int(std::chrono::ceil<std::chrono::milliseconds>(Clock::now() - begun).count()) : 0;
    socket.Close();
    co_await RealSeconds(Pause);
  }
}

void TestPing::Draw() {
  BeginCorner("Ping test");
  ImGui::TextUnformatted(Label().c_str());
  ImGui::Separator();
  DrawControls();
  ImGui::End();
}

}  // namespace tools
