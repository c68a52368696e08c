#pragma once
#include <vector>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

// The group dashes at the nearest enemy at twice its speed. Each soldier closes with an enemy whom he touches, and a
// second after the first contact the ordinary attack begins. It does nothing unless that enemy is a troop.
class UnitGroupShieldAttackAction final : public UnitGroupAction {
 public:
  explicit UnitGroupShieldAttackAction(UnitGroup& group, UnitGroupAction* parent = nullptr);

  void Enter() override;
  void Exit() override;

 private:
  enum class Kind { Chasing, StartAttack, EndAttack };

  void ActionUpdate() override;
  void UpdateUnitStartAttack();

  Kind mKind = Kind::Chasing;
  UnitGroup* mAttackTarget;
  FInt mShieldAttackDuration = 1;             // seconds left
  int mUpdateAttackTick = 0;                  // steps until the next look for contacts
  std::vector<const Unit*> mUnitStartAttack;  // the soldiers who have an enemy
  std::vector<const Unit*> mUnitAttacked;     // the enemies whom a soldier has chosen
  FInt mOldSpeed;
};

// Closes to attack range of the target. It deals no damage and reports nothing.
class UnitShieldAttackAction final : public UnitAction {
 public:
  UnitShieldAttackAction(Unit& unit, Unit& target, UnitAction* parent = nullptr)
      : UnitAction(unit, parent), mTarget(target) {}

  void Enter() override;

 private:
  void ActionUpdate() override;
  void StopIfInRange();

  Unit& mTarget;
  bool mIsStop = false;
};

}  // namespace battle
