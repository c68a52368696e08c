// What a CameraHandler does over time: moves, the sway, shakes and punches.
#include "ui/camera/camera_handler.h"

namespace ui {

using engine::Ease;
using engine::Easing;
using engine::Tween;
using engine::TweenTo;

namespace {

constexpr Ease UsualCameraEase = Ease::OutQuad;

// A movement towards the target and back.
struct Thrust {
  float inTime, outTime, depth;
  Easing inEase, outEase;

  float Seconds() const { return inTime + outTime; }
  // Negative on the way in, where At() does not use it and Swings::At() clamps it to 0. Without a
  // return time it is 1, which avoids a division by zero.
  float ShareOfReturn(float age) const { return outTime > 0 ? (age - inTime) / outTime : 1; }
  // With 0.1 s in, 0.5 s out and depth 5, the offset peaks at 5 at age 0.1 and is back at 0 at age
  // 0.6.
  float At(float age) const {
    return depth * (age < inTime ? inEase.At(age / inTime) : 1 - outEase.At(ShareOfReturn(age)));
  }
};

}  // namespace

// Tweens only the values that are set, all from time 0 and over the same duration. The ease sits
// on the single tweens; the sequence itself is linear, or time would be bent twice.
Tween CameraHandler::Glide(const Goal& goal, float duration, Ease ease) {
  engine::Sequence all(this);
  const auto add = [&](auto member, const auto& end) {
    if (end) all.Insert(0, TweenTo(this, member, *end, duration).Eased(ease));
  };
  add(&CameraHandler::mDistance, goal.distance);
  add(&CameraHandler::TargetPosition, goal.target);
  add(&CameraHandler::y, goal.pitch);
  add(&CameraHandler::x, goal.angle);
  // The tweens write the distance directly, without SetDistance() or a zoom, so the area that
  // depends on it is brought up to date here.
  all.Call({this, &CameraHandler::UpdateRestrictionArea});
  return all.Eased(Ease::Linear);
}

Tween CameraHandler::Swoop(const Goal& goal, float duration, Callback onComplete) {
  mUseRestrictionArea = false;
  useRestrictionDistance = false;
  return Glide(goal, duration, Ease::OutQuint).OnDone({this, [this, onComplete] {
                                                         // Comes first, so that the callback already finds
                                                         // both restrictions on.
                                                         Restrict();
                                                         onComplete();
                                                       }});
}

Tween CameraHandler::StartZoomIn(float duration, float value, core::FVector2 zoomCenter, Callback onComplete) {
  // Each step goes through the virtual zoom and not straight into mDistance, so that a subclass
  // can shift the target for the zoom centre.
  const auto zoom = [this, zoomCenter](float distance) { ZoomInAndOut(distance, zoomCenter); };
  return engine::CountTo(this, mDistance, value, duration, zoom).Eased(UsualCameraEase).OnDone(onComplete);
}

// An earlier EndSway() may still be shrinking the radius, so both tweens are killed first. Each
// loop adds 3 radians to the last angle; Apply() takes only its sine and cosine, so it needs no
// wrapping.
void CameraHandler::StartSway() {
  mSpiralTween.Kill();
  mSpiralRadianTween.Kill();
  mSpiralRadians = 0;
  mSpiralRadianTween = TweenTo(this, &CameraHandler::mSpiralRadians, 3, 10);
  mSpiralRadianTween.Eased(Ease::InOutSine).Loop(-1, engine::Loop::Onward);
  mSpiralTween = TweenTo(this, &CameraHandler::mSpiralRadius, 2, 4).Eased(UsualCameraEase);
}

// Freezes the angle and shrinks the radius, so the camera slides straight back to its place.
void CameraHandler::EndSway() {
  mSpiralTween.Kill();
  mSpiralRadianTween.Kill();
  mSpiralTween = TweenTo(this, &CameraHandler::mSpiralRadius, 0, 0.5f).Eased(UsualCameraEase);
}

void CameraHandler::StopMoves() {
  engine::Tweens::Kill(this);
  // No tween is left to shrink the radius. Jolts are not tweens and run on.
  mSpiralRadius = 0;
}

void CameraHandler::ShakeWeak() {
  PunchRotationAndPosition(0.3f, {3.5f, 30, 20, Ease::OutSine}, {3, 30, 20, Ease::InOutQuad});
}

void CameraHandler::ShakeStrong() {
  PunchRotationAndPosition(0.5f, {6, 50, 10, Ease::OutSine}, {4, 30, 20, Ease::InOutQuad});
}

void CameraHandler::ShakeMetoer() {
  PunchRotationAndPosition(0.4f, {4, 40, 45, Ease::InSine}, {4, 40, 45, Ease::InSine});
}

void CameraHandler::PunchRotation() { PunchRotationAndPosition(0.5f, {4, 40, 47}, {.strength = 0}); }

// The rotation's ease shapes the time of both tremors.
void CameraHandler::PunchRotationAndPosition(float lastTime, Tremor rotation, Tremor position) {
  if (lastTime <= 0) return;
  // Taken out before Swings gets the tremor, or the rotation would be eased twice. The position
  // keeps its own ease on top of this one.
  const Easing timeline = std::exchange(rotation.ease, Ease::Linear);
  mJolts.Start(lastTime, [=, turns = Swings(lastTime, rotation), shifts = Swings(lastTime, position)](float age) {
    const float share = timeline.At(age / lastTime);
    return JoltOffset{.position = Vec2(shifts.At(share)), .rotation = turns.At(share)};
  });
}

void CameraHandler::Punch(float inTime, float outTime, float d, Ease inEase, Ease outEase) {
  const Thrust thrust{inTime, outTime, d, inEase, outEase};
  mJolts.Start(thrust.Seconds(), [thrust](float age) { return JoltOffset{.distance = thrust.At(age)}; });
}

void CameraHandler::Punch(bool forceRestart) {
  if (mJolts.LatestRuns()) {
    if (forceRestart) mJolts.RestartLatest();
    return;
  }
  const Thrust thrust{0.1f, 0.5f, 5, Ease::InQuint, Ease::OutExpo};
  mJolts.Start(thrust.Seconds(), [thrust, shifts = Swings(thrust.outTime, {1, 20, 45})](float age) {
    return JoltOffset{.distance = thrust.At(age), .position = Vec2(shifts.At(thrust.ShareOfReturn(age)))};
  });
}

void CameraHandler::Shake(float lastTime, Tremor position) {
  // The running jolt starts again with its own length and strength, whatever kind it is; the
  // arguments are not used then.
  if (mJolts.LatestRuns()) return mJolts.RestartLatest();
  PunchRotationAndPosition(lastTime, {.strength = 0}, position);
}

}  // namespace ui
