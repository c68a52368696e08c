// The time of a battle step in the thick of a fight, with all rules, on one thread. For comparison: a library that only
// steers and avoids needs about 170 µs for 200 agents and 1,100 µs for 1,000 on a machine like ours.
#include <benchmark/benchmark.h>

#include <numeric>

#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_helper.h"
#include "battle/map/map_helper.h"
#include "battle/run/battle_recording.h"
#include "battle/run/battle_run.h"
#include "battle/run/skill_time.h"
#include "battle/setup/battle_database.h"
#include "battle/units/unit_helper.h"
#include "core/random.h"
#include "data/csv_manager.h"

namespace battle {
namespace {

using Clock = std::chrono::steady_clock;
using Microseconds = std::chrono::duration<double, std::micro>;

constexpr int GroupSize = 20;  // a hero and his soldiers
constexpr int StepsPerMinute = 60 * 25;
constexpr int FieldWidth = 200;

// Sets up two lines of groups that face each other. Each group has 20 units at every size, so the crowd is always
// equally thick. The units are too tough to die, and the computer casts for both sides.
void SetUpLines(int units) {
  data::CsvManager::Init();
  const int kinds[] = {chara::Swordman, chara::Archer, chara::MaceKnight, chara::HeavyWarrior, chara::Crossbowman};
  const int heroes[] = {100, 101, 105, 106, 109};
  const int groupsASide = units / GroupSize / 2;
  BattleRun::Init(FieldWidth, (groupsASide * 20 + 47) / 8 * 8);
  core::SyncRandom::Sync.Reset(1);
  for (int i = 0; i < groupsASide; ++i) {
    for (const ETeamSide side : BothTeams) {
      const int place = i % 5 + (side == Side::Ai ? 2 : 0);
      BattleTroopParam troop = BattleDatabase::GetTroopParamByCsvHeroAndCharadterInfo(
          heroes[place % 5], kinds[place % 5], GroupSize - 1, EFormationType::Square);
      troop.CharacterParam->HitPoint *= 1000;
      troop.HeroParam->HitPoint *= 1000;
      const FVector2 position = {FieldWidth / 2 + (side == Side::Ai ? -20 : 20), 30 + i * 20};
      BattleGroupHelper::CreateGroup(position, MapHelper::TeamMoveDirection(side), troop, side);
    }
  }
  BattleRun::StartBattle(1);
  BattleRun::SetAutomaticBattle(true);
}

double ShareThatIsHurt() {
  const auto& units = BattleObjectManager::FindUnit(ETeamSide::All);
  return double(std::ranges::count_if(units, [](const Unit* unit) { return !unit->IsFullHp(); })) / units.size();
}

// Each iteration fights the same minute again. The time of a step is the least of all iterations, which leaves out what
// other programs did to it.
void Step(benchmark::State& state) {
  std::vector<double> steps(StepsPerMinute, INFINITY), hashes = steps;
  BattleRun::StepRecord = EStepRecord::Nothing;
  for (auto _ : state) {
    SetUpLines(int(state.range(0)));
    for (int i = 0; i < 300; ++i) BattleRun::Step();  // the countdown, and the march until the lines meet
    Microseconds whole{0};
    for (int i = 0; i < StepsPerMinute; ++i) {
      while (SkillTime::IsRunning()) BattleRun::Step();  // the field stands still in these, so they do not count
      const auto start = Clock::now();
      BattleRun::Step();
      const auto stepped = Clock::now();
      benchmark::DoNotOptimize(HashBattleState());
      hashes[i] = std::min(hashes[i], Microseconds(Clock::now() - stepped).count());
      steps[i] = std::min(steps[i], Microseconds(stepped - start).count());
      whole += stepped - start;
    }
    state.SetIterationTime(whole.count() / 1e6 / StepsPerMinute);
    if (BattleRun::Outcome() != EBattleOutcome::None) throw std::runtime_error("the fight has ended early");
    state.counters["hurt"] = ShareThatIsHurt();
    BattleRun::Deinit();
  }
  const double mean = std::reduce(steps.begin(), steps.end()) / StepsPerMinute;
  state.counters["mean_us"] = mean;
  state.counters["ns_a_troop"] = 1000 * mean / double(state.range(0));
  state.counters["worst_by_mean"] = std::ranges::max(steps) / mean;
  state.counters["hash_share"] = std::reduce(hashes.begin(), hashes.end()) / StepsPerMinute / mean;
}
BENCHMARK(Step)->Arg(200)->Arg(1000)->UseManualTime()->Iterations(10)->Unit(benchmark::kMicrosecond);

// A minute with 200 troops, from setting up to tearing down, with each step's hash compared.
void Replay(benchmark::State& state) {
  BattleRun::StepRecord = EStepRecord::Hash;
  SetUpLines(200);
  for (int i = 0; i < StepsPerMinute; ++i) BattleRun::Step();
  const BattleRecording recording = BattleRun::Recording();
  BattleRun::Deinit();
  for (auto _ : state) {
    BattleRun::Init(recording.Replay.MapWidth, recording.Replay.MapHeight);
    if (CheckReplay(recording)) throw std::runtime_error("the replay differs");
    BattleRun::Deinit();
  }
}
BENCHMARK(Replay)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace battle
