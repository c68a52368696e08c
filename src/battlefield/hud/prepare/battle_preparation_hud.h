// The interface of the preparation: start, back, heroes and automatic arrangement, the battle's rules, and the
// weaknesses of its bosses. Where the player sets out a defence, going back saves it.
#pragma once
#include <vector>

#include "battle/setup/start_by_home_data.h"
#include "engine/scene/templates.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"

namespace battlefield {

class WidgetBattleGuildArenaRoundInfo;

// Which controls a kind of battle offers.
struct PreparationControls {
  bool start = true, changeHero = true, autoArrange = true, back = true;
  bool saves = false;  // the back button saves the line-up
  bool lineups = false, roundInfo = false;

  static PreparationControls Of(battle::ELevelType type);
  bool operator==(const PreparationControls&) const = default;
};

class BattlePreparationHud : public engine::Component {
 public:
  PART(engine::Button, btnStartBattle, btnChangeHero, btnReturnHome, btnAutoArrange);
  PART(engine::Object, lockedAutoArrange);
  PART(engine::Sprite, spriteAutoArrange);
  PART(engine::Sprite, typeTips);  // which army beats which
  PART(engine::Label, labelHeroNum, labelReturn);
  PART(engine::Object, fightPower);
  PART(engine::Label, labelPlayerPower, labelEnemyPower);
  PART(engine::Object, rules, rulesTitle);  // the plate behind labelRules, and its heading
  std::vector<engine::Ref<engine::Label>> FIELD(labelRules);
  PART(engine::Object, BossWeaknessRoot);
  engine::Template FIELD(bossWeaknessTemplate);
  PART(engine::Object, guildArenaSetDefenderTeam);
  std::vector<engine::Ref<engine::Toggle>> FIELD(guildArenaLineups);
  PART(WidgetBattleGuildArenaRoundInfo, guildArenaRoundInfo);
  PART(engine::Widget, controls);  // everything except the marks on the field

  void Init();  // arranges the controls for the level; call it again after a restart
  void Deinit();
  void OnBattlePreparationStart();
  void UpdateHeroNumLabel();  // also called after each change of the line-up
  void DisplayWeakness();
  void HideJammingRule();
  void FadeControls(bool shown);

  void Created() override;
  void Destroyed() override;

 private:
  void ShowRules();
  void ShowFightPower();
  void BindLineups();
  void OnStartTap();
  void OnAutoArrangeTap();
  engine::Routine<> SaveArenaDefendHeroesAndRetureHome();
  engine::Routine<> SaveGuildArenaDefendHeroesAndRetureHome();

  double mLastAutoArrangeTime = -1;  // game seconds
  engine::Tween mFade;
};

}  // namespace battlefield
