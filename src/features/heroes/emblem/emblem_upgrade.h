// The panel on which a hero's emblem is refined. It lies over the hero screen; its template is Widget/Emblem/Upgrade.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/list.h"
#include "features/heroes/emblem/emblem_rules.h"
#include "features/heroes/info/widget_hero_sub_info.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetEmblem;
class WidgetSparRules;

// A kind of stone: how many a refining takes, and how many the player has.
class WidgetStoneCost : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon);
  PART(engine::Label, labelName, labelPrice, labelOwn);

  void SetInfo(int item, int price);
};

class WidgetSparEmblemUpgrade : public ui::WidgetPlayTween {
 public:
  PART(WidgetEmblem, emblemShow);
  PART(engine::Label, labelHeroName, labelCurrentAttriLevel);
  PART(engine::List, properties);
  PART(engine::ScrollBar, progressBar);
  std::vector<engine::Ref<engine::Label>> FIELD(labelLevelDes);  // of the three milestones

  PART(engine::Object, mainThings, refiningFullLevel);
  PART(WidgetStoneCost, normalStone, highStone, assistStone);
  PART(engine::Button, buttonBlessing);
  PART(engine::Object, blessingCheckBox);
  PART(engine::Label, labelRefinedAssistStoneTips, labelSuccessRatio, labelRefiningTip);
  PART(engine::Button, buttonRefining, buttonGotoShop, buttonRule, btnInheritance);
  PART(WidgetSparRules, widgetRule);

  // `confirmed` runs when the player closes the panel with its button.
  void SetInfo(HeroPtr heroData, engine::Callback<> confirmed);
  void UpdateInfo();

  engine::Routine<> OnTapRefining();
  void OnTapToggleStone();
  void OnTapGotoShop();
  void OnTapInherit();
  void TutorialRefining();  // from level 0 to 1, without the server

 private:
  using WidgetPlayTween::SetInfo;
  void ShowCosts(const emblem::Step& step);
  void ShowResult(int oldLevel, int oldFightPower);
  engine::Routine<> ScrollToLevel();

  HeroPtr mHeroData;
  bool mProtected = false;  // only while the level's own protection item can be paid
  engine::RoutineRef mTutorialReport;
};

}  // namespace features
