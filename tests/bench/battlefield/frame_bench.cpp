// The battle screen with 400 figures in full fight, with effects, bars, texts and interface. Goals: a frame under 4 ms
// outside the rasteriser, its share of the simulation included; at most 60 draw calls; the set-up under 0.5 s.
#include <benchmark/benchmark.h>

#include <chrono>

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_helper.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_helper.h"
#include "battle/run/skill_time.h"
#include "battle/setup/battle_database.h"
#include "battle/setup/replay_data.h"
#include "battle/tactics/army_actions.h"
#include "battle/units/unit_helper.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/flow/battle_scene_initializer.h"
#include "battlefield/stage.h"
#include "data/csv_manager.h"
#include "engine/base/files.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/scene/engine.h"
#include "tests/battle/hit_points.h"
#include "tests/bench/engine/draw/bare_frame.h"
#include "ui/widgets/local.h"

namespace battlefield {
namespace {

using battle::BattleData;
using battle::BattleObjectManager;
using battle::ETeamSide;
using engine::Engine;

double Milliseconds(auto work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

class Screen {
 public:
  Screen() {
    engine::Files::SetDataDir(std::filesystem::temp_directory_path() / "battlefield_bench");
    data::CsvManager::Init();
    ui::ChangeLanguage(data::Language::EN);
    engine::Window::Open({.title = "bench", .headless = true});
    engine::Renderer::Start();
    BareFrame::leaveOut = true;
  }
  ~Screen() {
    BareFrame::leaveOut = false;
    Engine::Reset();
    engine::Renderer::Stop();
    engine::Window::Close();
  }

  static void Frame() { Engine::Step(1 / 30.0f); }

  // Opens the battle, up to the first picture of the preparation.
  static void Open() {
    Engine::Run(engine::Scenes::Load("battle_Field"));
    Frame();
    auto& initializer = *engine::Scenes::FindFirst<BattleSceneInitializer>();
    BattleManager& manager = initializer.MakeManager();
    manager.seed = 7;
    manager.initData = initializer.OfflineInput();
    manager.StartInit();
    Frame();
    Frame();
  }

  // Adds troops to both sides until there are 400 figures, with enough hit points to fight on. Returns when the lines
  // have met.
  static void Fight() {
    for (int i = 0; i < 90; ++i) Frame();
    BattleManager::Instance().StartBattle();
    while (BattleData::BattleState != battle::EBattleState::Battle) Frame();
    for (int i = 0; BattleObjectManager::UnitCount(ETeamSide::All) < 400; ++i) AddTroop(i);
    for (battle::BattleObject* object : BattleObjectManager::Find(ETeamSide::All)) {
      SetMaxHitPoints(*object, object->MaxHitPoint * 20);
      object->InitHealthBar();
    }
    BattleManager::Instance().SetAutomaticBattle(true);
    for (int i = 0; i < 120; ++i) Frame();
  }

 private:
  static void AddTroop(int number) {
    using namespace battle;
    constexpr int Kinds[] = {chara::Swordman, chara::MaceKnight, chara::Archer, chara::HeavyWarrior};
    const ETeamSide side = BothTeams[number % 2];
    const int row = number / 2;
    const FVector2 place{100 + (side == Side::Player ? 1 : -1) * (16 + row / 4 * 14), 24 + row % 4 * 16};
    const BattleTroopParam troop =
        BattleDatabase::GetTroopParamByCsvCharacterInfo(Kinds[row % 4], 20, EFormationType::Square);
    UnitGroup& group =
        *BattleGroupHelper::CreateGroup(place, MapHelper::TeamMoveDirection(side), troop, side)->AsUnitGroup();
    group.ChangeAction(CreateDefaultBattleGroupAction(group, BattleGroupData::Of(group)));
  }
};

// Ten seconds of the full fight. The reference is the simulation alone, over the ten seconds that follow.
void FullFight(benchmark::State& state) {
  const Screen screen;
  Screen::Open();
  Screen::Fight();
  state.counters["figures"] = Stage::Instance().ViewCount();
  double longest = 0;
  int calls = 0;
  for (auto _ : state) {
    longest = std::max(longest, Milliseconds(Screen::Frame));
    calls = std::max(calls, engine::Renderer::drawCalls);
  }
  state.counters["longest_ms"] = longest;
  state.counters["most_calls"] = calls;
  state.counters["triangles"] = engine::Renderer::triangles;
  battle::Presentation::current = nullptr;
  state.counters["simulation_ms"] = Milliseconds([] {
                                      for (int step = 0; step < 250; ++step) battle::BattleRun::Simulate();
                                    }) /
                                    300;
}
BENCHMARK(FullFight)->Unit(benchmark::kMillisecond)->Iterations(300);

// The scene with its ground, the interface, both armies, and the first frames, which paint the sprites.
void SetUp(benchmark::State& state) {
  const Screen screen;
  for (auto _ : state) Screen::Open();
}
BENCHMARK(SetUp)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
}  // namespace battlefield
