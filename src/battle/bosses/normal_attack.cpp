/*
 * Lets a boss chase one target and swing at it once it is in range. BossAttackEnemyAction switches
 * between two child actions, the chase and the normal attack. The normal attack starts swings by a
 * beat, counts each one down to its blow and its end, and then reports upwards whether the target
 * is dead or out of range; the latter brings back the chase.
 */
#include "battle/bosses/normal_attack.h"

#include <stdexcept>

#include "battle/actions/action_events.h"
#include "battle/groups/battle_group.h"
#include "battle/steering/fight/start_attack.h"
#include "battle/steering/steps.h"
#include "battle/units/unit.h"
#include "core/random.h"

namespace battle {

void BossAttackEnemyAction::Enter() {
  UnitAction::Enter();
  if (mUnit.IsInAttackRange(mTarget))
    Strike();
  else
    Chase();
}

void BossAttackEnemyAction::HandleActionEvent(ActionEvent& event) {
  if (event.Is<UEAttackTargetLost>()) Chase();
}

void BossAttackEnemyAction::ActionUpdate() {
  UnitAction::ActionUpdate();
  // During swings the child reports a lost target, so range is watched here only while chasing.
  if (!mIsChasing) return;
  // Range is tested before death: a target that died within range still leads to a swing, and the
  // end of that swing reports the death.
  if (mUnit.IsInAttackRange(mTarget)) {
    Strike();
  } else if (mTarget.IsDead()) {
    // Put back before the event goes out, so that its receiver already finds the plain attack
    // radius.
    mUnit.ChangeAttackRangeRadius(mUnit.AttackRadius);
    SendActionEventUpwards(UEAttackTargetDestroy{&mTarget});
  }
}

void BossAttackEnemyAction::Chase() {
  mIsChasing = true;
  ChangeAction(Make<SBUnitActionChaseTarget>(mUnit, mTarget, this));
}

void BossAttackEnemyAction::Strike() {
  mIsChasing = false;
  ChangeAction(Make<BossNormalAttackAction>(mUnit, mTarget, this));
}

BossNormalAttackAction::BossNormalAttackAction(Unit& unit, BattleObject& attackTarget, UnitAction* parent)
    : UnitAction(unit, parent), mAttackTarget(attackTarget), mBeat(NewBeat()) {
  const std::size_t kinds = unit.TotalAttackAnimationFrame.size();
  // RandomChooseNormalAttack has bounds for one or two kinds and indexes them by this count less
  // one, so any other count would read outside the array.
  if (kinds < 1 || kinds > 2) throw std::runtime_error("Can not handle normal attack kind ");
}

// The first swing starts at once. After one that starts at a dead or distant target, the beat waits.
TickAction BossNormalAttackAction::NewBeat() {
  // The interval is asked for anew, so a changed attack speed counts from a later beat on. The
  // lambdas hold this, so the action must stay where it is in memory.
  return {GetAttackTick(), 1, [this] { StartAttack(); }, [this] { return GetAttackTick(); },
          [this] { return !mAttackTarget.IsDead() && mUnit.IsInAttackRange(mAttackTarget); }};
}

int BossNormalAttackAction::GetAttackTick() const { return StepsIn(mUnit.AttackSpeed()); }

void BossNormalAttackAction::Enter() {
  UnitAction::Enter();
  mUnit.MovingState = EUnitMovingState::Static;
  mUnit.Velocity = FVector2::Zero;
}

void BossNormalAttackAction::Exit() {
  UnitAction::Exit();
  mUnit.MovingState = EUnitMovingState::None;
}

void BossNormalAttackAction::OnResume() {
  // A swing that was interrupted is dropped along with its blow, and the new beat starts a fresh
  // one.
  UpdateTargetStatus();
  mSwing = {};
  mBeat = NewBeat();
}

void BossNormalAttackAction::ActionUpdate() {
  UnitAction::ActionUpdate();
  // The beat goes first, so a swing that begins in this step is also stepped in it.
  mBeat.Tick();
  mSwing.Step();
  if (mSwing.DoAttackFrame == 0) DoAttack();
  if (mUnit.IsDead()) return;  // his own blow can set off what kills him
  if (mSwing.EndAttackFrame == 0) {
    Show(cue::Sound{mUnit.SFXAttackEnd});
    // Goes idle only if more than 10 steps remain before the swing is over; with 8 left the boss
    // keeps its pose.
    if (mSwing.AttackFrame > 10) mUnit.PlayIdleAnimation();
  }
  if (mSwing.AttackFrame == 0) {
    SendActionEventUpwards(UEAttackAnimationEnd{});
    UpdateTargetStatus();
  }
}

// A boss with one kind of attack draws too.
int BossNormalAttackAction::RandomChooseNormalAttack() const {
  constexpr int WeightBounds[] = {7, 10};
  // With two kinds, draws of 0 to 6 give the first and 7 to 9 the second, so 70 to 30. With one
  // kind the draw ends at 6 and always gives the first.
  const int draw = core::SyncRandom::Sync.Range(0, WeightBounds[mUnit.TotalAttackAnimationFrame.size() - 1]);
  return draw < WeightBounds[0] ? 0 : 1;
}

void BossNormalAttackAction::StartAttack() {
  const int index = RandomChooseNormalAttack();
  Show(cue::Sound{mUnit.SFXAttackStart});
  mSwing.Begin(mUnit, mAttackTarget, index, GetAttackTick());
}

void BossNormalAttackAction::DoAttack() {
  // Uses the index drawn at the start of the swing, so the blow matches the animation. The group
  // hears of it after the damage is dealt.
  mUnit.DoAttack(mSwing.AttackAnimIndex, mAttackTarget);
  mUnit.Group->SendActionEvent({UEMakeDamage{&mUnit, &mAttackTarget}, this});
}

void BossNormalAttackAction::UpdateTargetStatus() {
  // A dead target out of range causes both events, the death first.
  if (mAttackTarget.IsDead()) SendActionEventUpwards(UEAttackTargetDestroy{&mAttackTarget});
  if (!mUnit.IsInAttackRange(mAttackTarget)) SendActionEventUpwards(UEAttackTargetLost{&mAttackTarget});
}

}  // namespace battle
