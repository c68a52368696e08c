// The designers' words for special rules of a battle, and what players read about them. Rules come from the files in
// resources/Map/JammingRule/ and, for the guild teams' tower, from the TeamBuff table.
#pragma once
#include <boost/describe/enum.hpp>
#include <string>

#include "core/json.h"
#include "data/tables/TeamBuff.h"

namespace state {

// The "rule" of a rule object. Letter case does not count.
BOOST_DEFINE_ENUM_CLASS(EJamRuleWarpper, None, GroupNumberRule, GroupMaxNumberRule, OnlyOneArmyOnBattleRule,
                        OnlyOneArmyNotOnBattleRule, OnlyFemaleHeroOnBattleRule, OneHeroMustOnBattleRule,
                        IncreaseCuringSkillEffectRule, DecreaseCuringSkillEffectRule, IncreaseAOESkillEffectRule,
                        DecreaseAOESkillEffectRule, IncreaseDOTSkillEffectRule, DecreaseDOTSkillEffectRule,
                        IncreaseSDTSkillEffectRule, DecreaseSDTSkillEffectRule, IncreaseSkillCooldownRule,
                        DecreaseSkillCooldownRule, IncreaseSkillCostManaRule, DecreaseSkillCostManaRule,
                        IncreaseArmyAttackDamageRule, DecreaseArmyAttackDamageRule, IncreaseCharacterAttackDamageRule,
                        DecreaseCharacterAttackDamageRule, IncreaseArmyDamageTakenRule, DecreaseArmyDamageTakenRule,
                        IncreaseCharacterDamageTakenRule, DecreaseCharacterDamageTakenRule,
                        IncreaseArmyAttackDamageToTowerRule, DecreaseArmyAttackDamageToTowerRule,
                        IncreaseTowerAttackDamageToArmyRule, DecreaseTowerAttackDamageToArmyRule,
                        DecreaseArmyMoveSpeedRule, IncreaseArmyRestrainEffectRule, StartBattleSkillManaPointRule,
                        IncreaseManaPointRecoverSpeed, DecreaseManaPointRecoverSpeed, StopRecoverintManaPoint,
                        WinBattleTroopHealthRule, WinBattleTimeLimitedRule, WinBattleSurviveRule, NoCharacterRule)

struct JammingRules {
  // Returns the text that describes a rule to the player. Throws for one that makes no sense.
  static std::string GetDescription(const core::JSONObject& rule);
  // The rule at a place of a TeamBuff row, counted from 0. Throws where there is none.
  static core::JSONObject ToJsonObject(const data::TeamBuffRecord& row, int index);
};

// The list of rule objects of a row of CorpsBattle. Throws when its file is missing.
core::JSONObject ReadCorpsRules(int corpsBattleId);

}  // namespace state
