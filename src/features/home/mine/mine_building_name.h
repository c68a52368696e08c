// What floats over the mine's name in the home base: a prompt, the time left, or a bubble while gold is waiting. It is
// also what notices that a shift has ended.
#pragma once
#include "engine/scene/type.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/label.h"
#include "engine/widgets/play_tween.h"

namespace features {

class MineBuildingName : public engine::Component {
 public:
  PART(engine::Label, labelGetGold, labelExploreDesc, labelExploreLeftTime, labelGoldNum);
  PART(engine::Object, plate, redPoint);
  PART(engine::Button, spriteBubble1, spriteBubble2);  // for gold made while idle; for a shift's gold
  PART(engine::PlayTween, tweenGetGold, tweenReward);

  void Started() override;
  void UpdateUI();
  void PlayRewardAnim(int gold);

 private:
  void ShowGetGold();

  double mLastShowGetGoldTime = -3;  // seconds of game time
};

}  // namespace features
