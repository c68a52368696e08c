/*
 * Tests the tutorial's overlay on its own, without a script or a server: the speaking pad, the box
 * that catches taps, holds and drags, the pointing hand and the path guide. Input is sent as raw
 * press, move and release events, and the callbacks write words into a log that Told() hands out
 * and empties. The tests therefore compare only what has happened since the last Told(), and some
 * call it just to drop what came before.
 */
#include "battlefield/paths/arrow_strip.h"
#include "data/tables/TutorialText.h"
#include "engine/device/services.h"
#include "tests/ui/fixture.h"
#include "tutorial/overlay/preparation_path.h"
#include "tutorial/overlay/tutorial.h"
#include "ui/boxes/message_box.h"
#include "ui/roots.h"
#include "ui/view_manager.h"

namespace tutorial {
namespace {

using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int OneLine = data::ERId::TUTORIAL_DIALOG_3, TwoLines = data::ERId::TUTORIAL_DIALOG_HERO_UPGRADE_3;

class OverlayTest : public ui::UiTest {
 protected:
  // The overlay member is made before this body runs, so the first frame already has it.
  OverlayTest() { Step(); }

  static Spot At(float x, float y) { return {ui::Roots::Scene(), {x, y}}; }
  static void Send(engine::InputEvent::Kind kind, Vec2 units) {
    // Positions count from the middle of the screen, while input counts from its corner. Half of
    // 1136 by 640 is added, so (0, 0) becomes (568, 320) and (300, 100) becomes (868, 420).
    engine::Input::Send({.kind = kind, .position = units + Vec2(568, 320)});
    Step();
  }
  static void TapAt(Vec2 units) {
    Send(engine::InputEvent::Kind::Press, units);
    Send(engine::InputEvent::Kind::Release, units);
  }
  // Logs the course of a dialogue: "start 0" and "end 0" for the first line, "start 1" and "end 1"
  // for the second, and "closed" once the pad is gone.
  void Speak(int text) {
    const auto tell = [this](std::string what) {
      return engine::Unowned([this, what](int line) { log.push_back(what + std::to_string(line)); });
    };
    overlay.ShowDialog(text, tell("start "), tell("end "), Tell("closed"));
  }

  Tutorial& overlay = Tutorial::Make();
};

TEST_F(OverlayTest, TheFirstLineStandsAndATapCompletesALaterOne) {
  Speak(TwoLines);
  TapAt({0, 0});
  EXPECT_THAT(Told(), ElementsAre("start 0", "end 0")) << "a tap while the pad opens does nothing";
  Wait(0.5f);
  TapAt({0, 0});
  EXPECT_THAT(Told(), ElementsAre("start 1"));
  // While a line is being typed, shown is the part that can be seen so far; -1 stands for the
  // whole text.
  EXPECT_GT(overlay.dialog2->labelDialog->shown, 0);
  TapAt({0, 0});
  Step();
  EXPECT_THAT(Told(), ElementsAre("end 1"));
  EXPECT_EQ(overlay.dialog2->labelDialog->shown, -1);

  // With PauseDialog set a tap no longer moves the dialogue on, but a direct NextDialog() still
  // does. The closing takes time, so "closed" comes only after the wait.
  overlay.PauseDialog = true;
  TapAt({0, 0});
  EXPECT_TRUE(overlay.HasDialog());
  overlay.NextDialog();
  EXPECT_THAT(Told(), IsEmpty());
  Wait(0.5f);
  EXPECT_THAT(Told(), ElementsAre("closed"));
  EXPECT_FALSE(overlay.Wanted());
}

TEST_F(OverlayTest, ANewDialogueEndsTheTypingAndTheClosingOfTheOldOne) {
  // One step leaves the second line in the middle of its typing. Three steps begin that line,
  // complete it and start to close the pad. In both cases the old callbacks must stay silent once
  // the new dialogue is shown.
  for (const int steps : {1, 3}) {
    Speak(TwoLines);
    for (int step = 0; step < steps; ++step) overlay.NextDialog();
    Told();
    overlay.ShowDialog(OneLine);
    Wait(3);
    EXPECT_THAT(Told(), IsEmpty());
    EXPECT_TRUE(overlay.dialog2->Running());
    EXPECT_EQ(overlay.dialog2->labelDialog->shown, -1);
  }
}

TEST_F(OverlayTest, OnlyTheBoxTakesATapAndNothingReachesALaterView) {
  ui::ViewManager::ShowMsgBox("", Tell("the view below"));
  Wait(0.5f);
  overlay.ShowDialog(OneLine);
  // The box reaches from 250 to 350 across and from 50 to 150 upwards. The taps at x = 0 and the
  // one at 360 miss it, though the view below and the pad lie there; (340, 60) is inside.
  overlay.WaitClick(At(300, 100), {100, 100}, Tell("caught"));
  Wait(0.5f);
  ASSERT_TRUE(overlay.Wanted());
  EXPECT_LT(glm::distance(overlay.Wanted()->at, Vec2(300, 100)), 0.1f);
  for (float y = -200; y < 100; y += 40) TapAt({0, y});
  TapAt({360, 100});
  EXPECT_THAT(Told(), IsEmpty());
  EXPECT_TRUE(overlay.HasDialog());
  TapAt({340, 60});
  EXPECT_THAT(Told(), ElementsAre("caught"));
  EXPECT_FALSE(overlay.HasDialog());
}

TEST_F(OverlayTest, ATapBesideTheBoxDarkensTheRestAndOneInItSoundsLikeItsButton) {
  engine::Object& target = engine::Object::Make("target", &ui::Roots::Scene());
  target.SetSize({200, 60});
  auto& button = target.Add<engine::Button>();
  // A listener needs an owner that can be referred to, and this one lasts just as long as the
  // test, like the log and the button that the callback uses.
  struct : engine::Referable {
  } ear;
  engine::Button::clicked.Add(&ear, [&](engine::Button& heard) { log.push_back(&heard == &button ? "it" : "other"); });
  overlay.WaitClick(target, {40, 40}, Tell("caught"));
  EXPECT_FALSE(overlay.focus->Active());
  Told();
  TapAt({-300, 100});
  EXPECT_TRUE(overlay.focus->Active());
  EXPECT_EQ(overlay.focusCenter->WorldPosition(), target.WorldPosition());
  Told();
  // The box alone would end at 20 on either side, but the button is 200 wide and reaches to 100,
  // so 90 hits the button and not the box.
  TapAt({90, 0});  // the whole button counts
  EXPECT_THAT(Told(), ElementsAre("it", "caught"));
  EXPECT_FALSE(overlay.focus->Active());
}

TEST_F(OverlayTest, ThePadLeavesWhatIsPointedAtAndTheHandBesideIt) {
  // With 0 the hand points at the pad itself; with 470 it points beside it at the same height. The
  // pad must move from the lower part to the upper part both times.
  for (const float aside : {0, 470}) {
    overlay.ShowDialog(OneLine);
    const Vec2 covered = overlay.dialog2->GetObject().Position();
    EXPECT_LT(covered.y, -150);
    overlay.ShowHand(At(covered.x + aside, covered.y));
    Wait(0.5f);
    EXPECT_GT(overlay.dialog2->GetObject().Position().y, 150);
    // Without this the pad of the next round would have to make way from the start, and its first
    // position would not be the lower one.
    overlay.HideHand();
  }
}

TEST_F(OverlayTest, ABarAtTheLowerEdgeLeavesThePadAtTheUpperEdgeInItsPlace) {
  const auto heightWithBar = [&](float share) {
    // The function outlives this call, so it keeps its own copy of the share.
    engine::Device::safeMargins = [share] { return engine::Vec4(0, share, 0, 0); };
    overlay.ShowDialog(OneLine);
    overlay.ShowHand(At(0, -220));
    Wait(0.5f);
    overlay.HideHand();
    return overlay.dialog2->GetObject().Position().y;
  };
  const float usual = heightWithBar(0);
  EXPECT_GT(usual, 150);
  EXPECT_NEAR(heightWithBar(0.06f), usual, 0.01f);
  // The margins are global and would otherwise reach the tests that follow.
  engine::Device::safeMargins = nullptr;
}

TEST_F(OverlayTest, ATapStepFollowsItsTargetAndFailsWithoutIt) {
  engine::Object& target = engine::Object::Make("target", &ui::Roots::Scene());
  const engine::RoutineRef first = overlay.Run(overlay.Tap(target, {80, 80}));
  target.SetPosition({-300, 100, 0});
  // Gives the step time to notice the new place before the tap comes there.
  Wait(0.1f);
  TapAt({-300, 100});
  Step();
  EXPECT_TRUE(first.Completed());

  // The error has to be announced before it is logged, so this stands ahead of the target's end.
  ExpectError("went while the tutorial pointed at it");
  const engine::RoutineRef second = overlay.Run(overlay.Tap(target, {80, 80}));
  target.DestroyNow();
  Wait(0.1f);
  EXPECT_TRUE(second.Failed());
  EXPECT_FALSE(overlay.Wanted());
}

TEST_F(OverlayTest, TheBoxCanBeHeldAndCarried) {
  using Kind = engine::InputEvent::Kind;
  using Finger = engine::Listener::Finger;
  overlay.RegisterPressDown(At(0, 0), {100, 100}, engine::Unowned([&](Finger finger) {
                              log.push_back(finger == Finger::Down ? "down" : "up");
                            }));
  TapAt({0, 0});
  EXPECT_THAT(Told(), ElementsAre("down", "up"));
  // The box for holding lies where the drag is to begin, so it must be gone before the next one is
  // registered.
  overlay.UnRegisterPressDown();

  const auto dropped = [&](engine::Object* on) { log.push_back(on == &*overlay.targetDragDrop ? "hit" : "missed"); };
  overlay.RegisterDragDropItem(At(0, 0), {100, 100}, At(300, 0), {100, 100}, {}, {}, {}, engine::Unowned(dropped));
  // The target covers 250 to 350. A release at 150 falls short of it and one at 300 meets it, and
  // the item can be picked up again after the miss.
  for (const float x : {150.0f, 300.0f}) {
    Send(Kind::Press, {0, 0});
    Send(Kind::Move, {x / 2, 0});
    Send(Kind::Move, {x, 0});
    EXPECT_LT(glm::distance(overlay.DragPosition(), *At(x, 0).Now()), 0.01f);
    Send(Kind::Release, {x, 0});
  }
  EXPECT_THAT(Told(), ElementsAre("missed", "hit"));
}

TEST_F(OverlayTest, ThePathGuideWalksAlongItsArrowUntilItIsHidden) {
  auto& path = BattleTutorialPreparationPath::Make();
  path.InitDragPath(*overlay.hand, {130, 64});
  EXPECT_EQ(engine::Scenes::FindAll<battlefield::DraggableArrowStrip>().size(), 1u);
  // At 1.4 seconds the guide has not left its start, and 2.4 seconds later it is well along the
  // arrow.
  Wait(1.4f);
  EXPECT_EQ(path.GetObject().Position(), Vec3(0));
  Wait(2.4f);
  EXPECT_NEAR(path.GetObject().Position().x, -61.6f, 0.1f);

  path.Hide();
  // Showing it again begins the pause anew: the hand still rests after 0.9 seconds and runs after
  // 1.1.
  path.Show();
  Wait(0.9f);
  EXPECT_FALSE(overlay.hand->Running());
  Wait(0.2f);
  EXPECT_TRUE(overlay.hand->Running());
  path.Deinit();
  Wait(3);
  EXPECT_EQ(path.GetObject().Position(), Vec3(0));
  EXPECT_THAT(engine::Scenes::FindAll<battlefield::DraggableArrowStrip>(), IsEmpty());
}

}  // namespace
}  // namespace tutorial
