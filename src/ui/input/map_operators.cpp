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

constexpr float GlideLoss = 5.5f;  // a glide loses 42 % of its speed in 0.1 s
// A flick lasts a tenth of a second or two. The speed is measured over as long, and thrown further to make up for that.
constexpr float FlickStrength = 8;
constexpr float ThrowFactor = 1.6f;
constexpr float SlowestGlide = 0.001f;     // map units a second
constexpr float Motionless = 0.00001f;     // world units
constexpr double StopsAfter = 0.1;         // seconds that a finger rests before it has lost its momentum
constexpr float NewestShare = 0.2f;        // of each drag event in the smoothed finger distance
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

// Moves the camera a tenth of the remaining way in each frame.
void EaseIntoRestingRange(CameraHandler& camera) {
  const DistanceLimits limits = camera.Limits();
  const float rest = glm::clamp(camera.Distance(), limits.NearestAtRest(), limits.FarthestAtRest());
  if (rest == camera.Distance()) return;
  const Vec2 centre = glm::floor(engine::Window::Size() / 2.0f);
  camera.ZoomInAndOut(engine::Lerp(camera.Distance(), rest, 0.1f), centre);
  if (std::abs(camera.Distance() - rest) < 0.01f) camera.ZoomInAndOut(rest, centre);
}

}  // namespace

void ScrollZoom(float notches) {
  CameraHandler* camera = CameraHandler::Current.Get();
  if (!camera) return;
  const float factor = std::pow(notches > 0 ? 1.1f : 0.9f, std::min(std::abs(notches), 1.0f));
  camera->ZoomInAndOutRelative(factor, Input::Pointer());
  camera->MoveToOffset(0, 0);  // a zoom may leave the restriction area, and the next drag would jump back into it
}

void EmptyOperator::Update() {
  CameraHandler* camera = CameraHandler::Current.Get();
  if (!camera) return;
  if (glm::length(mFlick.speed) > SlowestGlide) {
    const Vec2 way = mFlick.Glide(std::min(Time::realDelta, 1.0f), GlideLoss);
    camera->MoveToOffset(way.x, way.y);
  }
  if (mSpringBack == SpringBack::Always || camera->useRestrictionDistance) EaseIntoRestingRange(*camera);
}

MapMoveOperator::MapMoveOperator(int fingerId, Vec2 screenPos)
    : operatorFingerId(fingerId), mLastScreenPosition(screenPos), mLastCameraPosition(CameraPlace()) {}

void MapMoveOperator::OnDrag(int fingerId, Vec2) {
  const Touch* touch = Input::Find(fingerId);
  if (fingerId != operatorFingerId || !touch) return;
  mFlick.Drag(PullGround(std::exchange(mLastScreenPosition, touch->position), touch->position));
}

void MapMoveOperator::Update() {
  const Vec3 place = CameraPlace();
  if (glm::distance(place, std::exchange(mLastCameraPosition, place)) >= Motionless)
    mStationarySince.reset();
  else if (!mStationarySince)
    mStationarySince = Time::realNow;
  else if (Time::realNow - *mStationarySince > StopsAfter)
    mFlick = {};
  mFlick.Measure(Time::realDelta, FlickStrength);
}

Vec2 MapMoveOperator::Throw() {
  mFlick.LetGo(FlickStrength);
  return mFlick.speed * ThrowFactor;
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
