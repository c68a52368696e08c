/*
 * Carries out what the delayed actions do once their wait is over; each calls Finish() itself, at
 * once or when its dialogue reports back.
 */
#include "battlefield/tutorial/simple_actions.h"

#include "battlefield/flow/battle_manager.h"
#include "battlefield/tutorial/battle_tutorial_helper.h"
#include "data/tables/Tutorial.h"
#include "ui/ports/guide_port.h"

namespace battlefield {

void BattleActionDialog::OnDue() {
  ui::GuidePort::instance->PlayDialog({.id = mDialogId, .tellServer = false}, {this, [this] { Finish(); }});
}

void BattleActionDialog::Exit() { ui::GuidePort::instance->StopDialog(); }

void BattleActionChangeLevel::OnDue() {
  // Comes first, so this action's members are left alone once the teardown starts; the new input
  // is set between teardown and start.
  Finish();
  BattleManager& manager = BattleManager::Instance();
  manager.StartDeinit();
  manager.initData = BattleTutorialHelper::CreateBattleInitData(data::ERId::TUTORIAL_PROLOGUE_BOSS_BATTLE_DIALOG);
  manager.StartInit();
}

}  // namespace battlefield
