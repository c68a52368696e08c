#pragma once
#include "battle/bosses/routine.h"

namespace battle {

// The minotaur can be stunned and pushed, and takes 70 % less from ranged troops and 40 % more from riders. Its second
// attack sweeps a sector. When it takes the field, the time that the player's skill points need falls to three
// quarters.
class Minotaur final : public Boss {
 public:
  using Boss::Boss;

  void GameUpdate() override;
  FInt GetDamageBuffer(const IDamageSource& source) const override;

 private:
  void OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) override;
  void DoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition) override;
  void Sweep(int damagePoint);

  int mApplyManaEffectDelayTick = 2;
};

// Leaps to 40 map units before the target position, backwards if need be, and strikes the ground there from afar.
class MinotaurSkillJumpAction final : public BossLeapAction {
 public:
  MinotaurSkillJumpAction(Boss& minotaur, FVector2 targetPosition, UnitAction* parent = nullptr);

 private:
  void OnLand() override;

  FVector2 mAttackPos;
};

// Burns all enemies around the minotaur once.
class MinotaurSkillPrairieFireAction final : public BossCastAction {
 public:
  explicit MinotaurSkillPrairieFireAction(Boss& minotaur, UnitAction* parent = nullptr);

 private:
  void DoDamage() override;
};

// Sets two random enemy heroes on fire.
class MinotaurSkillMagicFireAction final : public BossSkillAction {
 public:
  explicit MinotaurSkillMagicFireAction(Boss& minotaur, UnitAction* parent = nullptr)
      : BossSkillAction(minotaur, parent, {.blow = 27, .end = 61, .afterStun = AfterStun::EndsInNextStep}) {}

 private:
  void OnStart() override { mBoss.CrossFadePlay("SkillMagicFire"); }
  void DoDamage() override;
};

class MinotaurAttackGroupAction final
    : public HeroHunterRoutine<MinotaurSkillPrairieFireAction, MinotaurSkillMagicFireAction> {
 public:
  using HeroHunterRoutine::HeroHunterRoutine;

 private:
  BossSkillAction* OpeningSkill(BattleObject& target) override;
};

}  // namespace battle
