// The ice bear and its cub. Each is a troop of its own; they share the unit's class and three of their skills.
#pragma once
#include "battle/bosses/routine.h"

namespace battle {

// It can be stunned and pushed. Its second attack splashes, and heavy warriors and their heroes take 30 % less from it.
class IceBear final : public Boss {
 public:
  using Boss::Boss;

  FInt GetAttackDamageBuffer(const BattleObject& target) const override;

 private:
  void OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) override;
  void OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                  int realDamage) override;
};

// What the rotas of both have in common.
class IceBearRoutine : public BossRotaRoutine {
 public:
  using BossRotaRoutine::BossRotaRoutine;

 protected:
  // Seven times in ten a snowball, at a hero if one is near. Otherwise, and with nobody near, a shake.
  BossSkillAction* SnowBallOrShake();

 private:
  BossSkillAction* OpeningSkill(BattleObject& target) final;
};

// The leap, and then in turn: snowball or shake, roar, shake.
class IceBearAttackGroupAction final : public IceBearRoutine {
 public:
  using IceBearRoutine::IceBearRoutine;

 private:
  BossSkillAction* NextSkill() override;

  bool mRoarReady = false;
};

// Ten steps of waiting, the leap, and then in turn: shake, snowball or shake until it has been a snowball, cure.
class IceBearSonAttackGroupAction final : public IceBearRoutine {
 public:
  using IceBearRoutine::IceBearRoutine;

 private:
  void OnStart() override { mBoss.Velocity = FVector2::Zero; }
  void ActionUpdate() override;
  BossSkillAction* NextSkill() override;

  int mWaitToJumpTick = 10;
};

class IceBearSkillJumpAction final : public BossLeapAction {
 public:
  IceBearSkillJumpAction(Boss& bear, FVector2 targetPosition, UnitAction* parent = nullptr)
      : BossLeapAction(bear, parent, targetPosition, 12, {.blow = 26, .end = 62}) {}

 private:
  void OnStep(int step) override;
  void OnLand() override;
};

// Shakes the ground, and throws back those around.
class IceBearSkillShakeAction final : public BossSkillAction {
 public:
  explicit IceBearSkillShakeAction(Boss& bear, UnitAction* parent = nullptr)
      : BossSkillAction(bear, parent, {.blow = 24, .end = 53, .afterStun = AfterStun::EndsInNextStep}) {}

 private:
  void OnStart() override { mBoss.CrossFadePlay("SkillEarthQuake"); }
  void DoDamage() override;
};

class IceBearSkillSnowBallAction final : public BossSkillAction {
 public:
  IceBearSkillSnowBallAction(Boss& bear, Unit& target, UnitAction* parent = nullptr)
      : BossSkillAction(bear, parent, {.blow = 16, .end = 44, .afterStun = AfterStun::EndsInNextStep}),
        mTarget(target) {}

 private:
  void OnStart() override;
  void DoDamage() override;

  Unit& mTarget;
};

// Lowers the damage of the enemies far around for a while.
class IceBearSkillRoarAction final : public BossCastAction {
 public:
  explicit IceBearSkillRoarAction(Boss& bear, UnitAction* parent = nullptr);

 private:
  void DoDamage() override;
};

// Gives the most wounded unit of the cub's side half of its full hit points.
class IceBearSkillCureAction final : public BossCastAction, public ICureSource {
 public:
  explicit IceBearSkillCureAction(Boss& cub, UnitAction* parent = nullptr);

 private:
  void DoDamage() override;
};

}  // namespace battle
