#include "features/battle/enter_battle.h"

#include "app/landing/landing.h"
#include "app/loading/scene_loading.h"
#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "engine/base/log.h"
#include "engine/base/reach.h"
#include "engine/run/script.h"
#include "proto/battles.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

void EnterBattle(const battle::StartByHomeData& start) {
  if (app::GameLoadingManager::IsLoading())
    return engine::Log::Warning("Level {} is not entered: another scene is being loaded", start.LevelId);
  const std::string scene = data::MapLevelCsvData::BattleScene(start.LevelId);
  battle::startByHomeData = start;
  app::GameLoadingManager::LoadBattleAtHome(scene);
}

void TrackedEquipment::TellFound(std::int64_t count) const {
  if (EquipmentId == 0 || count <= 0) return;
  const std::string what = fmt::format("{} {}", data::Loc::Str(data::ItemCsvData::NameKey(EquipmentId)), count);
  ui::ViewManager::GreenMessage(data::Loc::Str(data::ERId::LOC_CORPS_BREAK_EQUIPMENT_TRACE, what,
                                               state::GameData::ItemCount(EquipmentId), RequireCount));
}

static engine::Routine<> EnterLevelStep(engine::Script::Values values) {
  const int level = std::stoi(values.at(0));
  engine::Reach::NoteShortcut("enter level");
  const auto answer = co_await state::Ask<state::wire::LevelStartBattle>({.levelId = level});
  if (!answer || !answer->isEnergyEnough) throw std::runtime_error("The server does not let the battle begin");
  EnterBattle({.LevelId = level});
}

// A step for scripts that test the battle, not the way there.
[[maybe_unused]] static const bool scriptsEnterLevels = [] {
  engine::Script::Teach("enter level NUMBER", EnterLevelStep);
  return true;
}();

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
