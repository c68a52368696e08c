// The player's VIP level and his way to the next, as the gem shop and the VIP screen show them.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/label.h"

namespace features {

struct VipStanding {
  int level = 0, points = 0;
  int nextAt = 0;  // the points that the next level needs; 0 at the top

  static VipStanding Of(int level, int points);
  static VipStanding OfPlayer();
  static int TopLevel();
  bool IsTop() const { return nextAt == 0; }
  int Missing() const { return std::max(0, nextAt - points); }
};

// The template is Widget/Shop/VipProgress.
class WidgetVipProgress : public engine::Component {
 public:
  PART(engine::Label, labelVipLevel, labelNextLevel, labelProgress);
  PART(engine::ProgressBar, gemSlider);

  void SetInfo(const VipStanding& standing);
};

}  // namespace features
