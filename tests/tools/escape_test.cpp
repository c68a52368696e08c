// Escape leads home from everywhere. An explorer at the home base taps what he has tapped least, a few taps deep, so he
// comes through all screens, pages and panels. Then he presses Escape until the base is free again: each press must
// close something, and never two views at once. Wherever he comes, no two texts may touch. ESCAPE_WALKS and
// ESCAPE_PLAYER in the environment make it another number of such walks, or send another file of tests/scripts/players.
#include "app/loading/scene_loading.h"
#include "engine/run/places.h"
#include "tests/features/feature_test.h"
#include "tests/tools/kind_of.h"
#include "tests/ui/texts_apart.h"

namespace tools {
namespace {

using engine::Button;
using engine::Object;
using engine::Places;
using engine::Scenes;
using Paths = std::set<std::string>;

class EscapeTest : public features::FeatureTest {
 protected:
  static bool IsHome() { return Scenes::Current() == "Home" && !app::GameLoadingManager::IsLoading(); }

  void Walk() {
    constexpr int Depth = 4;  // taps
    mTrail.clear();
    while (IsHome() && mTrail.size() < Depth && TapLeastTapped()) {
    }
    if (IsHome()) EscapeToBase();
    if (!IsHome()) EnterAgain();
  }

 private:
  // The views over the base, without those that pass by themselves.
  static Paths Views() {
    Paths views;
    for (const ui::View* view : ui::ViewManager::GetAllViews())
      if (!view->IsClosing() && view->covers) views.insert(view->GetObject().Path());
    return views;
  }
  static Paths Touchables() {
    Paths all;
    for (const engine::Touchable* touchable : Scenes::FindAll<engine::Touchable>())
      if (Places::Touchable(touchable->GetObject())) all.insert(touchable->GetObject().Path());
    return all;
  }
  static bool IsBaseFree() { return Views().empty() && Places::Touchable("buttonSettings"); }

  void Settle() {
    Pass(1);
    Until([] { return !engine::InputLock::Locked(); });
    SCOPED_TRACE(Trail());
    if (engine::InterfaceRoot* root = engine::Interface::Root()) ui::CheckTextsApart(root->GetObject());
  }

  // Leaves the ways out to Escape, and so a box that has only one button, whatever its template says of it. Returns
  // false when there is nothing else.
  bool TapLeastTapped() {
    std::multimap<int, Object*> queue;
    const auto isShown = [](const Button* button) { return Places::Touchable(button->GetObject()).has_value(); };
    if (std::ranges::count_if(Scenes::FindAll<Button>(), isShown) == 1) return false;
    for (engine::Touchable* touchable : Scenes::FindAll<engine::Touchable>()) {
      const auto* button = dynamic_cast<const Button*>(touchable);
      if (!button || button->leads == Button::Leads::Onward)
        queue.emplace(mTaps[KindOf(touchable->GetObject())], &touchable->GetObject());
    }
    for (Object* object : queue | std::views::values) {
      const std::optional<engine::Vec2> point = Places::Touchable(*object);
      if (!point) continue;
      ++mTaps[KindOf(*object)];
      mTrail.push_back(object->Path());
      engine::Input::Tap(*point);
      Settle();
      return true;
    }
    return false;
  }

  void EscapeToBase() {
    constexpr int Patience = 4;  // presses; some screens first play for a few seconds
    for (int idle = 0; IsHome() && !IsBaseFree();) {
      const Paths views = Views(), touchables = Touchables();
      if (engine::TextInput::Focused()) HitEscape();  // ends the typing
      HitEscape();
      Settle();
      Paths closed;
      std::ranges::set_difference(views, Views(), std::inserter(closed, closed.end()));
      if (IsHome()) EXPECT_LE(closed.size(), 1u) << fmt::format("{}", fmt::join(closed, ", ")) << Trail();
      if (!closed.empty() || touchables != Touchables()) {
        idle = 0;
      } else {
        ASSERT_LT(++idle, Patience) << "Escape does nothing in " << fmt::format("{}", fmt::join(views, ", "))
                                    << Trail();
        Pass(2);
      }
    }
  }

  void EnterAgain() {
    Until([] { return !app::GameLoadingManager::IsLoading() && !engine::InputLock::Locked(); });
    app::GameMgr::RestartGame();
    Pass(1);  // a title that is open already must go first, or it takes the tap
    GoOnToForm();
    EnterAccount();
  }

  std::string Trail() const { return fmt::format("\nafter\n  {}", fmt::join(mTrail, "\n  ")); }

  std::map<std::string, int> mTaps;  // by kind
  std::vector<std::string> mTrail;   // of this walk
};

TEST_F(EscapeTest, LeadsHomeFromEverywhere) {
  const char* const player = std::getenv("ESCAPE_PLAYER");
  const char* const walks = std::getenv("ESCAPE_WALKS");
  LogIn(player ? player : "veteran");
  for (int left = walks ? std::atoi(walks) : 100; left > 0 && !HasFailure(); --left) Walk();
}

}  // namespace
}  // namespace tools
