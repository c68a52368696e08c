/*
 * Sets the counters of a swing when it starts; the owning action then calls Step once per update
 * and asks IsBlowDue.
 */
#include "battle/steering/fight/swing.h"

#include <algorithm>

#include "battle/state_walk.h"
#include "battle/units/unit.h"
#include "core/time_clock.h"

namespace battle {

void Swing::Begin(Unit& unit, BattleObject& target, int index, int intervalSteps) {
  ++unit.AttackCounter;
  // An attack counts as headway, so the seconds of running in vain start anew.
  unit.Headway = {unit.MapPos()};
  unit.OnStartAttack(target, index);
  Play(unit, index, intervalSteps);
}

void Swing::Play(Unit& unit, int index, int intervalSteps) {
  const int length = unit.GetAttackTotalFrame(index);
  AttackAnimIndex = index;
  EndAttackFrame = std::min(length, intervalSteps);
  DoAttackFrame = StepsToBlow(unit.GetAttackFrame(index), length, intervalSteps);
  AttackFrame = intervalSteps;
  HaveAttack = false;
  unit.PlayAttackAnimation(index, intervalSteps < length ? intervalSteps * core::TimeClock::DeltaTimeF : 0);
}

// The quotient is cut before the product, so frame 7 of 18 strikes after 6 steps. Recorded battles depend on that.
int Swing::StepsToBlow(int blowFrame, int length, int intervalSteps) {
  const FInt share = length > 0 ? FInt(blowFrame) / length : FInt();
  // Frame 9 of 18 at an interval of 12 strikes after 6 steps. A result of 0 is missed because the
  // owners test IsBlowDue before they begin a swing, and Step makes it -1 before the next test.
  return (share * std::min(length, intervalSteps)).ToInt();
}

void Swing::Walk(StateWalk& walk) const { walk("nextSwing", AttackFrame); }

}  // namespace battle
