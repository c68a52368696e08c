/*
 * Carries a skill from its table record to the damage it deals. The constructor fixes what depends
 * on the record and on the caster at that moment, Init adds the id and the aim, and GameUpdate
 * counts the delay down step by step until OnAction runs. Points are worked out from the stored
 * values of the caster, and CalculateDamagePoint then weighs them against the defence of one
 * victim. Derived skills supply the effect through the protected hooks.
 */
#include "battle/skills/base_skill.h"

#include <algorithm>

#include "battle/core/battle_data.h"
#include "battle/rules/battle_config.h"
#include "battle/setup/battle_param.h"
#include "battle/skills/table_words.h"
#include "battle/state_walk.h"
#include "battle/units/hero.h"
#include "core/time_clock.h"
#include "data/tables/Characters.h"
#include "data/tables/Skill.h"
#include "engine/base/log.h"

namespace battle {
namespace {

int SkillLevelOf(const Unit& caller) {
  if (caller.IsHero()) return static_cast<const Hero&>(caller).HeroParam().SkillLevel;
  return data::CharactersCsvData::SkillLevel(caller.RID);
}

// The sides are relative to the caster, so one record serves both teams.
ETeamSide SideOfTargetTeam(ETargetTeam team, const Unit& caller) {
  switch (team) {
    case ETargetTeam::Friendly:
      return caller.Side;
    case ETargetTeam::Enemy:
      return caller.EnemySide;
    case ETargetTeam::All:
      return ETeamSide::All;
    default:
      throw std::runtime_error("Unknow team side");
  }
}

}  // namespace

FVector2 SkillCastInfo::GetCastPosition() const {
  if (mBehavior == ESkillCastBehavior::NoTarget) throw std::runtime_error("not implemention");
  // A target's place is read at each call, so the aim follows a target that moves, while a point
  // stays fixed.
  return mTarget ? mTarget->MapPos() : mPoint;
}

// Config is bound before the fields of a derived skill are initialised, so those may read their
// settings from it.
BaseSkill::BaseSkill(int rid, Unit& caller) : RID(rid), Caller(caller), Config(SkillConfig::GetConfig(rid)) {
  const data::SkillRecord& record = data::SkillCsvData::At(rid);
  // The level comes from the server, whose tables may be longer than ours.
  Level = std::max(1, std::min(SkillLevelOf(caller), static_cast<int>(record.BaseDamage.size())));
  TargetInfo.TargetTeam = ParseWord<ETargetTeam>(record.TargetTeam);
  TargetSide = SideOfTargetTeam(TargetInfo.TargetTeam, caller);

  ChantTime = FInt(record.ChantTime);
  ActionFireTime = FInt(record.ActionDelay);
  // With a chant of 1.5 and an action delay of 0.5 this starts at 2.0, and Interrupt works until
  // less than 0.5 is left.
  ActionDelayTime = ActionFireTime + ChantTime;
  Duration = FInt(record.Duration);
  CanBeInterrupt = record.CanBeInterrupt;

  DamageType = ParseWord<EDamageType>(record.DamageType);
  DamageAreaType = ParseWord<ESkillDamageType>(record.SkillDamageType);
  mSpec = ParseWord<EDamageSourceSpecialization>(record.DamageSpec);
  PhysicalFactor = FInt(record.PhysicalFactor);
  MagicalFactor = FInt(record.MagicFactor);
  BasePoint = data::SkillCsvData::BaseDamageFromArray(rid, Level - 1);
  AdjustBasePoint = record.AdjustFactor;

  CallerAttack = caller.Damage();
  CallerMagic = caller.Magic().ToInt();
  ArmorPenetration = caller.ArmorPenetration;
  MagicPenetration = caller.MagicPenetration;
  for (const auto* const rule : JammingRuleManager::FindAll<DamageSkillJammingRule>(caller.Side)) {
    // The division is done in FInt, so 150 percent gives 1.5.
    if (SharesBit(rule->ApplySkillDamageType, DamageAreaType)) JammingDamageFactor = FInt(rule->FactorPercentage) / 100;
  }
}

void BaseSkill::Init(int id, SkillCastInfo castInfo) {
  Id = id;
  CastInfo = castInfo;
  // Comes last, so that the hook can use the id and the aim. The constructor could not call it,
  // because a derived override is not reached from there.
  OnCreate();
}

void BaseSkill::GameUpdate() {
  OnUpdate();
  if (IsActionFired) return;
  // The step that uses up the delay still returns, so the action comes one step later. Without any
  // delay the skill acts in its first update.
  if (ActionDelayTime > 0) {
    ActionDelayTime -= core::TimeClock::DeltaTime;
    return;
  }
  IsActionFired = true;
  OnAction();
}

void BaseSkill::Interrupt() {
  if (!CanBeInterrupt || ActionDelayTime < ActionFireTime) return;
  IsInterrupt = true;
  OnInterrupt();
}

int BaseSkill::CalculateSkillDamagePoint() const {
  if (DamageType != EDamageType::Physical && DamageType != EDamageType::Magical) return 0;
  // Magic counts for a physical skill too: attack 100 x 1.5 plus magic 50 x 0.5 plus base 30 gives
  // 205, and a rules' factor of 2 makes it 410.
  const FInt physical = DamageType == EDamageType::Physical ? CallerAttack * PhysicalFactor : FInt();
  const int base = BasePoint + AdjustBasePoint;
  const int points = ((physical + CallerMagic * MagicalFactor + base) * JammingDamageFactor).ToInt();
  if (BattleConfig::PrintSkillLog)
    engine::Log::Info("Skill {}: (attack {} x {} + magic {} x {} + base {}) x rules {} = {} points", RID, CallerAttack,
                      PhysicalFactor.ToString(), CallerMagic, MagicalFactor.ToString(), base,
                      JammingDamageFactor.ToString(), points);
  return points;
}

int BaseSkill::CalculateSkillHealPoint() const {
  // Neither the damage type nor the rules' factor plays a part in healing.
  return (CallerMagic * MagicalFactor + BasePoint + AdjustBasePoint).ToInt();
}

// Levels count from 1, the arrays of the record from 0.
int BaseSkill::Parameter1() const { return data::SkillCsvData::Parameter1FromArray(RID, Level - 1); }
int BaseSkill::Parameter2() const { return data::SkillCsvData::Parameter2FromArray(RID, Level - 1); }

int BaseSkill::Hit(BattleObject& victim, int points) { return victim.MadeDamage(*this, points, false, true); }

int BaseSkill::CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) {
  isCritical = false;
  int defence = 0;
  FInt reduction;
  if (DamageType == EDamageType::Magical) {
    // Penetration beyond the defence is lost: 30 against a penetration of 50 counts as 0, not as
    // -20.
    defence = std::max((target.MagicDef() - MagicPenetration).ToInt(), 0);
    reduction = BattleData::GetMagicalReducePercentage(defence);
  } else if (DamageType == EDamageType::Physical) {
    defence = std::max((target.Armor() - ArmorPenetration).ToInt(), 0);
    reduction = BattleData::GetPhysicalReducePercentage(defence);
  }
  // The reduction is the share that gets through, so 200 points x 0.5 x a level factor of 1 deal
  // 100. Without a damage type it is still 0, and so is the damage. The level factor is asked for
  // at the hit, unlike the attack values, which date from the cast.
  const FInt levelFactor = BattleData::GetLevelDifferentialPercentage(Caller, target);
  const int damage = std::max((attackPoint * reduction * levelFactor).ToInt(), 0);
  if (BattleConfig::PrintSkillLog)
    engine::Log::Info("Skill {} hits unit {}: {} points against defence {}, level factor {}: {} damage", RID, target.Id,
                      attackPoint, defence, levelFactor.ToString(), damage);
  return damage;
}

FVector2 BaseSkill::SpecPos() const { return Caller.MapPos(); }

const BattleGroup* BaseSkill::GetGroup() const { return Caller.GetGroup(); }

void BaseSkill::Walk(StateWalk& walk) const {
  walk.Begin("skill", Id);
  walk("record", RID);
  walk("caller", Caller.Id);
  walk("delay", ActionDelayTime);
  walk("fired", IsActionFired);
}

}  // namespace battle
