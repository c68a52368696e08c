// A group sends each member to a point of its own and waits for them all.
#pragma once
#include <vector>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

class Command;

// The base of the two actions below. They report GEActionComplete once, when the last member has arrived; never if one
// dies on the way.
class GatheringAction : public UnitGroupAction {
 public:
  bool IsComplete() const { return mIsComplete; }

 protected:
  GatheringAction(UnitGroup& group, UnitGroupAction* parent);
  virtual bool IsOwnKind(const Command& command) const = 0;

  int mUnitNumToWait;

 private:
  void HandleActionEvent(ActionEvent& event) final;

  std::vector<const Unit*> mFinishedUnits;
  bool mIsComplete = false;
};

// Puts the formation's centre on a point. The members walk to their slots there.
class UnitGroupFormationAction final : public GatheringAction {
 public:
  UnitGroupFormationAction(UnitGroup& group, FVector2 centerPos, FVector2 direction, UnitGroupAction* parent = nullptr)
      : GatheringAction(group, parent), mCenterPos(centerPos), mDirection(direction) {}
  UnitGroupFormationAction(UnitGroup& group, FVector2 centerPos,
                           UnitGroupAction* parent = nullptr);  // keeps the heading

  void Enter() override;

 private:
  bool IsOwnKind(const Command& command) const override;

  FVector2 mCenterPos;
  FVector2 mDirection;
};

// The members walk to random points within 2 map units of the group's position along each axis. Two draws for each.
class UnitGroupSeparationAction final : public GatheringAction {
 public:
  explicit UnitGroupSeparationAction(UnitGroup& group, UnitGroupAction* parent = nullptr)
      : GatheringAction(group, parent) {}

  void Enter() override;

 private:
  bool IsOwnKind(const Command& command) const override;
};

}  // namespace battle
