// How the units of the playground's flock mode carry out their orders. They report nothing.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "battle/steering/move/group_chase.h"

namespace battle {

// The base of the three approaches below: the unit runs straight at the goal, and slower inside a radius. If it begins
// within a step of its goal, it has arrived and does nothing.
class FlockApproachAction : public UnitAction {
 public:
  void Enter() override;
  bool HasArrived() const { return mHasArrived; }

 protected:
  FlockApproachAction(Unit& unit, FVector2 targetPosition, FInt slowRadius, UnitAction* parent);

  bool IsNear(FVector2 point) const;
  bool IsInSlowRadius(FVector2 point) const;
  void Approach(FVector2 point);  // arrives once it is near
  void Arrive();

  FVector2 mTargetPosition;
  FInt mSlowRadius;
  bool mHasArrived = false;

 private:
  FInt mSqrMinDistance;
};

class SBUnitActionFlockArrive final : public FlockApproachAction {
 public:
  SBUnitActionFlockArrive(Unit& unit, FVector2 targetPos, UnitAction* parent = nullptr);

 private:
  void ActionUpdate() override;
};

// Runs to the target and stays there, even when the target walks on.
class SBUnitActionFlockChaseTarget final : public FlockApproachAction {
 public:
  SBUnitActionFlockChaseTarget(Unit& unit, Unit& target, UnitAction* parent = nullptr);

 private:
  void ActionUpdate() override;

  Unit& mTarget;
};

// Attacks the target whenever it is in range, and stands still once it is dead.
class SBUnitActionFlockAttack final : public FlockApproachAction {
 public:
  SBUnitActionFlockAttack(Unit& unit, Unit& target, UnitAction* parent = nullptr);

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void AttackOrApproach();

  Unit& mTarget;
};

// Waits for ActionEventFlockTest, and obeys Move and Follow.
class SBUnitActionFlockDebug final : public UnitAction {
 public:
  using UnitAction::UnitAction;

 private:
  void HandleActionEvent(ActionEvent& event) override;
};

// Does nothing: the member keeps the velocity that it has.
class SBUnitActionFlockFollowGroup final : public UnitAction {
 public:
  using UnitAction::UnitAction;
};

// Runs with its group as in a battle's chase, but does not restore the run animation after a cast or a stun.
class SBUnitActionFlock final : public SBUnitActionChase {
 public:
  using SBUnitActionChase::SBUnitActionChase;

 private:
  void OnResume() override {}
};

}  // namespace battle
