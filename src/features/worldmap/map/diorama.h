// A model landscape seen through the interface. It stands far below the running scene with a camera of its own, whose
// picture fills the screen wherever one of `pictures` shows it. generators/worldmap makes one for each chapter.
#pragma once
#include "engine/scene/templates.h"
#include "engine/widgets/images.h"

namespace engine {
class Landscape;
}

namespace features {

class Diorama : public engine::Component {
 public:
  engine::Template FIELD(scenery);  // holds a Camera and a Landscape
  std::vector<engine::Ref<engine::Picture>> FIELD(pictures);
  // How large one world unit at the distance 1 from the camera is on the screen, in interface units. This is the same
  // on all screens: larger ones show more land at the edges, so widgets on the picture keep their positions.
  float FIELD(focalLength, 1086);
  // By how much the picture is wider than the screen at each side, in interface units, for a map that can be dragged.
  float FIELD(overhang, 0);
  // How far the landscape is below the scene, in world units: beyond the far plane of the scene's cameras. Two dioramas
  // that may be open at the same time need different values.
  float FIELD(sunk, 2000);

  // Where a point of the ground is seen, in interface units from the middle of the screen.
  engine::Vec2 Project(engine::Vec2 ground) const;
  const engine::Landscape& Ground() const { return *mGround; }
  // Moves the camera from its view from above towards the object "landmark" of the scenery.
  void ApproachLandmark(float seconds);

  void Created() override;
  void Shown() override;
  void Hidden() override;
  void LateUpdate() override;
  void Destroyed() override;

 private:
  void FitScreen();

  engine::Ref<engine::Object> mWorld;
  engine::Ref<engine::Camera> mCamera;
  engine::Ref<engine::Landscape> mGround;
};

}  // namespace features
