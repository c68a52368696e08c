// A battle camera with the settings of a new battle, alone in a scene of 1136 x 640 points.
#pragma once
#include "battle/rules/battle_config.h"
#include "battlefield/camera/battle_camera_handler.h"
#include "tests/ui/fixture.h"

namespace battlefield {

// The tolerance is the straight distance between the two points, not a limit for each axis, and a
// point exactly that far away still matches.
MATCHER_P2(IsWithin, tolerance, expected,
           "is near " + fmt::format("({}, {}, {})", expected.x, expected.y, expected.z)) {
  *result_listener << fmt::format("which is ({}, {}, {})", arg.x, arg.y, arg.z);
  return glm::distance(arg, expected) <= tolerance;
}
inline auto IsAt(float x, float y, float z) { return IsWithin(0.01f, engine::Vec3(x, y, z)); }

class CameraRig : public ui::UiTest {
 protected:
  using Vec2 = engine::Vec2;
  using Vec3 = engine::Vec3;

  // The limits are static and would outlast the test, so the destructor sets them again through
  // BattleConfig::Init. Apply moves the camera at once, which makes Place valid before the first
  // frame.
  CameraRig() {
    battle::BattleConfig::MinBattleCameraDistance = 20;
    battle::BattleConfig::MaxBattleCameraDistance = 200;
    battle::BattleConfig::BattleCameraSpringDistance = 0.1f;
    battle::BattleConfig::BattleCameraStartPositionOffset = {0, 0};
    camera.cameraAreaTopRightMax = {100, 60};
    camera.cameraAreaBottomLeftMin = {20, 10};
    camera.cameraAreaTopRightMin = {80, 50};
    camera.useDynamicY = false;
    camera.useRestrictionDistance = true;
    camera.Init({50, 0, 30}, 101, 41, -128);
    camera.Apply();
  }
  ~CameraRig() override { battle::BattleConfig::Init(); }

  static engine::Object& MakeMainCamera() {
    engine::Object& object = engine::Object::Make("camera");
    object.tag = "MainCamera";
    object.Add<engine::Camera>();
    return object;
  }
  Vec3 Place() const { return eye.WorldPosition(); }
  static Vec3 GroundUnder(Vec2 screen) { return ui::ScreenToWorld(screen).value(); }

  // The order of these two members matters: they are initialised as declared, and the handler is
  // added to the object that eye refers to.
  engine::Object& eye = MakeMainCamera();
  BattleCameraHandler& camera = eye.Add<BattleCameraHandler>();
};

}  // namespace battlefield
