// A screen of 1136 x 640 points without a window: an interface unit is a point there.
#pragma once
#include <gtest/gtest.h>

#include "engine/device/input.h"
#include "engine/scene/engine.h"
#include "engine/widgets/input_lock.h"
#include "engine/widgets/interface.h"

namespace engine {

class WidgetTest : public testing::Test {
 protected:
  // The engine and its input are global, so what an earlier test left, such as a finger held down,
  // is cleared before the interface is built.
  WidgetTest() {
    Engine::Reset();
    Input::ReleaseAll();
    root = &Object::Make("interface");
    root->Add<InterfaceRoot>();
    Step();
  }
  ~WidgetTest() override { Engine::Reset(); }

  static void Step(float seconds = 0.02f) { Engine::Step(seconds); }
  static void Wait(float seconds) {
    // The margin absorbs rounding: five times 0.02 may stay just below 0.1 and would cost a sixth
    // step.
    for (float passed = 0; passed < seconds - 1e-4f; passed += 0.02f) Step();
  }

  Object& Make(std::string name, Vec2 at, Vec2 size, Object* parent = nullptr) {
    Object& object = Object::Make(std::move(name), parent ? parent : root);
    object.SetPosition({at, 0});
    object.SetSize(size);
    return object;
  }

  // A finger or button, in interface units from the middle of the screen.
  using Kind = InputEvent::Kind;
  static void Send(Kind kind, Vec2 at, int touch = Touch::MouseLeft) {
    // Half of 1136 x 640 is added to move the zero from the middle to the corner, so {0, 0} is
    // sent as {568, 320}. The step after it puts a press and its release into separate frames.
    Input::Send({.kind = kind, .touch = touch, .position = at + Vec2(568, 320)});
    Step();
  }
  static void Press(Vec2 at, int touch = Touch::MouseLeft) { Send(Kind::Press, at, touch); }
  static void Move(Vec2 at, int touch = Touch::MouseLeft) { Send(Kind::Move, at, touch); }
  static void Release(Vec2 at, int touch = Touch::MouseLeft) { Send(Kind::Release, at, touch); }
  static void Tap(Vec2 at) {
    Press(at);
    Release(at);
  }
  static void Type(std::string words) {
    Input::Send({.kind = Kind::Text, .text = std::move(words)});
    Step();
  }
  static void Hit(Key key) {
    // Both events come before the step, so a hit lies within one frame.
    Input::Send({.kind = Kind::KeyDown, .key = key});
    Input::Send({.kind = Kind::KeyUp, .key = key});
    Step();
  }

  Object* root;
};

}  // namespace engine
