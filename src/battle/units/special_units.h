// The characters that differ from a plain one in a rule or an effect.
#pragma once
#include "battle/units/character.h"

namespace battle {

// Its gun smokes.
class SteamTank final : public Character {
 public:
  using Character::Character;

 private:
  void OnFireProjectile(int attackIndex, BattleObject& target, FVector2 attackPosition) override;
};

// One type of damage passes through it, and its blows also strike the enemies around its target.
class Illusion final : public Character {
 public:
  Illusion(int rid, EDamageType immunity) : Character(rid), mImmunity(immunity) {}

  bool IsImmunePhysicalDamage() const override { return mImmunity == EDamageType::Physical; }
  bool IsImmuneMagicalDamage() const override { return mImmunity == EDamageType::Magical; }

 private:
  void OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                  int realDamage) override;
  void OnDead(IDamageSource& source) override;

  EDamageType mImmunity;
};

// Its cast begins with an effect.
class Necromance final : public Character {
 public:
  using Character::Character;

 private:
  void OnStartCastSkill() override;
};

// Each of its two blows shows an effect ahead of it.
class HugeStone final : public Character {
 public:
  using Character::Character;

 private:
  void OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                  int realDamage) override;
};

// Like HugeStone, with other effects.
class SoulHunter final : public Character {
 public:
  using Character::Character;

 private:
  void OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                  int realDamage) override;
};

}  // namespace battle
