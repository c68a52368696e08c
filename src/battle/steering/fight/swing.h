#pragma once

namespace battle {

class BattleObject;
class StateWalk;
class Unit;

// The timer of a unit's normal attacks. Its counters are steps. They run on below 0, and events happen at exactly 0.
struct Swing {
  // Turns the unit to the target and plays attack animation `index`. The animation is hurried when the attack interval
  // is shorter, and the blow keeps its place in it.
  void Begin(Unit& unit, BattleObject& target, int index, int intervalSteps);
  // Starts only the timer and the animation, for a swing that is no attack.
  void Play(Unit& unit, int index, int intervalSteps);
  // Returns the steps from the start of a swing to its blow, when the next swing starts after `intervalSteps`. With 0
  // no blow falls.
  static int StepsToBlow(int blowFrame, int length, int intervalSteps);
  bool IsBlowDue() const { return !HaveAttack && DoAttackFrame == 0; }
  void Step() {
    --EndAttackFrame;
    --DoAttackFrame;
    --AttackFrame;
  }
  void Walk(StateWalk& walk) const;

  int AttackAnimIndex = 0;
  int DoAttackFrame = 0;   // until the blow
  int EndAttackFrame = 0;  // until the animation ends
  int AttackFrame = 0;     // until the next swing
  bool HaveAttack = true;  // no blow is on its way
};

}  // namespace battle
