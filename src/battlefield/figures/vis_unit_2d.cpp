/*
 * Rounds a soldier's angle, as seen from the camera, to one of eight sectors and turns that back
 * into a map angle.
 */
#include "battlefield/figures/vis_unit_2d.h"

#include "battle/map/map_helper.h"
#include "battlefield/stage.h"

namespace battlefield {

COMPONENT(battlefield::VisUnit2d, battlefield::VisUnit)

float VisUnit2d::Facing() {
  constexpr double HoldBack = 0.3;  // seconds
  const float camera = GetStage().CameraRadian();
  if (engine::Time::now - mLastChangeTime >= HoldBack) {
    const int index = battle::MapHelper::GetDirection8(std::remainder(Angle() - camera, glm::two_pi<float>()));
    if (index != mIndex && mIndex >= 0) mLastChangeTime = engine::Time::now;
    mIndex = index;
  }
  // Uses the current camera angle even while the index is held. Index 2 gives camera - π/2.
  return camera - static_cast<float>(mIndex) * glm::quarter_pi<float>();
}

}  // namespace battlefield
