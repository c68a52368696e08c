// Groups and units that stay where they are.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "battle/units/idle_actions.h"

namespace battle {

// Does nothing, and leaves the members to their own actions.
class UnitGroupDebugAction final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;
};

// Lets all members idle.
class UnitGroupStaticIdleAction : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;

  void Enter() override;
};

// Lets all members idle, and reports GEAttackTargetDetected in every step in which an enemy is level with the group.
class UnitGroupIdleAction final : public UnitGroupStaticIdleAction {
 public:
  using UnitGroupStaticIdleAction::UnitGroupStaticIdleAction;

 private:
  void ActionUpdate() override;
};

// The idle of a unit that waits for the way to its target to clear.
class UnitBlockingAction final : public UnitIdleAction {
 public:
  using UnitIdleAction::UnitIdleAction;
};

// The unit stops and cheers after `wait` seconds. With a `time` above 0 it reports UEActionComplete in every step once
// that time, which includes the wait, has run below zero.
class UnitCheerAction final : public UnitAction {
 public:
  UnitCheerAction(Unit& unit, FInt time, FInt wait, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTime(time), mWait(wait), mTiming(time > 0) {}

  void Enter() override;

 private:
  void ActionUpdate() override;
  void Cheer();

  FInt mTime;
  FInt mWait;
  bool mTiming;
};

}  // namespace battle
