// The soul of a fallen enemy hero on its way to a dark slot of the player's skill points. It counts battle steps, as
// the soul of the simulation does, so it arrives when the point does, at any speed and through any pause.
#pragma once
#include <vector>

#include "battle/presentation.h"
#include "battlefield/effects/effect_painter.h"
#include "battlefield/figures/glide.h"
#include "battlefield/hud/fight/skill_points.h"

namespace battlefield {

class VisHeroSoul : public engine::Component {
 public:
  engine::Easing FIELD(curve);                       // the progress over the ground
  std::vector<engine::Easing> FIELD(heightCureves);  // the height, as shares of goalHeight; souls take these in turn
  float FIELD(goalHeight, 15.f);

  // Locks the slot until the soul has arrived or is destroyed.
  void Init(engine::Vec3 start, float seconds, WidgetSkillPointSlot& slot, int curveIndex);

  void LateUpdate() override;  // after the camera has moved
  void Destroyed() override { Deinit(); }

 private:
  void Deinit();
  engine::Vec3 Sample(float factor) const;

  engine::Ref<WidgetSkillPointSlot> mSlot;  // null once it has arrived
  engine::Easing mHeightCureve;
  engine::Vec3 mStart{0};
  Glide mFactor;  // the progress, 0 to 1, stored in x
  int mFirstStep = 0;
  float mDuration = 0;
};

}  // namespace battlefield
