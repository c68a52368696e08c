// A piece of advice during the preparation, in a bubble over one of the player's heroes. The speaker is chosen once;
// when his group is gone, the bubble hides for good. It goes after some seconds, because it may cover another group.
#pragma once
#include "engine/widgets/label.h"

namespace battle {
class UnitGroup;
}

namespace battlefield {

class WidgetBattleHint : public engine::Component {
 public:
  PART(engine::Label, labelContent);
  PART(engine::Object, background);
  PART(engine::Widget, paper);  // the bubble without its tail; its pivot is its right edge

  void Init(int hintId);           // a row of BattleHint; destroy it before the battle's memory is released
  void Repeat() { mSeconds = 0; }  // restarts the time for which the bubble is shown
  const battle::UnitGroup* Speaker() const { return mGroup; }  // null: there is none, or his group is gone
  void LateUpdate() override;

 private:
  const battle::UnitGroup* mGroup = nullptr;
  float mSeconds = 0;  // time for which the bubble has been shown
};

}  // namespace battlefield
