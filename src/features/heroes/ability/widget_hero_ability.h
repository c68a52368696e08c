// The first page of the hero screen: level, stars, promotion, skills, and the details of hero and troop.
#pragma once
#include "engine/widgets/list.h"
#include "features/heroes/ability/break_widgets.h"
#include "features/heroes/ability/widget_hero_upgrade.h"
#include "proto/heroes.sproto.h"
#include "ui/boxes/message_box.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetHeroCharacter;

class WidgetPassiveSkill : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon);
  PART(engine::Label, labelName, labelDesc, labelTip);

  void SetInfo(int passiveSkillId, bool unlocked, int breakLevel);  // `breakLevel` is the level that unlocks the skill
};

class WidgetHeroAbility : public WidgetHeroSubInfo {
 public:
  using Slots = std::vector<engine::Ref<WidgetHeroBreakItem>>;

  PART(WidgetHeroUpgrade, heroUpgrade);
  PART(engine::Button, buttonDetail, buttonCloseDetail, buttonHelp);
  PART(engine::Object, heroBreak, detail);  // one of the two is shown
  PART(engine::List, heroAttr);
  PART(WidgetHeroCharacter, characterAttr);
  PART(ui::WidgetPlayTween, widgetSparRules);

  PART(engine::Sprite, spritePennant);
  PART(engine::Label, labelEvolveNum, labelCostGoldNum);
  PART(engine::ProgressBar, sliderEvolve);
  PART(engine::Button, buttonEvolve, buttonEvolveGoto);
  PART(engine::Object, evolveHightLight, evolveCost, evolveFull);

  Slots FIELD(breakItems);
  PART(engine::Button, buttonEquip, buttonBreak);
  PART(engine::Object, breakFull);
  PART(WidgetHeroBreakItemTooltip, itemTooltip);
  PART(HeroBreakAttributeBoostMgr, breakBoostParent);

  PART(engine::Sprite, spriteSkill);
  PART(engine::Label, labelSkillName, labelSkillLevel, labelSkillDesc, labelSkillCost);
  PART(engine::Button, buttonPassiveSkill, buttonClosePassiveSkill);
  PART(engine::Object, passiveSkillsTip);
  std::vector<engine::Ref<WidgetPassiveSkill>> FIELD(passiveSkills);
  std::vector<engine::Ref<engine::Sprite>> FIELD(passiveSkillsIcon);

  void SetInfo(ViewHeroInfo* view, HeroPtr heroData) override;
  void UpdateInfo() override;
  void Created() override;

  void Evolve(engine::Callback<> boxOpened);  // asks first
  void OnTapEquip();                          // fits every piece that can be fitted
  void OnTapBreak();
  void OnTapPassiveSkill() { passiveSkillsTip->SetActive(true); }

  // For tutorials: a delegate that is set gets the request instead of the server. The tutorial then passes its answer
  // to EquipComplete() or BreakComplete().
  engine::Callback<state::wire::HeroEquip::request, Slots, HeroBreakAttributeBoostMgr&> EquipDelegate;
  engine::Callback<state::wire::HeroBreak::request> BreakDelegate;
  engine::Callback<> TutorialEvolveCallBack;
  void TutorialEvolve() { Evolve(TutorialEvolveCallBack); }
  ui::MessageBoxConsume* ViewMessageBoxConsume() const { return mViewMessageBoxConsume.Get(); }
  void EquipComplete(const state::wire::HeroEquip::response& response);
  void BreakComplete(const state::wire::HeroBreak::response& response);
  void EvolveComplete(const state::wire::HeroEvolve::response& response);

 private:
  // The hero before a step up.
  struct Before {
    HeroPtr hero, old;  // the hero himself, and a copy of his old values
    int power;
  };
  Before Remember() const;

  void UpdateEvolve();
  void UpdateBreak();
  void UpdateSkills();
  void ShowDetail(bool shown);
  void OnTapSlot(engine::Ref<WidgetHeroBreakItem> slot);

  engine::Routine<> SendEvolve(int gold);
  engine::Routine<> SendEquip(Slots slots);
  engine::Routine<> SendBreak();
  engine::Routine<> ShowEvolved(Before before);
  void ShowEquipped(const Before& before);
  void ShowBroken(const Before& before);

  engine::Ref<ui::MessageBoxConsume> mViewMessageBoxConsume;
};

}  // namespace features
