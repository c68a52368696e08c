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
  // What the camera shall show: these places, within this part of the screen (in interface units). It draws back for
  // them as far as `farthest`. They may wander through the room that they leave free, or a share of it.
  struct Wish {
    std::vector<Vec3> places;
    engine::Rect part;
    float farthest;
    float play = 1;
  };
  struct Rest {
    Vec3 target{0};
    float distance = 0;
  };
  // Returns the camera position next to `from` that fulfils the wishes, at `nearest` or farther off. Where they
  // contradict each other, the later ones count. The target stays within the restriction area.
  Rest RestThatShows(std::span<const Wish> wishes, const Rest& from, float nearest) const;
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
  struct Area {
    Vec2 bottomLeft{0}, topRight{0};
  };
  Area AreaAt(float distance) const;
  float DistanceFactorAt(float distance) const;
  float PitchAt(float distance) const;  // used while `useDynamicY` is set

  Area mArea;
};

}  // namespace battlefield
