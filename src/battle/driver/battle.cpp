/*
 * Runs each step in one of two modes: a normal step acts, updates the battle's data and then
 * moves, while a performing step updates only the units that were named and counts their time
 * down. BattleData::Update and OnUpdateEvent come first in both.
 */
#include "battle/driver/battle.h"

#include <algorithm>

#include "battle/core/battle_data.h"
#include "battle/run/battle_run.h"
#include "battle/setup/map_data.h"
#include "battle/skills/skill_ai.h"
#include "battle/units/unit.h"
#include "core/time_clock.h"

namespace battle {

Battle::Battle(const BattleMapJsonData& map, const BattleMapPlayerJsonData& player) {
  BattleRun::Init(map, player);
  SkillAiCastOrder = BattleRun::Data().EnemyHeroCastSkillWeight;
}

Battle::~Battle() { BattleRun::Deinit(); }

void Battle::StartBattle() { SkillAI::Init(&SkillAiCastOrder, nullptr, nullptr, nullptr); }

void Battle::Reset() {
  mPerformingUnits.clear();
  mPerformingDuration = 0;
  BattleRun::Restart();
}

void Battle::Update() {
  for (int i = 0; i < speedX; ++i) {
    BattleData::Update();
    OnUpdateEvent.Raise();
    if (IsPerforming())
      PerformingUpdate();
    else
      NormalUpdate();
  }
}

void Battle::NormalUpdate() {
  BattleRun::Act();
  BattleData::GameUpdate();
  BattleRun::Move();
  OnNormalUpdateEvent.Raise();
}

void Battle::PerformingUpdate() {
  // The index and the fresh size keep this loop valid when an update calls StartPerforming and the
  // vector grows.
  for (std::size_t i = 0; i < mPerformingUnits.size(); ++i) {
    mPerformingUnits[i]->GameUpdate();
    mPerformingUnits[i]->LaterGameUpdate();
  }
  OnPerformingUpdateEvent.Raise();
  mPerformingDuration -= core::TimeClock::DeltaTime;
  if (IsPerforming()) return;
  // Cleared before the event, so a handler can start the next performance without losing its unit.
  mPerformingUnits.clear();
  OnEndPerformingEvent.Raise();
}

void Battle::StartPerforming(Unit& unit, FInt seconds) {
  if (std::ranges::count(mPerformingUnits, &unit) == 0) mPerformingUnits.push_back(&unit);
  const bool begins = !IsPerforming();
  // With 2 seconds left, a request for 3 gives 3, not 5, and a request for 1 leaves 2.
  mPerformingDuration = std::max(mPerformingDuration, seconds);
  if (begins) OnStartPerformingEvent.Raise();
}

}  // namespace battle
