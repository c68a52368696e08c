// The banner that celebrates a lucky exchange of gems for gold: "3x gold".
#pragma once
#include "engine/scene/templates.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/play_tween.h"

namespace ui {

class PanBuyGoldBonus : public engine::Component {
 public:
  PART(engine::PlayTween, playTween);
  PART(engine::Label, labelCritRate);  // its text is a format: {0} is the multiplier
  int FIELD(showAnim, 100), FIELD(continueAnim, 300), FIELD(hideAnim, 200);  // tween groups, played in this order

  // `onFinish` runs when the last group has ended.
  void Play(int critRate, engine::Callback<> onFinish);

 private:
  engine::Routine<> PlayStages(engine::Callback<> onFinish);
};

// Sits where the banner appears.
class MsgBonus : public engine::Component {
 public:
  engine::Template templatePanBuyGoldBonus{"UI/BuyGoldBonus"};

  // Shows a banner and destroys it afterwards. `buyGold` is disabled meanwhile.
  void Play(int critRate, engine::Button& buyGold);
};

}  // namespace ui
