// Steps for scripts that play through the lessons of a battle:
//
//   await lesson      waits until a lesson waits for a touch on the field: a tap on a hero, or a path
//   obey lesson       the same, and makes that touch
#include "engine/base/clock.h"
#include "engine/device/input.h"
#include "engine/run/script.h"
#include "tutorial/battle/guided_battle.h"

namespace tutorial {
namespace {

engine::Routine<> WaitForLessonStep(engine::Script::Values) {
  constexpr float Patience = 30;  // seconds
  const double end = engine::Time::now + Patience;
  co_await engine::Until([&] { return !TouchWantedOnField().empty() || engine::Time::now > end; });
  if (TouchWantedOnField().empty()) throw std::runtime_error("no lesson waits for a touch on the field");
}

engine::Routine<> ObeyLessonStep(engine::Script::Values values) {
  using Kind = engine::InputEvent::Kind;
  co_await WaitForLessonStep(values);
  const std::vector<engine::Vec2> points = TouchWantedOnField();
  engine::Input::Send({.kind = Kind::Press, .position = points.front()});
  for (size_t i = 1; i < points.size(); ++i) {
    co_await engine::Frames(1);
    engine::Input::Send({.kind = Kind::Move, .position = points[i]});
  }
  engine::Input::Send({.kind = Kind::Release, .position = points.back()});
  co_await engine::Seconds(0.2f);
}

[[maybe_unused]] const bool lessonStepsTaught = [] {
  engine::Script::Teach("await lesson", WaitForLessonStep);
  engine::Script::Teach("obey lesson", ObeyLessonStep);
  return true;
}();

}  // namespace
}  // namespace tutorial
