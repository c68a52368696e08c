#include "features/battle/enter_battle.h"

#include "app/landing/landing.h"
#include "app/loading/scene_loading.h"
#include "data/tables/MapLevel.h"

namespace features {

void EnterBattle(const battle::StartByHomeData& start) {
  const std::string scene = data::MapLevelCsvData::BattleScene(start.LevelId);
  battle::startByHomeData = start;
  app::GameLoadingManager::LoadBattleAtHome(scene);
}

// The next player on this device must not return to the battles of the last one.
[[maybe_unused]] static const bool forgottenAtLanding = [] {
  app::Landing::started.Add([] {
    battle::startByHomeData = {};
    endBattleData = {};
    trackedEquipment = {};
  });
  return true;
}();

}  // namespace features
