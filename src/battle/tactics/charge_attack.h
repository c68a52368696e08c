#pragma once
#include <vector>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "battle/steering/move/rear_dust.h"
#include "core/shapes.h"

namespace battle {

class BattleGroup;
class BattleObject;

// A troop gathers speed, runs at an enemy group and strikes once at everybody in front of it. Only an army type that it
// beats is hurt and thrown back. It reports GEActionComplete after the strike, after four seconds, or when the enemy
// keeps drawing away.
class UnitGroupChargeAttackAction final : public UnitGroupAction {
 public:
  UnitGroupChargeAttackAction(UnitGroup& group, BattleGroup& target, UnitGroupAction* parent = nullptr);

  void Enter() override;
  void Exit() override;

  BattleGroup& ChargedGroup() const { return mTarget; }
  bool HasAttacked() const { return mHasAttacked; }  // also when the strike hit nobody

  // Returns the damage to victim `index` of `count` when shooters are charged. The total is three times `damagePoint`
  // for each victim; the first third of them share one half of it, and the rest the other half.
  static int DamageToRanged(int damagePoint, int index, int count);

 private:
  enum class Kind { Chasing, StartAttack, EndAttack };

  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;
  FInt CenterDistance() const;
  void MoveBoxes();
  void Accelerate();
  void WatchDistance();
  void Finish();
  bool IsPassedOver(const BattleObject& object) const;
  void CheckStart();
  void Strike();
  void CollisionResult(BattleObject& defenser, int damage);
  FVector2 GetChargeForce(const Unit& defenser) const;
  void ShowImpact(bool succeeded);

  BattleGroup& mTarget;
  std::vector<BattleObject*> mTargetObjects;  // the target's members at the start, also those who have died since
  Kind mKind = Kind::Chasing;
  FInt mTotalTime;
  int mDamagePoint;
  bool mHasAttacked = false;

  FInt mAccel;  // added to the group's base speed in each step
  FInt mMaxSpeed;
  FInt mOldSpeed;
  bool mIsSpeedUp = false;
  bool mIsAtMaxSpeed = false;

  FInt mLastDistance;
  int mStepsDrawingAway = 0;

  // Both lie ahead of the front rank.
  core::Box2D mStartAttackRange;  // an enemy in here starts the strike
  core::Box2D mAttackRange;       // enemies in here are struck; its base point is the point of impact

  EffectId mChargeEffect;  // the marker that runs ahead of the troop
  RearDust mDust;
};

}  // namespace battle
