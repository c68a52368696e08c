/*
 * Judges the battle from the groups left, the frames run and the rules in force, without changing
 * any of them.
 */
#include "battle/run/battle_outcome.h"

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/rules/jamming_rule.h"
#include "core/time_clock.h"

namespace battle {

EBattleOutcome CheckBattleOutcome() {
  using enum EBattleOutcome;
  const bool enemyGone = BattleGroupManager::GetBattleGroupNum(Side::Ai) == 0;
  const bool playerGone = BattleGroupManager::GetBattleGroupNum(Side::Player) == 0;
  // Whole seconds, rounded down: at 30 frames a second, frame 89 still counts as 2.
  const int seconds = BattleData::BattleFrameCount / core::TimeClock::Framerate;

  // A rule found here shuts out those below it even while its own condition is unmet; the ordinary
  // ending then applies.
  if (const auto* survive = JammingRuleManager::Find<WinBattleSurviveJammingRule>()) {
    if (!playerGone && seconds >= survive->FactorSeconds) return Won;
  } else if (const auto* limit = JammingRuleManager::Find<WinBattleTimeJammingRule>()) {
    if (seconds >= limit->FactorSeconds) return LostByRule;
  } else if (const auto* health = JammingRuleManager::Find<WinBattleTroopHealthJammingRule>()) {
    // The share matters only once the enemy is gone: with 50 per cent, a ratio of 0.49 loses and
    // 0.5 wins.
    if (enemyGone && PlayerHitPointRatio() < FInt(health->FactorPercentage) / 100) return LostByRule;
  }
  if (enemyGone) return Won;
  return playerGone ? Lost : None;
}

FInt PlayerHitPointRatio() {
  const int total = BattleData::GetTeamData(Side::Player).TotalBattleObjectHP;
  if (total <= 0) return 0;
  std::int64_t left = 0;
  for (const BattleObject* object : BattleObjectManager::Find(Side::Player)) left += object->CurHitPoint;
  return left > 0 ? FInt(left) / total : FInt(0);
}

}  // namespace battle
