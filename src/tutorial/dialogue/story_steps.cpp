// Steps for scripts that meet the story:
//
//   read line      waits until the line stands, and taps
//   read to end    reads on until the last line is spoken
//   skip story     waits for a dialogue, skips it, and waits until it has gone
//   tell story 5   opens that row of Dialog without the server; it goes when it is finished
#include "engine/base/clock.h"
#include "engine/base/reach.h"
#include "engine/base/strings.h"
#include "engine/device/input.h"
#include "engine/run/places.h"
#include "engine/run/script.h"
#include "tutorial/dialogue/dialog_system.h"

namespace tutorial {
namespace {

constexpr float StoryPatience = 30;  // seconds

engine::Routine<> WaitInStory(std::function<bool()> test, const char* otherwise) {
  co_await engine::Until([&, end = engine::Time::now + StoryPatience] { return test() || engine::Time::now > end; });
  if (!test()) throw std::runtime_error(otherwise);
}

engine::Routine<> TapInStory(std::string place) {
  const auto ready = [&] {
    return Dialogs::IsExist() && Dialogs::Instance().WaitsForTap() && engine::Places::Touchable(place);
  };
  co_await WaitInStory(ready, "no dialogue waits for a tap");
  engine::Input::Tap(*engine::Places::Touchable(place));
  co_await engine::Frames(2);
}

engine::Routine<> ReadLineStep(engine::Script::Values) { co_await TapInStory("touchCollider"); }

engine::Routine<> ReadToEndStep(engine::Script::Values) {
  co_await WaitInStory([] { return Dialogs::IsExist(); }, "there is no dialogue");
  while (!Dialogs::Instance().IsAtLastLine()) co_await TapInStory("touchCollider");
}

engine::Routine<> SkipStoryStep(engine::Script::Values) {
  co_await TapInStory("skipButton");
  co_await WaitInStory([] { return !Dialogs::IsExist(); }, "the dialogue never went");
}

engine::Routine<> TellStoryStep(engine::Script::Values values) {
  const int id = engine::ParseNumber<int>(values[0]).value();
  engine::Reach::NoteShortcut("tell story");
  DialogSystem::Stop();
  DialogSystem::PlayOffline(id, [](const Dialogs::Response*) { DialogSystem::StopByFadeOut(); }, false);
  co_return;
}

[[maybe_unused]] const bool storyStepsTaught = [] {
  engine::Script::Teach("read line", ReadLineStep);
  engine::Script::Teach("read to end", ReadToEndStep);
  engine::Script::Teach("skip story", SkipStoryStep);
  engine::Script::Teach("tell story NUMBER", TellStoryStep);
  return true;
}();

}  // namespace
}  // namespace tutorial
