// A scene with an interface, without a window: an interface unit is a point of a screen of 1136 x 640.
#pragma once
#include <gmock/gmock.h>

#include "data/csv_manager.h"
#include "data/localisation.h"
#include "engine/device/input.h"
#include "engine/scene/engine.h"
#include "engine/scene/scenes.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/input_lock.h"
#include "engine/widgets/interface.h"
#include "tests/expect_error.h"
#include "ui/widgets/local.h"

namespace ui {

class UiTest : public testing::Test {
 protected:
  UiTest() {
    engine::Engine::Reset();
    engine::Input::ReleaseAll();
    data::CsvManager::Init();
    ChangeLanguage(data::Language::EN);
    Step();
  }
  ~UiTest() override { engine::Engine::Reset(); }

  static constexpr float Frame = 0.02f;
  static void Step(float seconds = Frame) { engine::Engine::Step(seconds); }
  static void Wait(float seconds) {
    for (float passed = 0; passed < seconds - 1e-4f; passed += Frame) Step();
  }

  // A finger on the middle of the shown object of that name or path; the test fails when there is none.
  static void Tap(std::string_view name) {
    using Kind = engine::InputEvent::Kind;
    engine::Object* object = engine::Scenes::Find(name);
    if (!object) return void(ADD_FAILURE() << "nothing to tap: " << name);
    const engine::Vec2 at = engine::Interface::ScreenPlace(*object).Centre();
    for (Kind kind : {Kind::Press, Kind::Release}) {
      engine::Input::Send({.kind = kind, .touch = engine::Touch::MouseLeft, .position = at});
      Step();
    }
  }

  // What has happened since the last call.
  std::vector<std::string> Told() { return std::exchange(log, {}); }
  engine::Callback<> Tell(std::string what) {
    return engine::Unowned([this, what] { log.push_back(what); });
  }
  std::vector<std::string> log;
};

}  // namespace ui
