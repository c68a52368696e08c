// The gold mine's screen: the player picks five heroes and a length for their shift, or sees how long it still takes.
// His choice of heroes lives in the state (MineData::MineHeroIds), so it is still there when he comes back.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "engine/widgets/list.h"
#include "features/home/mine/mine_rules.h"
#include "ui/view.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetSelectHeroIcon : public engine::Component {
 public:
  PART(engine::Label, labelLevel, labelCharacterName);
  PART(engine::Sprite, spriteHeroIcon, spriteHeroIconColor, spriteRank, spriteStar, spriteTroop);
  PART(engine::Object, spriteCheckBox, mask);
  PART(engine::Button, buttonClick);

  void SetInfo(const state::PlayerHeroData& hero);
  void SetSelected(bool selected) { spriteCheckBox->SetActive(selected); }
  int HeroId() const { return mHeroId; }

 private:
  int mHeroId = 0;
};

class WidgetMineCondition : public engine::Component {
 public:
  PART(engine::Label, labelText, labelBonus);
  PART(engine::Sprite, spriteCheck);
};

// One of the three lengths.
class WidgetMineShift : public engine::Component {
 public:
  PART(engine::Toggle, toggle);
  PART(engine::Object, mask, countdown);
  PART(engine::Label, labelCountdown);
};

class WidgetMineHelpPage : public ui::WidgetPlayTween {
 public:
  PART(engine::Label, labelTotalFightPower, labelBasicProduce);
  void Open(int totalFightPower);
};

class ViewMine : public ui::View {
 public:
  PART(engine::List, girdHeroIcon);
  PART(engine::Label, labelTotalPreProduction, labelSelectNum, labelMining, labelUnlock);
  PART(engine::Button, buttonRules, buttonStart);
  PART(WidgetMineHelpPage, helpPage);
  std::vector<engine::Ref<WidgetMineCondition>> FIELD(conditions);
  std::vector<engine::Ref<WidgetMineShift>> FIELD(shifts);  // as in MineData::TagTime

  void OnStart() override;
  void Update() override;
  void OnClickHeroIcon(int hero);
  engine::Routine<> OnTapStart();

 private:
  void RefreshPage();
  void ShowChoice();

  bool mIdle = true;     // as the mine was when the page was built
  int mCurrentTime = 0;  // the chosen length, in seconds
  int mPower = 0;
  std::vector<MineCondition> mConditions;
};

}  // namespace features
