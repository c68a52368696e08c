/*
 * Drives the effect editor in its own scene, with mouse events where the mouse matters and through
 * its fields elsewhere. The tests check what it stores between visits, what the two mouse buttons
 * do, and how automatic play keeps time. They judge playback by the number of active effects.
 */
#include "battlefield/effects/effects_manager.h"
#include "engine/device/input.h"
#include "tests/app/app_test.h"
#include "tools/effect_editor/effect_editor_manager.h"
#include "tools/playground/picking.h"
#include "ui/camera/camera_handler.h"

namespace tools {
namespace {

using battlefield::EffectsManager;
using core::FVector2;
using engine::Touch;

class EffectEditor : public app::AppTest {
 protected:
  // Call it again after another scene has run, instead of keeping the old reference.
  EffectEditorManager& Open() {
    engine::Engine::Run(engine::Scenes::Load("effect_editor"));
    Pass(0.3f);
    return EffectEditorManager::Instance();
  }
  // Drags a mouse button over these places of the map; a single place makes a click. Their places on the screen are
  // computed before the camera moves.
  void Stroke(int button, std::initializer_list<FVector2> way) {
    using Kind = engine::InputEvent::Kind;
    std::vector<engine::InputEvent> events;
    for (const FVector2 point : way)
      events.push_back({events.empty() ? Kind::Press : Kind::Move, button, MapToScreen(point)});
    // Lets go where the last event was, so the way needs at least one place.
    events.push_back({Kind::Release, button, events.back().position});
    for (const engine::InputEvent& event : events) {
      engine::Input::Send(event);
      // One step for each event, so that a press and its release do not fall into the same frame.
      Step();
    }
  }
  static int Playing() { return EffectsManager::Instance().ActiveCount(); }
};

TEST_F(EffectEditor, KeepsItsSelectionAndSpeedAndGivesTheClockBack) {
  EffectEditorManager& editor = Open();
  EXPECT_EQ(engine::Files::Read(EffectEditorManager::HistoryFile()), "");
  // One step back from the first effect wraps round to the last.
  editor.SelectNext(-1);
  const int last = editor.effectsRidList.back();
  editor.timeScale = 2;
  Step();
  EXPECT_EQ(engine::Time::scale, 2);

  engine::Engine::Run(engine::Scenes::Load("gallery"));
  Pass(0.3f);
  // The speed set in the editor must not leak into the next scene.
  EXPECT_EQ(engine::Time::scale, 1);
  EXPECT_EQ(engine::Files::Read(EffectEditorManager::HistoryFile()),
            fmt::format(R"({{"startRid":{},"timeScale":2.0}})", last));
  EXPECT_EQ(Open().SelectedRid(), last);
}

TEST_F(EffectEditor, StartsWithWhatItCanReadOfItsFile) {
  // An unknown effect falls back to 10000 but keeps the stored speed, and a speed of -3.0 is
  // raised to 0.1. A speed written as 2, without a decimal point, spoils the whole file, so the
  // good effect beside it is lost, too.
  const struct {
    const char* stored;
    int rid;
    float speed;
  } cases[] = {
      {R"({"startRid":10002,"timeScale":0.5})", 10002, 0.5f},
      {R"({"startRid":7,"timeScale":0.5})", 10000, 0.5f},
      {R"({"startRid":10002,"timeScale":2})", 10000, 1},
      {R"({"startRid":10002,"timeScale":-3.0})", 10002, 0.1f},
      {"rubbish", 10000, 1},
  };
  for (const auto [stored, rid, speed] : cases) {
    engine::Engine::Reset();
    engine::Files::WriteWhole(EffectEditorManager::HistoryFile(), stored);
    const EffectEditorManager& editor = Open();
    EXPECT_EQ(editor.SelectedRid(), rid) << stored;
    EXPECT_EQ(editor.timeScale, speed) << stored;
  }
}

TEST_F(EffectEditor, ClicksAndRightDragsPlayAndLeftDragsPan) {
  EffectEditorManager& editor = Open();
  // A reference, so each check below sees where the camera aims by then.
  const engine::Vec3& target = ui::CameraHandler::Current->TargetPosition;
  editor.SetPause(true);
  Stroke(Touch::MouseLeft, {{5, 5}});
  ASSERT_EQ(Playing(), 1);
  EXPECT_TRUE(EffectsManager::Instance().Effect(1)->IsPause());
  EXPECT_NEAR(editor.lastClickPos.X.ToFloat(), 5, 0.1);

  // These four places add only three effects to the one from the click, and the camera stays where
  // it is.
  Stroke(Touch::MouseRight, {{-15, 0}, {-12, 0}, {0, 0}, {13, 0}});
  EXPECT_EQ(Playing(), 4);
  EXPECT_EQ(target, engine::Vec3(0));

  Stroke(Touch::MouseLeft, {{0, 0}, {5, 0}, {10, 0}, {15, 0}});
  const float released = target.x;
  // The camera glides on after the button is released.
  Pass(1);
  EXPECT_GT(std::abs(target.x), std::abs(released));
  EXPECT_EQ(Playing(), 4);
}

TEST_F(EffectEditor, AutoPlayFollowsTheGameClock) {
  EffectEditorManager& editor = Open();  // the first effect never ends
  editor.autoPlay = true;
  editor.autoPlayRate = -1;
  editor.timeScale = 2;
  Pass(1);
  EXPECT_EQ(Playing(), 0);
  editor.autoPlayRate = 1;
  // At double speed 1.85 seconds are 3.7 of game time, room for effects at 0, 1, 2 and 3. The real
  // clock would leave room for two.
  Pass(1.85f);
  EXPECT_EQ(Playing(), 4);
}

}  // namespace
}  // namespace tools
