// The camera of the tools' scenes, and the gestures that move it.
#pragma once
#include "ui/camera/camera_handler.h"
#include "ui/input/map_input_handler.h"

namespace tools {

// Pans inside a rectangle on the ground, and zooms between two distances.
class ToolCameraHandler : public ui::CameraHandler {
 public:
  Vec2 FIELD(areaMin), FIELD(areaMax);  // world x and z
  float FIELD(minDistance, 5), FIELD(maxDistance, 100);

  void MoveToOffset(float offsetX, float offsetY) override;
  void ZoomInAndOut(float newDistance, Vec2 zoomCenterScreenPos) override;
  using CameraHandler::ZoomInAndOut;
  void DrawGizmo() override;
};

// The playground's camera: its rectangle is the map.
class AiTestCameraHandler : public ToolCameraHandler {
  void OnInit() override;
};

// One mouse button pans, and the camera glides on after its release. Two fingers pinch, and the wheel zooms. A drag
// with the other button goes to `_currentOperator`, which a derived handler may set.
class ToolInputHandler : public ui::MapInputHandler {
 public:
  explicit ToolInputHandler(int panButton) : mPanButton(panButton) {}  // engine::Touch::MouseLeft or MouseRight
  void OnDrag(int fingerId, engine::Vec2 screenPos, engine::Vec2 deltaPos, int touchCount) override;

 private:
  int mPanButton;
};

}  // namespace tools
