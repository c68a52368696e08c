/*
 * Turns a stored pose into the transform of the camera's object. Init() resets the pose, and keys,
 * zooms and cut-scene ends then edit it. Each frame Update() ages the jolts, and LateUpdate()
 * reads the keys and calls Apply(), which lays jolts and sway over the pose without writing them
 * back. Steps that need the camera in place at once, such as MoveTargetTo(), call Apply()
 * themselves.
 */
#include "ui/camera/camera_handler.h"

#include "engine/base/clock.h"
#include "engine/device/input.h"
#include "engine/widgets/text_input.h"

namespace ui {

using engine::Input;
using engine::Key;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;

COMPONENT(ui::CameraHandler, engine::Component)
COMPONENT(ui::FacingCamera, engine::Component)

#ifdef NDEBUG
constexpr bool KeysMoveCamera = false;
#else
constexpr bool KeysMoveCamera = true;
#endif

void CameraHandler::Created() {
  targetCamera = Get<engine::Camera>();
  Current = this;
}

void CameraHandler::Init(Vec3 initTargetPosition, float initDistance, float initPitch, float initAngle) {
  mInitTargetPosition = initTargetPosition;
  InitDistance = initDistance;
  InitPitch = initPitch;
  InitAngle = initAngle;
  Init();
}

void CameraHandler::Init() {
  if (engine::Camera* main = engine::Camera::Main()) targetCamera = main;
  TargetPosition = mInitTargetPosition;
  mDistance = InitDistance;
  y = InitPitch;
  x = InitAngle;
  mUseRestrictionArea = true;
  mJolts = {};
  Current = this;
  OnInit();
}

void CameraHandler::Apply() {
  y = ClampAngle(y, yMinLimit, yMaxLimit);
  if (useDynamicY) UpdateY();
  const JoltOffset jolt = mJolts.Sum();
  const Vec2 aside = jolt.position + Vec2(std::cos(mSpiralRadians), std::sin(mSpiralRadians)) * mSpiralRadius;
  const Quat view = engine::FromEuler({y, x, 0});
  // The jolt's turn is multiplied in on the right, so it tilts the picture about the camera's own
  // axes and does not swing the camera around the target.
  GetObject().SetWorldRotation(view * engine::FromEuler(jolt.rotation));
  // The camera stands back from the target along the view: at distance 100, a jolt of 5 brings it
  // to 95. Sway and shifts go along world x and z.
  GetObject().SetWorldPosition(view * Vec3(0, 0, jolt.distance - mDistance) + TargetPosition +
                               Vec3(aside.x, 0, aside.y));
}

void CameraHandler::Update() { mJolts.Advance(engine::Time::delta); }

void CameraHandler::LateUpdate() {
  if (IsDisable) return;
  const float yaw = engine::ToEuler(GetObject().Rotation()).y;
  // Yaw 0 looks along z and gives 90 degrees, yaw 90 gives 0, yaw 180 gives 270. Counting down
  // from 450 keeps such values positive, as fmod() would keep a minus sign.
  mRadianWithYAxis = glm::radians(std::fmod(450 - yaw, 360.0f));
  const bool moved = KeysMoveCamera && FollowKeys();
  Apply();
  // Raised after Apply(), so that listeners find the camera already composed.
  if (moved) OnCameraMoveEvent.Raise();
}

// W, A, S and D turn the camera, or move it while the left mouse button is held.
bool CameraHandler::FollowKeys() {
  if (engine::TextInput::Focused()) return false;
  if (std::ranges::none_of(std::array{Key::W, Key::A, Key::S, Key::D}, Input::Held)) return false;
  const float ahead = float(Input::Held(Key::W) - Input::Held(Key::S));
  const float right = float(Input::Held(Key::D) - Input::Held(Key::A));
  if (Input::Held(Key::MouseLeft)) {
    // The step is turned by the angle but not by the pitch, so the target keeps its height.
    TargetPosition += engine::FromEuler({0, x, 0}) * Vec3(right, 0, ahead) * 0.3f;
  } else {
    y += ahead * ySpeed * 0.02f;
    x -= right * xSpeed * 0.02f;
  }
  return true;
}

void CameraHandler::OnEndPlayCutSceneCallback() {
  IsDisable = false;
  TargetPosition = mInitTargetPosition;
  y = 65;
}

void CameraHandler::SetUseRestrictionArea(bool use) {
  mUseRestrictionArea = use;
  UpdateRestrictionArea();
}

void CameraHandler::Restrict() {
  useRestrictionDistance = true;
  SetUseRestrictionArea(true);
}

void CameraHandler::MoveTargetTo(Vec3 target) {
  TargetPosition = target;
  Apply();
  OnCameraMoveEvent.Raise();
}

void CameraHandler::ZoomInAndOutRelative(float deltaPercentage, Vec2 zoomCenterScreenPos) {
  // A factor of 1.25 takes distance 100 to 80. Zero and negative factors are ignored, as they give
  // no usable distance.
  if (deltaPercentage > 0) ZoomInAndOut(mDistance / deltaPercentage, zoomCenterScreenPos);
}

void CameraHandler::ZoomInAndOutRelative(float deltaPercentage, core::FVector2 zoomCenter) {
  if (deltaPercentage > 0) ZoomInAndOut(mDistance / deltaPercentage, zoomCenter);
}

void CameraHandler::SetDistanceWithinLimits(float newDistance) {
  const DistanceLimits limits = Limits();
  mDistance = useRestrictionDistance ? glm::clamp(newDistance, limits.min, limits.max) : newDistance;
}

// Finds where the zoomed pose shows `centre`, asks the old pose which ground lies at that screen
// point, and adds the difference to the target. Orbit() leaves the camera in the old pose, so
// Apply() has to run even if no ground was found and the target is unchanged.
void CameraHandler::HoldInPlace(Vec3 centre, const Pose& before) {
  targetCamera->Orbit(TargetPosition, mDistance, y, x);
  const Vec2 onScreen(targetCamera->WorldToScreen(centre));
  targetCamera->Orbit(before.target, before.distance, before.pitch, before.angle);
  if (const auto seenBefore = targetCamera->ScreenToGround(onScreen)) TargetPosition += *seenBefore - centre;
  Apply();
}

Quat CameraHandler::GetFacingRotation() const { return engine::LookAlong(GetObject().WorldRotation() * Vec3(0, 0, 1)); }

void CameraHandler::FacingCamera(engine::Object& object) {
  if (Current) object.SetWorldRotation(Current->GetObject().WorldRotation());
}

// Takes off at most one full turn before clamping: with limits -20 and 80, 370 becomes 10, while
// 90 becomes 80.
float CameraHandler::ClampAngle(float angle, float min, float max) {
  if (angle < -360) angle += 360;
  if (angle > 360) angle -= 360;
  return glm::clamp(angle, min, max);
}

void FacingCamera::LateUpdate() {
  if (const engine::Camera* main = engine::Camera::Main())
    GetObject().SetWorldRotation(main->GetObject().WorldRotation());
}

std::optional<Vec3> ScreenToWorld(Vec2 screenPos) {
  const engine::Camera* main = engine::Camera::Main();
  return main ? main->ScreenToGround(screenPos) : std::nullopt;
}

std::optional<core::FVector2> ScreenToMap(Vec2 screenPos) {
  const std::optional<Vec3> ground = ScreenToWorld(screenPos);
  if (!ground) return {};
  return core::FVector2(core::FInt(ground->x), core::FInt(ground->z));
}

}  // namespace ui
