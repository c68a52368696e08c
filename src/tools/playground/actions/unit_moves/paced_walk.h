// The playground's walks, which take up a new pace as soon as a modifier changes the unit's speed.
#pragma once
#include <vector>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

// The base of these walks. A change of speed makes the unit run in the direction that it faces, even if it had stopped.
class PacedWalkAction : public UnitAction {
 public:
  void Enter() override;
  void Exit() override;

 protected:
  PacedWalkAction(Unit& unit, UnitAction* parent) : UnitAction(unit, parent) {}

  virtual void OnMoveSpeedChanged() {}
  bool IsAt(FVector2 point) const;

  FInt mSqrRadius;  // the distance at which the unit has arrived, squared: one step's run
};

// Stops within a step of the goal and reports UEActionComplete once.
class XXUnitActionMoveToPoint final : public PacedWalkAction {
 public:
  XXUnitActionMoveToPoint(Unit& unit, FVector2 goal, UnitAction* parent = nullptr)
      : PacedWalkAction(unit, parent), mGoal(goal) {}

  void Enter() override;
  std::string DebugInfo() const override;

 private:
  void ActionUpdate() override;
  void OnMoveSpeedChanged() override { StopIfAtGoal(); }
  void StopIfAtGoal();

  FVector2 mGoal;
  bool mIsAtGoal = false;
};

// Passes within a step of each point. After the last it reports UEActionComplete in every step.
class XXUnitActionMoveByPath final : public PacedWalkAction {
 public:
  XXUnitActionMoveByPath(Unit& unit, std::vector<FVector2> path, UnitAction* parent = nullptr)
      : PacedWalkAction(unit, parent), mWayPoints(std::move(path)) {}

  void Enter() override;

 private:
  void ActionUpdate() override;
  void OnMoveSpeedChanged() override { GoOnIfAtWayPoint(); }
  void GoOnIfAtWayPoint();
  void TakeNextWayPoint();

  std::vector<FVector2> mWayPoints;  // the way points still ahead
};

// Follows a unit until their perception circles touch, and again once it has drawn a map unit further away. In every
// step it reports UEAttackTargetDestroy or UETargetInAttackRange when that is so.
class XXUnitActionChaseUnit final : public PacedWalkAction {
 public:
  XXUnitActionChaseUnit(Unit& unit, Unit& target, UnitAction* parent = nullptr);  // draws a slot of the target's ring

  void Enter() override;
  std::string DebugInfo() const override;

 private:
  enum class State { None, NotChased, Chasing, Chased };

  void ActionUpdate() override;
  void Follow(bool hasTargetMoved);

  State mState = State::None;
  Unit& mTarget;
  FVector2 mLastTargetPos;
  int mAttackCircleIndex;
  FInt mStopDistance;
};

}  // namespace battle
