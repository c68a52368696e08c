// The drills: three modes, each for one kind of troops, that pay a resource a few times a day. A mode is a row of
// PlayModeAttackOn.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "ui/view.h"

namespace features {

// The card of one mode.
class WidgetAttackOnLevel : public engine::Component {
 public:
  PART(engine::Label, remainingChallengeCount, levelName, levelRewards, unlockLevel);
  PART(engine::Sprite, levelBg, spriteReward);
  std::vector<engine::Ref<engine::Sprite>> FIELD(levelHead);  // a small formation of its troops
  PART(engine::Object, lockedRoot, unlockedRoot, doubleBouns);
  PART(engine::Button, btnEnter);

  void Init(int mode);
};

class ViewAttackOn : public ui::View {
 public:
  PART(WidgetAttackOnLevel, warriorBattle, knightBattle, archerBattle);  // in the order in which they open

  void OnStart() override;
};

}  // namespace features
