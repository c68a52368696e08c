/*
 * Runs one small decision cycle for each team. After a short pause ChooseCaster draws a unit by
 * weight, UpdateHeroCasting then watches that unit in every step, and DecideCast marks the cast as
 * pending once the team has the skill points and the moment suits. ThinkAnew ends the cycle after
 * a cast or when the caster is given up, and starts the pause again. The cast count outlives the
 * cycles, since it tells whether the team has cast before.
 */
#include "battle/skills/skill_ai.h"

#include <algorithm>

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/rules/battle_config.h"
#include "battle/run/battle_run.h"
#include "battle/setup/battle_param.h"
#include "battle/state_walk.h"
#include "battle/units/hero.h"
#include "core/random.h"
#include "core/time_clock.h"
#include "data/tables/Skill.h"

namespace battle {

// All in seconds.
constexpr FInt ThinkingTime = 0.3_fi;
constexpr FInt PatienceWithCaster = 999;    // a choice stands until the caster casts or is given up
constexpr FInt LongestCoolDownToAwait = 2;  // a caster that needs longer is given up
constexpr FInt FirstFriendlyCastDelay = 2;  // so that the first buff is not spent before the armies meet

void SkillAITeam::Init(const CastWeights& heroOrder, const CastWeights* unitOrder, ETeamSide side) {
  // Must come before the other assignments, because it resets every field, the side included.
  Clear();
  Side = side;
  WaitThinkingTimer = ThinkingTime;
  const auto add = [this](int unitId, int weight) {
    // The first entry wins. Heroes are added before units, so a hero who is also in the unit order
    // keeps his weight from the hero order.
    if (std::ranges::count(SkillCastWeight, unitId, &std::pair<int, int>::first) == 0)
      SkillCastWeight.emplace_back(unitId, weight);
  };
  for (const auto& [dataId, weight] : heroOrder) {
    for (const Hero* const hero : BattleObjectManager::FindHero(side))
      if (hero->HeroParam().DId == dataId) add(hero->Id, weight);
  }
  if (!unitOrder) return;
  for (const auto& [unitId, weight] : *unitOrder) {
    if (BattleObjectManager::FindUnit(unitId)) add(unitId, weight);
  }
}

void SkillAITeam::GameUpdate() {
  WaitThinkingTimer -= core::TimeClock::DeltaTime;
  if (WaitThinkingTimer <= 0) {
    CastSkillHero = ChooseCaster();
    WaitThinkingTimer = PatienceWithCaster;
  }
  if (CastSkillHero) UpdateHeroCasting();
}

Unit* SkillAITeam::ChooseCaster() const {
  // Both loops below use this same test, so that the sum matches the weights that the roll is
  // measured against. The share of a unit that is gone falls to the others.
  const auto counts = [](int unitId, int weight) { return weight >= 1 && BattleObjectManager::ExistUnit(unitId); };
  int sum = 0;
  for (const auto& [unitId, weight] : SkillCastWeight) {
    if (counts(unitId, weight)) sum += weight;
  }
  int roll = core::SyncRandom::Sync.Range(0, sum);
  for (const auto& [unitId, weight] : SkillCastWeight) {
    if (!counts(unitId, weight)) continue;
    // With weights 3, 1 and 2, a roll of 0 to 2 picks the first unit, 3 the second, and 4 or 5 the
    // third.
    if (roll < weight) return BattleObjectManager::FindUnit(unitId);
    roll -= weight;
  }
  return nullptr;
}

void SkillAITeam::UpdateHeroCasting() {
  // The player may have cast the skill himself since the decision.
  const bool isCast = PendingCastSkill && CastSkillHero->SkillCoolDownTimer > LongestCoolDownToAwait;
  // Comes first, so that a dead caster is dropped before anything else is asked of him.
  if (CastSkillHero->IsDead() || isCast) return ThinkAnew();
  if (!PendingCastSkill && BattleData::GetTeamData(Side).SkillPoint >= CastSkillHero->SkillPointCost) DecideCast();
  // Also covers a DecideCast that gave up: the caster is null by then and must not be used below.
  if (!PendingCastSkill) return;

  PendingCastSkillTimer -= core::TimeClock::DeltaTime;
  // The cast stays pending while the caster is unable to act, and is tried again in the next step.
  if (PendingCastSkillTimer > 0 || !CastSkillHero->CanCastSkill()) return;
  ++CastCount;
  BattleRun::CastSkill(*CastSkillHero);
  ThinkAnew();
}

// A skill against the enemy is of use only while its caster swings at one.
void SkillAITeam::DecideCast() {
  // A cooldown of 2 seconds or less is waited out by the pending cast; a longer one, or a caster
  // without a skill, leads to a new choice.
  if (CastSkillHero->SkillCoolDownTimer > LongestCoolDownToAwait || CastSkillHero->SkillType == 0) return ThinkAnew();
  const std::string& targetTeam = data::SkillCsvData::TargetTeam(CastSkillHero->SkillType);
  if (targetTeam == "Friendly") {
    // Any earlier cast of this team, also one against the enemy, lifts the delay.
    if (CastCount == 0) PendingCastSkillTimer = FirstFriendlyCastDelay;
    PendingCastSkill = true;
  } else if (targetTeam == "Enemy") {
    if (!CastSkillHero->IsInStartAttackAction()) return ThinkAnew();
    PendingCastSkill = true;
  }
}

void SkillAITeam::ThinkAnew() {
  WaitThinkingTimer = ThinkingTime;
  CastSkillHero = nullptr;
  PendingCastSkill = false;
  // Cleared so that a wait left over from this caster does not hold up the next one.
  PendingCastSkillTimer = 0;
}

void SkillAITeam::Walk(StateWalk& walk) const {
  walk.Begin("skill ai", static_cast<int>(Side));
  walk("thinking", WaitThinkingTimer);
  walk("caster", CastSkillHero ? CastSkillHero->Id : -1);
  walk("pending", PendingCastSkill);
  walk("casts", CastCount);
}

void SkillAI::Init(const CastWeights* team1HeroOrder, const CastWeights* team1UnitOrder,
                   const CastWeights* team2HeroOrder, const CastWeights* team2UnitOrder) {
  if (team1HeroOrder) Team1AI.Init(*team1HeroOrder, team1UnitOrder, ETeamSide::Team1);
  if (team2HeroOrder) Team2AI.Init(*team2HeroOrder, team2UnitOrder, ETeamSide::Team2);
}

void SkillAI::GameUpdate() {
  // The switch below silences the computer only as long as the computer plays Team2.
  static_assert(Side::Ai == ETeamSide::Team2);
  if (BattleData::BattleState != EBattleState::Battle) return;
  if (!BattleConfig::DisableSkillAI) Team2AI.GameUpdate();
  if (BattleRun::IsAutomaticBattle()) Team1AI.GameUpdate();
}

void SkillAI::Clear() {
  Team1AI.Clear();
  Team2AI.Clear();
}

void SkillAI::Walk(StateWalk& walk) {
  Team1AI.Walk(walk);
  Team2AI.Walk(walk);
}

}  // namespace battle
