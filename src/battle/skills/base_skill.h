// The base of every skill that a hero or a troop casts. Each cast makes one; it waits out its chant and its delay, acts
// once, and stays until it is finished. A whole skill:
//
//   class Stomp final : public BaseSkill {
//    public:
//     using BaseSkill::BaseSkill;
//
//    private:
//     void OnAction() override {
//       SkillHelper::FindUnitTargets(*this, Caller.MapPos(), mRadius, [&](Unit& unit) {
//         Hit(unit, CalculateSkillDamagePoint());
//         unit.AddAbnormalState(Make<SBUnitStateStun>(unit, mStun));
//       });
//     }
//     const FInt mRadius = Config.Number("DamageRadius");
//     const FInt mStun = Config.Number("StunDuration");
//   };
//
// Its id goes into the table of skill_factory.h. A skill takes its caster's attributes when it is made, and stays valid
// after its end, for the states and projectiles that it has left behind.
#pragma once
#include "battle/core/damage_source.h"
#include "battle/core/kinds.h"
#include "battle/rules/jamming_rule.h"
#include "battle/skills/skill_config.h"

namespace battle {

class StateWalk;
class Unit;

enum class ETargetTeam { None, Friendly, Enemy, All };
enum class ESkillCastBehavior { None, Target, NoTarget, Point };

// Whom a skill may target. The searches apply the first two.
struct SkillTargetInfo {
  ETargetTeam TargetTeam = ETargetTeam::None;
  EUnitFlag TargetUnitFlag = EUnitFlag::All;
  EUnitTargetType UnitTargetType = EUnitTargetType::All;
  int MaxTargets = 100;
};

// How a skill was aimed. Battles aim none: each skill finds its own targets.
class SkillCastInfo {
 public:
  SkillCastInfo() = default;
  explicit SkillCastInfo(Unit& target) : mBehavior(ESkillCastBehavior::Target), mTarget(&target) {}
  explicit SkillCastInfo(FVector2 point) : mBehavior(ESkillCastBehavior::Point), mPoint(point) {}

  ESkillCastBehavior CastBehavior() const { return mBehavior; }
  FVector2 GetCastPosition() const;  // throws for NoTarget
  Unit* GetCastTarget() const { return mTarget; }

 private:
  ESkillCastBehavior mBehavior = ESkillCastBehavior::NoTarget;
  Unit* mTarget = nullptr;
  FVector2 mPoint;
};

class BaseSkill : public IDamageSource, public ICureSource, public IBuffSource {
 public:
  // `rid` is a record of the Skill table. Throws when that names no target team.
  BaseSkill(int rid, Unit& caller);
  BaseSkill(const BaseSkill&) = delete;

  // Called by SkillManager.
  void Init(int id, SkillCastInfo castInfo = {});
  void GameUpdate();
  virtual bool IsFinished() const { return IsActionFired; }  // asked after each update
  virtual void Deinit() {}                                   // called however the skill ends

  // Ends a skill that may be interrupted and is still chanting. It gets one more update, and may act in it.
  void Interrupt();

  // (attack x factor + magic x factor + base + adjustment) x the rules' factor. A magical skill leaves out the attack,
  // and one without a damage type gives 0.
  virtual int CalculateSkillDamagePoint() const;
  virtual int CalculateSkillHealPoint() const;  // magic x factor + base + adjustment
  // The parameters of the skill's record at its level.
  int Parameter1() const;
  int Parameter2() const;
  // Hits the victim, with defences and immunities applied, and returns the damage that was dealt.
  int Hit(BattleObject& victim, int points);

  int CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) override;  // never critical
  EArmyType GetArmyType() const final { return EArmyType::None; }
  EDamageSourceSpecialization Spec() const final { return mSpec; }
  FVector2 SpecPos() const override;  // the caster's place
  bool IsTargetShowHP() const final { return true; }
  EDamageType GetDamageType() const final { return DamageType; }
  const BattleGroup* GetGroup() const final;
  bool IsFromSkillSource() const final { return true; }
  int BuffRID() const final { return RID; }

  virtual void Walk(StateWalk& walk) const;

  const int RID;
  Unit& Caller;
  const SkillSettings& Config;
  int Id = 0;     // in this battle, from 1
  int Level = 0;  // from 1 to the record's highest level
  SkillCastInfo CastInfo;
  SkillTargetInfo TargetInfo;
  ETeamSide TargetSide = ETeamSide::None;

  // Times in seconds. The chant comes first, so it lasts while ActionDelayTime is at least ActionFireTime.
  FInt ChantTime;
  FInt ActionFireTime;
  FInt ActionDelayTime;  // left until the action
  FInt Duration;
  bool CanBeInterrupt = false;
  bool IsInterrupt = false;
  bool IsActionFired = false;  // true from the moment that OnAction begins

  EDamageType DamageType = EDamageType::None;
  ESkillDamageType DamageAreaType = ESkillDamageType::None;
  FInt PhysicalFactor, MagicalFactor;
  int BasePoint = 0, AdjustBasePoint = 0;
  int CallerAttack = 0, CallerMagic = 0;
  FInt ArmorPenetration, MagicPenetration;
  FInt JammingDamageFactor = 1;  // the factor of the last battle rule that names this kind of damage

 protected:
  ~BaseSkill() = default;

  virtual void OnCreate() {}
  virtual void OnUpdate() {}  // in every step, before the delay is tested
  virtual void OnAction() = 0;
  virtual void OnInterrupt() {}

 private:
  EDamageSourceSpecialization mSpec;
};

}  // namespace battle
