// The marquee: now and then a rumour runs across the top of the screen, put together by chance from the tables.
#pragma once
#include "engine/widgets/label.h"

namespace ui {

class RunHorseLight : public engine::Component {
 public:
  float FIELD(period, 60), FIELD(showTime, 17);  // seconds between two tips, and how long one is shown
  PART(engine::Widget, strip);                   // shown with a tip, which crosses its whole width
  PART(engine::Label, labelTip);

  // Builds a random tip for a player of that level; empty when the tables have none.
  static std::string FetchText(int level);
  // Draws an index with a chance in proportion to its weight; -1 when no weight is above 0.
  static int ChooseOneInWeights(const std::vector<int>& weights);

  void Started() override;
  void Update() override;

 private:
  void ShowTip();
  void Hide();
};

}  // namespace ui
