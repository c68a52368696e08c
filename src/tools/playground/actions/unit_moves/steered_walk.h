// Walks that aim anew in every step, so that a push does not make the unit miss its goal. They report nothing.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

// Runs to a point, and to each click, and stops within about 0.32 map units of it.
class SBUnitActionMoveToPoint : public UnitAction {
 public:
  SBUnitActionMoveToPoint(Unit& unit, FVector2 targetPos, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTargetPos(targetPos) {}

  void Enter() override;
  bool IsArrivalTarget() const;

 protected:
  virtual void SetTargetPosition(FVector2 point);
  virtual void Steer();  // in each step until the unit has arrived

  FVector2 mTargetPos;

 private:
  void ActionUpdate() final;
  void HandleActionEvent(ActionEvent& event) final;

  bool mIsArrival = false;
};

// Waits for a click. It then gathers speed and turns with no more than BoidConfig::MaxForce.
class SBUnitSeekAction final : public SBUnitActionMoveToPoint {
 public:
  explicit SBUnitSeekAction(Unit& unit, UnitAction* parent = nullptr) : SBUnitActionMoveToPoint(unit, {}, parent) {}

  void Enter() override;
  FVector2 SeekForce() const;

 private:
  void SetTargetPosition(FVector2 point) override { mTargetPos = point; }
  void Steer() override;

  FInt mEpsilon;  // the square of one step's run
};

using SBUnitFeelAction = SBUnitSeekAction;

// Stands until its owner gives it one of the orders below.
class SBUnitActionMovement final : public UnitAction {
 public:
  enum class EMode { None, MoveToPoint, MoveToUnit, FollowGroup, FollowFormation };

  explicit SBUnitActionMovement(Unit& unit, UnitAction* parent = nullptr);

  // These two slow down near the goal and stop within a step of it.
  void MoveToPoint(FVector2 targetPoint, FInt slowRadius);
  void MoveToUnit(Unit& targetUnit);
  void FollowGroup(UnitGroup& group);  // keeps the group's velocity until the group stops
  void FollowFormation();              // leaves the unit to itself
  void Stop();
  EMode Mode() const { return mMode; }

 private:
  void ActionUpdate() override;
  void Start(EMode mode);
  void Approach(FVector2 point);
  void KeepPace();

  EMode mMode = EMode::None;
  FVector2 mTargetMovePoint;
  Unit* mTargetUnit = nullptr;
  UnitGroup* mTargetGroup = nullptr;
  FInt mSlowRadius;
  FInt mSqrMinDistance;
  FVector2 mLastVelocity;  // the group's
};

}  // namespace battle
