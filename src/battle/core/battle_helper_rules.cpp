/*
 * Applies the jamming rules in force for a side to skill costs and to the choice of troops. The
 * skill functions start from the skill table and scale its value when JammingRuleManager finds a
 * rule for the unit's side. The troop check compares bit sets and collects a text for the player.
 * Rules are looked up at the moment of the call, so nothing is kept between calls.
 */
#include <algorithm>

#include "battle/core/battle_helper.h"
#include "battle/groups/battle_group.h"
#include "battle/rules/jamming_rule.h"
#include "battle/rules/start_check.h"
#include "battle/setup/battle_troop.h"
#include "battle/units/unit.h"
#include "battle/units/unit_helper.h"
#include "data/tables/Skill.h"

namespace battle {

bool BattleHelper::IsPerferredArmyType(const BattleGroup& attacker, const BattleGroup& defender) {
  return IsPerferredArmyType(attacker.ArmyType, defender.ArmyType);
}

FInt BattleHelper::CalculateSkillCoolDownTime(const Unit& unit) {
  const FInt seconds(data::SkillCsvData::CoolTime(unit.SkillType));
  const auto* rule = JammingRuleManager::Find<SkillCooldownJammingRule>(unit.Side);
  return rule ? seconds * (FInt(rule->PercentageFactor) / 100) : seconds;
}

int BattleHelper::CalculateSkillManaPoint(const Unit& unit) {
  const int mana = data::SkillCsvData::Mana(unit.SkillType);
  const auto* rule = JammingRuleManager::Find<SkillManaCostJammingRule>(unit.Side);
  if (!rule) return mana;
  // ManaPointReduced is the percentage of the cost that remains, and the added half rounds to the
  // nearest point: 7 at 50 gives 3.5, then 4. Only a cost under a rule is held within 1 to 15.
  return std::clamp((mana * (FInt(rule->ManaPointReduced) / 100) + FInt::_0_5).ToInt(), 1, 15);
}

bool BattleHelper::HasLimitedTroopJammingRule() {
  using enum EJamRule;
  constexpr EJamRule Limits[] = {BattleLimitArmyTypeRule, BattleLimitHeroGenderRule, BattleCharacterAttackRangedRule,
                                 BattleMustHeroOnBattleRule};
  return std::ranges::any_of(Limits, [](EJamRule type) { return JammingRuleManager::Has(type, Side::Player); });
}

bool BattleHelper::CanAssignTroopOnBattleByJammingRule(const BattleTroopData& data, ETeamSide side, std::string& tips) {
  tips.clear();
  bool isAllowed = true;
  // One shared bit is enough to pass. A failure does not end the checks, so `tips` keeps the text
  // of the last failing rule that has one.
  const auto require = [&](auto has, auto allowed) {
    if (SharesBit(has, allowed)) return;
    isAllowed = false;
    if (std::string text = AllowedText(allowed); !text.empty()) tips = std::move(text);
  };
  const auto& soldier = data.Param.CharacterParam;
  const auto& hero = data.Param.HeroParam;
  // A rule passes when the troop lacks the part that it is about, here the soldier.
  if (const auto* rule = JammingRuleManager::Find<BattleLimitArmyTypeJammingRule>(side); rule && soldier)
    require(soldier->ArmyType, rule->AllowedArmyType);
  if (const auto* rule = JammingRuleManager::Find<BattleLimitHeroGenderJammingRule>(side); rule && hero)
    require(GenderOf(hero->RId), rule->AllowedHeroGender);
  if (const auto* rule = JammingRuleManager::Find<BattleCharacterAttackRangedJammingRule>(side); rule && soldier)
    require(UnitHelper::GetUnitFlag(soldier->RId), rule->AttackRangeType);
  return isAllowed;
}

}  // namespace battle
