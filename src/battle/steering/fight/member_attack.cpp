/*
 * Drives one fighter through chasing, striking, blocking and idling, each a child action, with
 * mDoing as the record of which one runs. ActionUpdate makes the first choice after a drawn delay,
 * then measures headway and calls Reconsider once a second. In between, the children's events
 * cause the changes through HandleActionEvent, and the derived classes decide whom to engage.
 * Chase dereferences mTarget, so mDoing may be Chase only while there is a target.
 */
#include "battle/steering/fight/member_attack.h"

#include <utility>

#include "battle/actions/action_events.h"
#include "battle/core/battle_helper.h"
#include "battle/core/battle_object_manager.h"
#include "battle/state_walk.h"
#include "battle/steering/debug_text.h"
#include "battle/steering/fight/start_attack.h"
#include "battle/tactics/standing.h"
#include "battle/units/unit.h"
#include "core/random.h"
#include "core/time_clock.h"

namespace battle {

void MemberAttackAction::Enter() {
  UnitAction::Enter();
  // Soldiers draw 2 to 4 steps, heroes 2 or 3, shooters 2 to 24. After a draw of 2, two updates
  // only count down and the third makes the choice.
  mDelay = core::SyncRandom::Sync.Range(2, mDelayLimit);
  mUntilReconsidering = core::TimeClock::Framerate;
}

void MemberAttackAction::Exit() {
  UnitAction::Exit();
  mUnit.ReleaseAttackTarget();
  // ReachFurther changes the unit itself, so without this the longer reach would outlast the
  // action.
  mUnit.ChangeAttackRangeRadius(mUnit.AttackRadius);
}

std::string MemberAttackAction::DebugInfo() const { return TargetText(mTarget); }

void MemberAttackAction::ActionUpdate() {
  UnitAction::ActionUpdate();
  if (mDelay > 0) {
    --mDelay;
    return;
  }
  if (!std::exchange(mHasChosen, true)) Engage(FindFirstTarget());
  if (--mUntilReconsidering > 0) return;
  mUntilReconsidering = core::TimeClock::Framerate;
  // This comes before Reconsider, because GetAround judges by the seconds counted here.
  CountHeadway();
  Reconsider();
}

void MemberAttackAction::Walk(StateWalk& walk) const {
  walk("delay", mDelay);
  walk("reconsider", mUntilReconsidering);
}

void MemberAttackAction::HandleActionEvent(ActionEvent& event) {
  if (event.Is<UEAttackTargetDestroy>()) {
    // The normal reach must be back before the next target is chosen, since Engage tests the range
    // to decide between a strike and a chase. A shooter keeps his longer reach until Exit.
    if (!mUnit.IsRanged) mUnit.ChangeAttackRangeRadius(mUnit.AttackRadius);
    OnTargetDestroyed();
  } else if (mTarget && event.Is<UEAttackTargetLost>()) {
    // The lost victim need not be mTarget, as Strike may have been given somebody else. The chase
    // goes back to mTarget.
    Chase();
  } else if (mTarget && event.Is<UETargetInAttackRange>()) {
    Strike(*mTarget);
  }
}

void MemberAttackAction::Engage(BattleObject* target) {
  mTarget = target;
  if (!target) {
    mDoing = Doing::Nothing;
    return ChangeAction(Make<UnitIdleAction>(mUnit, 0, this));
  }
  mUnit.ChooseAttackTarget(*target);
  if (mUnit.IsInAttackRange(*target))
    Strike(*target);
  else
    Chase();
}

void MemberAttackAction::Chase() {
  mDoing = Doing::Chase;
  ChangeAction(Make<SBUnitActionChaseTarget>(mUnit, *mTarget, this));
}

// Leaves mTarget alone, so a blow at a bystander does not make the unit forget whom it was after.
void MemberAttackAction::Strike(BattleObject& victim) {
  mDoing = Doing::Strike;
  ChangeAction(Make<SBUnitActionStartAttack>(mUnit, victim, this));
}

// The base does not handle the end of the wait. A class that blocks must itself take
// UEActionComplete and chase again.
void MemberAttackAction::Block(FInt seconds) {
  mDoing = Doing::Block;
  ChangeAction(Make<UnitBlockingAction>(mUnit, seconds, this));
}

// In a thick melee a soldier is pushed to and fro behind his comrades, and his nearest enemy is another every second.
// Each chase starts its own clocks anew, but his headway goes on from target to target, and from one enemy group to the
// next. It counts his waits, too, so that he acts as soon as he chases again.
void MemberAttackAction::CountHeadway() {
  const FInt threeSecondsRun = mUnit.MoveSpeed() * 3;  // map units
  UnitHeadway& headway = mUnit.Headway;
  // The distance is measured in a straight line from Start, so running to and fro does not count.
  // At speed 2 the unit must get more than 6 away for the seconds to start anew.
  if ((mUnit.MapPos() - headway.Start).Magnitude() > threeSecondsRun) headway = {mUnit.MapPos()};
  if (mDoing == Doing::Chase || mDoing == Doing::Block) ++headway.Seconds;
}

bool MemberAttackAction::RunsInVain(int seconds) const {
  return mDoing == Doing::Chase && mUnit.Headway.Seconds >= seconds;
}

// The order matters: `way` needs the old Start, and the headway must be reset before StepAside,
// which stores the side step in it. The reset also gives the unit another four seconds before it
// tries this again. mTarget is not null here, as RunsInVain is true only during a chase.
void MemberAttackAction::GetAround() {
  constexpr int Patience = 4;  // seconds
  if (!RunsInVain(Patience)) return;
  const FVector2 way = mUnit.MapPos() - mUnit.Headway.Start;
  mUnit.Headway = {mUnit.MapPos()};
  ReachFurther(mUnit);
  const FInt reach = mUnit.AttackRangeRadius();
  if (Unit* const near = BattleObjectManager::FindNearestUnit(mUnit.MapPos(), reach, mUnit.EnemySide, EUnitFlag::All))
    Strike(*near);
  else
    StepAside(mUnit, mTarget->MapPos() - mUnit.MapPos(), way);
}

BattleObject* SBUnitActionAttack::FindFirstTarget() const { return BattleHelper::FindNearestBattleTarget(mUnit); }

void SBUnitActionAttack::OnTargetDestroyed() { Engage(BattleHelper::FindNearestBattleTarget(mUnit)); }

void SBUnitActionAttack::Reconsider() {
  // Turning first lets GetAround work with the new target. If no enemy is left, the unit is
  // blocking by then and GetAround does nothing.
  TurnToNearest();
  GetAround();
}

bool SBUnitActionAttack::IsBehindTheFirstRank() const {
  constexpr FInt TwoRanks = 12;  // map units from the target's middle
  return (mTarget->MapPos() - mUnit.MapPos()).Magnitude() <= TwoRanks;
}

void SBUnitActionAttack::TurnToNearest() {
  // A soldier who is striking finishes with his victim, even if another enemy has come nearer.
  if (mDoing != Doing::Chase && mDoing != Doing::Block) return;
  BattleObject* const nearest = BattleHelper::FindNearestBattleTarget(mUnit);
  if (nearest == mTarget) return;
  if (nearest) return Engage(nearest);
  // Engage(nullptr) would set Doing::Nothing and end the search. With Doing::Block this method
  // looks again every second, even after the wait is over, because without a target
  // UEActionComplete starts no chase.
  mTarget = nullptr;
  Block(2);
}

void SBUnitActionAttack::HandleActionEvent(ActionEvent& event) {
  if (const auto* blow = event.As<UEMakeMeleeAttackDamage>()) {
    if (mDoing == Doing::Chase && mUnit.IsInAttackRange(*blow->source)) Strike(*blow->source);
  } else if (event.Is<UECrowd>()) {
    OnCrowd();
  } else if (event.Is<UEActionComplete>()) {
    if (mTarget && event.IsFrom<UnitBlockingAction>()) Chase();
  } else {
    MemberAttackAction::HandleActionEvent(event);
  }
}

// Right behind the first rank a soldier waits for a gap. From further away he runs on, and so gets around his comrades:
// each wait would start the clocks of his chase anew.
void SBUnitActionAttack::OnCrowd() {
  if (!mTarget) return;
  // The chase lengthens the reach just before it sends UECrowd, so a target that was too far off a
  // moment ago may now be in range.
  if (mUnit.IsInAttackRange(*mTarget)) return Strike(*mTarget);
  BattleObject* const nearest = BattleHelper::FindNearestBattleTarget(mUnit);
  if (nearest != mTarget)
    Engage(nearest);
  else if (IsBehindTheFirstRank())
    Block(1.5_fi);
}

BattleObject* SBUnitActionHeroAttack::FindFirstTarget() const { return BattleHelper::FindBestBattleTarget(mUnit); }

void SBUnitActionHeroAttack::HandleActionEvent(ActionEvent& event) {
  constexpr int PatienceWithTarget = 8;  // seconds
  if (const auto* blow = event.As<UEMakeMeleeAttackDamage>()) {
    if (RunsInVain(PatienceWithTarget) && mUnit.IsInAttackRange(*blow->source)) Strike(*blow->source);
  } else if (event.Is<UEWedged>()) {
    // The chase has already begun a side step. If the nearest enemy is still the same one, the
    // chase goes on and that step alone must get the hero around.
    BattleObject* const nearest = BattleHelper::FindNearestBattleTarget(mUnit);
    if (nearest != mTarget) Engage(nearest);
  } else {
    MemberAttackAction::HandleActionEvent(event);
  }
}

BattleObject* SBUnitActionRangeUnitAttack::FindFirstTarget() const { return BattleHelper::FindBestBattleTarget(mUnit); }

void SBUnitActionRangeUnitAttack::OnTargetDestroyed() { Engage(BattleHelper::FindNearestBattleTarget(mUnit)); }

void SBUnitActionRangeUnitAttack::Reconsider() {
  // Only a chase is reconsidered, so a shooter does not leave a target he is already shooting at.
  if (mDoing != Doing::Chase) return;
  BattleObject* const nearest = BattleHelper::FindNearestBattleTarget(mUnit);
  if (nearest != mTarget) Engage(nearest);
  GetAround();
}

}  // namespace battle
