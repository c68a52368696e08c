/*
 * Keeps a list of living cameras and converts between world and screen points for each of them.
 * Created and Destroyed maintain the list, which the lookups by tag search in order of creation.
 * HalfView is the common ground of the conversions: Projection, WorldToScreen and ScreenToWorld
 * all scale by it, so what is drawn and what is picked agree. RayThrough builds on ScreenToWorld.
 */
#include "engine/draw/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/device/window.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(Camera, Component,
          (perspective, fieldOfView, halfHeight, narrowest, nearPlane, farPlane, layers, order, clear, drawsInterface))

// Never destroyed: cameras may outlive it at the program's end.
static std::vector<Camera*>& Cameras() {
  static auto& cameras = *new std::vector<Camera*>;
  return cameras;
}

std::span<Camera* const> Camera::All() { return Cameras(); }
void Camera::Created() { Cameras().push_back(this); }
void Camera::Destroyed() { std::erase(Cameras(), this); }

Camera* Camera::Main() {
  for (Camera* camera : Cameras())
    if (camera->GetObject().tag == "MainCamera" && camera->EnabledSelf() && camera->GetObject().Active()) return camera;
  return nullptr;
}

// Unlike Main, this finds a camera that is disabled or hidden too.
Camera* Camera::Interface() {
  for (Camera* camera : Cameras())
    if (camera->GetObject().tag == "UICamera") return camera;
  return nullptr;
}

std::optional<Vec3> Ray::AtHeight(float height) const {
  if (std::abs(direction.y) < 1e-6f) return {};
  // From height 10 with direction.y -0.5, the plane at height 0 is 20 away. A negative distance
  // means that the plane lies behind the origin.
  const float distance = (height - origin.y) / direction.y;
  if (distance < 0) return {};
  return origin + direction * distance;
}

Mat4 Camera::View() const {
  // The transpose of a rotation is its inverse. Position and rotation alone enter the view, so the
  // object's scale has no effect on it.
  const glm::mat3 turn = glm::transpose(glm::mat3_cast(GetObject().WorldRotation()));
  Mat4 view(turn);
  view[3] = Vec4(turn * -GetObject().WorldPosition(), 1);
  return view;
}

Mat4 Camera::Projection() const {
  const Vec2 half = HalfView();
  // With perspective, half.y is the tangent of half the angle. Taking the angle back from it
  // includes the widening for narrow screens.
  if (perspective) return glm::perspectiveLH_NO(2 * std::atan(half.y), half.x / half.y, nearPlane, farPlane);
  return glm::orthoLH_NO(-half.x, half.x, -half.y, half.y, nearPlane, farPlane);
}

Vec2 Camera::PictureSize() const { return target ? target->Size() : Window::Size(); }

Vec2 Camera::HalfView() const {
  const Vec2 size = PictureSize();
  // With narrowest 1.5 and a shape of 1.2, the height grows by 1.25 and the half width becomes 1.2
  // * 1.25 = 1.5 times the base, just as at shape 1.5.
  const float shape = size.x / size.y, half = (perspective ? std::tan(glm::radians(fieldOfView) / 2) : halfHeight) *
                                              std::max(1.0f, narrowest / shape);
  return {half * shape, half};
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  const Vec3 seen = Vec3(View() * Vec4(point, 1));
  // The lower limit prevents a division by zero for points level with the camera.
  const float shrink = perspective ? std::max(std::abs(seen.z), 1e-6f) : 1;
  return Vec3((Vec2(seen) / (HalfView() * shrink) + 1.0f) / 2.0f * PictureSize(), seen.z);
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
  const Vec2 share = Vec2(point) / PictureSize() * 2.0f - 1.0f;
  const Vec3 seen(share * HalfView() * (perspective ? point.z : 1), point.z);
  return GetObject().WorldPosition() + GetObject().WorldRotation() * seen;
}

Ray Camera::RayThrough(Vec2 screenPoint) const {
  // Two depths under the same screen point give the direction. Without perspective, x and y don't
  // depend on depth, so all rays run parallel.
  const Vec3 near = ScreenToWorld({screenPoint, nearPlane}), far = ScreenToWorld({screenPoint, nearPlane + 1});
  return {near, glm::normalize(far - near)};
}

void Camera::Orbit(Vec3 target, float distance, float pitch, float angle) {
  const Quat turn = FromEuler({pitch, angle, 0});
  GetObject().SetWorldRotation(turn);
  // Steps back from the target along the view: without any turn, distance 10 puts the camera at z
  // - 10.
  GetObject().SetWorldPosition(target - turn * Vec3(0, 0, distance));
}

}  // namespace engine
