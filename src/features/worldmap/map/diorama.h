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
  // Interface units that one unit of the land measures at the distance 1. It is the same on all screens: larger ones
  // see more around the middle, so nothing that stands on the picture has to move.
  float FIELD(focalLength, 1086);
  // Interface units that the picture is wider than the screen at each side, for a map that is dragged.
  float FIELD(overhang, 0);
  // World units below the scene, beyond the far plane of its cameras. Two that may be open at once need their own.
  float FIELD(sunk, 2000);

  // Where a point of the ground is seen, in interface units from the middle of the screen.
  engine::Vec2 Project(engine::Vec2 ground) const;
  const engine::Landscape& Ground() const { return *mGround; }
  // Leaves the view from above, and glides towards the object "landmark" of the scenery.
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
