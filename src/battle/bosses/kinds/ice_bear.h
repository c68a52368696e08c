// The ice bear and its cub. Each is a troop of its own; they share the unit's class and three of their skills.
#pragma once
#include "battle/bosses/routine.h"

namespace battle {

// Bears can be stunned and pushed. Their second attack splashes. Heavy warriors and their heroes take 30 % less damage
// from them.
class IceBear final : public Boss {
 public:
  using Boss::Boss;

  FInt GetAttackDamageBuffer(const BattleObject& target) const override;

 private:
  void OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) override;
  void OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                  int realDamage) override;
};

// The base of the bear's and the cub's routine. Both open with a leap.
class IceBearRoutine : public BossRotaRoutine {
 public:
  using BossRotaRoutine::BossRotaRoutine;

 protected:
  // Returns a snowball with a chance of 70 %, thrown at a hero if one is near. Otherwise, or with nobody near, a shake.
  BossSkillAction* SnowBallOrShake();

 private:
  BossSkillAction* OpeningSkill(BattleObject& target) final;
};

// The bear's routine: the leap, and then in turn a snowball or shake, a roar, and a shake.
class IceBearAttackGroupAction final : public IceBearRoutine {
 public:
  using IceBearRoutine::IceBearRoutine;

 private:
  BossSkillAction* NextSkill() override;

  bool mRoarReady = false;
};

// The cub's routine. It waits for ten steps and leaps. Then it repeats: a shake, then a snowball or shake until one is
// a snowball, then a heal.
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
