// The base of all projectiles. A projectile moves once a step, blasts once, and leaves the battle when it is finished.
// Its victims see it as the source of the hit, and it leaves the damage formula to its skill or else to its shooter.
//
// The emitter launches projectiles (projectile_emitter.h). A kind derives from one of the motions below and says what
// its blast does.
#pragma once
#include "battle/core/damage_source.h"
#include "battle/core/kinds.h"

namespace battle {

class BaseSkill;
class StateWalk;

struct ProjectileLaunch {
  FVector2 startPos;
  FInt startHeight;
  FVector2 startVelocity;
  FInt startSpeedZ;
  BattleObject* caller = nullptr;
  BaseSkill* source = nullptr;  // normal attacks have none
  BattleObject* target = nullptr;
  FVector2 endPosition;
};

class BaseProjectile : public IDamageSource, public ICureSource {
 public:
  static constexpr bool NeedsTarget = false;  // true for a kind that is not launched without a target

  explicit BaseProjectile(int rid);  // row of the Projectiles table

  void Init(int id, const ProjectileLaunch& launch);
  void GameUpdate();  // OnUpdate, UpdatePosition, and OnBlast when DoesHitTarget holds for the first time
  virtual bool IsFinished() const { return IsBlast; }
  // Casts to the projectile's class, for a skill that sets more members after the launch. Throws when the record is of
  // another class.
  template <class Kind>
  Kind& As() {
    return dynamic_cast<Kind&>(*this);
  }

  int CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) override;
  EArmyType GetArmyType() const override;
  EDamageSourceSpecialization Spec() const override { return mSpec; }
  FVector2 SpecPos() const override { return MapPos; }
  bool IsTargetShowHP() const override;
  EDamageType GetDamageType() const override;
  const BattleGroup* GetGroup() const override;
  bool IsFromSkillSource() const override { return Source != nullptr; }
  int DamageTextRid() const override;

  void Walk(StateWalk& walk) const;

  const int RId;
  int Id = 0;  // in this battle, from 1
  FVector2 MapPos;
  FInt Height;
  FVector2 Velocity;
  FInt ZSpeed;  // upwards
  FInt Speed;   // over the ground, at the launch
  FVector2 StartPosition;
  FVector2 EndPosition;  // the point that was aimed at
  BattleObject* Caller = nullptr;
  BattleObject* Target = nullptr;
  BaseSkill* Source = nullptr;
  int DamagePoint = 0;  // the caller's damage at the launch, unless the kind sets another
  bool IsBlast = false;

 protected:
  ~BaseProjectile() = default;

  virtual void OnInit() {}  // called when the values of the launch are in place
  virtual void OnUpdate() {}
  virtual void UpdatePosition();  // straight on, at the same height
  virtual bool DoesHitTarget() const { return false; }
  virtual void OnBlast() {}

  // Moves the projectile by one step at its present speeds, and then lowers the vertical one by `gravity` for a step.
  void Fly(FInt gravity = 0);
  // These hits return the damage that was dealt.
  int Hit(BattleObject& victim, int points);
  int HitTarget() { return Target ? Hit(*Target, DamagePoint) : 0; }
  int HitUnitsAround(FVector2 center, FInt radius, ETeamSide side);
  // Hits the enemy's units and towers whose body reaches into the circle. `towerFactor` multiplies a tower's damage.
  int HitEnemiesAround(FVector2 center, FInt radius, FInt towerFactor = 1);

  void TakeSkillDamage();      // takes DamagePoint from the Source; 0 without one
  void RequireCaller() const;  // for OnInit: throws without a caller, so that the launch fails and not a later step
  // Divides, but gives 0 for a divisor of 0: a shot at the shooter's own feet has neither length nor speed.
  static FInt Quotient(FInt dividend, FInt divisor) { return divisor.IsZero() ? FInt() : dividend / divisor; }

 private:
  EDamageSourceSpecialization mSpec;
};

// Flies straight for a time that is fixed at the launch, and blasts when the time has fallen below 0.
class TimeProjectile : public BaseProjectile {
 public:
  using BaseProjectile::BaseProjectile;

  FInt Duration;  // seconds left

 protected:
  void OnInit() override { InitDuration(); }
  virtual void InitDuration();  // the time to the end position at the launch's speed
  void OnUpdate() override;
  bool DoesHitTarget() const override { return Duration < 0; }
};

// A TimeProjectile on an arc. It blasts when its time is over, not when it touches the ground.
class ThrowProjectile : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;

 protected:
  void UpdatePosition() override;
};

// Turns to its target in every step. It blasts when it is one step away from it, or after 20 seconds wherever it is.
class TrackingProjectile : public BaseProjectile {
 public:
  using BaseProjectile::BaseProjectile;
  static constexpr bool NeedsTarget = true;

  FInt MaxDuration = 20;  // seconds left
  FInt EndSqrRadius;

 protected:
  void OnInit() override;
  void OnUpdate() override;
  void UpdatePosition() override;
  bool DoesHitTarget() const override;

 private:
  void Aim();
};

}  // namespace battle
