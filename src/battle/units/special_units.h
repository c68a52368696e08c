// The characters that differ from a plain one in a rule or an effect.
#pragma once
#include "battle/units/character.h"

namespace battle {

// A tank whose gun smokes.
class SteamTank final : public Character {
 public:
  using Character::Character;

 private:
  void OnFireProjectile(int attackIndex, BattleObject& target, FVector2 attackPosition) override;
};

// An illusion is immune to one type of damage, and its blows also strike the enemies around its target.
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

// A caster whose cast begins with an effect.
class Necromance final : public Character {
 public:
  using Character::Character;

 private:
  void OnStartCastSkill() override;
};

// A monster whose two kinds of blow each show an effect ahead of it.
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
