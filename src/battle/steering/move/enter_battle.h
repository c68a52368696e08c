// How a troop comes onto the field and leaves it while the player arranges his army.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

// Scatters the members around their slots, with three draws for each, and lets them run in.
class SBUnitGroupEnterBattle final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;

  void Enter() override;
  // Whether the group has this action and one of its members has not reached his slot.
  static bool IsEntering(const UnitGroup& group);
};

// Lets the members run off. Whoever gave the action removes the group afterwards.
class SBUnitGroupLeaveBattle final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;

  void Enter() override;
};

// The unit waits unseen for up to ten steps, fades in as it runs to its slot, and turns to its group's start direction.
class SBUnitActionEnterBattle final : public UnitAction {
 public:
  SBUnitActionEnterBattle(Unit& unit, FInt moveSpeed, UnitAction* parent = nullptr);  // draws the wait

  bool IsStop() const { return mIsStop; }  // the unit stands on its slot

 private:
  void ActionUpdate() override;
  void StartRun(float fadeSeconds);

  FVector2 mGoalPos;
  FInt mMoveSpeed;
  int mWaitTick;
  int mWaitChangeDirectionTick = 8;
  bool mIsSlowDown = false;
  bool mIsStop = false;
};

// The unit runs towards +X, which is backwards for the player's side, and fades out.
class SBUnitActionLeaveBattle final : public UnitAction {
 public:
  SBUnitActionLeaveBattle(Unit& unit, FInt moveSpeed, UnitAction* parent = nullptr);

 private:
  void ActionUpdate() override;

  FInt mMoveSpeed;
  FInt mFadeX;  // beyond which it fades
  int mWaitTimeTick = 5;
  bool mIsFading = false;
};

}  // namespace battle
