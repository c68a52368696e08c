#include "engine/run/script.h"

#include <fstream>
#include <set>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/device/app.h"
#include "engine/device/input.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/scene/scenes.h"
#include "engine/widgets/input_lock.h"
#include "engine/widgets/interface.h"
#include "engine/widgets/text_input.h"

namespace engine {

COMPONENT(Script, Component)

namespace {

constexpr float Patience = 30;

// A point where a press reaches the object or something below it; none while it is hidden, covered or locked.
std::optional<Vec2> TouchablePoint(const std::string& name) {
  Object* object = Scenes::Find(name);
  if (!object || InputLock::Locked()) return {};
  const Rect place = Interface::ScreenPlace(*object);
  for (const Vec2 share : {Vec2(0.5f), Vec2(0.25f), Vec2(0.75f)}) {
    const Vec2 point = {place.left + place.Width() * share.x, place.bottom + place.Height() * share.y};
    const Object* hit = Interface::At(Interface::FromScreen(point));
    if (Interface::RepeatsClick(Interface::FromScreen(point))) return {};
    if (hit && (hit->IsBelow(object) || object->IsBelow(hit))) return point;
  }
  return {};
}

bool Blank() {
  const std::vector<uint8_t> pixels = Renderer::Pixels();
  std::set<uint32_t> colours;
  for (size_t i = 0; i + 3 < pixels.size() && colours.size() < 16; i += 4 * 97)
    colours.insert(pixels[i] << 16 | pixels[i + 1] << 8 | pixels[i + 2]);
  return colours.size() < 16;
}

Routine<> WaitFor(std::function<bool()> test, const char* otherwise) {
  co_await Until([&, end = Time::now + Patience] { return test() || Time::now > end; });
  if (!test()) throw std::runtime_error(otherwise);
}

}  // namespace

Script& Script::Play(const std::string& file) {
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error(file + " cannot be read");
  return PlayText({std::istreambuf_iterator<char>(stream), {}}, file);
}

Script& Script::PlayText(const std::string& text, const std::string& name) {
  static constexpr std::string_view verbs[] = {"tap", "type", "wait", "screenshot", "quit"};
  std::vector<Step> steps;
  std::istringstream lines(text);
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    std::istringstream words(line.substr(0, line.find('#')));
    Step step{number};
    if (!(words >> step.verb)) continue;
    std::getline(words >> std::ws, step.argument);
    step.argument = Trim(step.argument);
    if (std::ranges::find(verbs, step.verb) == std::end(verbs))
      throw std::runtime_error(fmt::format("{}:{}: there is no step \"{}\"", name, number, step.verb));
    steps.push_back(std::move(step));
  }
  Object& object = Object::Make("Script");
  Scenes::Keep(object);
  Script& script = object.Add<Script>();
  script.Component::Run(script.Run(std::move(steps), name));
  return script;
}

Routine<> Script::Run(std::vector<Step> steps, std::string name) {
  co_await Frames(1);
  for (const Step& step : steps) {
    const RoutineRef done = Component::Run(Do(step));
    co_await done;
    if (!done.Completed()) {
      Log::Error("{}:{}: \"{} {}\" failed", name, step.line, step.verb, step.argument);
      App::Quit();
      co_return;
    }
  }
  mSucceeded = true;
  finished.Raise();
}

Routine<> Script::Do(Step step) {
  const std::string& argument = step.argument;
  if (step.verb == "quit") {
    App::Quit();
  } else if (step.verb == "tap") {
    const std::function<bool()> touchable = [&] { return TouchablePoint(argument).has_value(); };
    co_await WaitFor(touchable, "it cannot be touched");
    co_await Frames(1);  // what was just made locks input as soon as it starts
    co_await WaitFor(touchable, "it cannot be touched");
    Input::Tap(*TouchablePoint(argument));
    co_await Frames(2);
  } else if (step.verb == "type") {
    co_await WaitFor([] { return TextInput::Focused() != nullptr; }, "no field has the focus");
    Input::Send({.kind = InputEvent::Kind::Text, .text = argument});
    co_await Frames(2);
  } else if (step.verb == "screenshot") {
    co_await EndOfFrame();
    if (Blank()) throw std::runtime_error("the picture is blank");
    if (!Renderer::Screenshot(argument)) throw std::runtime_error(argument + " cannot be written");
  } else if (argument.starts_with("for ")) {
    co_await WaitFor([&] { return Scenes::Find(argument.substr(4)) != nullptr; }, "it never came");
  } else if (argument.starts_with("until gone ")) {
    co_await WaitFor([&] { return Scenes::Find(argument.substr(11)) == nullptr; }, "it never went");
  } else {
    const std::optional<float> seconds = ParseNumber<float>(argument);
    if (!seconds) throw std::runtime_error("wait takes seconds, `for NAME` or `until gone NAME`");
    co_await Seconds(*seconds);
  }
}

}  // namespace engine
