/*
 * Builds the panels of a battle and switches between them as its stages call in. Nearly every
 * stage begins with HidePanels() and then shows what it needs, so no panel is left over from the
 * stage before. mPreparationEnded guards the time after the preparation, when neither the hint nor
 * the menu for changing heroes may open.
 */
#include "battlefield/hud/battle_gui_manager.h"

#include "battle/core/battle_data.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "battlefield/hud/heroes/menu_battle_change_hero.h"
#include "battlefield/hud/prepare/battle_hint.h"
#include "battlefield/hud/prepare/battle_preparation_hud.h"

COMPONENT(battlefield::BattleGUIManager, engine::Component)

namespace battlefield {

using battle::BattleRun;

void BattleGUIManager::Created() {
  battleHud = &templateMenuBattleHud.Make<BattleStartHud>(rootHud.Get());
  battlePrepareHud = &templateMenuPreparationHud.Make<BattlePreparationHud>(rootHud.Get());
  menuChangeHero = &templateMenuChangeHero.Make<MenuBattleChangeHero>(rootHud.Get());
  mStartBattleText = &templateStartBattleTextEffect.Make<WidgetEffectText>(menuHud.Get());
  // HidePanels() uses all four objects made above, so it must follow them.
  HidePanels();

  battlePrepareHud->btnChangeHero->click.Set(this, &BattleGUIManager::OpenChangeHeroMenu);
  // The menu covers the buttons, and its backdrop takes their taps.
  menuChangeHero->openChanged.Add(this, [this](bool open) {
    battlePrepareHud->FadeControls(!open);
    if (battleHint) battleHint->Show(!open);
  });
  BattleRun::OnHeroKill.Listen(this, [this](bool first) { first ? ShowFirstBlood() : ShowHeroKill(); });
}

// The event is not a member of this object and would otherwise keep a listener that is gone.
void BattleGUIManager::Destroyed() { BattleRun::OnHeroKill.Remove(this); }

void BattleGUIManager::OnInitBattle() {
  mPreparationEnded = false;
  HidePanels();
  battlePrepareHud->Init();
}

void BattleGUIManager::OnBattlePreparationStart() {
  mPreparationEnded = false;
  HidePanels();
  battlePrepareHud->Show(true);
  battlePrepareHud->OnBattlePreparationStart();
  battlePrepareHud->DisplayWeakness();
}

void BattleGUIManager::OnBattlePreparationStartEndCamera() {
  // The camera may arrive after the preparation has ended, and the hint would then appear over the
  // fight.
  if (mPreparationEnded || battle::BattleData::BattleState != battle::EBattleState::Preparation) return;
  RemoveHint();
  if (const int hintId = BattleManager::Instance().initData.BattleHintId; hintId > 0) {
    battleHint = &templateBattleHint.Make<WidgetBattleHint>(menuHud.Get());
    battleHint->Init(hintId);
    // While the menu is open the hint starts hidden; openChanged shows it once the menu closes.
    battleHint->Show(!menuChangeHero->IsOpen());
  }
}

void BattleGUIManager::OnBattlePreparationEnd() {
  mPreparationEnded = true;
  RemoveHint();
  menuChangeHero->Close();
  // This comes last because closing the menu can report through openChanged, which calls
  // FadeControls(true).
  battlePrepareHud->FadeControls(false);
}

void BattleGUIManager::OnStartBattle() {
  // This hides the start text too, so Play() has to come after it.
  HidePanels();
  battleHud->Show(true);
  battleHud->Init();
  mStartBattleText->Play();
  PlayBattleWindEffect();
}

void BattleGUIManager::OnPlayerCastSkill(battle::Unit& hero) { battleHud->PlayHeroSillCutin(hero); }

// Quitting after the decision would report the battle twice.
void BattleGUIManager::OnEndBattle(battle::EBattleOutcome) { battleHud->ButtonPause->SetEnabled(false); }

void BattleGUIManager::OnDeinitBattle() {
  RemoveHint();
  battlePrepareHud->Deinit();
  battleHud->Deinit();
  HidePanels();
}

void BattleGUIManager::OpenChangeHeroMenu() {
  if (!mPreparationEnded) menuChangeHero->Open();
}

void BattleGUIManager::ShowFirstBlood() const { battleHud->firstBloodText->Play(); }
void BattleGUIManager::ShowHeroKill() const { battleHud->heroKillText->Play(); }
void BattleGUIManager::PlayBattleWindEffect() const { templateBattleWindEffect.Make(rootHud.Get()); }

void BattleGUIManager::HidePanels() const {
  battlePrepareHud->Show(false);
  menuChangeHero->Deinit();
  battleHud->Show(false);
  mStartBattleText->Hide();
}

void BattleGUIManager::RemoveHint() {
  // The hint is made anew for each preparation, so it is destroyed here and not just hidden.
  if (battleHint) battleHint->GetObject().DestroyNow();
}

}  // namespace battlefield
