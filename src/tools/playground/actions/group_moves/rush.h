#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

class BattleGroup;

// Steers the group to a point. It stops within five steps of it and sends SBUnitGroupChaseStop to its members. A group
// that begins that near stands still and sends nothing. The parent gets no event.
class GroupRushAction : public UnitGroupAction {
 public:
  void Enter() override;
  bool IsChased() const { return mIsChased; }
  std::string DebugInfo() const override;

 protected:
  GroupRushAction(UnitGroup& group, FVector2 chasePoint, UnitGroupAction* parent)
      : UnitGroupAction(group, parent), mChasePoint(chasePoint) {}

  virtual FVector2 GroupPosition() const = 0;  // the point of the group that must come near
  virtual FVector2 StartVelocity() const = 0;
  virtual void Steer() = 0;  // steers and moves for one step
  void OnBeginChasing();

  FVector2 mChasePoint;
  bool mIsChased = false;

 private:
  void ActionUpdate() final;
  bool IsNearChasePoint() const;

  FInt mSqrMinDistance;
};

// Rushes in formation to where the target's centre is when the action is made.
class UnitGroupDashAction final : public GroupRushAction {
 public:
  UnitGroupDashAction(UnitGroup& group, const BattleGroup& targetGroup, UnitGroupAction* parent = nullptr);

  void Enter() override;

 private:
  FVector2 GroupPosition() const override;
  FVector2 StartVelocity() const override;
  void Steer() override;

  FInt mSqrSpeed;  // read on entering
};

}  // namespace battle
