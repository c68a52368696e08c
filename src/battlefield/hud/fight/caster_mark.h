// A hero's face above the skill points, with the price of his skill. It lights up while he can cast.
#pragma once
#include "engine/widgets/label.h"
#include "engine/widgets/play_tween.h"

namespace battle {
class Unit;
}

namespace battlefield {

class WidgetCasterMark : public engine::Component {
 public:
  PART(engine::Widget, medal);
  PART(engine::Sprite, heroIcon, coolDown);
  PART(engine::Object, ready);
  PART(engine::Label, labelCost);

  void Init(const battle::Unit& hero);  // destroy it before the battle's memory is released
  void Update() override;

 private:
  const battle::Unit* mHero = nullptr;
};

}  // namespace battlefield
