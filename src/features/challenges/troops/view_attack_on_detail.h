// One mode of the drills: its difficulties, what the chosen one pays and costs, and the button that starts its battle.
#pragma once
#include <map>

#include "engine/widgets/images.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

// The difficulty to begin with, from 1: the remembered one if the player may choose it, else his highest. 0: none.
int FirstDifficulty(const std::vector<int>& requiredLevels, int playerLevel, int remembered);

class WidgetAttackOnDetailDifficultButton : public engine::Component {
 public:
  PART(engine::Toggle, toggle);
  PART(engine::Label, title, titleUnlockLevel);
  PART(engine::Object, star, lock);

  void Init(const std::string& name, bool unlocked, int unlockLevel, bool won);
};

class ViewAttackOnDetail : public ui::View {
 public:
  // The difficulty of the last battle in each mode, from 1. It is kept until the player logs out.
  static inline std::map<int, int> LastSubLevels;

  PART(engine::Label, levelDes, labelTitle, playerTips);
  PART(engine::Label, headLineText, headLineEnergyCost, headLineEnergyCostNum);
  PART(engine::Label, headLineChallengeCount, headLineChallengeCountNum);
  PART(engine::Sprite, headLineBackground, headLineCharacter);
  PART(engine::Object, doubleBouns);
  PART(engine::Button, buttonBattle);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(rewardList);
  std::vector<engine::Ref<WidgetAttackOnDetailDifficultButton>> FIELD(difficultButtons);

  void SetInfo(int mode);
  int SelectedDifficulty() const { return mSelectedSubLevel + 1; }
  engine::Routine<> OnTapBattle();

 private:
  void UpdateHeadLine();
  void UpdateDifficultButtons();
  void Select(int subLevel);

  int mTroopsChallengeId = 0;
  int mSelectedSubLevel = 0;  // from 0
};

}  // namespace features
