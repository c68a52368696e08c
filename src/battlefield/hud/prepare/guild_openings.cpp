/*
 * Opens a screen unasked, shortly after the preparation of a guild arena or guild tower battle
 * begins. Each component checks the level type and runs OpenAfter as its own routine, which
 * OnDeinitBattle stops.
 */
#include "battlefield/hud/prepare/guild_openings.h"

#include "battle/map/battle_map.h"
#include "battle/setup/battle_troop.h"
#include "battle/setup/start_by_home_data.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "engine/widgets/input_lock.h"
#include "features/guild/arena/view_report.h"
#include "state/game_data.h"
#include "ui/view_manager.h"

COMPONENT(battlefield::GuildMatchReport, engine::Component)
COMPONENT(battlefield::GuildTowerInvitation, engine::Component)

namespace battlefield {

using battle::ELevelType;

// Input stays locked for a little longer than the wait, so that no tap meets what is just opening.
static engine::Routine<> OpenAfter(float seconds, float lockedAfter, void (*open)()) {
  // Lives in the coroutine across both waits, so input is locked for 1.1 seconds in the arena and
  // 1.4 in the tower.
  const engine::InputLock lock;
  co_await engine::Seconds(seconds);
  open();
  co_await engine::Seconds(lockedAfter);
}

void GuildMatchReport::OnBattlePreparationStart() {
  if (battle::startByHomeData.LevelType() != ELevelType::GuildArena) return;
  Run(OpenAfter(1, 0.1f, [] {
    // The match is examined after the wait. If no report is due, input has been locked all the
    // same.
    const state::GuildArenaData& match = state::GameData::GetGuildArenaData();
    if (match.ContainsAnySkipBattle() && match.DoesNotStartFirstBattle())
      ui::ViewManager::Show<features::ViewGuildArenaReport>().SetInfo(match);
  }));
}

void GuildTowerInvitation::OnBattlePreparationStart() {
  if (battle::startByHomeData.LevelType() != ELevelType::GuildTower) return;
  if (!battle::BattleRun::Map().GetFightingHeroes().empty()) return;
  Run(OpenAfter(1.2f, 0.2f, [] { BattleGUIManager::Instance().OpenChangeHeroMenu(); }));
}

}  // namespace battlefield
