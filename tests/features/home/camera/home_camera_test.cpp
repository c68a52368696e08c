/*
 * Drives the home camera in a bare scene and checks its opening flight, the area it is held to,
 * its zoom and what a tap reaches. The fixture creates the camera, fixes the map centre and
 * switches input to the home handler; the tests then move the camera or tap and let time pass.
 * Callbacks made by Tell leave their names in Told, which shows what was called and in which
 * order.
 */
#include "engine/draw/collider.h"
#include "features/home/camera/home_camera_handler.h"
#include "features/home/camera/home_config.h"
#include "features/home/camera/home_input.h"
#include "tests/ui/fixture.h"
#include "ui/roots.h"

namespace features {

class HomeCameraTest : public ui::UiTest {
 protected:
  using Vec2 = engine::Vec2;
  using Vec3 = engine::Vec3;

  HomeCameraTest() {
    eye.tag = "MainCamera";
    camera.mapCenter = {-4.3f, 0, 61.3f};
    camera.InitFromConfig();
    ui::Roots::Scene();
    ui::PlayerInputHandler::Instance().ChangeHandler(ui::EInputOperatorHandlerKind::Home);
  }

  // The order of these two members matters: camera is added to eye, so eye has to be initialised
  // first.
  engine::Object& eye = engine::Object::Make("camera").Add<engine::Camera>().GetObject();
  HomeCameraHandler& camera = eye.Add<HomeCameraHandler>();
};

TEST_F(HomeCameraTest, WaitsFarOutAndEndsItsOpeningWhereLaterEntriesBegin) {
  Wait(1);
  EXPECT_EQ(camera.Distance(), HomeConfig::DefaultCameraDistance);
  camera.StartHomeCutScene(1.5f, Tell("arrived"));
  Wait(3);
  EXPECT_THAT(Told(), testing::ElementsAre("arrived"));
  EXPECT_EQ(camera.Distance(), 82);
  const Vec3 afterOpening = eye.WorldPosition();

  camera.InitFromConfig();
  camera.HomeCutSceneToEnd();
  camera.MoveToOffset(0, 0);
  EXPECT_LT(glm::distance(eye.WorldPosition(), afterOpening), 0.001);
}

TEST_F(HomeCameraTest, TheAreaIsTurnedAndShrinksWithTheDistance) {
  HomeConfig::MinCameraDistance = 5;
  HomeConfig::MaxCameraDistance = 30;
  // The size falls evenly from 150 at distance 5 to 20 at 30, so 17.5, halfway, gives 85. At 40
  // the line would be below zero, and the size stops at 0.
  for (const auto& [distance, size] : {std::pair{5.0f, 150}, {17.5f, 85}, {30, 20}, {40, 0}}) {
    camera.SetDistance(distance);
    camera.SetUseRestrictionArea(true);
    // The target is put far outside along the turned axis, so it has to come back to the edge,
    // half the size from the centre.
    camera.TargetPosition = camera.RotatePoint(camera.mapCenter + Vec3(500, 0, 0), 72);
    camera.MoveToOffset(0, 0);
    const Vec3 edge = camera.RotatePoint(camera.mapCenter + Vec3(float(size) / 2, 0, 0), 72);
    EXPECT_LT(glm::distance(camera.TargetPosition, edge), 0.01) << distance;
  }
}

TEST_F(HomeCameraTest, AZoomKeepsItsPointExactly) {
  camera.HomeCutSceneToEnd();
  Step();
  const Vec2 point(900, 500);
  const Vec3 held = ui::ScreenToWorld(point).value();
  camera.ZoomInAndOut(60, point);
  Step();
  EXPECT_LT(glm::distance(ui::ScreenToWorld(point).value(), held), 0.02);
}

TEST_F(HomeCameraTest, ATapReachesTheNearestThingOrTheGround) {
  struct Thing : HomeTappable {
    engine::Callback<> tapped;
    void OnTap() override { tapped(); }
  };
  // The scenery is nearest but has no Thing, so the tap has to pass through it to "near". The
  // second tap meets none of them and adds no name.
  for (const auto& [name, distance] : {std::pair{"far", 60.0f}, {"near", 40}, {"scenery", 20}}) {
    engine::Object& object = engine::Object::Make(name);
    object.SetPosition(eye.WorldPosition() + eye.WorldRotation() * Vec3(0, 0, distance));
    object.Add<engine::BoxCollider>();
    if (distance > 20) object.Add<Thing>().tapped = Tell(name);
  }
  for (const Vec2 at : {Vec2(568, 320), Vec2(100, 100)}) {
    engine::Input::Tap(at);
    Wait(0.5f);
  }
  EXPECT_THAT(Told(), testing::ElementsAre("near"));
}

}  // namespace features
