// How hard a BattleGroup hits each other group, and how hard it is hit.
#include <algorithm>

#include "battle/core/battle_data.h"
#include "battle/core/battle_helper.h"
#include "battle/groups/battle_group.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/rules/jamming_rule.h"
#include "battle/setup/battle_troop.h"
#include "battle/skills/passive_skill.h"

namespace battle {
namespace {

// Scales the factor by each rule of the side that applies.
template <class Rule>
void ScaleByRules(FInt& factor, ETeamSide side, auto applies) {
  for (const Rule* rule : JammingRuleManager::FindAll<Rule>(side))
    if (applies(*rule)) factor = factor * rule->FactorPercentage / 100;
}

}  // namespace

BattleGroup::DamageFactors& BattleGroup::FactorsAgainst(const BattleGroup& enemy) {
  const auto found = std::ranges::find(mDamageFactors, &enemy, &DamageFactors::enemy);
  return found != mDamageFactors.end() ? *found : mDamageFactors.emplace_back(DamageFactors{&enemy});
}

FInt BattleGroup::GroupDamageAttackFactor(const BattleGroup* target) {
  if (!target) return 1;
  const DamageFactors& factors = FactorsAgainst(*target);
  if (!factors.attack) InitDamageAttackFactor(*target);
  return *factors.attack;
}

FInt BattleGroup::GroupDamageMadeFactor(const BattleGroup* source) {
  if (!source) return 1;
  const DamageFactors& factors = FactorsAgainst(*source);
  if (!factors.made) InitDamageMadeFactor(*source);
  return *factors.made;
}

void BattleGroup::InitDamageAttackFactor() {
  for (const BattleGroup* enemy : BattleGroupManager::Find(EnemySide)) InitDamageAttackFactor(*enemy);
}

void BattleGroup::InitDamageMadeFactor() {
  for (const BattleGroup* enemy : BattleGroupManager::Find(EnemySide)) InitDamageMadeFactor(*enemy);
}

void BattleGroup::InitDamageAttackFactor(const BattleGroup& enemy) {
  FactorsAgainst(enemy).attack = BattleData::GetTroopRestrictionFactor(Side, ArmyType, enemy.ArmyType);
}

void BattleGroup::InitDamageMadeFactor(const BattleGroup& enemy) {
  const int characterType = Data().CharacterType;
  FInt factor = 1;
  for (int skill : enemy.Data().PassiveSkills)
    factor *= 1 + BattlePassiveSkill::GetDamageMadeFactor(skill, characterType, BattleData::IsArenaBattle);

  ScaleByRules<ArmyTypeMadeDamageJammingRule>(factor, Side,
                                              [&](auto& rule) { return SharesBit(rule.AllowedArmyType, ArmyType); });
  ScaleByRules<UnitTypeMadeDamageJammingRule>(factor, Side,
                                              [&](auto& rule) { return rule.AllowedCharacter == characterType; });
  if (enemy.IsTowerGroup())
    ScaleByRules<TowerAttackUnitJammingRule>(factor, EnemySide,
                                             [&](auto& rule) { return SharesBit(rule.ApplyArmyType, ArmyType); });
  if (IsTowerGroup())
    ScaleByRules<UnitAttackTowerJammingRule>(factor, EnemySide,
                                             [&](auto& rule) { return SharesBit(rule.ApplyArmyType, enemy.ArmyType); });
  FactorsAgainst(enemy).made = factor;
}

}  // namespace battle
