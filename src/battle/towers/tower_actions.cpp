/*
 * Drives towers with counters that are lowered once in each step. The group's action counts down
 * and hands every member its root action; the root then swaps its child action whenever a child's
 * event reports a target found, lost or destroyed. An attack runs in cycles, each with one drawn
 * clip, one moment for the shot and one end, where the target is judged.
 */
#include "battle/towers/tower_actions.h"

#include <algorithm>

#include "battle/core/battle_object_manager.h"
#include "battle/state_walk.h"
#include "battle/steering/steps.h"
#include "battle/towers/tower_group.h"
#include "battle/units/unit_helper.h"
#include "core/random.h"

namespace battle {

// The delay is at least 1 because the countdown is lowered before it is compared with 0: starting
// from 0 it would go to -1 and the towers would never wake.
TowerGroupBattleAction::TowerGroupBattleAction(TowerGroup& group, FInt delay, TowerGroupAction* parent)
    : TowerGroupAction(group, parent), mDelayTick(std::max(StepsIn(delay), 1)) {}

void TowerGroupBattleAction::ActionUpdate() {
  TowerGroupAction::ActionUpdate();
  // The counter runs on below zero, so the actions are handed out only once.
  if (--mDelayTick != 0) return;
  for (BattleObject* member : mGroup.MemberList())
    member->ChangeAction(Make<TowerBattleAction>(static_cast<Tower&>(*member)));
}

void TowerGroupBattleAction::Walk(StateWalk& walk) const { walk("delay", mDelayTick); }

void TowerBattleAction::Enter() {
  TowerAction::Enter();
  ChangeAction(NewSearch(10));
}

void TowerBattleAction::HandleActionEvent(ActionEvent& event) {
  if (const auto* found = event.As<TEAttackTargetFound>())
    ChangeAction(NewAttack(*found->foundTarget));
  else if (event.Is<TEAttackTargetLost>() || event.Is<TEAttackTargetDestroy>())
    ChangeAction(NewSearch(0));
}

TowerAction* TowerBattleAction::NewSearch(int startTick) {
  if (mTower.RID == Tower::ArrowRid) return Make<TowerArrowFindTargetAction>(mTower, startTick, this);
  return Make<TowerFindTargetAction>(mTower, startTick, this);
}

TowerAction* TowerBattleAction::NewAttack(Unit& target) {
  if (mTower.RID == Tower::CannonRid) return Make<TowerCannonStartAttackAction>(mTower, target, this);
  return Make<TowerStartAttackAction>(mTower, target, this);
}

void TowerFortBattleAction::HandleActionEvent(ActionEvent& event) {
  const auto* ended = event.As<TAAnimationEndEvent>();
  if (ended && ended->animationName == "Close") ChangeAction(NewSearch(0));
  // The base ignores the animation event, so one event never changes the action twice. Found and
  // lost targets pass through to it.
  TowerBattleAction::HandleActionEvent(event);
}

TowerAction* TowerFortBattleAction::NewSearch(int startTick) {
  return Make<TowerFindTargetAction>(mTower, startTick, this);
}

TowerAction* TowerFortBattleAction::NewAttack(Unit& target) {
  return Make<TowerStartAttackAction>(mTower, target, this);
}

void TowerFindTargetAction::ActionUpdate() {
  TowerAction::ActionUpdate();
  // A start of 0 becomes -1 and searches in the first step. A start of 10 searches in steps 10,
  // 18, 26 and so on.
  if (--mIntervalTick > 0) return;
  if (Unit* const target = FindTarget()) SendActionEventUpwards(TEAttackTargetFound{target});
  mIntervalTick = 8;
}

Unit* TowerFindTargetAction::FindTarget() const {
  return BattleObjectManager::FindNearestUnit(mTower.MapPos(), mTower.AttackRadius, mTower.MiniAttackRadius,
                                              mTower.EnemySide, EUnitFlag::All);
}

void TowerFindTargetAction::Walk(StateWalk& walk) const { walk("search", mIntervalTick); }

Unit* TowerArrowFindTargetAction::FindTarget() const {
  if (Unit* const inRing = TowerFindTargetAction::FindTarget()) return inRing;
  Unit* nearest = nullptr;
  // The start value is also a limit: an archer 100 away has a squared distance of 10000 and is not
  // taken. Of two equally near archers the earlier in the list wins.
  FInt nearestSqrDistance = 9999;
  for (BattleObject* attacker : mTower.Attackers) {
    if (attacker->IsDead() || attacker->RID != chara::Archer) continue;
    const FInt sqrDistance = (attacker->MapPos() - mTower.MapPos()).SqrMagnitude();
    if (sqrDistance >= nearestSqrDistance) continue;
    nearest = static_cast<Unit*>(attacker);
    nearestSqrDistance = sqrDistance;
  }
  return nearest;
}

// mTickToChangeTarget is set once and spans all attacks on this target, whereas StartCycle renews
// the other two counters.
TowerStartAttackAction::TowerStartAttackAction(Tower& tower, Unit& attackTarget, TowerAction* parent)
    : TowerAction(tower, parent), mTarget(attackTarget), mTickToChangeTarget(StepsIn(tower.SecondsToChangeTarget)) {}

void TowerStartAttackAction::Enter() {
  TowerAction::Enter();
  StartCycle();
}

void TowerStartAttackAction::ActionUpdate() {
  TowerAction::ActionUpdate();
  --mDoAttackTick;
  --mTotalAttackTick;
  --mTickToChangeTarget;
  Attack();
}

void TowerStartAttackAction::Attack() {
  // Both tests want exactly 0 after the lowering, so a shot counter of 12 fires in the twelfth
  // step. It must start at 1 or more and not above the cycle's length, or the cycle passes without
  // a shot.
  if (mDoAttackTick == 0) Shoot();
  if (mTotalAttackTick == 0) EndCycle();
}

void TowerStartAttackAction::StartCycle() {
  // The index picks both the clip and the step of its shot, so the list of damage frames needs an
  // entry for every entry of this one.
  const int index = core::SyncRandom::Sync.Range(0, static_cast<int>(mTower.TotalAttackAnimationFrame.size()));
  mTower.PlayAttackAnimation(index);
  mDoAttackTick = mTower.AttackAnimationDamageFrame.at(index);
  // AttackSpeed is used as the seconds from one attack to the next, so a larger value means slower
  // fire.
  mTotalAttackTick = StepsIn(mTower.AttackSpeed());
  mHasAttacked = false;
}

void TowerStartAttackAction::Shoot() {
  if (!mIsTargetGone) mTower.DoAttack(mTarget);
  mHasAttacked = true;
}

// The next attack begins, with its draw, also when the target is given up.
void TowerStartAttackAction::EndCycle() {
  if (mTarget.IsDead()) {
    mIsTargetGone = true;
    SendActionEventUpwards(TEAttackTargetDestroy{&mTarget});
  } else if (!mTower.IsInAttackRange(mTarget) || mTickToChangeTarget < 0) {
    // StartCycle still follows below, and this flag keeps Shoot from firing at a target that has
    // been given up.
    mIsTargetGone = true;
    SendActionEventUpwards(TEAttackTargetLost{&mTarget});
  }
  StartCycle();
}

void TowerStartAttackAction::Walk(StateWalk& walk) const {
  walk("target", mTarget.Id);
  walk("shot", mDoAttackTick);
  walk("cycle", mTotalAttackTick);
}

void TowerCannonStartAttackAction::Attack() {
  if (!TurnGun()) return;
  // The counters go on falling while the gun turns, so they may be far below zero here, and
  // mHasAttacked limits the attack to one shot. If aiming outlasts the cycle, shot and end fall in
  // the same step, in this order.
  if (mDoAttackTick < 1 && !mHasAttacked) Shoot();
  if (mTotalAttackTick < 1) EndCycle();
}

bool TowerCannonStartAttackAction::TurnGun() {
  constexpr FInt DegreesPerStep = 10;
  constexpr FInt AimedWithin = 11;
  const FVector2 offset = mTarget.MapPos() - mTower.MapPos();
  const FInt desired = Tower::GunAngleOf(offset.SqrMagnitude() < FInt::_0_0_0_1 ? FVector2(1, 0) : offset.Normalize());
  FInt turn = desired - mTower.GunAngle;
  // Takes the shorter way round: from 350 to 10 the difference of -340 becomes +20.
  if (turn > 180)
    turn -= 360;
  else if (turn < -180)
    turn += 360;

  // The tolerance is larger than one step of turning, so the gun cannot swing past its aim. From
  // 50 degrees off, four steps turn it by 10 each, and the fifth finds 10 left, snaps to the
  // target and reports success.
  if (FInt::Abs(turn) < AimedWithin) {
    mTower.GunAngle = desired;
    return true;
  }
  mTower.GunAngle += turn < 0 ? -DegreesPerStep : DegreesPerStep;
  return false;
}

void TowerPlayAnimationAction::Enter() {
  TowerAction::Enter();
  Show(cue::Clip{&mTower, mAnimationName});
}

void TowerPlayAnimationAction::ActionUpdate() {
  TowerAction::ActionUpdate();
  // The end comes from the given time, not from the clip, so the caller must pass a time that fits
  // it.
  mAnimationTime -= core::TimeClock::DeltaTime;
  if (mAnimationTime <= 0) SendActionEventUpwards(TAAnimationEndEvent{mAnimationName});
}

}  // namespace battle
