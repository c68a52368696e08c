// A unit stands and swings at one target, at its attack speed.
#pragma once
#include "battle/actions/action.h"
#include "battle/steering/fight/swing.h"

namespace battle {

// The base of the actions that strike or heal again and again.
class SwingCycleAction : public UnitAction {
 public:
  void Enter() override;
  void Exit() override;

 protected:
  SwingCycleAction(Unit& unit, BattleObject& target, UnitAction* parent) : UnitAction(unit, parent), mTarget(target) {}

  int Interval() const;  // steps from swing to swing, at least 1
  void StartAttack();    // draws the animation
  void Strike();         // strikes the target and tells the group
  // Each sends its event, UEAttackTargetDestroy or UEAttackTargetLost, if that is the case, and tells whether it did.
  bool ReportIfDead();
  bool ReportIfLost();

  BattleObject& mTarget;
  Swing mSwing;
};

// When a swing is due and the target is dead or out of range, it reports that and stops for good. A target that fell
// to the unit's own blow is reported twice.
class UnitStartAttackAction final : public SwingCycleAction {
 public:
  UnitStartAttackAction(Unit& unit, BattleObject& attackTarget, UnitAction* parent = nullptr)
      : SwingCycleAction(unit, attackTarget, parent) {}

 private:
  void ActionUpdate() override;

  bool mIsEndAttack = false;   // the target was dead after the last blow
  bool mIsTargetGone = false;  // the target is dead or lost, and the parent has been told
};

// Swings at once on entering. A target that is dead, out of range or both is reported every 20 steps.
class SBUnitActionFlockStartAttack final : public SwingCycleAction {
 public:
  SBUnitActionFlockStartAttack(Unit& unit, BattleObject& attackTarget, UnitAction* parent = nullptr)
      : SwingCycleAction(unit, attackTarget, parent) {}

  void Enter() override;

 private:
  void ActionUpdate() override;
  bool CheckAttackCondition();
};

}  // namespace battle
