// Abnormal states take a unit out of its behaviour for a while: it slides, flies or stands stunned.
//
//   unit.AddAbnormalState(Make<SBUnitStateStun>(unit, 2));
//
// While a unit has an abnormal state, its actions rest and only these states run, each moving the unit by itself.
// Constructors draw random numbers and turn the unit even when it then refuses the state, and replays depend on that:
// do not check first.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "battle/presentation.h"
#include "battle/states/state_kinds.h"

namespace battle {

class SBUnitAbnormalState : public UnitAction {
 public:
  virtual bool IsFinished() const { return Duration <= 0; }

  EUnitAbnormalStateKind Kind;
  FInt Duration;  // seconds left

 protected:
  SBUnitAbnormalState(Unit& unit, EUnitAbnormalStateKind kind, FInt duration)
      : UnitAction(unit), Kind(kind), Duration(duration) {}

  void ActionUpdate() override;  // counts the time down
  void Walk(StateWalk& walk) const override;
  void Slide(FVector2 velocity);  // moves the unit by one step
  EffectId PlayStunEffect() const;
};

class SBUnitStateStun final : public SBUnitAbnormalState {
 public:
  SBUnitStateStun(Unit& unit, FInt duration) : SBUnitAbnormalState(unit, EUnitAbnormalStateKind::Stun, duration) {}
  void Enter() override;
  void Exit() override;

 private:
  EffectId mEffect = EffectId::None;
};

// The unit stands, and after `duration` blows itself up with the enemies beside it. The state has the kind None, so no
// mask refuses it, and it ends only with its unit.
class SBUnitStateSuicide final : public SBUnitAbnormalState {
 public:
  SBUnitStateSuicide(Unit& unit, FInt duration) : SBUnitAbnormalState(unit, EUnitAbnormalStateKind::None, duration) {}
  void Enter() override;
  bool IsFinished() const override { return false; }

 private:
  void ActionUpdate() override;

  bool mIsBlast = false;
};

}  // namespace battle
