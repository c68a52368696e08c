// Every hit, heal and buff names its source: an object, a skill, a projectile, a state, a boss's attack, a charge.
// The target asks the source what it needs to know. A source that stands for another hands the questions on.
#pragma once
#include "battle/core/kinds.h"

namespace battle {

class BattleGroup;
class BattleObject;

// The source of a hit. Nobody stores a source beyond the call that names it, so one for a single hit can live on the
// stack.
class IDamageSource {
 public:
  // The damage that `attackPoint` points of this source do to the target, before the target's own buffers.
  virtual int CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) = 0;
  // The army type of whoever deals the hit: None for skills and states, Ranged for shots of normal attacks. Bosses look
  // at the striker's own instead (Boss::StrikerOf).
  virtual EArmyType GetArmyType() const = 0;
  // How a killing hit throws the body, and from which point.
  virtual EDamageSourceSpecialization Spec() const { return EDamageSourceSpecialization::None; }
  virtual FVector2 SpecPos() const = 0;
  // Whether a hit shows the target's health bar.
  virtual bool IsTargetShowHP() const = 0;

  // The type that immunities check. A skill returns its own, a projectile that of its Source, a state that of its
  // skill.
  virtual EDamageType GetDamageType() const { return EDamageType::Physical; }
  // The group that is credited with a hit, if any. A skill returns its caller's, a projectile its caller's or else its
  // Source's, a state its skill's.
  virtual const BattleGroup* GetGroup() const { return nullptr; }
  // True for a skill, for a projectile whose Source itself is a skill, and for a state that a skill has made.
  virtual bool IsFromSkillSource() const { return false; }
  // Whether a soul link takes its half of the hit.
  virtual bool IsShared() const { return true; }
  // The battle text that shows the damage of an ordinary hit; 0 shows none.
  virtual int DamageTextRid() const { return 0; }

  static constexpr int HeroDamageText = 1;  // for hits by a hero or by a hero's projectile, but not by a skill
  static constexpr int CriticalDamageText = 2;

 protected:
  ~IDamageSource() = default;
};

class ICureSource {
 public:
  // True for a heal by a skill. A battle rule can scale these.
  virtual bool IsFromSkillSource() const { return false; }

 protected:
  ~ICureSource() = default;
};

class IBuffSource {
 public:
  // Two modifiers of one attribute whose sources give the same id are the same buff.
  virtual int BuffRID() const = 0;

 protected:
  ~IBuffSource() = default;
};

// The base of a source whose hits are credited to an object's group, such as a boss's attack.
class BattleObjectDamageSource : public IDamageSource {
 public:
  explicit BattleObjectDamageSource(BattleObject& sourceObject) : SourceObject(&sourceObject) {}
  const BattleGroup* GetGroup() const override;

  BattleObject* SourceObject;

 protected:
  ~BattleObjectDamageSource() = default;
};

// The base of a source whose hits are credited to a group.
class BattleGroupDamageSource : public IDamageSource {
 public:
  explicit BattleGroupDamageSource(BattleGroup& sourceObject) : SourceObject(&sourceObject) {}
  const BattleGroup* GetGroup() const override { return SourceObject; }

  BattleGroup* SourceObject;

 protected:
  ~BattleGroupDamageSource() = default;
};

// The impact of a charge. It deals damage only when MadeDamage() uses its points as they are; its own formula gives 0.
class ChargeAttackDamageSource final : public BattleGroupDamageSource {
 public:
  ChargeAttackDamageSource(BattleGroup& sourceObject, FVector2 pos, EArmyType armyType)
      : BattleGroupDamageSource(sourceObject), mMapPos(pos), mArmyType(armyType) {}

  int CalculateDamagePoint(BattleObject&, int, bool& isCritical) override {
    isCritical = false;
    return 0;
  }
  EArmyType GetArmyType() const override { return mArmyType; }
  EDamageSourceSpecialization Spec() const override { return EDamageSourceSpecialization::Blast; }
  FVector2 SpecPos() const override { return mMapPos; }
  bool IsTargetShowHP() const override { return true; }

 private:
  FVector2 mMapPos;
  EArmyType mArmyType;
};

// Damage that nobody deals: it removes units whose time is up, and serves the developer tools. A soul link takes no
// half of it: the unit would live on, and its comrades would pay.
class DebugDamageSource final : public IDamageSource {
 public:
  int CalculateDamagePoint(BattleObject&, int attackPoint, bool& isCritical) override {
    isCritical = false;
    return attackPoint;
  }
  EArmyType GetArmyType() const override { return EArmyType::None; }
  FVector2 SpecPos() const override { return {}; }
  bool IsTargetShowHP() const override { return true; }
  bool IsShared() const override { return false; }
};

}  // namespace battle
