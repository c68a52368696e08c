// A group whose members fight one by one, and what it does when there is nobody left to fight.
#pragma once
#include "battle/actions/action.h"

namespace battle {

class BattleGroup;

// Makes the enemy the group's attack target and lets every member choose an opponent in it (member_attack.h). It
// reports GEAttackTargetDestroyed in every step in which the enemy is dead.
class SBUnitGroupAttack : public UnitGroupAction {
 public:
  SBUnitGroupAttack(UnitGroup& group, BattleGroup& target, UnitGroupAction* parent = nullptr)
      : UnitGroupAction(group, parent), mTarget(target) {}

  void Enter() override;
  void Exit() override;

 protected:
  void ActionUpdate() override;
  virtual UnitAction* NewMemberAttack(Unit& unit) const;

 private:
  BattleGroup& mTarget;
};

// The attack of shooters who each aim for themselves; archers have volley.h. When the front of a large troop has
// stopped to shoot, those behind it get a longer reach, so that they need not push through.
class SBUnitRangedGroupAttack final : public SBUnitGroupAttack {
 public:
  using SBUnitGroupAttack::SBUnitGroupAttack;

  void Enter() override;
  void Exit() override;

 private:
  void ActionUpdate() override;
  void UpdateAttackRadius();

  bool mShouldIncreaseAttackRadius = false;
  bool mIsIncreaseAttackRadius = false;
  int mCheckIncreaseAttackRadiusTick = 0;
};

// The player's heroes turn to the camera and cheer. Everybody else stands still.
class SBUnitGroupVictory final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;

  void Enter() override;
};

}  // namespace battle
