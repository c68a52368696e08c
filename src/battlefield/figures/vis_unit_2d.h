// The view of a common soldier. Like a toy that a hand has set down, he faces one of eight ways, counted from the way
// that the camera looks, and changes it at most every 0.3 seconds: a jostling crowd does not flicker.
#pragma once
#include "battlefield/figures/vis_unit.h"

namespace battlefield {

class VisUnit2d : public VisUnit {
 public:
  int DirectionIndex() const { return mIndex; }  // of MapHelper::GetDirection8

  void FadeSprite(float alpha, float seconds) override { FadeTo(alpha, seconds); }

 private:
  float Facing() override;

  int mIndex = -1;  // none yet
  double mLastChangeTime = -1;
};

}  // namespace battlefield
