/*
 * Sets up a battle module by module, logs the time each takes, and then advances it from
 * FixedUpdate(). Started() goes from the clock and the tables through the map and its views to the
 * fight, which needs the battle that InitBattleMap() has made. This object owns that battle.
 */
#include "tools/harness/new_battle_manager.h"

#include <chrono>
#include <functional>

#include "battle/core/battle_data.h"
#include "battle/driver/battle.h"
#include "battle/rules/battle_gizmo_config.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/battle_run.h"
#include "battle/setup/files/json_reader.h"
#include "battle/setup/files/map_file.h"
#include "battlefield/effects/effects_manager.h"
#include "battlefield/stage.h"
#include "core/time_clock.h"
#include "data/csv_manager.h"
#include "engine/base/log.h"
#include "ui/sound/sfx_manager.h"

namespace tools {
namespace {

// Measures only what is done before setUp returns. If it throws, nothing is logged for that
// module.
void Timed(const char* module, const std::function<void()>& setUp) {
  const auto begun = std::chrono::steady_clock::now();
  setUp();
  const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - begun;
  engine::Log::Info("{} Init: {}ms", module, taken.count());
}

}  // namespace

COMPONENT(tools::NewBattleManager, engine::Component)

NewBattleManager::NewBattleManager() = default;
// Defined here because the header only declares Battle, and the unique_ptr needs the whole type to
// delete it.
NewBattleManager::~NewBattleManager() = default;

// Projectiles, texts, tweens and paths are made when they are needed, so they have no set-up to time.
void NewBattleManager::Started() {
  // Without a synchronised clock, the device's own time is taken as the server's.
  if (!core::TimeClock::IsSync()) core::TimeClock::SyncTime(core::TimeUtility::ToServerTime(core::TimeClock::Now()), 0);
  if (!data::CsvManager::isInit) Timed("CsvManager", data::CsvManager::Init);  // the local server loads them too
  Timed("SFXManager", [] { ui::SFXManager::Instance().Init(); });
  Timed("BattleGizmoConfig", battle::BattleGizmoConfig::Init);
  Timed("InitBattleMap", [this] { InitBattleMap(); });
  Timed("VisBattleMap", [] { battlefield::Stage::Instance().OnInitMap(); });
  Timed("EffectsManager", [] { battlefield::EffectsManager::Instance().OnInitMap(); });
  Timed("Troops", [this] { StartFight(); });
}

void NewBattleManager::InitBattleMap() {
  using namespace battle;
  mBattle = std::make_unique<Battle>(BattleMapJsonData::Read(BattleFile::Load(BattleMapFile)),
                                     BattleMapPlayerJsonData::Read(BattleFile::Load(PlayerDataFile)));
}

// Every run is the same fight.
void NewBattleManager::StartFight() {
  // A constant, so the battle is started with the same seed each time.
  constexpr int Seed = 1;
  battle::BattleData::Init();
  battlefield::Stage::Instance().OnInitBattle();
  battle::BattlePreparation::LoadBattleWaveTroops();
  battle::BattleRun::StartBattle(Seed);
  battle::BattleData::StartBattle();
  // Uses mBattle unchecked, so InitBattleMap() must have run.
  mBattle->StartBattle();
}

void NewBattleManager::FixedUpdate() {
  // There is no battle until InitBattleMap() has succeeded.
  if (!mBattle) return;
  mBattle->Update();
  // Comes after the step, so the views are told of a state that is already complete.
  battlefield::Stage::Instance().OnStepped(mBattle->speedX);
}

}  // namespace tools
