// How the kinds of armies differ from the plain behaviour of a troop (battle_action.h).
#pragma once
#include "battle/tactics/battle_action.h"

namespace battle {

struct BattleGroupData;

// Makes the battle behaviour for the group's kind of troop, with the path and the preferred target of `data`.
UnitGroupAction* CreateDefaultBattleGroupAction(UnitGroup& group, const BattleGroupData& data);

// Archers shoot in volleys.
class ArcherBattleAction final : public UnitGroupBattleAction {
 public:
  using UnitGroupBattleAction::UnitGroupBattleAction;

 private:
  void OnTargetInSight(BattleGroup& enemy) override { Attack(enemy); }
  void Attack(BattleGroup& enemy) override;
  bool IsAttacking() const override;
};

// Other shooters aim for themselves.
class RangedBattleAction : public UnitGroupBattleAction {
 public:
  using UnitGroupBattleAction::UnitGroupBattleAction;

 private:
  void OnTargetInSight(BattleGroup& enemy) override { Attack(enemy); }
  void Attack(BattleGroup& enemy) override;
  bool IsAttacking() const override;
};

// Shooters whose soldiers carry the state that blows them up.
class SaboteurBattleAction final : public RangedBattleAction {
 public:
  using RangedBattleAction::RangedBattleAction;
  void Enter() override;
};

// Wolves heal by the damage that they deal.
class WolfGroupBattleAction final : public UnitGroupBattleAction {
 public:
  using UnitGroupBattleAction::UnitGroupBattleAction;
  void Enter() override;
};

// The base of warriors and ghosts: a blow can draw them to a new target once a second.
class MeleeBattleAction : public UnitGroupBattleAction {
 public:
  using UnitGroupBattleAction::UnitGroupBattleAction;

 protected:
  void ActionUpdate() override;
  void OnTargetInSight(BattleGroup& enemy) override { Attack(enemy); }
  FVector2 GoalAfterMarch() const override;
};

// Warriors charge the enemy that they meet on the march, and turn on a troop that charges them.
class WarriorBattleAction final : public MeleeBattleAction {
 public:
  using MeleeBattleAction::MeleeBattleAction;

 private:
  void HandleActionEvent(ActionEvent& event) override;
  void OnTargetDetected(BattleGroup& enemy) override;
  FVector2 OpeningGoal() const override;
  FVector2 GoalWithoutEnemy() const override { return GoalAfterMarch(); }
  void OnCharged(BattleGroup& charger);
};

// A troop of ghosts fades away, and dies after `duration` seconds.
class SplitSoulBattleAction : public MeleeBattleAction {
 public:
  SplitSoulBattleAction(UnitGroup& group, BattleGroup* preferred, std::vector<FVector2> wayPoints,
                        UnitGroupAction* parent, FInt duration, bool marching)
      : MeleeBattleAction(group, preferred, std::move(wayPoints), parent, marching), mLastTime(duration) {}

 protected:
  static constexpr int GhostSeconds = 15;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void Walk(StateWalk& walk) const override;

  FInt mLastTime;  // seconds left
};

class GhostRiderBattleAction final : public SplitSoulBattleAction {
 public:
  GhostRiderBattleAction(UnitGroup& group, BattleGroup* preferred, std::vector<FVector2> wayPoints,
                         UnitGroupAction* parent, bool marching)
      : SplitSoulBattleAction(group, preferred, std::move(wayPoints), parent, GhostSeconds, marching) {}
};

}  // namespace battle
