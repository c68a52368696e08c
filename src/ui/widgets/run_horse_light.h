// The marquee: now and then a rumour runs across the top of the screen, put together by chance from the tables.
#pragma once
#include "engine/widgets/label.h"

namespace ui {

class RunHorseLight : public engine::Component {
 public:
  float FIELD(period, 60), FIELD(showTime, 17);  // seconds from one to the next, and that one is seen
  PART(engine::Object, strip);                   // shown meanwhile; its width is the way that the text runs
  PART(engine::Label, labelTip);

  // One for a player of that level; empty when the tables have none.
  static std::string FetchText(int level);
  // By chance, the larger weights more often; -1 when there is none above 0.
  static int ChooseOneInWeights(const std::vector<int>& weights);

  void Started() override;

 private:
  void ShowTip();
  void Hide();
};

}  // namespace ui
