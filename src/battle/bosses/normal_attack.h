// How a boss fights between its skills.
#pragma once
#include "battle/actions/action.h"
#include "battle/actions/tick_action.h"
#include "battle/steering/fight/swing.h"

namespace battle {

// Runs to the target and attacks it. A boss that is stuck on its way gets 1.8 times its attack range. It keeps that
// until a target dies before the boss gets there, which is reported as UEAttackTargetDestroy.
class BossAttackEnemyAction final : public UnitAction {
 public:
  BossAttackEnemyAction(Unit& unit, BattleObject& target, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTarget(target) {}

  void Enter() override;

 private:
  void HandleActionEvent(ActionEvent& event) override;
  void ActionUpdate() override;
  void Chase();
  void Strike();

  BattleObject& mTarget;
  bool mIsChasing = false;
};

// Swings at the target at the boss's attack speed, three times in ten with its second attack. Each swing ends with the
// event UEAttackAnimationEnd, then UEAttackTargetDestroy if the target is dead and UEAttackTargetLost if it is out of
// reach.
class BossNormalAttackAction final : public UnitAction {
 public:
  // Throws unless the unit has one or two kinds of attack.
  BossNormalAttackAction(Unit& unit, BattleObject& attackTarget, UnitAction* parent = nullptr);

  void Enter() override;
  void Exit() override;

 private:
  void ActionUpdate() override;
  void OnResume() override;
  void Walk(StateWalk& walk) const override { mSwing.Walk(walk); }
  TickAction NewBeat();
  int GetAttackTick() const;
  int RandomChooseNormalAttack() const;
  void StartAttack();
  void DoAttack();
  void UpdateTargetStatus();

  BattleObject& mAttackTarget;
  TickAction mBeat;  // starts the swings
  Swing mSwing;
};

}  // namespace battle
