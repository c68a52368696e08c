/*
 * Checks the numbers behind the battle camera on the bare rig: its place, limits, moves, shakes
 * and keys, and the clouds that fade as it nears. Most tests start from the rig's target (50, 0,
 * 30), distance 101, pitch 41 and angle -128, and their expected numbers build on these. They set
 * a value or start a move, let time pass and read the result.
 */
#include "tests/battlefield/camera/camera_rig.h"
#include "ui/camera/camera_clouds.h"

namespace battlefield {

using battle::cue::CameraJolt;
using CameraTest = CameraRig;

TEST_F(CameraTest, ComposesItsPlaceFromTargetDistancePitchAndAngle) {
  // At angle 0 the camera stands on the negative z side: 100 units from z 23 give -77. A pitch of
  // 95 is held at 80, where the height is 100 * sin 80 = 98.48, and -400 ends at -20.
  const struct {
    float pitch, angle;
    Vec3 place;
    float heading;
  } cases[] = {{0, 0, {57, 0, -77}, 90},
               {65, -90, {99.26f, 90.63f, 23}, 180},
               {0, 90, {-43, 0, 23}, 0},
               {95, 180, {57, 98.48f, 40.36f}, 270},
               {-400, 0, {57, -34.2f, -70.97f}, 90}};
  for (const auto& one : cases) {
    camera.Init({57, 0, 23}, 100, one.pitch, one.angle);
    Wait(2 * Frame);
    EXPECT_THAT(Place(), IsWithin(0.01f, one.place));
    EXPECT_NEAR(std::remainder(glm::degrees(camera.RadianWithYAxis()) - one.heading, 360), 0, 0.01);
  }
}

TEST_F(CameraTest, TheAreaAndThePitchFollowTheDistance) {
  // Area and pitch are blended between the distances 22 and 180, a tenth inside the limits of 20
  // and 200. 101 is the middle, hence a pitch halfway between 50 and 65.
  const struct {
    float distance;
    Vec3 low, high;
    float pitch;
  } cases[] = {{10, {0, 0, 0}, {100, 0, 60}, 50},
               {22, {0, 0, 0}, {100, 0, 60}, 50},
               {101, {10, 0, 5}, {90, 0, 55}, 57.5f},
               {180, {20, 0, 10}, {80, 0, 50}, 65},
               {250, {20, 0, 10}, {80, 0, 50}, 65}};
  camera.useDynamicY = true;
  for (const auto& one : cases) {
    camera.SetDistance(one.distance);
    camera.UpdateRestrictionArea();
    camera.MoveToOffset(999, 999);
    EXPECT_THAT(camera.TargetPosition, IsWithin(0.01f, one.low));
    camera.MoveToOffset(-999, -999);
    EXPECT_THAT(camera.TargetPosition, IsWithin(0.01f, one.high));
    EXPECT_NEAR(camera.y, one.pitch, 0.01);
  }
}

TEST_F(CameraTest, RestrictionsHoldOnlyWhileTheyAreOn) {
  camera.ZoomInAndOut(500, Vec2(568, 320));
  EXPECT_EQ(camera.Distance(), 200);

  camera.HawkEyeLerp(100, 1, Tell("arrived"));
  camera.TargetPosition = {500, 2, 30};
  camera.MoveToOffset(5, -3);
  EXPECT_THAT(camera.TargetPosition, IsAt(495, 0, 33));
  Wait(1.1f);
  EXPECT_THAT(Told(), testing::ElementsAre("arrived"));
  EXPECT_EQ(camera.Distance(), 100);
  EXPECT_TRUE(camera.useRestrictionDistance && camera.UseRestrictionArea());
}

TEST_F(CameraTest, ADelayedMoveWaitsAndThenMovesAllValuesTogether) {
  camera.Glide({.target = Vec3(70, 0, 30), .distance = 181, .pitch = 61}, 1, engine::Ease::OutQuart)
      .Delay(0.2f)
      .OnDone(Tell("arrived"));
  Wait(0.18f);
  EXPECT_EQ(camera.Distance(), 101);
  Wait(0.52f);
  const float share = (camera.Distance() - 101) / 80;
  // 0.7 s have passed, less the delay of 0.2, which is half of the move. OutQuart gives 1 - 0.5 *
  // 0.5 * 0.5 * 0.5 = 0.9375 there.
  EXPECT_NEAR(share, 0.9375, 0.02);
  EXPECT_NEAR(camera.y, 41 + 20 * share, 0.01);
  Wait(0.6f);
  EXPECT_THAT(Told(), testing::ElementsAre("arrived"));
  camera.MoveToOffset(-999, 0);
  EXPECT_THAT(camera.TargetPosition, IsAt(80, 0, 30));
}

TEST_F(CameraTest, OverlappingShakesAndASwayEndAtZero) {
  const Vec3 rest = Place();
  const Vec3 view = eye.WorldRotation() * Vec3(0, 0, 1);
  camera.StartSway();
  for (CameraJolt jolt : {CameraJolt::Punch, CameraJolt::ShakeWeak, CameraJolt::ShakeStrong, CameraJolt::PunchAnew,
                          CameraJolt::PunchRotation, CameraJolt::Quake, CameraJolt::ShakeStrong}) {
    camera.On({jolt});
    Wait(0.12f);
    EXPECT_THAT(Place(), testing::Not(IsWithin(0.01f, rest)));
  }
  camera.EndSway();
  Wait(0.7f);
  EXPECT_EQ(Place(), rest);
  EXPECT_EQ(eye.WorldRotation() * Vec3(0, 0, 1), view);
}

TEST_F(CameraTest, ARunningPunchIsRestartedOnlyByForce) {
  // Height divided by the sine of the pitch is the distance along the line of sight. What it lacks
  // to 101 is the thrust.
  const auto thrust = [&] { return 101 - Place().y / std::sin(glm::radians(41.0f)); };
  camera.Punch();
  Wait(0.1f);
  EXPECT_NEAR(thrust(), 5, 0.01);
  Wait(0.3f);
  camera.Punch();
  Wait(0.1f);
  // The first punch began 0.5 s ago and has died away. Had the second call restarted it, the
  // thrust would be 5 again.
  EXPECT_LT(thrust(), 0.1);
  camera.Punch(true);
  Wait(0.1f);
  EXPECT_NEAR(thrust(), 5, 0.01);
  camera.Shake(0.5f, {10, 50, 90});
  Wait(0.1f);
  EXPECT_NEAR(thrust(), 5, 0.01);
}

#ifndef NDEBUG
TEST_F(CameraTest, ADevelopersKeysTurnItExceptDuringACutscene) {
  camera.OnCameraMoveEvent.Add(Tell("moved"));
  for (const engine::Key key : {engine::Key::W, engine::Key::A})
    engine::Input::Send({.kind = engine::InputEvent::Kind::KeyDown, .key = key});
  Step();
  camera.OnStartPlayCutSceneCallback();
  Step();
  // The keys are still down in the second step, so values that fit a single step show that the
  // cutscene blocks them.
  EXPECT_FLOAT_EQ(camera.y, 43.4f);
  EXPECT_FLOAT_EQ(camera.x, -123);
  EXPECT_THAT(Told(), testing::ElementsAre("moved"));
}
#endif

TEST_F(CameraTest, CloudsStayWhereTheyArePutAndFadeAsTheCameraNears) {
  engine::Object& object = engine::Object::Make("cloud");
  const auto& sprite = object.Add<engine::Sprite2D>();
  object.Add<ui::CameraCloud>().minDistance = 20;
  // The cloud is placed once, at distance 101. After that only the camera moves, so the fading
  // comes from its approach.
  object.Add<ui::CameraCloudManager>().UpdatePositionByCamera();
  for (const auto& [nearer, alpha] : {std::pair{0, 1.0}, {50, 1}, {90, 0.5}, {130, 0}, {200, 0}}) {
    camera.SetDistance(float(101 - nearer));
    Step();
    EXPECT_NEAR(sprite.colour.a, alpha, 0.001) << nearer;
  }
}

}  // namespace battlefield
