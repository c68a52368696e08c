// The camera of a battle, in the template Battle/Field. Its distances are those of BattleConfig.
#pragma once
#include <span>

#include "battle/presentation.h"
#include "ui/camera/camera_handler.h"

namespace battlefield {

class BattleCameraHandler : public ui::CameraHandler {
 public:
  // The corners of the area in which the camera's target must stay, as map points: Max when zoomed in, Min when zoomed
  // out.
  Vec2 FIELD(cameraAreaBottomLeftMax), FIELD(cameraAreaTopRightMax);
  Vec2 FIELD(cameraAreaBottomLeftMin), FIELD(cameraAreaTopRightMin);

  static BattleCameraHandler* Find() { return dynamic_cast<BattleCameraHandler*>(Current.Get()); }

  // The opening move: a zoom without the limits on area and distance. It switches both on at its end.
  Tween HawkEyeLerp(float endDistance, float duration, Callback completeCallback = {});
  Vec3 PreparationTarget() const;  // the camera's target while the player arranges his troops
  // Returns the nearest camera position, from `distance` on, from which all these places are seen within `part` of the
  // screen (in interface units). When even the farthest is too near for that, the places lower on the screen stay in
  // view.
  struct Rest {
    Vec3 target;
    float distance, pitch;
  };
  Rest RestThatShows(std::span<const Vec3> places, engine::Rect part, float distance) const;
  void On(const battle::cue::Camera& cue);
  float GetDistanceFactor() const { return DistanceFactorAt(Distance()); }  // 0 zoomed in, 1 zoomed out

  ui::DistanceLimits Limits() const override;
  void UpdateRestrictionArea() override;
  void MoveToOffset(float offsetX, float offsetY) override;
  void ZoomInAndOut(float newDistance, Vec2 zoomCenterScreenPos) override;
  void ZoomInAndOut(float newDistance, core::FVector2 zoomCenter) override;
  void ZoomInAndOutWorldPosition(float newDistance, Vec3 zoomCenterWorldPos);
  void OnEndPlayCutSceneCallback() override;
  void DrawGizmo() override;

 private:
  void OnInit() override;
  void UpdateY() override { y = PitchAt(Distance()); }
  float DistanceFactorAt(float distance) const;
  float PitchAt(float distance) const;  // used while `useDynamicY` is set

  Vec2 mAreaBottomLeft{0}, mAreaTopRight{0};
};

}  // namespace battlefield
