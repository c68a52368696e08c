// Owns the interface of a battle: it builds the three panels once for each scene, and shows the ones that belong to the
// stage. It stands in Battle/UIRoot.
//
//   if (auto* gui = BattleGUIManager::Find()) gui->battleHud->skillPointList->GetEmptySkillPointSlot(0);
#pragma once
#include "battlefield/flow/battle_part.h"
#include "engine/scene/singleton.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"

namespace battlefield {

class BattlePreparationHud;
class BattleStartHud;
class MenuBattleChangeHero;
class WidgetBattleHint;
class WidgetEffectText;

class BattleGUIManager : public engine::SceneSingleton<BattleGUIManager>, public BattlePart {
 public:
  engine::Template FIELD(templateMenuBattleHud), FIELD(templateMenuPreparationHud), FIELD(templateMenuChangeHero);
  engine::Template FIELD(templateStartBattleTextEffect), FIELD(templateBattleHint), FIELD(templateBattleWindEffect);
  // Two layers that fill the screen: the panels and dialogues; above them the start text and the overlays of tutorials.
  PART(engine::Object, rootHud, menuHud);

  // These exist from Created() on.
  engine::Ref<BattlePreparationHud> battlePrepareHud;
  engine::Ref<MenuBattleChangeHero> menuChangeHero;
  engine::Ref<BattleStartHud> battleHud;
  engine::Ref<WidgetBattleHint> battleHint;  // during the preparation of a level that has one

  void OpenChangeHeroMenu();
  void ShowFirstBlood() const;
  void ShowHeroKill() const;
  void PlayBattleWindEffect() const;

  void Created() override;
  void Destroyed() override;

  void OnInitBattle() override;
  void OnBattlePreparationStart() override;
  void OnBattlePreparationStartEndCamera() override;
  void OnBattlePreparationEnd() override;
  void OnStartPlayCutScene() override { HidePanels(); }
  void OnStartBattle() override;
  void OnPlayerCastSkill(battle::Unit& hero) override;
  void OnEndBattle(battle::EBattleOutcome outcome) override;
  void OnFinishBattle() override { HidePanels(); }
  void OnDeinitBattle() override;

 private:
  void HidePanels() const;
  void RemoveHint();

  engine::Ref<WidgetEffectText> mStartBattleText;
  bool mPreparationEnded = false;  // once the player has pressed Start, no hint appears any more
};

}  // namespace battlefield
