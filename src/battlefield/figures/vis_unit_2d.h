// The view of a common soldier. He faces only eight directions, counted from the camera's, and changes them at most
// every 0.3 seconds, so that a jostling crowd does not flicker.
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
