#pragma once
#include "battle/bosses/routine.h"

namespace battle {

// The wolf can be stunned and pushed, and takes 40 % less from soldiers and 40 % more from heroes. Both of its attacks
// strike an area and miss a target outside it: the first a circle around the wolf, the second a lane ahead.
class DesertWolf final : public Boss {
 public:
  using Boss::Boss;

  FInt GetDamageBuffer(const IDamageSource& source) const override;

 private:
  void OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) override;
  void DoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition) override;
  void StrikeAround(int damagePoint);
  void StrikeAhead(int damagePoint);
};

// Dashes in a straight line towards a group, pushes aside the enemies in the way, and then strikes all around.
class DesertWolfSkillChargeAction final : public BossSkillAction {
 public:
  DesertWolfSkillChargeAction(Boss& wolf, const BattleGroup& target, UnitAction* parent = nullptr);

 private:
  void OnStart() override;
  void OnStep(int step) override;
  void DoDamage() override;
  void Dash();

  const BattleGroup& mTarget;
  FVector2 mChargeVelocity;
  std::vector<const BattleObject*> mShoved;  // so that each enemy is pushed only once
  EffectId mEffect = EffectId::None;
};

// Takes a share of the present hit points of three random enemy heroes, whatever their armour.
class DesertWolfSkillSandStormAction final : public BossSkillAction {
 public:
  explicit DesertWolfSkillSandStormAction(Boss& wolf, UnitAction* parent = nullptr)
      : BossSkillAction(wolf, parent, {.blow = 33, .end = 60, .afterStun = AfterStun::EndsInNextStep}) {}

 private:
  void OnStart() override { mBoss.CrossFadePlay("SkillSandStorm"); }
  void DoDamage() override;
};

// Hurts and stuns every enemy hero on the map.
class DesertWolfSkillSandShadowStrikeAction final : public BossCastAction {
 public:
  explicit DesertWolfSkillSandShadowStrikeAction(Boss& wolf, UnitAction* parent = nullptr);

 private:
  void DoDamage() override;
};

class DesertWolfAttackGroupAction final
    : public HeroHunterRoutine<DesertWolfSkillSandStormAction, DesertWolfSkillSandShadowStrikeAction> {
 public:
  using HeroHunterRoutine::HeroHunterRoutine;

 private:
  BossSkillAction* OpeningSkill(BattleObject& target) override {
    return New<DesertWolfSkillChargeAction>(*target.Group);
  }
};

}  // namespace battle
