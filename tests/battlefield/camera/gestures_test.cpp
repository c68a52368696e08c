/*
 * Sends made-up touches and wheel turns through the engine's input to the map's input handler, and
 * measures what the battle camera does with them. The measure is mostly the ground under a screen
 * point, which should stay with the finger or the mouse, or the way the camera's target travels. A
 * finger stays down until its release is sent, so the order of presses and releases within a test
 * matters. Some tests switch the shared player input off for a while to imitate events that the
 * map never hears.
 */
#include "tests/battlefield/camera/camera_rig.h"
#include "ui/input/drag_play_effect.h"
#include "ui/input/map_input_handler.h"
#include "ui/roots.h"

namespace battlefield {

class GesturesTest : public CameraRig {
 protected:
  using enum engine::InputEvent::Kind;

  // A new handler is put into the shared PlayerInputHandler for each test, so no finger or glide
  // is carried over from the test before.
  GesturesTest() {
    ui::Roots::Scene();
    ui::PlayerInputHandler::Instance().handler = std::make_shared<ui::MapInputHandler>();
    Step();
  }

  // Steps after each event, so that the handler meets them in separate frames. Tests that need
  // several events in one frame call engine::Input::Send themselves.
  static void Send(engine::InputEvent::Kind kind, int finger, Vec2 at) {
    engine::Input::Send({.kind = kind, .touch = finger, .position = at});
    Step();
  }
  static void Slide(int finger, Vec2 from, Vec2 to) {
    // Starts at 1, as the finger is already at `from`, and ends exactly at `to`. A way of 100
    // points becomes twenty moves of 5.
    for (int i = 1; i <= 20; ++i) Send(Move, finger, engine::Lerp(from, to, float(i) / 20));
  }
  // Leaves finger 0 down at `Middle`, moving.
  static void BeginPan() {
    Send(Press, 0, Middle - Vec2(100, 0));
    Slide(0, Middle - Vec2(100, 0), Middle);
  }
  // Measures the straight line between the target's places before and after the wait, with no
  // input in between.
  float WayIn(float seconds) {
    const Vec3 before = camera.TargetPosition;
    Wait(seconds);
    return glm::distance(before, camera.TargetPosition);
  }

  static inline const Vec2 Middle{568, 320};
};

TEST_F(GesturesTest, TheGroundStaysUnderAPanningFinger) {
  BeginPan();
  const Vec3 held = GroundUnder(Middle);
  Slide(0, Middle, {700, 200});
  EXPECT_THAT(GroundUnder({700, 200}), IsWithin(0.02f, held));
}

TEST_F(GesturesTest, AFlickGlidesOnAndSlowsDown) {
  BeginPan();
  Send(Release, 0, Middle);
  const float first = WayIn(0.2f);
  EXPECT_GT(first, 1);
  // The speed falls to 0.9945 of itself each millisecond. Over the 200 milliseconds of one
  // measurement that leaves about 0.33, so the second way is a third of the first.
  EXPECT_NEAR(WayIn(0.2f) / first, std::pow(0.9945, 200), 0.01);
  // A new touch must catch the gliding map at once.
  Send(Press, 0, Middle);
  EXPECT_EQ(WayIn(0.2f), 0);
}

TEST_F(GesturesTest, AFlickGlidesEquallyFarAtEveryRateOfEventsAndFrames) {
  constexpr float Seconds = 0.2f, Points = 200;
  // Draws the finger over the same 200 points in 0.2 seconds, whatever the rates, and returns how
  // far the map glides afterwards.
  const auto glide = [&](float frames, float events) {
    camera.TargetPosition = {50, 0, 30};
    camera.Apply();
    Send(Press, 0, Middle);
    int sent = 0;
    for (int frame = 1; float(frame) <= Seconds * frames + 0.01f; ++frame) {
      // Sends the events whose time has come by the end of this frame. At 30 frames and 120 events
      // a second that is four in each frame; at 144 frames and 60 events some frames get none. The
      // small addends keep rounding from dropping the last one.
      for (; float(sent + 1) / events <= float(frame) / frames + 1e-4f; ++sent)
        engine::Input::Send(
            {.kind = Move, .touch = 0, .position = Middle + Vec2(Points * float(sent + 1) / events / Seconds, 0)});
      Step(1 / frames);
    }
    const Vec3 before = camera.TargetPosition;
    // Lifted where the finger was last, so that the release adds no movement of its own.
    engine::Input::Send({.kind = Release, .touch = 0, .position = engine::Input::Find(0)->position});
    for (float passed = 0; passed < 2; passed += 1 / frames) Step(1 / frames);
    return glm::distance(before, camera.TargetPosition);
  };
  const float usual = glide(30, 30);
  // Without this, glides of no length would make the ratios below meaningless.
  EXPECT_GT(usual, 1);
  for (const auto& [frames, events] :
       {std::pair{30.0f, 120.0f}, {30, 1000}, {60, 60}, {60, 1000}, {144, 60}, {144, 144}, {144, 1000}})
    EXPECT_NEAR(glide(frames, events) / usual, 1, 0.1) << frames << " frames and " << events << " events a second";
}

TEST_F(GesturesTest, AFingerThatRestsBeforeItIsLiftedGivesNoGlide) {
  BeginPan();
  // The drag is the same as that of a flick; only this rest before the release takes the glide
  // away.
  Wait(0.2f);
  Send(Release, 0, Middle);
  EXPECT_EQ(WayIn(0.5f), 0);
}

TEST_F(GesturesTest, ALostReleaseDoesNotMakeTheNextDragJump) {
  BeginPan();
  // The handler misses the release, so for it finger 0 is still down at `Middle` when the same
  // finger presses again far away.
  ui::PlayerInputHandler::Instance().isActive = false;
  Send(Release, 0, Middle);
  ui::PlayerInputHandler::Instance().isActive = true;
  const Vec3 before = camera.TargetPosition;
  Send(Press, 0, {100, 100});
  Slide(0, {100, 100}, {130, 100});
  // The heard drag is only 30 points long. If it were measured from the old place, the map would
  // jump by more than 450 points.
  EXPECT_THAT(camera.TargetPosition, IsWithin(3, before));
}

// As during a hero's cast.
TEST_F(GesturesTest, ADragGoesOnFromWhereTheFingersAreWhenTheMapHearsOfThemAgain) {
  for (const bool pinches : {false, true}) {
    BeginPan();
    if (pinches) Send(Press, 1, {700, 320});
    ui::PlayerInputHandler::Instance().isActive = false;
    Slide(0, Middle, {268, 200});
    ui::PlayerInputHandler::Instance().isActive = true;
    const Vec3 before = camera.TargetPosition;
    const float distance = camera.Distance();
    // While unheard, the finger went 300 points to the left. The first move heard afterwards may
    // count only for its last 2 points, both for the place and for the distance.
    Send(Move, 0, {270, 200});
    EXPECT_THAT(camera.TargetPosition, IsWithin(0.5f, before)) << pinches;
    EXPECT_NEAR(camera.Distance(), distance, 2) << pinches;
    const Vec3 held = GroundUnder({270, 200});
    Slide(0, {270, 200}, {400, 300});
    if (!pinches) EXPECT_THAT(GroundUnder({400, 300}), IsWithin(0.5f, held));
    // Both rounds release both fingers, so the next one starts with none down. In the round
    // without a pinch, finger 1 was never pressed and its release must do no harm.
    for (int finger = 1; finger >= 0; --finger) Send(Release, finger, {400, 300});
  }
}

TEST_F(GesturesTest, APinchReachesTheLimitsAndSpringsBack) {
  Send(Press, 0, {100, 320});
  Send(Press, 1, {160, 320});
  Slide(1, {160, 320}, {1100, 320});
  // The gap grows from 60 to 1000 points, more than the zoom allows. While the fingers are down
  // the distance may go to 20, and after their release it returns to 22. The other end works
  // alike, with 200 and 180.
  EXPECT_EQ(camera.Distance(), 20);
  Send(Release, 1, {1100, 320});
  Send(Release, 0, {100, 320});
  Wait(1.5f);
  EXPECT_FLOAT_EQ(camera.Distance(), 22);

  Send(Press, 0, {100, 320});
  Send(Press, 1, {1100, 320});
  Slide(1, {1100, 320}, {160, 320});
  EXPECT_EQ(camera.Distance(), 200);
  Send(Release, 0, {100, 320});
  Send(Release, 1, {160, 320});
  Wait(2);
  EXPECT_FLOAT_EQ(camera.Distance(), 180);
}

TEST_F(GesturesTest, AThirdFingerTakesOverAPinchAndTheLastOnePans) {
  BeginPan();
  Send(Press, 1, {700, 320});
  Send(Press, 2, {400, 320});
  Slide(2, {400, 320}, {350, 320});
  // Fingers 0 and 1 still form the pinch, so the third one changes nothing while both are down.
  EXPECT_EQ(camera.Distance(), 101);

  Send(Release, 1, {700, 320});
  Slide(2, {350, 320}, {300, 320});
  const float zoomed = camera.Distance();
  // Now fingers 0 and 2 are the pair. Their gap grows from 218 to 268 points, which would bring a
  // distance of 101 to about 82.
  EXPECT_LT(zoomed, 90);

  Send(Release, 0, Middle);
  const Vec3 held = GroundUnder({300, 320});
  Slide(2, {300, 320}, {400, 350});
  EXPECT_EQ(camera.Distance(), zoomed);
  EXPECT_THAT(GroundUnder({400, 350}), IsWithin(0.02f, held));
}

TEST_F(GesturesTest, TheWheelZoomsAboutTheMouse) {
  const Vec2 mouse(800, 400);
  // The wheel events carry no position, so the mouse has to be placed beforehand.
  Send(Hover, 0, mouse);
  const float tenth = std::pow(1.1f, 0.1f);  // of a notch, as touchpads send it
  // The distance is divided by the factor: a notch inwards by 1.1, one outwards by 0.9. Ten tenths
  // of a notch come to the same as a whole one, and a turn of 9 in one event counts as a single
  // notch.
  for (const auto& [steps, factor] : {std::pair{1.0f, 1.1f}, {-1, 0.9f}, {0.1f, tenth}, {9, 1.1f}}) {
    const float before = camera.Distance();
    const Vec3 held = GroundUnder(mouse);
    engine::Input::Send({.kind = Wheel, .wheel = steps});
    Step();
    EXPECT_NEAR(camera.Distance(), before / factor, 0.001);
    EXPECT_THAT(GroundUnder(mouse), IsWithin(0.4f, held));
  }
}

TEST_F(GesturesTest, ZoomingDoesNotWanderWithThePitchOrAShake) {
  camera.useDynamicY = true;
  Send(Hover, 0, Middle);
  for (const float steps : {1.0f, 1.0f, 1.0f, 1.0f, -1.0f}) {
    engine::Input::Send({.kind = Wheel, .wheel = steps});
    Step();
  }
  // The zoom is about the middle of the picture, where the target lies, so neither the notches nor
  // the later zoom during a shake may shift it.
  EXPECT_THAT(camera.TargetPosition, IsAt(50, 0, 30));
  camera.ShakeStrong();
  camera.StartZoomIn(0.3f, 60, {50, 30});
  Wait(0.6f);
  EXPECT_THAT(camera.TargetPosition, IsAt(50, 0, 30));
}

TEST_F(GesturesTest, TheWheelKeepsTheTargetInTheShrinkingArea) {
  camera.MoveToOffset(999, 999);
  Send(Hover, 0, Middle);
  // Sent without steps in between, so all eight are handled in the same frame.
  for (int i = 0; i < 8; ++i) engine::Input::Send({.kind = Wheel, .wheel = -1});
  Step();
  EXPECT_THAT(camera.TargetPosition, IsAt(20, 0, 10));
}

TEST_F(GesturesTest, TheEffectEditorPlaysAtEvenDistancesAndNeverAtNone) {
  ui::PlayerInputHandler::Instance().Init();
  const float way = glm::distance(GroundUnder({100, 320}), GroundUnder({1000, 320}));
  // One effect is played at the start and one more after each full gap, so a way of 35 with gaps
  // of 10 would give four. A gap of zero or less plays none.
  for (const auto& [gap, expected] : {std::pair{10.0f, 1 + int(way / 10)}, {0, 0}, {-1, 0}}) {
    int played = 0;
    Send(Press, 0, {100, 320});
    ui::DragPlayEffect drag(0, {100, 320},
                            {.dragPlayDistance = gap, .play = engine::Unowned([&](core::FVector2) { ++played; })});
    // The finger covers the whole way in a single move, so one OnDrag has to play all the effects
    // in between.
    Send(Move, 0, {1000, 320});
    drag.OnDrag(0, {});
    Send(Release, 0, {1000, 320});
    EXPECT_EQ(played, expected);
  }
}

}  // namespace battlefield
