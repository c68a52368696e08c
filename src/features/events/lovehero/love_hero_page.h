// Three visits to the innkeeper, one a day: each wins a heart, and each heart a present.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/play_tween.h"
#include "ui/items/item_slots.h"

namespace features {

class VadidaEventAnimation;

class WidgetPageLoveHeroReward : public engine::Component {
 public:
  static bool HasReward();   // a heart's present waits
  static bool IsComplete();  // all hearts are won and all presents taken

  std::vector<engine::Ref<engine::PlayTween>> FIELD(hearts);  // group 300 lights one up, 400 shows it lit
  PART(engine::Label, labelSatisfaction, canSummonTips, loveText);
  PART(engine::Object, loveMax, avatarPos);
  PART(engine::Button, buttonReceive);
  PART(ui::WidgetItemInfo, rewardIcon);
  PART(engine::ProgressBar, loveSlider);

  void Started() override;

 private:
  void UpdateInfo();
  void UpdateLoveSlider(float value);
  engine::Routine<> OnTapReceiveHeart();
  engine::Routine<> OnTapReceive();

  engine::Ref<VadidaEventAnimation> mVadida;
};

}  // namespace features
