// What the troop of a boss does.
#pragma once
#include "battle/steering/fight/group_attack.h"
#include "battle/tactics/battle_action.h"

namespace battle {

// Marches like any troop, but attacks as soon as it detects an enemy. From then on the boss's routine finds the next
// enemies by itself.
class BossGroupBattleAction final : public UnitGroupBattleAction {
 public:
  using UnitGroupBattleAction::UnitGroupBattleAction;

 private:
  void HandleActionEvent(ActionEvent& event) override;
  void OnTargetDetected(BattleGroup& enemy) override { Attack(enemy); }
  void Attack(BattleGroup& enemy) override;
};

// Gives each boss of the troop a new routine. Entering throws for the prologue's boss, who has none: his troop needs an
// AstarothBattleAction.
class BossGroupAttackAction final : public SBUnitGroupAttack {
 public:
  using SBUnitGroupAttack::SBUnitGroupAttack;

 private:
  UnitAction* NewMemberAttack(Unit& unit) const override;
};

}  // namespace battle
