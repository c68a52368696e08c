// A piece of advice during the preparation, in a bubble beside one of the player's heroes, clear of all his groups and
// of the controls. The speaker is chosen once; when his group is gone, the bubble hides for good. It waits until a
// lesson has no more to say, and goes after some seconds.
#pragma once
#include "engine/draw/camera.h"
#include "engine/widgets/label.h"

namespace battle {
class UnitGroup;
}

namespace battlefield {

class WidgetBattleHint : public engine::Component {
 public:
  PART(engine::Label, labelContent);
  PART(engine::Object, background);
  PART(engine::Widget, paper);  // the bubble without its tail
  PART(engine::Object, tail);

  void Init(int hintId);  // a row of BattleHint; destroy it before the battle's memory is released
  const battle::UnitGroup* Speaker() const { return mGroup; }  // null: there is none, or his group is gone
  void LateUpdate() override;

 private:
  void Settle(const engine::Camera& camera);
  void PointAt(engine::Vec2 speaker);  // from the middle of the bubble

  const battle::UnitGroup* mGroup = nullptr;
  engine::Vec2 mSize{0}, mWay{0};  // of the bubble, and from the speaker to its middle
  float mSeconds = 0;              // time for which the bubble has been shown
};

}  // namespace battlefield
