// A view of the scene. The renderer draws all running cameras by their order, each over the picture so far.
// A camera looks along the z axis of its object. Screen points count from the lower left corner, as Input's do.
//
// The main camera carries the tag "MainCamera", the interface's "UICamera".
#pragma once
#include <optional>

#include "engine/draw/atlas.h"
#include "engine/scene/component.h"

namespace engine {

struct Ray {
  Vec3 origin, direction;  // direction has length 1
  // Where the ray meets a horizontal plane at this height; none when it never does.
  std::optional<Vec3> AtHeight(float height) const;
};

class Camera : public Component {
 public:
  bool perspective = true;
  float fieldOfView = 30;  // perspective: degrees from the lower to the upper edge
  float halfHeight = 1;    // otherwise: world units from the middle to the upper edge
  float narrowest = 0;     // width / height; narrower screens see more above and below, not less at the sides
  float nearPlane = 1, farPlane = 1000;
  static constexpr int InterfaceLayer = 5;    // of everything below the interface's root
  uint32_t layers = ~(1u << InterfaceLayer);  // bit n: draws objects of layer n
  int order = 0;                              // higher is drawn later
  std::optional<Colour> clear;                // background; none keeps the picture so far and clears the depth alone
  bool drawsInterface = false;  // draws the widgets, and world sprites, figures and particles of its layers among them
  std::shared_ptr<Texture> target;  // draws into this instead of the screen, before all cameras of the screen

  // Everything below is computed from where the camera stands at this moment.
  Mat4 View() const;
  Mat4 Projection() const;
  Vec2 PictureSize() const;  // screen points, or the pixels of `target`
  Vec2 HalfView() const;     // half of what is seen at distance 1, or everywhere without perspective
  bool Draws(int layer) const { return layers >> (layer & 31) & 1; }

  // x and y in screen points, z the distance along the view; negative behind the camera.
  Vec3 WorldToScreen(Vec3 point) const;
  // The inverse: z is the distance along the view.
  Vec3 ScreenToWorld(Vec3 point) const;
  Ray RayThrough(Vec2 screenPoint) const;
  // The ground under a screen point; none when the ray never meets it.
  std::optional<Vec3> ScreenToGround(Vec2 screenPoint, float height = 0) const {
    return RayThrough(screenPoint).AtHeight(height);
  }

  // Looks at `target` from a distance: pitch down in degrees, angle about the vertical.
  void Orbit(Vec3 target, float distance, float pitch, float angle);

  static Camera* Main();  // null while none is shown and enabled
  static Camera* Interface();
  static std::span<Camera* const> All();

  void Created() override;
  void Destroyed() override;
  static constexpr bool LateFirst = true;
};

}  // namespace engine
