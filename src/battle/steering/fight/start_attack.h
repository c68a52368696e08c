// The two halves of every attack, whoever chose the target: running up to it, and striking it.
#pragma once
#include <array>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "battle/steering/fight/swing.h"

namespace battle {

// Runs to a random place of the ring around the target. In every step it reports UEAttackTargetDestroy or
// UETargetInAttackRange when that is so.
//
// A unit that has hardly moved for a second gets a longer reach; a soldier or boss in melee also reports UECrowd. A
// unit that gets less far ahead in five seconds than it should in one reports UEWedged, and steps aside to get around
// those in its way. Only steps in which the unit runs count, so a stun or a cast does not start them anew.
class SBUnitActionChaseTarget final : public UnitAction {
 public:
  SBUnitActionChaseTarget(Unit& unit, BattleObject& target, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTarget(target) {}

  void Enter() override;  // draws the place

 private:
  void ActionUpdate() override;
  void OnResume() override;
  void Walk(StateWalk& walk) const override;
  void LookBack();
  FVector2 Destination() const;
  void RunToRing();

  BattleObject& mTarget;
  FVector2 mPlaceOnRing;           // from the ring's centre
  std::array<FVector2, 5> mTrail;  // its place after each of the last seconds of running, the latest last
  int mSecondsOnTrail = 0;
  int mUntilLookBack = 0;  // steps
};

// Lengthens the attack range of a unit whose comrades bar the way to its target.
void ReachFurther(Unit& unit);
// Lets a unit that chases step aside for two seconds, to the side to which it has already moved on its `way`.
void StepAside(Unit& unit, FVector2 ahead, FVector2 way);

// Swings at the target at the unit's attack speed. Only at the start of a swing does it report UEAttackTargetDestroy or
// UEAttackTargetLost, so a target that walks off during a swing is still struck.
class SBUnitActionStartAttack final : public UnitAction {
 public:
  SBUnitActionStartAttack(Unit& unit, BattleObject& attackTarget, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mAttackTarget(attackTarget) {}

  void Enter() override;
  void Exit() override;
  bool IsStartAttack() const override { return true; }

 private:
  void ActionUpdate() override;
  void OnResume() override;
  void Walk(StateWalk& walk) const override { mSwing.Walk(walk); }
  void StartAttack();
  bool IsTargetLostOrDead();
  void Strike();

  BattleObject& mAttackTarget;
  Swing mSwing;
  bool mIsEndAttack = false;   // the target was dead after the last blow
  bool mIsTargetGone = false;  // the target is dead or lost, and the parent has been told
};

}  // namespace battle
