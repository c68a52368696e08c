// What the change-hero menu is made of. These only show a troop; the menu hears their Listener and decides.
#pragma once
#include <optional>

#include "battle/setup/battle_troop.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/label.h"
#include "engine/widgets/play_tween.h"

namespace battlefield {

// A hero's face in the frame of his break level, with his stars and rank.
class WidgetHeroFace : public engine::Component {
 public:
  PART(engine::Sprite, heroBackground, heroIcon, heroStars, heroRank);

  void SetInfo(const battle::BattleHeroParam& hero);
};

// A place in the dock.
class WidgetHeroOnBattle : public engine::Component {
 public:
  PART(WidgetHeroFace, face);
  PART(engine::Sprite, heroType);
  PART(engine::ProgressBar, heroHp);
  PART(engine::InterfaceTween, heroIconTween, removeButtonTween1, removeButtonTween2);

  std::optional<battle::BattleTroopData> data;

  void Init(std::optional<battle::BattleTroopData> troop);          // at once
  void UpdateWidget(std::optional<battle::BattleTroopData> troop);  // the face comes or goes
};

// A row of the list.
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

// The row of a crusade and of the guild tower, where troops carry their losses from battle to battle.
class WidgetBattleHeroList2 : public WidgetBattleHeroList {
 public:
  PART(engine::Label, characterNum, playerName);
  PART(engine::ProgressBar, heroHP);
  PART(engine::Object, deadObject, levelRequiredObject);

  bool IsDisable() const override;

 private:
  void OnInit() override;
};

// All about a troop, while its row or place is held.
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
