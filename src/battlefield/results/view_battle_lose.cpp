#include "battlefield/results/view_battle_lose.h"

#include "app/loading/scene_loading.h"
#include "battlefield/flow/battle_manager.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Sfx.h"
#include "state/game_data.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace battlefield {

using state::GameData;

VIEW(battlefield::ViewBattleLose, ui::View, "View/Battle/ViewBattleLose")

int BattleAgainRefusal(const state::LevelData& level, std::int64_t energy) {
  if (level.Entry >= level.MaxEntry()) return data::ERId::LOC_CHALLENGE_TIMES_MAX;
  const int least = data::MapLevelCsvData::EliteLevel(level.Id) ? 12 : 6;
  return energy < std::max(least, level.EnergyCost()) ? data::ERId::LOC_NO_ENOUGH_ENERGY_2 : 0;
}

void ViewBattleLose::OnStart() {
  ui::SFXManager::Instance().Play(data::ERId::SFX_BATTLE_LOSE);
  buttonReturn->Show(GameData::IsLoaded());
  buttonBattleAgain->Show(!GameData::IsLoaded() || GameData::Level(mLevelId));
  buttonReturn->click.Set([] { BattleManager::Instance().LeaveAfterResult(); });
  buttonBattleAgain->click.Set(this, &ViewBattleLose::OnTapBattleAgain);
}

void ViewBattleLose::OnTapBattleAgain() {
  if (!GameData::IsLoaded()) return BattleManager::Instance().LeaveAfterResult();
  if (const int refusal = BattleAgainRefusal(*GameData::Level(mLevelId), GameData::Player.Energy()))
    return ui::ViewManager::RedMessage(data::Loc::Str(refusal));
  Close();
  app::GameLoadingManager::LoadBattleAtBattle(data::MapLevelCsvData::BattleScene(mLevelId));
}

}  // namespace battlefield
