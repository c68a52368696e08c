// Two trials of one's own server: ./play --scene load_test, and --scene ping_test. They talk to the address in their
// panel and to no other, and end by themselves. With the local server they start at once.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/type.h"
#include "tools/console/dev_panel.h"

namespace net {
class Client;
}

namespace tools {

struct TestAddress {
  std::string host;
  int port = 0;

  bool IsValid() const { return !host.empty() && port > 0 && port <= 65535; }
  static TestAddress local;  // of this machine's game server; not valid when the game plays on another
};

// What both have in common: the address, and a button that starts and stops them.
class NetworkTest : public DevPanel {
 public:
  TestAddress address = TestAddress::local;

  void Start();  // anew; nothing happens without a valid address
  virtual void Stop();
  bool IsTesting() const { return mIsTesting; }

  void Started() override { Start(); }
  void Destroyed() override { Stop(); }

 protected:
  virtual engine::Routine<> Test(TestAddress to) = 0;
  void DrawControls();

 private:
  engine::Routine<> TestAndStop();
  bool mIsTesting = false;
};

// The accounts "Test-0", "Test-1" ... each connect, log in, stay two to four seconds and leave, again and again. An
// account without a player gets one, and one that is refused does not try again.
class TestClient : public NetworkTest {
 public:
  static constexpr int MaxClients = 200;
  static constexpr float MaxSeconds = 300;

  int FIELD(concurrency, 10);
  float FIELD(duration, 20);  // seconds
  float FIELD(timeout, 5);    // seconds, for connecting and for each call

  int ConnectNum() const;  // now
  int LoginNum() const { return mLoginNum; }

  void Stop() override;
  void Update() override;

 private:
  using ClientPtr = std::shared_ptr<net::Client>;
  engine::Routine<> Test(TestAddress to) override;
  engine::Routine<> KeepVisiting(TestAddress to, size_t index);
  template <class Call>
  engine::Routine<std::optional<int64_t>> Ask(ClientPtr client, std::string accountId);
  void Draw() override;

  std::vector<ClientPtr> mClients;
  int mLoginNum = 0;
};

// Measures how long the address takes to accept a connection, which is one round trip; a real echo request would need
// privileges. The answer is looked for once a frame.
class TestPing : public NetworkTest {
 public:
  int FIELD(rounds, 40);

  std::string Label() const { return mDelay != 0 ? std::to_string(mDelay) + "ms" : "n/a"; }

 private:
  engine::Routine<> Test(TestAddress to) override;
  void Draw() override;

  int mDelay = 0;  // milliseconds; 0: no reply
};

}  // namespace tools
