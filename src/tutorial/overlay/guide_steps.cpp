// Steps for scripts that play through tutorials.
#include "engine/base/clock.h"
#include "engine/device/input.h"
#include "engine/device/window.h"
#include "engine/run/script.h"
#include "engine/widgets/input_lock.h"
#include "engine/widgets/interface.h"
#include "tutorial/overlay/tutorial.h"
#include "ui/roots.h"

namespace tutorial {
namespace {

using Wish = Tutorial::Wish;

constexpr float WishPatience = 30, HoldSeconds = 1;
constexpr int DragFrames = 10;

std::optional<Wish> CurrentWish() {
  if (engine::InputLock::Locked()) return {};
  for (const Tutorial* overlay : engine::Scenes::FindAll<Tutorial>())
    if (const auto wish = overlay->Wanted(); wish && !engine::Interface::RepeatsClick(wish->at)) return wish;
  return {};
}

engine::Routine<Wish> NextWish() {
  const double end = engine::Time::now + WishPatience;
  co_await engine::Until([&] { return CurrentWish() || engine::Time::now > end; });
  if (!CurrentWish()) throw std::runtime_error("the guide asks for nothing");
  co_return *CurrentWish();
}

engine::Routine<> Grant(Wish wish) {
  using Kind = engine::InputEvent::Kind;
  const auto send = [](Kind kind, engine::Vec2 units) {
    engine::Input::Send(
        {.kind = kind, .position = (units / ui::Roots::Scene().Size() + 0.5f) * engine::Window::Size()});
  };
  send(Kind::Press, wish.at);
  if (wish.kind == Wish::Hold) co_await engine::Seconds(HoldSeconds);
  for (int frame = 1; wish.kind == Wish::Drag && frame <= DragFrames; ++frame) {
    co_await engine::Frames(1);
    send(Kind::Move, engine::Lerp(wish.at, wish.to, float(frame) / DragFrames));
  }
  send(Kind::Release, wish.kind == Wish::Drag ? wish.to : wish.at);
  co_await engine::Frames(2);
}

engine::Routine<> AwaitGuide(engine::Script::Values) { co_await NextWish(); }

engine::Routine<> ObeyGuide(engine::Script::Values) { co_await Grant(co_await NextWish()); }

bool GuideSpeaks() { return std::ranges::any_of(engine::Scenes::FindAll<Tutorial>(), &Tutorial::HasDialog); }

engine::Routine<> ReadGuide(engine::Script::Values) {
  do {
    const Wish wish = co_await NextWish();
    if (wish.kind != Wish::Read) break;
    co_await Grant(wish);
  } while (GuideSpeaks());
}

// For news that come by chance, such as the pedlar's visit after a march.
engine::Routine<> ReadAnyNews(engine::Script::Values) {
  if (!GuideSpeaks()) co_return;
  co_await ReadGuide({});
  co_await engine::Seconds(1);
}

[[maybe_unused]] const bool guideStepsTaught = [] {
  engine::Script::Teach("await guide", AwaitGuide);  // until it asks for something
  engine::Script::Teach("obey guide", ObeyGuide);
  engine::Script::Teach("read guide", ReadGuide);
  engine::Script::Teach("read any news", ReadAnyNews);
  return true;
}();

}  // namespace
}  // namespace tutorial
