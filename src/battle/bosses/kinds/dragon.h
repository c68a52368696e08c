#pragma once
#include "battle/bosses/routine.h"

namespace battle {

// The dragon cannot be stunned or slowed. It takes 15 % more from ranged troops, and eleven times the damage from
// skills while it is weak. The prologue's boss is a unit of this class too.
class Dragon final : public Boss {
 public:
  using Boss::Boss;

  bool IsImmuneToCharge() const override { return true; }
  FInt GetDamageBuffer(const IDamageSource& source) const override;
  void OnStartAttack(BattleObject& target, int attackIndex) override;

 private:
  void OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) override;
  void OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                  int realDamage) override;
};

// The dragon's routine. It opens with a leap. After every 3 to 5 seconds of swings comes a skill: first the tail, then
// the fire, then a leap, and from then on a random one. At 70 % and at 20 % of its hit points the dragon lies weak for
// 10 seconds.
class DragonAttackGroupAction final : public BossRoutine {
 public:
  explicit DragonAttackGroupAction(Boss& dragon);
  void Enter() override;

 private:
  enum class Phase { Fighting, Casting, Weak };

  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void Walk(StateWalk& walk) const override;
  void ChooseAndAttackTarget() override;
  void OnSwingEnd();
  void OnSkillEnd();
  void ResumeFighting();
  bool ActiveWeakState();  // begins a weak phase if one is due; true if it did
  BossSkillAction* NextSkill();
  BossSkillAction* RingLeap();

  Phase mPhase = Phase::Fighting;
  // Counters of steps. They run on below 0.
  int mWaitFrame = 1;         // until the next choice of a target
  int mSkillAttackFrame = 0;  // until a skill is due
  int mWaitToIdle = 0;        // until a dragon without enemies rests
  int mSkillCastCount = 0;
  int mWeakPhasesPassed = 0;
};

// Flies to the goal in a high arc, and throws back those around it.
class DragonJumpAttackAction final : public BossSkillAction {
 public:
  DragonJumpAttackAction(Boss& dragon, FVector2 goalPos, UnitAction* parent = nullptr)
      : BossSkillAction(dragon, parent, {.blow = 30, .end = 55}), mGoalPos(goalPos) {}

 private:
  void OnStart() override;
  void DoDamage() override;
  void OnStep(int step) override;
  void OnStop() override;
  void FlyToGoal();

  FVector2 mGoalPos;
  FInt mDesiredSpeed;
};

// Breathes fire into a square ahead, in nine pulses of damage.
class DragonSkillAttackAction final : public BossSkillAction {
 public:
  explicit DragonSkillAttackAction(Boss& dragon, UnitAction* parent = nullptr)
      : BossSkillAction(dragon, parent, {.blow = 20, .end = 67}) {}

 private:
  void OnStart() override;
  void OnStep(int step) override;
  void OnStop() override;
  void Burn();

  core::Box2D mDamageArea;
  EffectId mFireEffect = EffectId::None;
};

// Sweeps the tail all around.
class DragonTailKickAction final : public BossSkillAction {
 public:
  explicit DragonTailKickAction(Boss& dragon, UnitAction* parent = nullptr)
      : BossSkillAction(dragon, parent, {.blow = 10, .end = 39}) {}

 private:
  void OnStart() override;
  void DoDamage() override;
  void OnStep(int step) override;

  EffectId mSmoke = EffectId::None;
};

// Lies still with the state BossWeak. Once the seconds are over it reports UEActionComplete in every step.
class DragonWeakAction final : public UnitAction {
 public:
  DragonWeakAction(Boss& dragon, FInt duration, UnitAction* parent = nullptr)
      : UnitAction(dragon, parent), mDragon(dragon), mDuration(duration) {}

  void Enter() override;
  void Exit() override;

 private:
  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;
  void StopEffect();

  Boss& mDragon;
  FInt mDuration;
  bool mHasGotUp = false;
  EffectId mEffect = EffectId::None;
  TextId mText = TextId::None;
};

}  // namespace battle
