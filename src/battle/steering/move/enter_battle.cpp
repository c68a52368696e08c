/*
 * Brings units onto their formation slots and takes them off again with paired actions for group
 * and unit. The group action does its work once, in Enter, by handing out unit actions, which then
 * count steps and set velocities in their own updates. IsEntering looks back at those unit actions
 * to see whether the entry still goes on.
 */
#include "battle/steering/move/enter_battle.h"

#include <algorithm>

#include "battle/groups/unit_group.h"
#include "battle/units/idle_actions.h"
#include "core/random.h"

namespace battle {

static constexpr FInt EnterAndLeaveSpeed = 13;

void SBUnitGroupEnterBattle::Enter() {
  UnitGroupAction::Enter();
  for (Unit* unit : mGroup.UnitList()) {
    const FInt radius = core::SyncRandom::Sync.Range(4_fi, 8_fi);
    const FInt angle = core::SyncRandom::Sync.Range(FInt::Zero, FInt::TwoPIF);
    unit->SetMapPos(unit->MapPos() + FVector2(FInt::Cos(angle), FInt::Sin(angle)) * radius);
    unit->ChangeAction(Make<SBUnitActionEnterBattle>(*unit, EnterAndLeaveSpeed));
  }
}

// A member that still waits counts as entering. One that has gone on to its idle action fails the
// cast and counts as arrived; an empty group gives false.
bool SBUnitGroupEnterBattle::IsEntering(const UnitGroup& group) {
  if (!dynamic_cast<const SBUnitGroupEnterBattle*>(group.CurAction())) return false;
  return std::ranges::any_of(group.UnitList(), [](const Unit* unit) {
    const auto* entering = dynamic_cast<const SBUnitActionEnterBattle*>(unit->CurAction);
    return entering && !entering->IsStop();
  });
}

void SBUnitGroupLeaveBattle::Enter() {
  UnitGroupAction::Enter();
  for (Unit* unit : mGroup.UnitList()) unit->ChangeAction(Make<SBUnitActionLeaveBattle>(*unit, EnterAndLeaveSpeed));
}

SBUnitActionEnterBattle::SBUnitActionEnterBattle(Unit& unit, FInt moveSpeed, UnitAction* parent)
    : UnitAction(unit, parent),
      mGoalPos(unit.UnitGroup()->CalcFormationMapPos(unit)),
      mMoveSpeed(moveSpeed),
      mWaitTick(2 * core::SyncRandom::Sync.Range(0, 6)) {
  Show(cue::FadeSprite{&unit, 0, 0});
  if (mWaitTick == 0) StartRun(0.4f);
}

void SBUnitActionEnterBattle::StartRun(float fadeSeconds) {
  mUnit.ChangeDirectionAndVelocity(mGoalPos - mUnit.MapPos(), mMoveSpeed);
  Show(cue::FadeSprite{&mUnit, 1, fadeSeconds});
}

void SBUnitActionEnterBattle::ActionUpdate() {
  UnitAction::ActionUpdate();
  if (mWaitTick > 0) {
    if (--mWaitTick == 0) StartRun(0.2f);
    return;
  }
  // The limits are squared: the slow run begins about 1.73 from the slot, the snap comes at about
  // 0.32.
  if (!mIsStop && (mGoalPos - mUnit.MapPos()).SqrMagnitude() <= FInt::_0_1) {
    mUnit.Velocity = FVector2::Zero;
    mUnit.SetMapPos(mGoalPos);
    mIsStop = true;
  }
  if (!mIsSlowDown && (mGoalPos - mUnit.MapPos()).SqrMagnitude() <= 3) {
    mUnit.ChangeDirectionAndVelocity(mGoalPos - mUnit.MapPos(), 4);
    mIsSlowDown = true;
  }
  // The count of 8 begins in the update of arrival, so the turn comes seven updates later.
  if (mIsStop && --mWaitChangeDirectionTick == 0) {
    mUnit.ChangeDirection(mUnit.Group->StartDirection);
    mUnit.ChangeAction(Make<UnitIdleStaticAction>(mUnit));
  }
}

SBUnitActionLeaveBattle::SBUnitActionLeaveBattle(Unit& unit, FInt moveSpeed, UnitAction* parent)
    : UnitAction(unit, parent), mMoveSpeed(moveSpeed), mFadeX(unit.MapPos().X + 4) {}

void SBUnitActionLeaveBattle::ActionUpdate() {
  UnitAction::ActionUpdate();
  // Four updates return here and the fifth starts the run. After that the counter is negative, so
  // the velocity is not set again while the fade check goes on.
  if (--mWaitTimeTick > 0) return;
  if (mWaitTimeTick == 0) mUnit.ChangeDirectionAndVelocity({1, 0}, mMoveSpeed);
  if (!mIsFading && mUnit.MapPos().X > mFadeX) {
    Show(cue::FadeSprite{&mUnit, 0, 0.2f});
    mIsFading = true;
  }
}

}  // namespace battle
