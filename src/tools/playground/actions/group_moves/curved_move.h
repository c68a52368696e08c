// A group steers its reference point in curves: along way points, or after a point that moves.
#pragma once
#include <vector>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

// The base of the two moves along way points. Once the group is on the last one, they report GEActionComplete in every
// step.
class GroupPathAction : public UnitGroupAction {
 public:
  bool CheckIsMoveAtGoalPosition() const;
  std::string DebugInfo() const override;

 protected:
  GroupPathAction(UnitGroup& group, std::vector<FVector2> wayPoints, UnitGroupAction* parent)
      : UnitGroupAction(group, parent), mWayPoints(std::move(wayPoints)) {}
  FVector2 TakeWayPoint();

  std::vector<FVector2> mWayPoints;  // the way points still ahead
  FVector2 mGoal;
};

// Sets out at full speed along the group's heading and turns slowly. It gives the members no orders, and the group
// keeps its velocity at the end.
class UnitGroupMovePathAction final : public GroupPathAction {
 public:
  UnitGroupMovePathAction(UnitGroup& group, std::vector<FVector2> wayPoints, UnitGroupAction* parent = nullptr);

  void Enter() override;

 private:
  void ActionUpdate() override;
};

// Speeds up from a crawl and turns sharply, with the members on their slots. Way points inside the group are skipped.
class SBUnitGroupFormationMove final : public GroupPathAction {
 public:
  // The constructor already sets the group's velocity and its members' actions.
  SBUnitGroupFormationMove(UnitGroup& group, std::vector<FVector2> path, UnitGroupAction* parent = nullptr);

  void Enter() override;

 private:
  void ActionUpdate() override;
  void OnComplete();

  FInt mAccel;                   // added to the speed limit in each step
  FInt mMoveSpeed = FInt::_0_1;  // the present speed limit
  bool mIsAtMaxSpeed = false;
};

// Moves the group to one point, with the members running after their slots. The parent hears the path's
// GEActionComplete.
class UnitGroupMoveToPointAction final : public UnitGroupAction {
 public:
  UnitGroupMoveToPointAction(UnitGroup& group, FVector2 goal, UnitGroupAction* parent = nullptr)
      : UnitGroupAction(group, parent), mGoalPos(goal) {}

  void Enter() override;

 private:
  void HandleActionEvent(ActionEvent& event) override;

  FVector2 mGoalPos;
};

// Steers to a point, which GEChasePointChanged moves, and rests on it. It gives the members no orders.
class UnitGroupChaseAction final : public UnitGroupAction {
 public:
  UnitGroupChaseAction(UnitGroup& group, FVector2 chasePoint, UnitGroupAction* parent = nullptr)
      : UnitGroupAction(group, parent), mChasePoint(chasePoint) {}

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;

  FVector2 mChasePoint;
  bool mIsChased = false;
};

// Chases another group, and reports GEOnChasingTargetInSight and GEOnChasingTargetOutSight.
class UnitGroupChaseGroupAction final : public UnitGroupAction {
 public:
  UnitGroupChaseGroupAction(UnitGroup& group, UnitGroup& targetGroup, UnitGroupAction* parent = nullptr)
      : UnitGroupAction(group, parent), mTargetGroup(targetGroup) {}

  void Enter() override;

 private:
  void ActionUpdate() override;

  UnitGroup& mTargetGroup;
  FVector2 mLastPos{-100, -100};  // the target's place that the child was last told
  bool mIsTargetInSight = false;
};

// Chases the pointer, without any click.
class UnitGroupChaseMouseAction final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;

  void Enter() override;

 private:
  void ActionUpdate() override;

  FVector2 mLastMapPos;  // the pointer's place that the child was last told
};

}  // namespace battle
