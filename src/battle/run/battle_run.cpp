/*
 * Runs one battle: sets up the map and the managers, starts a fight from a replay record, steps it
 * and decides it. The stage lasts from Init() to Deinit(), while ClearField() renews the fight. A
 * live battle first turns its field into a record, so that it and a replay go through the same
 * Start(). In the fight each step applies the orders due, simulates, looks for an outcome and then
 * records its hash; a replay matches only if that order stays the same.
 */
#include "battle/run/battle_run.h"

#include <algorithm>
#include <optional>

#include "battle/battle_memory.h"
#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/core/battle_place.h"
#include "battle/core/hero_soul.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/map/map_helper.h"
#include "battle/projectiles/projectile_manager.h"
#include "battle/rules/battle_config.h"
#include "battle/rules/jamming_rule.h"
#include "battle/run/battle_operator_manager.h"
#include "battle/run/battle_outcome.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/battle_recording.h"
#include "battle/run/battle_start.h"
#include "battle/run/skill_time.h"
#include "battle/setup/battle_database.h"
#include "battle/setup/battle_init_data.h"
#include "battle/setup/map_data.h"
#include "battle/skills/skill_ai.h"
#include "battle/skills/skill_config.h"
#include "battle/skills/skill_manager.h"
#include "core/time_clock.h"
#include "data/csv_manager.h"
#include "engine/base/log.h"

namespace battle {
namespace {

// What lasts from Init() to Deinit().
struct Stage {
  MapData data;
  BattleMap map;
};
// Its address also serves as the key of the two listeners that SetUp() adds and Deinit() removes.
// It is the same whether the optional is filled or not.
std::optional<Stage> stage;

// What each start begins anew.
struct Fight {
  BattleRecording recording;  // its orders are with the BattleOperatorManager
  EBattleOutcome outcome = EBattleOutcome::None;
  bool isAutomatic = false;
  std::map<std::string, int> stepOfError;  // when each was last seen
};
Fight fight;

bool IsOpen() {
  using enum EBattleState;
  const EBattleState state = BattleData::BattleState;
  return state == Preparation || state == PreBattle || state == Battle;
}

void CountDeath(BattleObject& dead, IDamageSource&) {
  if (dead.IsHero()) {
    const int kills = ++BattleData::GetTeamData(dead.EnemySide).HeroKillsNumber;
    // This is the side opposed to the dead hero, so souls appear only when a hero of the player's
    // enemies falls. Three such kills make four souls.
    if (dead.EnemySide == Side::Player) {
      if (kills == 1) HeroSoulManager::Create(dead.MapPos());  // first blood is worth two
      HeroSoulManager::Create(dead.MapPos());
      BattleRun::OnHeroKill.Raise(kills == 1);
    }
  }
  BattleData::GetTeamData(dead.Side).IncreaseBattleObjectDeadNumber(dead);
}

// Only what is created during the countdown raises its side's total here. An object that appears
// once the fight is on leaves the total as it was.
void CountLatecomer(BattleObject& object) {
  if (BattleData::BattleState == EBattleState::PreBattle)
    BattleData::GetTeamData(object.Side).AddToTotalHitPoints(object);
}

// Runs at set-up and again at each start, as a record can bring another map size. Whoever changes
// stage->data has to call this afterwards, or the map still follows the old values.
void BindMap() {
  stage->map.Init(stage->data);
  MapHelper::Init(stage->map);
  BattleObjectManager::Init();
}

// Any earlier battle goes first. `fillMap` has to write the map's data before BindMap() builds the
// map from it. If a step fails, Deinit() takes back what was done and the caller gets the error.
void SetUp(auto&& fillMap) {
  BattleRun::Deinit();
  try {
    data::CsvManager::Init();
    BattleConfig::Init();
    BoidConfig::Init();
    SkillConfig::Init();
    fillMap(stage.emplace().data);
    BindMap();
    BattleData::Init();
  } catch (...) {
    BattleRun::Deinit();
    throw;
  }
  BattleObjectManager::OnBatlteObjectDeadEvent.Add(&stage, CountDeath);
  BattleObjectManager::OnCreateUnitEvent.Add(&stage, CountLatecomer);
}

// Leaves the managers empty even when a tear-down fails: what they still held would be used after its release.
void ClearField() {
  for (const auto tearDown :
       {BattleObjectManager::Reset, BattleGroupManager::Reset, SkillManager::Reset, ProjectileManager::Reset})
    engine::Guard("battle tear-down", tearDown);
  BattleObjectManager::Clear();
  BattleGroupManager::Clear();
  SkillManager::Clear();
  ProjectileManager::Clear();
  BattlePlaceManager::Clear();
  HeroSoulManager::Clear();
  SkillAI::Clear();
  SkillTime::Clear();
  BattleOperatorManager::Clear();
  BattleData::Deinit();
  // Drops the recording, the outcome and the automatic mode too, so whoever wants Recording() or
  // Outcome() has to ask before the next start or restart.
  fight = {};
}

// Hashes and states are matched by their index alone. StepRecord should therefore not change
// during a fight: turning states on at step 10 would put that state at index 0.
void RecordStep() {
  if (BattleRun::StepRecord == EStepRecord::Nothing) return;
  fight.recording.StepHashes.push_back(HashBattleState());
  if (BattleRun::StepRecord == EStepRecord::HashAndState) fight.recording.StepStates.push_back(DumpBattleState());
}

// Takes the record by value, because it may fill in the terms and then keeps it. The field is
// cleared first, the map size set before BindMap(), and the terms before StartFight(), which
// throws without them. The last call records entry 0, the state before any step.
void Start(ReplayJsonData record) {
  ClearField();
  MapData& map = stage->data;
  map.Width = record.MapWidth;
  map.Height = record.MapHeight;
  map.BossBattle = record.IsBossBattle;
  BindMap();
  if (!record.Terms) record.Terms = BattleTerms::OfChosenBattle(record, map);
  StartFight(record);
  fight.isAutomatic = BattleData::IsArenaBattle;
  fight.recording.Replay = std::move(record);
  RecordStep();
}

void Apply(const BattleOperator& order) {
  if (order.Kind == BattleOperator::EKind::SetAutomaticBattle) fight.isAutomatic = order.Param != 0;
  if (order.Kind != BattleOperator::EKind::CastHeroSkill) return;
  // The order carries only an id, and the unit may have gone between the order and its frame.
  // CastSkill() then checks whether the unit can still cast.
  if (Unit* const hero = BattleObjectManager::FindUnit(order.Param))
    BattleRun::CastSkill(*hero);
  else
    engine::Log::Error("The cast of frame {} names unit {}, which is not there", order.Frame, order.Param);
}

void OnStepError(const std::string& what) {
  const int step = BattleData::TotalFrameCount;
  engine::ReportException(fmt::format("battle step {} (frame {})", step, BattleData::BattleFrameCount));
  // Errors are told apart by their text, and each return renews the step last seen. With a
  // Framerate of 25, an error at steps 100 and 130 is only reported, as 30 steps lie between; once
  // more at step 150, after 20 steps, it ends the battle.
  const auto [last, isNew] = fight.stepOfError.try_emplace(what, step);
  if (isNew || step - std::exchange(last->second, step) > core::TimeClock::Framerate) return;
  // Once a battle is decided, EndBattle() changes nothing and the earlier outcome stands; Finish()
  // still stops the stepping.
  BattleRun::EndBattle(EBattleOutcome::Undecided);
  BattleRun::Finish();
}

}  // namespace

void BattleRun::Init(const BattleInitData& input) {
  SetUp([&](MapData& map) {
    JammingRuleManager::Init(input);  // first: the rules limit the line-up
    map.Init(input);
  });
}

void BattleRun::Init(const BattleMapJsonData& map, const BattleMapPlayerJsonData& player) {
  SetUp([&](MapData& data) { data.Init(map, player); });
}

void BattleRun::Init(int mapWidth, int mapHeight) {
  SetUp([&](MapData& map) {
    map.Width = mapWidth;
    map.Height = mapHeight;
  });
}

void BattleRun::Restart() {
  BattlePreparation::Clear();
  ClearField();
  if (stage) stage->data.battlePrepareGrid.Clear();
  // Comes after ClearField(), since the managers hold objects in this memory until they are
  // cleared.
  BattleMemory::Release();
  speedX = 1;
}

// The listeners go first, so that no death during the tear-down is counted. Restart() and
// MapHelper::Deinit() come before the reset, because the stage holds the map that they still refer
// to.
void BattleRun::Deinit() {
  BattleObjectManager::OnBatlteObjectDeadEvent.Remove(&stage);
  BattleObjectManager::OnCreateUnitEvent.Remove(&stage);
  Restart();
  BattleObjectManager::Deinit();
  MapHelper::Deinit();
  stage.reset();
  JammingRuleManager::Clear();
  BattleDatabase::Clear();
}

bool BattleRun::IsInit() { return stage.has_value(); }
MapData& BattleRun::Data() { return stage.value().data; }
const BattleMap& BattleRun::Map() { return stage.value().map; }

void BattleRun::StartBattle(int seed, const StartPaths& paths) {
  BattlePreparation::End();
  // The record is built from the groups on the field before Start() clears them away.
  Start(RecordOfField(seed, paths, Data()));
}

void BattleRun::StartReplay(const ReplayJsonData& replay) {
  BattlePreparation::End();
  Start(replay);
  // Has to follow Start(), whose ClearField() empties the BattleOperatorManager and would drop
  // these orders.
  BattleOperatorManager::Replay(fight.recording.Replay.OperatorDic);
}

bool BattleRun::IsReplay() { return BattleOperatorManager::IsReplay(); }

void BattleRun::FixedUpdate() {
  const EBattleState state = BattleData::BattleState;
  if (state != EBattleState::Battle && state != EBattleState::StartEndBattle) return Step();
  if (SkillTime::SkipsBeat()) return;
  // A speed of 2 means two whole steps, each with its own orders and hash, so the speed has no
  // influence on what a recording holds. If the first one decides the battle, the second still
  // moves the units on.
  for (int i = 0; i < speedX; ++i) Step();
}

void BattleRun::Step() {
  // Keeps the state from before the step. The step that decides the battle therefore still counts
  // as one of the fight and is recorded below; those after it are not.
  const EBattleState state = BattleData::BattleState;
  if (state == EBattleState::None || state == EBattleState::EndBattle) return;
  try {
    // After the decision the frames are no longer counted, so an order could not be replayed.
    if (state == EBattleState::Battle) {
      // Each order has its own guard, so one that fails holds up neither the next nor the
      // simulation.
      for (const BattleOperator& order : BattleOperatorManager::Take(BattleData::BattleFrameCount))
        engine::Guard("battle order", [&] { Apply(order); });
    }
    Simulate();
    if (state == EBattleState::Preparation) BattlePreparation::Step();
  } catch (const std::exception& error) {
    OnStepError(error.what());
  }

  if (BattleData::BattleState == EBattleState::Battle) {
    // While nothing is decided the outcome is None, which EndBattle() ignores.
    EndBattle(CheckBattleOutcome());
  } else if (BattleData::BattleState == EBattleState::PreBattle && BattleData::PreBattleFrameCount == 0) {
    BattleData::StartBattle();
    OnBattleStart.Raise();
  }
  if (state == EBattleState::PreBattle || state == EBattleState::Battle) RecordStep();
}

void BattleRun::Simulate() {
  BattleData::Update();
  if (SkillTime::IsRunning()) return SkillTime::Step();
  BattleData::GameUpdate();
  Act();
  Move();
}

void BattleRun::Act() {
  BattleObjectManager::GameUpdate();
  // Asked again although Simulate() has checked it: a cast in the update above can have opened the
  // skill time, and the AI then waits.
  if (!SkillTime::IsRunning()) SkillAI::GameUpdate();
  BattleGroupManager::GameUpdate();
  SkillManager::GameUpdate();
  ProjectileManager::GameUpdate();
  BattlePlaceManager::GameUpdate();
  HeroSoulManager::GameUpdate();
}

void BattleRun::Move() {
  BattleObjectManager::LaterGameUpdate();
  BattleGroupManager::LaterGameUpdate();
}

EBattleOutcome BattleRun::FightToEnd(int maxSteps) {
  // Calls Step() directly, so neither `speedX` nor slow motion changes how many steps `maxSteps`
  // allows.
  for (int i = 0; i < maxSteps && IsOpen(); ++i) Step();
  Finish();
  return Outcome();
}

void BattleRun::EndBattle(EBattleOutcome outcome, EBattleEnd how) {
  if (outcome == EBattleOutcome::None || !IsOpen()) return;
  // State and outcome are set before the signal: a listener can already read Outcome(), and a
  // second EndBattle() from there does nothing.
  BattleData::BattleState = EBattleState::StartEndBattle;
  fight.outcome = outcome;
  OnBattleEnd.Raise(outcome, how);
}

void BattleRun::Finish() {
  if (BattleData::BattleState == EBattleState::StartEndBattle) BattleData::BattleState = EBattleState::EndBattle;
}

EBattleOutcome BattleRun::Outcome() { return fight.outcome; }

void BattleRun::OrderCast(const Unit& hero) {
  BattleOperatorManager::AddOnBuffer({BattleOperator::EKind::CastHeroSkill, hero.Id});
}

void BattleRun::SetAutomaticBattle(bool automatic) {
  BattleOperatorManager::AddOnBuffer({BattleOperator::EKind::SetAutomaticBattle, automatic});
}

bool BattleRun::IsAutomaticBattle() { return fight.isAutomatic; }

bool BattleRun::CanCastSkill(const Unit& unit) {
  return !SkillTime::IsRunning() && BattleData::GetTeamData(unit.Side).SkillPoint >= unit.SkillPointCost &&
         unit.CanCastSkill();
}

void BattleRun::CastSkill(Unit& unit) {
  TeamData& team = BattleData::GetTeamData(unit.Side);
  // An order takes effect later than the tap, so everything is checked here again, and before the
  // payment: a refused cast costs nothing. Skill time is no obstacle, since a further cast of the
  // player's side joins it.
  if (unit.IsDead() || unit.SkillType < 1 || unit.SoloAction()) return;
  if (unit.SkillPointCost > team.SkillPoint || unit.SkillCoolDownTimer != 0) return;
  team.RemoveSkillPoint(unit.SkillPointCost);
  unit.StartCastSkill();
  if (unit.Side != Side::Player) return;
  OnPlayerCastSkill.Raise(unit);
  SkillTime::Add(unit);
}

BattleRecording BattleRun::Recording() {
  // Orders and origin are added to a copy, so this can be called in the middle of a fight without
  // touching it.
  BattleRecording recording = fight.recording;
  recording.Replay.OperatorDic = BattleOperatorManager::Recorded();
  recording.MadeWith = OriginOfThisGame();
  return recording;
}

}  // namespace battle
