// A server port, and frames that a test plays one by one: no clock but the engine's counts.
#pragma once
#include <gmock/gmock.h>

#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/scene/engine.h"
#include "engine/scene/scenes.h"
#include "tests/expect_error.h"
#include "tests/net/peer.h"

namespace net {

struct NetTest : testing::Test {
  NetTest() {
    if (!data::LocalizationCsvData::Data.empty()) return;
    engine::Resources::Roots().push_back(FIXTURES);
    data::LocalizationCsvData::Read("Texts");
  }
  ~NetTest() override { engine::Engine::Reset(); }

  static void Play(int frames = 5, float seconds = 0.01f) {
    while (frames-- > 0) engine::Engine::Step(seconds);
  }
  // Another scene: what belongs to the one before is gone.
  static void ChangeScene() {
    engine::Scenes::Define("other", [] {});
    engine::Engine::Run(engine::Scenes::Load("other"));
    Play(2);
  }
  std::unique_ptr<Peer> Accept() {
    auto socket = listener.Accept();
    return socket ? std::make_unique<Peer>(std::move(socket)) : nullptr;
  }

  engine::TcpListener listener{0};
};

}  // namespace net
