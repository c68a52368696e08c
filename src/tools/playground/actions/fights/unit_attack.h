// A unit that fights by itself, without the steering of its group.
#pragma once
#include "battle/actions/commands.h"

namespace battle {

class BattleObject;

// Chases one target until it is in range, swings at it, and chases it again when it slips away. The parent hears
// UEAttackTargetDestroy when it is dead.
class UnitAttackEnemyAction final : public UnitAction {
 public:
  UnitAttackEnemyAction(Unit& unit, BattleObject& target, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTarget(target) {}

  void Enter() override;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void Chase();
  void Strike();

  BattleObject& mTarget;
  bool mIsChasing = false;
};

// After a random wait the unit attacks the best target among the opponents of its group, and the next when that is
// dead.
class UnitAttackGroupAction final : public UnitAction {
 public:
  using UnitAction::UnitAction;

  void Enter() override;  // draws the wait
  void Exit() override;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void ChooseAndAttackTarget();

  BattleObject* mAttackTarget = nullptr;
  int mWaitFrame = 0;
  bool mIsChasing = false;
};

using AttackUnitGroupCommand = CommandFor<UnitAttackGroupAction>;

// Gives the dragon's routine to a boss. Any other unit throws std::bad_cast.
class AttackDragonGroupCommand final : public Command {
  UnitAction* CreateAction(Unit& unit) const override;
};

// Attacks the nearest enemy unit, one after the other.
class HeroBattleAction final : public UnitAction {
 public:
  using UnitAction::UnitAction;

  void Enter() override;

 private:
  void HandleActionEvent(ActionEvent& event) override;
  void AttackNearest();
};

}  // namespace battle
