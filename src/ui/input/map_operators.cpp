#include "ui/input/map_operators.h"

#include "engine/base/clock.h"
#include "engine/device/window.h"
#include "ui/camera/camera_handler.h"

namespace ui {

using engine::Input;
using engine::Time;
using engine::Touch;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float GlideFriction = 5.5f;
constexpr float PanFriction = 1.5f;
constexpr float Motionless = 0.00001f;     // world units
constexpr double StopsAfter = 0.1;         // seconds that a finger rests before it has lost its momentum
constexpr float NewestShare = 0.2f;        // of each drag event in the smoothed speed and finger distance
constexpr float PointsToDoubleZoom = 200;  // by which the fingers spread in one event

Vec3 CameraPlace() { return CameraHandler::Current ? CameraHandler::Current->GetObject().WorldPosition() : Vec3(0); }

// Pulls the ground from one screen point to another, and returns how far that is on the map.
Vec2 PullGround(Vec2 fromScreen, Vec2 toScreen) {
  const std::optional<Vec3> from = ScreenToWorld(fromScreen);
  const std::optional<Vec3> to = ScreenToWorld(toScreen);
  if (!from || !to || !CameraHandler::Current) return Vec2(0);
  const Vec2 way(to->x - from->x, to->z - from->z);
  CameraHandler::Current->MoveToOffset(way.x, way.y);
  return way;
}

// A tenth of the way in each frame.
void EaseIntoRestingRange(CameraHandler& camera) {
  const DistanceLimits limits = camera.Limits();
  const float rest = glm::clamp(camera.Distance(), limits.NearestAtRest(), limits.FarthestAtRest());
  if (rest == camera.Distance()) return;
  const Vec2 centre = glm::floor(engine::Window::Size() / 2.0f);
  camera.ZoomInAndOut(engine::Lerp(camera.Distance(), rest, 0.1f), centre);
  if (std::abs(camera.Distance() - rest) < 0.01f) camera.ZoomInAndOut(rest, centre);
}

}  // namespace

Vec2 SpringDampen(Vec2& momentum, float strength, float seconds) {
  constexpr float FramesInMillisecond = 0.06f;
  const float keptInMillisecond = 1 - 0.001f * strength;
  const float kept = std::pow(keptInMillisecond, std::round(std::min(seconds, 1.0f) * 1000));
  const Vec2 way = momentum * ((kept - 1) / std::log(keptInMillisecond)) * FramesInMillisecond;
  momentum *= kept;
  return way;
}

void ScrollZoom(float delta) {
  CameraHandler* camera = CameraHandler::Current.Get();
  if (!camera) return;
  camera->ZoomInAndOutRelative(std::clamp(delta * 0.5f + 1, 0.9f, 1.1f), Input::Pointer());
  camera->MoveToOffset(0, 0);  // a zoom may leave the restriction area, and the next drag would jump back into it
}

void EmptyOperator::Update() {
  CameraHandler* camera = CameraHandler::Current.Get();
  if (!camera) return;
  if (glm::length(mMomentum) > Motionless) {
    const Vec2 way = SpringDampen(mMomentum, GlideFriction, Time::realDelta);
    camera->MoveToOffset(way.x, way.y);
  }
  if (mSpringBack == SpringBack::Always || camera->useRestrictionDistance) EaseIntoRestingRange(*camera);
}

MapMoveOperator::MapMoveOperator(int fingerId, Vec2 screenPos)
    : operatorFingerId(fingerId), mLastScreenPosition(screenPos), mLastCameraPosition(CameraPlace()) {}

void MapMoveOperator::OnDrag(int fingerId, Vec2) {
  const Touch* touch = Input::Find(fingerId);
  if (fingerId != operatorFingerId || !touch) return;
  const Vec2 way = PullGround(std::exchange(mLastScreenPosition, touch->position), touch->position);
  mMomentum = engine::Lerp(mMomentum, way, NewestShare);
}

void MapMoveOperator::Update() {
  const Vec3 place = CameraPlace();
  if (glm::distance(place, std::exchange(mLastCameraPosition, place)) >= Motionless)
    mStationarySince.reset();
  else if (!mStationarySince)
    mStationarySince = Time::realNow;
  else if (Time::realNow - *mStationarySince > StopsAfter)
    mMomentum = Vec2(0);
  SpringDampen(mMomentum, PanFriction, Time::realDelta);
}

MapZoomAndMoveOperator::MapZoomAndMoveOperator(int fingerId1, int fingerId2)
    : zoomFinger1(fingerId1), zoomFinger2(fingerId2) {
  const Touch* first = Input::Find(zoomFinger1);
  const Touch* second = Input::Find(zoomFinger2);
  if (!first || !second) return;
  mLastFingerDistance = glm::distance(first->position, second->position);
  mLastMidPoint = (first->position + second->position) / 2.0f;
}

void MapZoomAndMoveOperator::OnDrag(int fingerId, Vec2) {
  const Touch* first = Input::Find(zoomFinger1);
  const Touch* second = Input::Find(zoomFinger2);
  if ((fingerId != zoomFinger1 && fingerId != zoomFinger2) || !first || !second || !CameraHandler::Current) return;
  const Vec2 middle = (first->position + second->position) / 2.0f;
  const float spread = (glm::distance(first->position, second->position) - mLastFingerDistance) * NewestShare;
  mLastFingerDistance += spread;
  PullGround(std::exchange(mLastMidPoint, middle), middle);
  CameraHandler::Current->ZoomInAndOutRelative(1 + spread / PointsToDoubleZoom, middle);
}

}  // namespace ui
