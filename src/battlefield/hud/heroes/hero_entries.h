// The parts of the change-hero menu. They only show a troop; the menu listens to their taps and decides.
#pragma once
#include <optional>

#include "battle/setup/battle_troop.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/label.h"
#include "engine/widgets/play_tween.h"

namespace battlefield {

// A hero's face in the frame of his promotion, with his stars and rank.
class WidgetHeroFace : public engine::Component {
 public:
  PART(engine::Sprite, heroBackground, heroIcon, heroStars, heroRank);

  void SetInfo(const battle::BattleHeroParam& hero);
};

// A place in the menu's dock, with the troop that fights there or none.
class WidgetHeroOnBattle : public engine::Component {
 public:
  PART(WidgetHeroFace, face);
  PART(engine::Sprite, heroType);
  PART(engine::ProgressBar, heroHp);
  PART(engine::InterfaceTween, heroIconTween, removeButtonTween1, removeButtonTween2);

  std::optional<battle::BattleTroopData> data;

  void Init(std::optional<battle::BattleTroopData> troop);          // without an animation
  void UpdateWidget(std::optional<battle::BattleTroopData> troop);  // animates the face's arrival or departure
};

// A row in the menu's list of all troops.
class WidgetBattleHeroList : public engine::Component {
 public:
  PART(engine::Object, checkedBackground, uncheckedBackground, checker);
  PART(engine::Widget, content);  // dimmed while the troop cannot be chosen
  PART(WidgetHeroFace, face);
  PART(engine::Sprite, heroType, characterIcon);
  PART(engine::Label, heroName, heroLevel);

  battle::BattleTroopData data;

  void Init(const battle::BattleTroopData& troop, bool isChecked);
  void SetChecked(bool isChecked);  // the troop is on the field
  bool IsChecked() const { return checker->ActiveSelf(); }
  virtual bool IsDisable() const { return IsChecked(); }

 private:
  virtual void OnInit() {}
};

// The row in the crusade and in the guild tower, where troops carry their losses from battle to battle.
class WidgetBattleHeroList2 : public WidgetBattleHeroList {
 public:
  PART(engine::Label, characterNum, playerName);
  PART(engine::ProgressBar, heroHP);
  PART(engine::Object, deadObject, levelRequiredObject);

  bool IsDisable() const override;

 private:
  void OnInit() override;
};

// The details of a troop, shown while the player holds its row or place.
class MenuBattleHeroTooltip : public engine::Component {
 public:
  PART(WidgetHeroFace, face);
  PART(engine::Label, heroName, heroLevelCount, heroBreakCount);
  PART(engine::Label, heroCommandNumber, heroStrengthNumber, heroIntelligenceNumber);
  PART(engine::Label, skillName, skillLevel, skillDescription, charaName, charaLevel, charaCount);
  PART(engine::Sprite, heroType, skillIcon, charaIcon, charaType);
  PART(engine::Object, skill, soldiers);  // hidden for a hero without them

  void Init(const battle::BattleTroopParam& data);
};

}  // namespace battlefield
