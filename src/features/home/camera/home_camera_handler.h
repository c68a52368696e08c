// The camera of the home base. Its distances are those of HomeConfig.
//
//   camera.InitFromConfig();                        // at the scene's start: far out, and without restrictions
//   co_await camera.StartHomeCutScene(1.5f);        // the first entry after login; later ones: HomeCutSceneToEnd()
#pragma once
#include "ui/camera/camera_handler.h"

namespace features {

class HomeCameraHandler : public ui::CameraHandler {
 public:
  // The restriction area is a rectangle that is turned by `mapAngle` about the origin; `mapCenter` counts along its
  // turned axes. It has the "Max" size at the least distance and the "Min" size at the greatest.
  float FIELD(mapWidthMin, 20), FIELD(mapHeightMin, 20), FIELD(mapWidthMax, 150), FIELD(mapHeightMax, 150);
  Vec3 FIELD(mapCenter, 0, 0, 0);
  float FIELD(mapAngle, 72);
  // The view in which the opening move ends.
  Vec3 FIELD(endCutSceneTargetPosition, 57, 0, 23);
  float FIELD(endCutSceneY, 38), FIELD(endCutSceneX, -13), FIELD(endCutDistance, 82);

  static HomeCameraHandler* Find() { return dynamic_cast<HomeCameraHandler*>(Current.Get()); }
  static HomeCameraHandler& Instance();  // throws in other scenes

  void InitFromConfig();  // reads HomeConfig, and puts the camera where the opening move begins
  // Each of these turns on the limits for distance and area when the camera arrives.
  Tween StartHomeCutScene(float duration, Callback completeCallback = {});
  void StartStartHomeCutScene2(float duration, Callback completeCallback = {});  // the same, one second later
  void HomeCutSceneToEnd();
  Tween HawkEyeLerp(Vec3 endPosition, float endY, float endX, float endDistance, float duration,
                    Callback completeCallback = {});
  // For developers: plays the opening again, with its clouds, from that distance.
  void TestHome(float duration, float startDistance);

  static Vec3 RotatePoint(Vec3 point, float angle) { return engine::FromEuler({0, angle, 0}) * point; }

  ui::DistanceLimits Limits() const override;
  void UpdateRestrictionArea() override;
  void MoveToOffset(float offsetX, float offsetY) override;
  using CameraHandler::ZoomInAndOut;
  void ZoomInAndOut(float newDistance, Vec2 zoomCenterScreenPos) override;
  void DrawGizmo() override;
  void Created() override;  // shows the end view until the scene calls InitFromConfig()

 private:
  void OnInit() override;

  Vec3 mHalfSize{45, 0, 45};  // of the restriction area
};

}  // namespace features
