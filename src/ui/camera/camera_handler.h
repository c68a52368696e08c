// Places the camera of the home base or a battle. It keeps a target point on the ground, a distance, a pitch and an
// angle. Gestures, moves and shakes change only these values, and the camera is composed from them after all updates
// of a frame, so they add up. It sits on the main camera's object and goes with its scene.
//
//   CameraHandler::Current->ShakeWeak();
//   co_await CameraHandler::Current->Glide({.target = heroPlace, .distance = 80}, 1, Ease::OutCubic);
//
// Lengths are world units, angles degrees, times seconds of game time, screen points count from the lower left.
#pragma once
#include "core/fvector.h"
#include "engine/draw/camera.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "ui/camera/jolts.h"

namespace ui {

// How near and far a camera may go. A pinch can reach both ends; then the distance springs back to the resting range.
struct DistanceLimits {
  float min = 0, max = INFINITY;
  float spring = 0;  // share of each end

  float NearestAtRest() const { return min * (1 + spring); }
  float FarthestAtRest() const { return max * (1 - spring); }
};

class CameraHandler : public engine::Component {
 public:
  using Vec2 = engine::Vec2;
  using Vec3 = engine::Vec3;
  using Ease = engine::Ease;
  using Tween = engine::Tween;
  using Callback = engine::Callback<>;

  // The one that was made or initialised last; empty in scenes without one.
  static inline engine::Ref<CameraHandler> Current;

  float FIELD(x, -33);  // the angle about the vertical axis
  float FIELD(y, 78);   // the pitch, downwards
  float FIELD(yMinLimit, -20), FIELD(yMaxLimit, 80);
  // The pitch follows the distance, from the first value when near to the second when far.
  bool FIELD(useDynamicY, true);
  float FIELD(fromDynamicY, 50), FIELD(toDynamicY, 65);
  engine::Easing FIELD(dynamicYCurve);
  float FIELD(xSpeed, 250), FIELD(ySpeed, 120);  // for the developers' keys, in degrees per 50 frames

  Vec3 TargetPosition{0};
  bool useRestrictionDistance = false;  // zooms keep to Limits()
  bool IsDisable = false;               // a cut-scene drives the camera
  float InitDistance = 100, InitAngle = -90, InitPitch = 65;
  engine::Ref<engine::Camera> targetCamera;

  engine::Event<> OnCameraMoveEvent;  // raised by MoveToOffset() and the keys, not by timed moves
  engine::Event<> OnCameraZoomInAndOutEvent;

  void Init(Vec3 initTargetPosition, float initDistance, float initPitch, float initAngle = -90);
  void Init();   // back to the initial values, and it becomes Current
  void Apply();  // composes the camera now
  Vec3 InitTargetPosition() const { return mInitTargetPosition + mInitTargetPositionOffset; }
  float Distance() const { return mDistance; }
  void SetDistance(float newDistance) { mDistance = newDistance; }  // without limits and events
  virtual DistanceLimits Limits() const { return {}; }

  // The restriction area holds the target point while it is moved or zoomed. It shrinks with the distance.
  bool UseRestrictionArea() const { return mUseRestrictionArea; }
  void SetUseRestrictionArea(bool use);
  virtual void UpdateRestrictionArea() {}
  virtual void DrawGizmo() {}  // the area, as lines for developers

  // Moves the target against the offset, so that the ground follows a finger.
  virtual void MoveToOffset(float /*offsetX*/, float /*offsetY*/) {}
  // Both zoom around a point, which stays where it is on the screen.
  virtual void ZoomInAndOut(float /*newDistance*/, Vec2 /*zoomCenterScreenPos*/) {}
  virtual void ZoomInAndOut(float /*newDistance*/, core::FVector2 /*zoomCenter*/) {}
  // A factor above 1 zooms in.
  void ZoomInAndOutRelative(float deltaPercentage, Vec2 zoomCenterScreenPos);
  void ZoomInAndOutRelative(float deltaPercentage, core::FVector2 zoomCenter);

  // Timed moves. They ignore the restrictions, and none stops another. Each can be waited for.
  struct Goal {  // the values that a move takes somewhere; the others stay free
    std::optional<Vec3> target;
    std::optional<float> distance, pitch, angle;
  };
  Tween Glide(const Goal& goal, float duration, Ease ease);
  Tween StartZoomIn(float duration, float value, core::FVector2 zoomCenter, Callback onComplete = {});
  // The camera circles slowly about its place, until half a second after EndSway().
  void StartSway();
  void EndSway();
  void StopMoves();  // all of them and the sway, at once and without callbacks

  // Shakes and punches. Any number run side by side, and all end at zero.
  void ShakeWeak();
  void ShakeStrong();
  void ShakeMetoer();
  void PunchRotation();
  void PunchRotationAndPosition(float lastTime, Tremor rotation, Tremor position);
  void Punch(float inTime, float outTime, float d, Ease inEase, Ease outEase);
  // If the latest shake or punch still runs, these two restart it and start no other. Punch() restarts only if forced.
  void Punch(bool forceRestart = false);
  void Shake(float lastTime, Tremor position);

  float RadianWithYAxis() const { return mRadianWithYAxis; }  // the heading: 0 along x, counter-clockwise to 2 pi
  engine::Quat GetFacingRotation() const;                     // along the view, without its roll
  static void FacingCamera(engine::Object& object);           // turns it parallel to the picture of Current
  static float ClampAngle(float angle, float min, float max);

  void OnStartPlayCutSceneCallback() { IsDisable = true; }
  virtual void OnEndPlayCutSceneCallback();

  void Created() override;
  void Update() override;
  void LateUpdate() override;
  static constexpr bool LateFirst = true;

 protected:
  // A move with both restrictions off. They are on when it ends.
  Tween Swoop(const Goal& goal, float duration, Callback onComplete);
  void Restrict();
  void SetDistanceWithinLimits(float newDistance);
  // Where the camera stands without shakes and sway.
  struct Pose {
    Vec3 target;
    float distance, pitch, angle;
  };
  Pose SteadyPose() const { return {TargetPosition, mDistance, y, x}; }
  // The last step of a zoom. Shifts the target by what the zoom has moved `centre` on the screen, as seen from the pose
  // before it. Shakes are left out of both views, or the target would wander with them.
  void HoldInPlace(Vec3 centre, const Pose& before);
  void MoveTargetTo(Vec3 target);  // composes, and tells the listeners

  virtual void OnInit() {}
  virtual void UpdateY() {}

  Vec3 mInitTargetPosition{57, 0, 23}, mInitTargetPositionOffset{0};

 private:
  bool FollowKeys();

  float mDistance = 5;
  bool mUseRestrictionArea = true;
  float mRadianWithYAxis = 0;
  Jolts mJolts;
  float mSpiralRadians = 0, mSpiralRadius = 0;
  Tween mSpiralTween, mSpiralRadianTween;
};

// Keeps its object parallel to the picture of the main camera.
class FacingCamera : public engine::Component {
 public:
  void Shown() override { LateUpdate(); }
  void LateUpdate() override;
};

// The ground under a screen point of the main camera; none without a camera, and above the horizon.
std::optional<engine::Vec3> ScreenToWorld(engine::Vec2 screenPos);
std::optional<core::FVector2> ScreenToMap(engine::Vec2 screenPos);

}  // namespace ui
