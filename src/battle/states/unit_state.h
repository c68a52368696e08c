// One timed state on one unit; UnitStateBuff holds them. What a state deals or heals comes from the state itself, which
// leaves the damage formula to the skill that has made it.
#pragma once
#include "battle/core/damage_source.h"
#include "battle/presentation.h"
#include "battle/states/state_kinds.h"

namespace battle {

class BaseSkill;
class Unit;

// The states ManaShield and BossWeak are of this very class: they act only by being there.
class UnitStateModifier : public IDamageSource, public ICureSource {
 public:
  // Makes the class of the type, which takes effect at once. Poision, Cure and FlameShield throw without their skill.
  static UnitStateModifier* Create(Unit& target, EUnitStateModiferType type, FInt duration, BaseSkill* skill,
                                   FInt param = 0);
  UnitStateModifier(Unit& target, EUnitStateModiferType type, FInt duration, BaseSkill* skill)
      : Type(type), Duration(duration), TargetUnit(target), Skill(skill) {}
  UnitStateModifier(const UnitStateModifier&) = delete;

  int CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) override;  // throws without a skill
  EArmyType GetArmyType() const override { return EArmyType::None; }
  FVector2 SpecPos() const override;
  bool IsTargetShowHP() const override { return true; }
  EDamageType GetDamageType() const override;
  const BattleGroup* GetGroup() const override;
  bool IsFromSkillSource() const override { return Skill != nullptr; }

  const EUnitStateModiferType Type;
  FInt Duration;  // seconds left; the state ends below 0, so setting 0 ends it in the next step
  Unit& TargetUnit;
  BaseSkill* const Skill;  // may be null

 protected:
  // Only the store calls these, so that the end step cannot run twice.
  friend class UnitStateBuff;
  virtual void GameUpdate() {}
  virtual void OnDoAttack(const BattleObject& /*target*/, int /*damagePoint*/, int /*realDamage*/) {}
  virtual void OnStartCastSkill() {}
  virtual int ShareDamage(int damage) { return damage; }
  virtual void OnDestroy() {}
};

}  // namespace battle
