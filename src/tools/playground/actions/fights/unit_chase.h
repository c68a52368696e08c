// A unit closes in on one enemy. The parent decides when that is near enough.
#pragma once
#include "battle/actions/action.h"

namespace battle {

class BattleObject;

// Sends UEAttackTargetDestroy from the action if the target is dead, or else UETargetInAttackRange if it is in range.
void ReportDeadOrInRange(UnitAction& action, BattleObject& target);

// Runs to a random slot of the target's ring and keeps to it, giving way to comrades. It reports nothing.
class UnitChaseEnemyAction final : public UnitAction {
 public:
  UnitChaseEnemyAction(Unit& unit, BattleObject& target, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTarget(target) {}

  void Enter() override;  // draws the slot

 private:
  void ActionUpdate() override;

  BattleObject& mTarget;
  int mAttackCircleIndex = 0;
};

// Chases as a unit does in battle, and repeats the reports of that chase under its own name.
class SBUnitActionMoveToTarget final : public UnitAction {
 public:
  SBUnitActionMoveToTarget(Unit& unit, Unit& target, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTarget(target) {}

  void Enter() override;

 private:
  void ActionUpdate() override;

  Unit& mTarget;
};

}  // namespace battle
