#pragma once
#include "battle/actions/commands.h"
#include "core/fint.h"

namespace battle {

// The unit stands still. With a time above 0 (seconds) it reports UEActionComplete in every step once that time has run
// below zero; without one it rests until it is replaced.
class UnitIdleAction : public UnitAction {
 public:
  explicit UnitIdleAction(Unit& unit, core::FInt time = 0, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTime(time), mTiming(time > 0) {}

  void Enter() override;
  bool IsCommandComplete() const override { return mTime < 0; }

 protected:
  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;

 private:
  core::FInt mTime;
  bool mTiming;
};

// An idle that also pins the unit: the late step neither moves it nor changes its animation.
class UnitIdleStaticAction final : public UnitIdleAction {
 public:
  using UnitIdleAction::UnitIdleAction;

  void Enter() override;
  void Exit() override;
};

// What a unit without a command does: an endless idle.
class UnitDefaultAction final : public UnitAction {
 public:
  using UnitAction::UnitAction;

  void Enter() override;
};

using StartIdleCommand = CommandFor<UnitIdleAction>;
using StartStaticIdleCommand = CommandFor<UnitIdleStaticAction>;

}  // namespace battle
