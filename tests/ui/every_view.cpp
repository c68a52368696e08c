#include "tests/ui/every_view.h"

#include <regex>

#include "engine/base/files.h"
#include "engine/base/settings.h"
#include "engine/device/services.h"
#include "engine/run/places.h"
#include "engine/widgets/images.h"
#include "engine/widgets/scroll_view.h"
#include "state/game_data.h"
#include "tests/thread_time.h"
#include "tests/ui/texts_apart.h"
#include "ui/roots.h"

namespace ui {

using engine::Label;
using engine::Object;

static void CheckSprites(const Object& object) {
  for (const engine::Sprite* sprite : object.AllBelow<engine::Sprite>(true))
    EXPECT_TRUE(sprite->name.empty() || engine::Sprites::Has(sprite->name))
        << sprite->GetObject().Path() << ": there is no sprite " << sprite->name;
}

// Checks a view as its template has it, before anything is filled in.
static void CheckUnfilled(const std::string& path) {
  static const std::regex words("[A-Za-z]{3}|[\x80-\xFF]{3}");
  Object& object = engine::Templates::Make(path, &Roots::Scene());
  CheckSprites(object);
  for (const Label* label : object.AllBelow<Label>(true)) {
    if (!label->Key().empty())
      EXPECT_TRUE(!label->text.empty() && label->text != label->Key())
          << label->GetObject().Path() << ": there is no text for " << label->Key();
    else
      EXPECT_FALSE(std::regex_search(label->text, words))
          << label->GetObject().Path() << ": \"" << label->text << "\" is no key and stays in one language";
  }
  if (View* view = object.Get<View>(); view && view->playTween)
    for (int group : {view->showAnim, view->hideAnim}) {
      view->playTween->group = group;
      EXPECT_TRUE(group == 0 || !view->playTween->Find().empty()) << "it has no tweens of group " << group;
    }
  object.DestroyNow();
}

// Opens a view and measures the time up to its first frame, without drawing. `./check bench` lists the slowest views.
static Object& OpenTimed(const ViewSample& sample, const std::string& name) {
  const bool draws = std::exchange(engine::Renderer::everyFrame, false);
  const double start = ThreadMilliseconds();
  Object& object = sample.open();
  engine::Engine::Step(0.001f);
  testing::Test::RecordProperty("ms_" + name, fmt::format("{:.1f}", ThreadMilliseconds() - start));
  engine::Renderer::everyFrame = draws;
  return object;
}

// Measures a frame of a view that nobody touches, drawing included. `./check bench` asks for it, and turns the
// rasteriser off.
static void TimeStanding(const std::string& name) {
  constexpr int Frames = 20;
  if (!std::getenv("TIME_STANDING")) return;
  const bool draws = std::exchange(engine::Renderer::everyFrame, true);
  const double start = ThreadMilliseconds();
  for (int frame = 0; frame < Frames; ++frame) engine::Engine::Step(0.001f);
  testing::Test::RecordProperty("standing_" + name, fmt::format("{:.2f}", (ThreadMilliseconds() - start) / Frames));
  engine::Renderer::everyFrame = draws;
}

// Phones keep the lower edge of the screen for the system's own gestures. Only what fills the screen reaches there.
static void CheckAboveGestures(const Object& view) {
  constexpr float Share = 0.054f;
  const bool draws = std::exchange(engine::Renderer::everyFrame, false);
  engine::Device::safeMargins = [] { return engine::Vec4(0, Share, 0, 0); };
  for (int frame = 0; frame < 2; ++frame) engine::Engine::Step(0.001f);
  const float screen = engine::Window::Size().y;
  for (const engine::Button* button : view.AllBelow<engine::Button>()) {
    const engine::Rect place = engine::Interface::ScreenPlace(button->GetObject());
    if (place.Height() < screen && !button->GetObject().GetAbove<engine::ScrollView>())
      EXPECT_GE(place.bottom, Share * screen - 1)
          << button->GetObject().Path() << " lies in the margin below: the view lacks a SafeFrame";
  }
  engine::Device::safeMargins = nullptr;
  engine::Renderer::everyFrame = draws;
}

// A box whose only button doesn't lead out would hold whoever presses Escape.
static void CheckEscapeLeaves(const Object& view) {
  std::vector<engine::Button*> buttons = view.AllBelow<engine::Button>();
  std::erase_if(buttons, [](const engine::Button* button) { return !engine::Places::Touchable(button->GetObject()); });
  if (buttons.size() == 1)
    EXPECT_NE(buttons[0]->leads, engine::Button::Leads::Onward)
        << buttons[0]->GetObject().Path() << " is the only way out: its template lacks \"leads\"";
}

// Whether none of the ground below is seen, but for what rounding leaves of it.
static bool FillsScreen() {
  const auto over = [](const char* ground) {
    engine::Camera::Interface()->clear = engine::Colour::Parse(ground);
    return engine::Renderer::Pixels();
  };
  const auto isAlike = [](int a, int b) { return std::abs(a - b) < 16; };
  return std::ranges::equal(over("#FF00FF"), over("#00FF00"), isAlike);
}

// A view that fills the screen does so to the last column and row, also where a unit is no whole number of pixels. The
// other screen is a smaller one, as the picture that is drawn into keeps its size. With the rasteriser off there is
// nothing to see.
static void CheckFillsOtherScreens() {
  if (std::getenv("TIME_STANDING") || !FillsScreen()) return;
  const auto resize = [](engine::Vec2 size) {
    engine::Window::Resize(int(size.x), int(size.y));
    for (int frame = 0; frame < 2; ++frame) engine::Engine::Step(0.001f);
  };
  const engine::Vec2 before = engine::Window::Size();
  resize({1024, 576});
  EXPECT_TRUE(FillsScreen()) << "what lies below is seen at 1024x576";
  resize(before);
}

void EveryView::CheckSample(const ViewSample& sample, const std::string& picture) {
  state::GameData::Init();
  state::GameData::Player.Level = 9;
  state::GameData::Player.Exp = 60;
  Roots::Scene();
  engine::Camera::Interface()->clear = engine::Colour::Parse("#6F8FA8");
  const engine::Ref<Object> object = &OpenTimed(sample, picture);
  Save(picture);
  TimeStanding(picture);
  ASSERT_TRUE(object) << "it has gone by itself";
  CheckSprites(*object);
  CheckTextsApart(*object);
  const auto seen = [](const Label* label) { return !label->text.empty() && label->SeenAlpha() > 0.5f; };
  EXPECT_TRUE(std::ranges::any_of(object->AllBelow<Label>(), seen)) << "it shows no text";
  CheckAboveGestures(*object);
  CheckEscapeLeaves(*object);
  CheckFillsOtherScreens();

  if (View* view = object->Get<View>())
    view->Close();
  else
    object->Get<Tooltip>()->Close();
  for (int frame = 0; frame < 10 && object; ++frame) Step(0.3f);
  EXPECT_FALSE(object) << "it does not go when it is closed";
  EXPECT_FALSE(engine::InputLock::Locked());
}

static bool IsAskedFor(const std::string& className) {
  const char* only = std::getenv("ONLY_VIEWS");
  const std::string name = className.substr(className.rfind(':') + 1);
  return !only || fmt::format(",{},", only).find("," + name + ",") != std::string::npos;
}

void EveryView::CheckViewsOf(const std::string& room, int part, int parts) {
  engine::Files::SetDataDir(std::filesystem::path(testing::TempDir()) / fmt::format("views_of_{}_{}", room, part));
  engine::Settings::Reload();
  int found = 0;
  for (const ViewTemplates::Entry& entry : ViewTemplates::All()) {
    if (!entry.className.starts_with(room + "::") || !IsAskedFor(entry.className)) continue;
    if (found++ % parts != part) continue;
    SCOPED_TRACE(entry.className + ", " + entry.path);
    EXPECT_GT(std::ranges::count(ViewSample::All(), entry.type, &ViewSample::type), 0) << "it has no SAMPLE";
    for (const auto& [language, suffix] : {std::pair(data::Language::CN, "_cn"), {data::Language::EN, "_en"}}) {
      ChangeLanguage(language);
      EXPECT_NO_THROW(CheckUnfilled(entry.path));
      for (const ViewSample& sample : ViewSample::All()) {
        if (sample.type != entry.type) continue;
        EXPECT_NO_THROW(CheckSample(sample, sample.name + suffix)) << sample.name;
        engine::Engine::Reset();
      }
    }
  }
  EXPECT_GT(found, 0);
}

}  // namespace ui
