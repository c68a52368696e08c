#include "battlefield/results/view_battle_pause.h"

#include "battlefield/flow/battle_manager.h"
#include "data/tables/MapLevel.h"
#include "state/game_data.h"
#include "ui/sound/bgm_manager.h"

namespace battlefield {

VIEW(battlefield::ViewBattlePause, ui::View, "View/Battle/ViewBattlePause")

WayOut WayOutOf(battle::ELevelType type, int newestLevel) {
  if (type == battle::ELevelType::GuildArena) return WayOut::Surrender;
  const bool guided = type == battle::ELevelType::Story && newestLevel > 0 && newestLevel <= data::ERId::LEVEL_102;
  return guided || type == battle::ELevelType::Arena ? WayOut::None : WayOut::Quit;
}

// Pauses the battle at once. A frame later it could be decided already.
void ViewBattlePause::OnCreate() {
  if (BattleManager* manager = BattleManager::Find()) manager->PauseGame();
  ui::BGMManager::Instance().Pause();
}

void ViewBattlePause::OnStart() {
  const auto newest = state::GameData::IsLoaded() ? state::GameData::GetNewestLevel(false) : nullptr;
  const BattleManager* manager = BattleManager::Find();
  const bool isReplay = manager && manager->replay;  // whoever quit it would read that he has lost
  const WayOut way = isReplay ? WayOut::None : WayOutOf(battle::startByHomeData.LevelType(), newest ? newest->Id : 0);
  btnQuit->Show(way == WayOut::Quit);
  btnSurrender->Show(way == WayOut::Surrender);
  btnQuit->click.Set(this, &ViewBattlePause::OnClickQuitButton);
  btnSurrender->click.Set(this, &ViewBattlePause::OnClickQuitButton);
}

void ViewBattlePause::OnClose() {
  if (BattleManager* manager = BattleManager::Find()) manager->UnPauseGame();
  ui::BGMManager::Instance().UnPause();
}

void ViewBattlePause::OnClickQuitButton() {
  Close();
  if (BattleManager* manager = BattleManager::Find()) manager->DebugEndBattle(false, true);
}

}  // namespace battlefield
