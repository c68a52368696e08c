#include "tools/harness/new_battle_manager.h"

#include <chrono>

#include "battle/core/battle_data.h"
#include "battle/driver/battle.h"
#include "battle/rules/battle_config.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/battle_run.h"
#include "battle/setup/files/json_reader.h"
#include "battle/setup/files/map_file.h"
#include "battlefield/effects/effects_manager.h"
#include "battlefield/paths/start_path.h"
#include "battlefield/projectiles/vis_projectile_pool.h"
#include "battlefield/stage.h"
#include "battlefield/texts/battle_text_manager.h"
#include "core/time_clock.h"
#include "data/csv_manager.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "ui/sound/sfx_manager.h"

namespace tools {
namespace {

using battlefield::BattlePart;

template <class F>
double MillisecondsOf(F work) {
  const auto begun = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begun).count();
}

void LogInitTime(const char* module, double milliseconds) { engine::Log::Info("{} Init: {}ms", module, milliseconds); }

// Does nothing in a scene without that part.
template <class Part, void (BattlePart::*Hook)() = &BattlePart::OnInitMap>
void InitPart() {
  if (BattlePart* part = Part::Find()) (part->*Hook)();
}

}  // namespace

COMPONENT(tools::NewBattleManager, engine::Component)

NewBattleManager::NewBattleManager() = default;
NewBattleManager::~NewBattleManager() = default;

void NewBattleManager::Started() {
  using namespace battlefield;
  using engine::Time;
  LogInitTime("CsvManager", MillisecondsOf(data::CsvManager::Init));
  LogInitTime("SFXManager", MillisecondsOf([] { ui::SFXManager::Instance().Init(); }));
  if (!core::TimeClock::IsSync())
    core::TimeClock::SyncTime((Time::DeviceTicks() - Time::UnixEpochTicks) / Time::TicksPerSecond, 0);
  const double mapTime = MillisecondsOf([this] { InitBattleMap(); });  // the pools ask what is on the map
  LogInitTime("VisUnitPool", MillisecondsOf(InitPart<Stage>));
  LogInitTime("VisProjectilePool", MillisecondsOf(InitPart<VisProjectilePool>));
  LogInitTime("BattleTextPool", MillisecondsOf(InitPart<BattleTextManager>));
  LogInitTime("EffectPool", MillisecondsOf(InitPart<EffectsManager>));
  LogInitTime("BattleGizmoConfig", MillisecondsOf(battle::BattleGizmoConfig::Init));
  LogInitTime("Tweens", 0);  // they need no set-up
  LogInitTime("MovePathManager", MillisecondsOf(InitPart<GroupBattleStartMovingPathManager>));
  LogInitTime("InitBattleMap", mapTime);
  LogInitTime("EffectsManager", MillisecondsOf([] { EffectsManager::Instance().Reset(); }));
  StartFight();
}

void NewBattleManager::InitBattleMap() {
  using namespace battle;
  mBattle = std::make_unique<Battle>(BattleMapJsonData::Read(BattleFile::Load(BattleMapFile)),
                                     BattleMapPlayerJsonData::Read(BattleFile::Load(PlayerDataFile)));
}

// Every run is the same fight.
void NewBattleManager::StartFight() {
  constexpr int Seed = 1;
  battle::BattleData::Init();
  InitPart<battlefield::Stage, &BattlePart::OnInitBattle>();
  battle::BattlePreparation::LoadBattleWaveTroops();
  battle::BattleRun::StartBattle(Seed);
  battle::BattleData::StartBattle();
  mBattle->StartBattle();
}

void NewBattleManager::FixedUpdate() {
  if (!mBattle) return;
  mBattle->Update();
  battlefield::Stage::Instance().OnStepped(mBattle->speedX);
}

}  // namespace tools
