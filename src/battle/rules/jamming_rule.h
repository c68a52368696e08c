// Special rules of a battle: limits on the line-up, changed factors, other ways to win. Each kind is a plain record,
// and whoever is bound by one looks it up:
//
//   if (const auto* rule = JammingRuleManager::Find<CuringSkillJammingRule>(side)) ...
//   JammingRuleManager::Add(CuringSkillJammingRule{{Side::Player}, 150});
//
// Percentages are whole per cent, and 100 changes nothing.
#pragma once
#include <any>
#include <vector>

#include "battle/core/kinds.h"
#include "core/json.h"

namespace battle {

struct BattleFile;
struct BattleInitData;
class JsonReader;

// How a skill spreads its damage, one bit each: over an area, over time, on a single target.
enum class ESkillDamageType { None = 0, AOE = 1, DOT = 2, SDT = 4, All = 7 };

enum class EJamRule {
  None,
  BattleLimitGroupNumberRule,
  BattleLimitArmyTypeRule,
  BattleLimitHeroGenderRule,
  BattleMustHeroOnBattleRule,
  BattleCharacterAttackRangedRule,
  BattleBeginManaCountRule,
  BattleManaRecoverSpeedRule,
  CuringSkillRule,
  DamageSkillRule,
  SkillCooldownRule,
  SkillManaCostRule,
  ArmyTypeAttackDamageRule,
  UnitTypeAttackDamageRule,
  ArmyTypeMadeDamageRule,
  UnitTypeMadeDamageRule,
  ArmyTypeMoveSpeedRule,
  UnitTypeMoveSpeedRule,
  TroopRestrictionRule,
  UnitAttackTowerRule,
  TowerAttackUnitRule,
  WinBattleTroopHealthRule,
  WinBattleTimeRule,
  WinBattleSurviveRule,
  NoCharacterRule,
};

// Whether rules of a type add up, or only the first for each side counts.
enum class ERuleCountType { Multiple, SingleOneSide };

template <EJamRule RuleType, ERuleCountType CountType = ERuleCountType::SingleOneSide>
struct JammingRule {
  static constexpr EJamRule Type = RuleType;
  static constexpr ERuleCountType RuleCountType = CountType;
  ETeamSide TargetSide;
};
template <EJamRule RuleType>
using MultipleJammingRule = JammingRule<RuleType, ERuleCountType::Multiple>;

// Limits on the line-up. The first two have the same type, so a side can have only one of them.
struct BattleGroupNumberJammingRule : JammingRule<EJamRule::BattleLimitGroupNumberRule> {
  int GroupNum;
};
struct BattleLimitGroupNumberJammingRule : JammingRule<EJamRule::BattleLimitGroupNumberRule> {
  int MaxGroupNum;
};
struct BattleLimitArmyTypeJammingRule : JammingRule<EJamRule::BattleLimitArmyTypeRule> {
  EArmyType AllowedArmyType;
};
struct BattleLimitHeroGenderJammingRule : JammingRule<EJamRule::BattleLimitHeroGenderRule> {
  EGender AllowedHeroGender;
};
struct BattleMustHeroOnBattleJammingRule : JammingRule<EJamRule::BattleMustHeroOnBattleRule> {
  std::vector<int> MustOnBattleHero;  // rows of Heroes
};
struct BattleCharacterAttackRangedJammingRule : JammingRule<EJamRule::BattleCharacterAttackRangedRule> {
  EUnitFlag AttackRangeType;
};
struct NoCharacterJammingRule : JammingRule<EJamRule::NoCharacterRule> {};

// Skills and skill points.
struct BattleBeginManaCountJammingRule : JammingRule<EJamRule::BattleBeginManaCountRule> {
  int ManaCountAtBeginBattle;  // on top of the side's own
};
struct BattleManaRecoverSpeedJammingRule : JammingRule<EJamRule::BattleManaRecoverSpeedRule> {
  int FactorPercentage;  // of the seconds that a point takes; 0: no points come
};
struct CuringSkillJammingRule : JammingRule<EJamRule::CuringSkillRule> {
  int FactorPercentage;
};
struct DamageSkillJammingRule : MultipleJammingRule<EJamRule::DamageSkillRule> {
  ESkillDamageType ApplySkillDamageType;
  int FactorPercentage;
};
struct SkillCooldownJammingRule : JammingRule<EJamRule::SkillCooldownRule> {
  int PercentageFactor;
};
struct SkillManaCostJammingRule : JammingRule<EJamRule::SkillManaCostRule> {
  int ManaPointReduced;  // per cent of the cost that is left
};

// Damage dealt, damage taken ("made") and speed: of whole armies, and of one row of Characters.
template <EJamRule RuleType>
struct ArmyTypeJammingRule : MultipleJammingRule<RuleType> {
  EArmyType AllowedArmyType;
  int FactorPercentage;
};
template <EJamRule RuleType>
struct UnitTypeJammingRule : MultipleJammingRule<RuleType> {
  int AllowedCharacter;
  int FactorPercentage;
};
using ArmyTypeAttackDamageJammingRule = ArmyTypeJammingRule<EJamRule::ArmyTypeAttackDamageRule>;
using ArmyTypeMadeDamageJammingRule = ArmyTypeJammingRule<EJamRule::ArmyTypeMadeDamageRule>;
using ArmyTypeMoveSpeedJammingRule = ArmyTypeJammingRule<EJamRule::ArmyTypeMoveSpeedRule>;
using UnitTypeAttackDamageJammingRule = UnitTypeJammingRule<EJamRule::UnitTypeAttackDamageRule>;
using UnitTypeMadeDamageJammingRule = UnitTypeJammingRule<EJamRule::UnitTypeMadeDamageRule>;
using UnitTypeMoveSpeedJammingRule = UnitTypeJammingRule<EJamRule::UnitTypeMoveSpeedRule>;

// Damage in certain pairings: an army's bonus against its prey, an army against towers, towers against an army.
template <EJamRule RuleType>
struct PairingJammingRule : MultipleJammingRule<RuleType> {
  EArmyType ApplyArmyType;
  int FactorPercentage;
};
using TroopRestrictionJammingRule = PairingJammingRule<EJamRule::TroopRestrictionRule>;
using UnitAttackTowerJammingRule = PairingJammingRule<EJamRule::UnitAttackTowerRule>;
using TowerAttackUnitJammingRule = PairingJammingRule<EJamRule::TowerAttackUnitRule>;

// Other conditions for a victory.
struct WinBattleTroopHealthJammingRule : JammingRule<EJamRule::WinBattleTroopHealthRule> {
  int FactorPercentage;  // the share of the player's hit points that must be left
};
struct WinBattleTimeJammingRule : JammingRule<EJamRule::WinBattleTimeRule> {
  int FactorSeconds;
};
struct WinBattleSurviveJammingRule : JammingRule<EJamRule::WinBattleSurviveRule> {
  int FactorSeconds;
};

// The rules of a battle, in the order in which they were added. Pointers to a rule are valid until the next change.
class BattleRules {
 public:
  // Reads a list of rules in the words of a rule file. Throws an error that names the file and the key.
  static BattleRules Read(const JsonReader& list);
  const core::JSONObject& ToJsonObject() const { return mWords; }  // the list that Read() took, without added rules

  template <class Rule>
  void Add(const Rule& rule) {
    if (Rule::RuleCountType == ERuleCountType::Multiple || !Has(Rule::Type, rule.TargetSide))
      mRules.push_back({Rule::Type, rule.TargetSide, rule});
  }

  // These look at the rules whose side shares a bit with `side`. Find() returns the first, or null.
  bool Has(EJamRule type, ETeamSide side) const;
  template <class Rule>
  const Rule* Find(ETeamSide side) const {
    for (const Entry& entry : mRules) {
      if (const Rule* rule = entry.As<Rule>(side)) return rule;
    }
    return nullptr;
  }
  template <class Rule>
  std::vector<const Rule*> FindAll(ETeamSide side) const {
    std::vector<const Rule*> found;
    for (const Entry& entry : mRules) {
      if (const Rule* rule = entry.As<Rule>(side)) found.push_back(rule);
    }
    return found;
  }

 private:
  struct Entry {
    EJamRule type;
    ETeamSide side;
    std::any rule;

    template <class Rule>
    const Rule* As(ETeamSide wanted) const {
      return type == Rule::Type && SharesBit(side, wanted) ? std::any_cast<Rule>(&rule) : nullptr;
    }
  };
  std::vector<Entry> mRules;
  core::JSONObject mWords{core::JSONObject::Type::Array};
};

// The rules in force.
struct JammingRuleManager {
  static inline BattleRules Current;

  // The rules of the battle that `input` and `startByHomeData` describe: those of its file, the army limit of a drill,
  // or the buffs and debuffs of the guild tower.
  static void Init(const BattleInitData& input);
  static void Read(const BattleFile& file);
  static void Clear() { Current = {}; }

  template <class Rule>
  static void Add(const Rule& rule) {
    Current.Add(rule);
  }
  static bool Has(EJamRule type, ETeamSide side = ETeamSide::All) { return Current.Has(type, side); }
  template <class Rule>
  static const Rule* Find(ETeamSide side = ETeamSide::All) {
    return Current.Find<Rule>(side);
  }
  template <class Rule>
  static std::vector<const Rule*> FindAll(ETeamSide side = ETeamSide::All) {
    return Current.FindAll<Rule>(side);
  }
};

}  // namespace battle
