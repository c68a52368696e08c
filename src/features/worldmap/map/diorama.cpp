/*
 * Renders a landscape with its own camera into a texture that the interface pictures share.
 * Created builds that world, and the later steps rely on its camera and ground. LateUpdate then
 * switches the world off while no picture is seen, and fits the camera and the texture to the
 * screen.
 */
#include "features/worldmap/map/diorama.h"

#include "engine/draw/renderer.h"
#include "engine/land/landscape.h"
#include "engine/widgets/interface.h"

namespace features {

using engine::Vec2;
using engine::Vec3;

COMPONENT(features::Diorama, engine::Component)

void Diorama::Created() {
  constexpr int Layer = 12;  // its camera sees nothing else
  mWorld = &scenery.Make(nullptr);
  mWorld->SetPosition({0, -sunk, 0});
  for (engine::Component* part : mWorld->AllBelow<engine::Component>(true)) part->GetObject().layer = Layer;
  mGround = mWorld->GetBelow<engine::Landscape>();
  mCamera = mWorld->GetBelow<engine::Camera>();
  // An object's layer is an index, while the camera takes a mask with one bit for each layer.
  mCamera->layers = 1u << Layer;
  FitScreen();
}

void Diorama::Shown() {
  if (mWorld) mWorld->SetActive(true);
}

void Diorama::Hidden() {
  if (mWorld) mWorld->SetActive(false);
}

void Diorama::Destroyed() {
  if (mWorld) mWorld->Destroy();
}

// Nobody needs the picture while a screen covers the map.
void Diorama::LateUpdate() {
  mWorld->SetActive(std::ranges::any_of(pictures, [](const auto& picture) { return picture->SeenAlpha() > 0; }));
  FitScreen();
}

void Diorama::FitScreen() {
  Vec2 pixels = glm::max(engine::Renderer::Size(), Vec2(1));
  if (const auto* root = GetObject().GetAbove<engine::InterfaceRoot>()) {
    const Vec2 screen = root->GetObject().Size();
    // Keeps the scale the same at any height: a screen 2172 units high gives 2 * atan(1086 /
    // 1086), which is 90 degrees.
    mCamera->fieldOfView = 2 * glm::degrees(std::atan(screen.y / 2 / focalLength));
    if (overhang > 0) {
      GetObject().SetSize(screen + Vec2(2 * overhang, 0));
      // The texture widens with the object, so pixels keep their shape: 1000 units with an
      // overhang of 100 make 1200, and 2000 pixels become 2400.
      pixels.x = std::round(pixels.x * GetObject().Size().x / screen.x);
    }
  }
  if (!mCamera->target || mCamera->target->Size() != pixels)
    mCamera->target = engine::Texture::Target(int(pixels.x), int(pixels.y));
  for (const auto& picture : pictures) picture->texture = mCamera->target;
}

Vec2 Diorama::Project(Vec2 ground) const {
  const Vec3 point{ground.x, mGround->HeightAt({ground.x, 0, ground.y}), ground.y};
  const engine::Object& eye = mCamera->GetObject();
  const Vec3 seen = glm::inverse(eye.Rotation()) * (point - eye.Position());
  // Perspective division: a point 2 units to the right at depth 10 lands 2 * 1086 / 10 = 217.2
  // interface units from the middle.
  return Vec2(seen) * (focalLength / seen.z);
}

void Diorama::ApproachLandmark(float seconds) {
  const Vec3 target = mWorld->Find("landmark")->WorldPosition() + Vec3(0, 2, 0);
  engine::CountTo(this, 0.0f, 1.0f, seconds, [this, target](float share) {
    mCamera->Orbit(target, engine::Lerp(60.0f, 50.0f, share), 33, engine::Lerp(14.0f, 2.0f, share));
  }).Eased(engine::Ease::OutQuad);
}

}  // namespace features
