// The unit actions that hold a member on its formation slot while its group moves. They never end by themselves.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

// The base of these actions. A member near its slot takes the group's velocity when the action begins and whenever the
// group turns, and it stops with the group. The unit must be in a UnitGroup.
class SlotKeepingAction : public UnitAction {
 public:
  enum class Kind { None, FollowGroup, ChaseGroup, Stop };

  void Enter() override;
  Kind MoveKind() const { return mMoveKind; }
  std::string DebugInfo() const override;

 protected:
  SlotKeepingAction(Unit& unit, UnitAction* parent);

  void HandleActionEvent(ActionEvent& event) override;
  void DetermineMoveKind();
  void Follow();
  FVector2 Slot() const;

  UnitGroup& mUnitGroup;
  Kind mMoveKind = Kind::None;
};

// Moves at the group's velocity and looks at the slot only now and then. It catches up at three times the speed that
// the unit had when the action was made.
class SBUnitGroupMoveAction : public SlotKeepingAction {
 public:
  explicit SBUnitGroupMoveAction(Unit& unit, UnitAction* parent = nullptr) : SBUnitGroupMoveAction(unit, parent, 3) {}

 protected:
  SBUnitGroupMoveAction(Unit& unit, UnitAction* parent, int chaseFactor);
  void ActionUpdate() override;

 private:
  FInt mChaseSpeed;
  FInt mEpsilon;            // the square of one step's run
  int mDirectionTimer = 0;  // steps until the next look
  FVector2 mDesiredPos;     // the slot at the last look
};

// Puts the member on its slot in every step. One that is too far off for that runs there at twice its speed.
class SBUnitActionFollowGroup final : public SlotKeepingAction {
 public:
  explicit SBUnitActionFollowGroup(Unit& unit, UnitAction* parent = nullptr);

 private:
  void ActionUpdate() override;

  FInt mChaseSpeed;
  FInt mEpsilon;  // the square of one step's run
};

// For a charge: carries the member on its slot at any speed. One that has fallen behind runs at the group's speed.
class SBUnitActionFormationChasing final : public SlotKeepingAction {
 public:
  explicit SBUnitActionFormationChasing(Unit& unit, UnitAction* parent = nullptr) : SlotKeepingAction(unit, parent) {}

  void Enter() override;
  void Exit() override;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  bool CarryOrRunTo(FVector2 slot);  // true when the member is near enough to be carried
};

}  // namespace battle
