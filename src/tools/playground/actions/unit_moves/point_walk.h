// A unit walks to a point, and the commands that send it there.
#pragma once
#include <vector>

#include "battle/actions/commands.h"
#include "battle/core/kinds.h"

namespace battle {

// Walks from point to point and is put exactly on each. From the step after the last one on, it reports
// UEActionComplete in every step.
class UnitMovePathAction final : public UnitAction {
 public:
  UnitMovePathAction(Unit& unit, std::vector<FVector2> wayPoints, UnitAction* parent = nullptr);

  void Enter() override;
  bool CheckIsMoveAtGoalPosition() const;

 private:
  void ActionUpdate() override;
  void SetOut(FVector2 from);

  std::vector<FVector2> mWayPoints;  // the way points still ahead
  FVector2 mGoal;
};

// Walks to one point. The parent hears UEActionComplete from the path, and then from this action as well.
class UnitMoveToPointAction final : public UnitAction {
 public:
  UnitMoveToPointAction(Unit& unit, FVector2 goal, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mGoal(goal) {}

  void Enter() override;
  bool IsCommandComplete() const override { return mIsComplete; }

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;

  FVector2 mGoal;
  bool mIsComplete = false;
};

// Carries the unit in a straight line to a point, which ActionEventUnitChasePointChanged moves. The late step leaves
// the unit alone meanwhile, or it would never come to rest on the point.
class UnitChaseAction final : public UnitAction {
 public:
  UnitChaseAction(Unit& unit, FVector2 chasePoint, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mChasePoint(chasePoint) {}

  void Enter() override;
  void Exit() override;
  bool IsCommandComplete() const override { return mIsChased; }

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;

  FVector2 mChasePoint;
  bool mIsChased = false;
};

// The command for an action that needs its unit and a point.
template <class ActionClass>
class PointCommand : public Command {
 public:
  explicit PointCommand(FVector2 point) : mPoint(point) {}

 private:
  UnitAction* CreateAction(Unit& unit) const final { return Make<ActionClass>(unit, mPoint); }

  FVector2 mPoint;
};

using StartChaseCommand = PointCommand<UnitChaseAction>;

// The same walk under two names, so that a group can tell which of its orders a member has carried out.
struct MovePointCommand final : PointCommand<UnitMoveToPointAction> {
  using PointCommand::PointCommand;
};
struct MoveToGroupFormationPointCommand final : PointCommand<UnitMoveToPointAction> {
  using PointCommand::PointCommand;
};

}  // namespace battle
