/*
 * Gives the battle tutorials their common helpers: ending the overlay with the script, finding a
 * living hero, switching the field's input, and telling which touch the current step waits for.
 */
#include "tutorial/battle/guided_battle.h"

#include "battle/core/battle_object_manager.h"
#include "battle/units/hero.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/prepare/battle_preparation_hud.h"

namespace tutorial {

void GuidedBattle::Deinit() {
  if (mGuide) mGuide->End();
}

std::vector<engine::Vec2> TouchWantedOnField() {
  // Find() is used because this may be asked when no battle is there.
  const auto* manager = battlefield::BattleManager::Find();
  if (!manager || !manager->tutorial) return {};
  if (engine::InputLock::Locked() || !ui::PlayerInputHandler::Instance().isActive) return {};
  // The cast gives null both when no step runs and when the step is not a guided one, and either
  // way the result is empty.
  const auto* action = dynamic_cast<const GuidedAction*>(manager->tutorial->CurrentAction());
  return action ? action->WantedOnField() : std::vector<engine::Vec2>();
}

battle::Hero* LivingPlayerHero(int rid) {
  for (battle::Hero* hero : battle::BattleObjectManager::FindHero(battle::Side::Player))
    if (hero->RID == rid && !hero->IsDead()) return hero;
  return nullptr;
}

battlefield::BattlePreparationHud& PreparationHud() {
  // The HUD is dereferenced unchecked, so call this only while it exists.
  return *battlefield::BattleGUIManager::Instance().battlePrepareHud;
}

void SetFieldInput(ui::EInputOperatorHandlerKind kind) { ui::PlayerInputHandler::Instance().ChangeHandler(kind); }

}  // namespace tutorial
