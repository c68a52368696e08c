// Root actions of a unit that has nothing to fight. They decide where it goes, and leave the walking to a child.
#pragma once
#include "battle/actions/commands.h"
#include "battle/core/kinds.h"

namespace battle {

// Like UnitIdleAction, but the unit keeps its velocity.
class UnitWaitAction final : public UnitAction {
 public:
  UnitWaitAction(Unit& unit, FInt time, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTime(time), mTiming(time > 0) {}

  void Enter() override;

 private:
  void ActionUpdate() override;

  FInt mTime;  // seconds left
  bool mTiming;
};

// Rests for about three seconds, walks to a random point of the map, and so on for ever. Two draws for each walk.
class WanderAction final : public UnitAction {
 public:
  using UnitAction::UnitAction;

  void Enter() override;

 private:
  void HandleActionEvent(ActionEvent& event) override;
  void Rest();
};

using WanderCommand = CommandFor<WanderAction>;

// Like WanderAction, but without the rests.
class XXUnitActionDebugWander final : public UnitAction {
 public:
  using UnitAction::UnitAction;

  void Enter() override;

 private:
  void HandleActionEvent(ActionEvent& event) override;
  void WalkOn();
};

// Walks to each click.
class XXUnitActionDebug final : public UnitAction {
 public:
  using UnitAction::UnitAction;

 private:
  void HandleActionEvent(ActionEvent& event) override;
};

// Flies to the far edge of the map and crashes there: the unit strikes itself in every step until it is dead.
class GyrocopterAi final : public UnitAction {
 public:
  using UnitAction::UnitAction;

  void Enter() override;

 private:
  void HandleActionEvent(ActionEvent& event) override;
};

}  // namespace battle
