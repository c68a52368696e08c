// A stage over an empty battle field (tests/battle/field.h), with a plain camera, without scenery, effects and manager.
// The field takes steps only while a test plays it.
#pragma once
#include "battle/run/skill_time.h"
#include "battlefield/stage.h"
#include "engine/draw/camera.h"
#include "engine/scene/templates.h"
#include "tests/battle/field.h"
#include "tests/ui/fixture.h"

namespace battlefield {

template <class Base>
class Staged : public Base {
 protected:
  struct Clock : engine::Component {
    void FixedUpdate() override {
      for (int i = 0; isRunning && i < battle::BattleRun::speedX; ++i) battle::BattleRun::Simulate();
    }
    bool isRunning = false;
  };

  Staged() {
    engine::Object& eye = engine::Object::Make("camera");
    eye.tag = "MainCamera";
    camera = &eye.Add<engine::Camera>();
    camera->Orbit({80, 0, 48}, 100, 41, -90);
    stage = &engine::Templates::Make<Stage>("Battle/BattleMap");
    clock = &eye.Add<Clock>();
    field.emplace();
    Base::Step();
  }
  ~Staged() override { battle::BattleRun::speedX = 1; }

  void Play(float seconds) {
    clock->isRunning = true;
    Base::Wait(seconds);
    clock->isRunning = false;
  }

  engine::Ref<engine::Camera> camera;
  engine::Ref<Stage> stage;
  engine::Ref<Clock> clock;
  std::optional<battle::Field> field;
};

using StageTest = Staged<ui::UiTest>;

}  // namespace battlefield
