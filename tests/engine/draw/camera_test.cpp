/*
 * Checks the camera's projections both ways, then the colliders that rays are cast against.
 * Objects live in the engine's scene and the tests hold references to them, so the Reset after
 * each test ends their life and keeps colliders out of the next test's casts. Screen points count
 * from the lower left, and their z is the depth in front of the camera.
 */
#include "engine/draw/camera.h"

#include <gtest/gtest.h>

#include "engine/draw/collider.h"
#include "engine/scene/engine.h"

namespace engine {
namespace {

// Without a window the screen has 1136 x 640 points.
class CameraTest : public testing::Test {
 protected:
  void TearDown() override { Engine::Reset(); }
  Camera& camera = Object::Make("camera").Add<Camera>();
};

void ExpectNear(Vec3 a, Vec3 b, float error = 0.01f) {
  EXPECT_LT(glm::distance(a, b), error) << a.x << ' ' << a.y << ' ' << a.z;
}

TEST_F(CameraTest, OrbitsItsTarget) {
  camera.Orbit({57, 0, 23}, 100, 65, -90);
  // The height is 100 * sin 65° = 90.631, and 100 * cos 65° = 42.262 is added to x = 57. The
  // target then lies in the middle of the screen at depth 100.
  ExpectNear(camera.GetObject().WorldPosition(), {99.262f, 90.631f, 23});
  ExpectNear(camera.WorldToScreen({57, 0, 23}), {568, 320, 100});
}

TEST_F(CameraTest, ProjectsFromTheLowerLeft) {
  camera.fieldOfView = 90;
  // With 90 degrees from bottom to top, half the view is as high as the depth: at depth 10, y = 10
  // is the upper edge. Half the width is 10 * 1136 / 640 = 17.75. At depth 20, y = 5 is a quarter
  // of the half, 320 + 80 = 400.
  const struct {
    Vec3 world, screen;
  } cases[] = {{{0, 0, 10}, {568, 320, 10}},       {{0, 10, 10}, {568, 640, 10}}, {{0, -10, 10}, {568, 0, 10}},
               {{17.75f, 0, 10}, {1136, 320, 10}}, {{0, 5, 20}, {568, 400, 20}},  {{0, 0, -5}, {568, 320, -5}}};
  for (const auto& c : cases) {
    ExpectNear(camera.WorldToScreen(c.world), c.screen);
    // A point behind the camera keeps its negative depth but isn't projected back.
    if (c.world.z > 0) ExpectNear(camera.ScreenToWorld(c.screen), c.world);
  }
  camera.GetObject().SetPosition({3, 0, 0});  // valid at once
  ExpectNear(camera.WorldToScreen({3, 0, 10}), {568, 320, 10});
}

TEST_F(CameraTest, KeepsItsWidthOnNarrowScreens) {
  const float above = camera.HalfView().y;
  // The screen is 1136 / 640 = 1.775 times as wide as high. A limit of 1.5 changes nothing; with 2
  // the width is kept at that ratio and the view grows in height instead.
  camera.narrowest = 1.5f;
  EXPECT_EQ(camera.HalfView().y, above) << "the screen is wide enough";
  camera.narrowest = 2;
  EXPECT_FLOAT_EQ(camera.HalfView().x, 2 * above);
  const Vec3 corner{camera.HalfView() * 10.0f, 10};
  ExpectNear(camera.WorldToScreen(corner), {1136, 640, 10});
}

TEST_F(CameraTest, FindsTheGroundUnderAPoint) {
  camera.Orbit({57, 0, 23}, 100, 65, -90);
  // Each point goes to the screen and back. The last is at height 4, so the plane's height has to
  // be passed on.
  for (const Vec3 ground : {Vec3(57, 0, 23), Vec3(40, 0, 30), Vec3(80, 4, 5)}) {
    const auto found = camera.ScreenToGround(Vec2(camera.WorldToScreen(ground)), ground.y);
    ASSERT_TRUE(found);
    ExpectNear(*found, ground);
  }
  // A negative angle looks upwards, and that ray never comes down to the ground.
  camera.GetObject().SetRotation(FromEuler({-30, 0, 0}));
  EXPECT_FALSE(camera.ScreenToGround({568, 320}));
}

TEST_F(CameraTest, InterfaceViewsKeepTheirSizeAtEveryDepth) {
  camera.perspective = false;
  camera.GetObject().SetPosition({0, 28.9f, 0});
  // Half the view is 1 high at any depth: 29.9 is one above the camera and so the upper edge. Half
  // the width is 1.775.
  ExpectNear(camera.WorldToScreen({0, 29.9f, 7}), {568, 640, 7});
  ExpectNear(camera.ScreenToWorld({1136, 0, 3}), {1.775f, 27.9f, 3});
}

template <class T>
T& Place(Vec3 at, Vec3 turn = Vec3(0), float scale = 1) {
  Object& object = Object::Make("hit");
  object.SetPosition(at);
  object.SetRotation(FromEuler(turn));
  object.SetScale(scale);
  return object.Add<T>();
}

TEST_F(CameraTest, RaysMeetBoxesAndCapsules) {
  // Starts 10 before the origin. A unit box is met at 10 - 0.5; turned by 45 degrees, its edge is
  // sqrt(0.5) from the middle. A lying capsule reaches 1 forward. The lowered one has the centre
  // of its upper cap at 0.5 - 0.99 = -0.49, so the ray just grazes the ball of radius 0.5.
  const Ray ahead{{0, 0, -10}, {0, 0, 1}};
  const struct {
    Collider& collider;
    std::optional<float> distance;
  } cases[] = {
      {Place<BoxCollider>({0, 0, 0}), 9.5f},
      {Place<BoxCollider>({0, 0, 0}, {0, 45, 0}), 10 - std::sqrt(0.5f)},
      {Place<BoxCollider>({0, 0, 0}, {}, 4), 8.0f},
      {Place<BoxCollider>({0, 0, -10}), 0.0f},  // from inside
      {Place<BoxCollider>({0, 0, -20}), {}},
      {Place<BoxCollider>({0.6f, 0, 0}), {}},
      {Place<CapsuleCollider>({0, 0, 0}), 9.5f},
      {Place<CapsuleCollider>({0, 0.6f, 0}, {90, 0, 0}), {}},
      {Place<CapsuleCollider>({0, 0, 0}, {90, 0, 0}), 9.0f},  // its round end
      {Place<CapsuleCollider>({0, -0.99f, 0}, {}, 1), 10 - std::sqrt(0.25f - 0.49f * 0.49f)},
  };
  for (const auto& c : cases) {
    const std::optional<float> met = c.collider.Meet(ahead);
    // The number printed on a failure is the index of the case.
    ASSERT_EQ(met.has_value(), c.distance.has_value()) << &c - cases;
    EXPECT_NEAR(met.value_or(0), c.distance.value_or(0), 0.001f) << &c - cases;
  }
}

TEST_F(CameraTest, CastsFindTheNearestActiveOne) {
  // The far box is made first, so the order of the hits can't come from the order of making.
  BoxCollider &far = Place<BoxCollider>({0, 0, 9}), &near = Place<BoxCollider>({0, 0, 4});
  const Ray ahead{{0, 0, 0}, {0, 0, 1}};
  ASSERT_EQ(CastAll(ahead).size(), 2u);
  EXPECT_EQ(CastAll(ahead).at(0).collider, &near);
  // The near box begins at 3.5, beyond the reach of 3.
  EXPECT_TRUE(CastAll(ahead, 3).empty());
  near.SetEnabled(false);
  EXPECT_EQ(CastAll(ahead).at(0).collider, &far);
  far.GetObject().layer = 5;
  // The mask has a bit for each layer, and here all are set but that of layer 5.
  EXPECT_TRUE(CastAll(ahead, INFINITY, ~(1u << 5)).empty());
}

}  // namespace
}  // namespace engine
