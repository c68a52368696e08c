// Clouds that the camera dives through when a battle or the home base opens. Whoever makes the layer destroys it when
// the opening move is over.
//
//   Templates::Make<CameraCloudManager>("BattleMap/CameraCloud").UpdatePositionByCamera();   // or BattleMap/HomeCloud
#pragma once
#include "engine/draw/sprite2d.h"
#include "ui/camera/camera_handler.h"

namespace ui {

// The root of a layer. It turns with the main camera, but stays where it was put.
class CameraCloudManager : public FacingCamera {
 public:
  float FIELD(distance, 150);

  void UpdatePositionByCamera();  // `distance` ahead of where the camera stands now: Apply() its handler first
};

// Fades the sprite on its object as the camera comes near: whole at `maxDistance`, gone at `minDistance`.
class CameraCloud : public engine::Component {
 public:
  float FIELD(minDistance, 0), FIELD(maxDistance, 100);

  void LateUpdate() override;
};

}  // namespace ui
