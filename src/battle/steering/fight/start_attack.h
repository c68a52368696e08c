// The close work of every attack, whoever chose the target: running up to it, and striking it.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "battle/steering/fight/swing.h"

namespace battle {

// Runs to a random place of the ring around the target. In every step it reports UEAttackTargetDestroy or
// UETargetInAttackRange when that is so. A foot soldier or rider who has hardly moved for a second reports UECrowd.
// Whoever fights in melee reports UEWedged when five seconds have brought him less far ahead than one should.
class SBUnitActionChaseTarget final : public UnitAction {
 public:
  SBUnitActionChaseTarget(Unit& unit, BattleObject& target, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTarget(target) {}

  void Enter() override;  // draws the place

 private:
  static constexpr int CrowdCheckInterval = 25, HeadwayCheckInterval = 125;  // steps

  void ActionUpdate() override;
  void OnResume() override;
  void UpdateCheckCrowd();
  void CheckHeadway();
  FVector2 Destination() const;
  void RunToRing();

  BattleObject& mTarget;
  FVector2 mPlaceOnRing;  // from the ring's centre
  int mCheckCrowdTick = CrowdCheckInterval;
  FVector2 mSamplePosition;  // the unit's, at the last check
  int mCheckHeadwayTick = HeadwayCheckInterval;
  FVector2 mHeadwayStart;
};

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
  bool mIsTargetGone = false;  // and the parent has been told
};

}  // namespace battle
