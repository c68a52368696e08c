#include "battle/steering/fight/start_attack.h"

#include "battle/actions/action_events.h"
#include "battle/groups/battle_group.h"
#include "battle/map/map_helper.h"
#include "battle/steering/steps.h"
#include "battle/units/unit.h"
#include "core/random.h"

namespace battle {

void SBUnitActionChaseTarget::Enter() {
  UnitAction::Enter();
  OnResume();
  const Encircle& ring = *mTarget.Encircle;
  mPlaceOnRing = ring.GetSlotPosition(ring.GetRandomSlotIndex()) - ring.Center;
  mSamplePosition = mUnit.MapPos();
}

void SBUnitActionChaseTarget::OnResume() {
  mUnit.MovingState = EUnitMovingState::Moving;
  mUnit.AiMovment = false;
  mCheckHeadwayTick = HeadwayCheckInterval;
  mHeadwayStart = mUnit.MapPos();
}

void SBUnitActionChaseTarget::ActionUpdate() {
  UnitAction::ActionUpdate();
  if (mTarget.IsDead())
    SendActionEventUpwards(UEAttackTargetDestroy{&mTarget});
  else if (mUnit.IsInAttackRange(mTarget))
    SendActionEventUpwards(UETargetInAttackRange{&mTarget});
  if (!mUnit.IsRanged && !mUnit.IsHero() && --mCheckCrowdTick == 0) UpdateCheckCrowd();
  if (!mUnit.IsRanged && --mCheckHeadwayTick == 0) CheckHeadway();
  RunToRing();
}

void SBUnitActionChaseTarget::UpdateCheckCrowd() {
  if ((mUnit.MapPos() - mSamplePosition).Magnitude() <= mUnit.MoveSpeed() * 0.3_fi) SendActionEventUpwards(UECrowd{});
  mCheckCrowdTick = CrowdCheckInterval;
  mSamplePosition = mUnit.MapPos();
}

void SBUnitActionChaseTarget::CheckHeadway() {
  const FVector2 ahead = (mTarget.MapPos() - mHeadwayStart).Normalize();
  if ((mUnit.MapPos() - mHeadwayStart).Dot(ahead) < mUnit.MoveSpeed()) SendActionEventUpwards(UEWedged{});
  mCheckHeadwayTick = HeadwayCheckInterval;
  mHeadwayStart = mUnit.MapPos();
}

// The ring of a target at the edge of the map reaches beyond it. The map refuses the whole of a step that would leave
// it, so a unit that has come to the edge on its way to such a place makes for the target itself.
FVector2 SBUnitActionChaseTarget::Destination() const {
  const FVector2 place = mTarget.Encircle->Center + mPlaceOnRing;
  if (!MapHelper::IsOutOfMapRange(place)) return place;
  const FVector2 twoSteps = (place - mUnit.MapPos()).Truncate(mUnit.MoveSpeed() * core::TimeClock::DeltaTime * 2);
  return MapHelper::IsOutOfMapRange(mUnit.MapPos() + twoSteps) ? mTarget.Encircle->Center : place;
}

void SBUnitActionChaseTarget::RunToRing() {
  const FVector2 place = Destination();
  const FVector2 offset = place - mUnit.MapPos();
  const FInt distance = offset.Magnitude();
  const FInt speed = mUnit.MoveSpeed();
  if (distance <= speed * core::TimeClock::DeltaTime) {
    mUnit.SetMapPos(place);
    mUnit.Velocity = FVector2::Zero;
  } else if (speed <= 0) {
    mUnit.Velocity = FVector2::Zero;
  } else {
    const FVector2 velocity = offset * (speed / distance);  // Normalize(speed) without its second root
    mUnit.ChangeDirectionN(velocity / speed);
    mUnit.Velocity = velocity.Truncate(speed);
  }
}

void SBUnitActionStartAttack::Enter() {
  UnitAction::Enter();
  mUnit.MovingState = EUnitMovingState::Static;
  mUnit.Velocity = FVector2::Zero;
}

void SBUnitActionStartAttack::Exit() {
  UnitAction::Exit();
  mUnit.MovingState = EUnitMovingState::None;
}

// A cast or a stun drops the blow that was on its way, and the next swing starts at once.
void SBUnitActionStartAttack::OnResume() {
  mSwing = {};
  mIsEndAttack = false;
}

void SBUnitActionStartAttack::ActionUpdate() {
  UnitAction::ActionUpdate();
  if (mIsTargetGone) return;
  if (mSwing.EndAttackFrame == 0 && mSwing.AttackFrame > 10) mUnit.PlayIdleAnimation();

  if (mIsEndAttack && mSwing.AttackFrame == 0)
    SendActionEventUpwards(UEAttackTargetDestroy{&mAttackTarget});
  else if (mSwing.IsBlowDue())
    Strike();
  if (!mIsEndAttack && mSwing.AttackFrame == 0) StartAttack();
  mSwing.Step();
}

void SBUnitActionStartAttack::StartAttack() {
  Show(cue::Sound{mUnit.SFXAttackStart});
  mIsTargetGone = IsTargetLostOrDead();
  if (mIsTargetGone) return;
  // A hero's second animation is his rare one.
  const int index = mUnit.IsHero() ? core::SyncRandom::Sync.Range(0, 10) > 7 : core::SyncRandom::Sync.Range(0, 2);
  mSwing.Begin(mUnit, mAttackTarget, index, StepsIn(mUnit.AttackSpeed()));
}

bool SBUnitActionStartAttack::IsTargetLostOrDead() {
  if (mAttackTarget.IsDead())
    SendActionEventUpwards(UEAttackTargetDestroy{&mAttackTarget});
  else if (!mUnit.IsInAttackRange(mAttackTarget))
    SendActionEventUpwards(UEAttackTargetLost{&mAttackTarget});
  else
    return false;
  return true;
}

void SBUnitActionStartAttack::Strike() {
  Show(cue::Sound{mUnit.SFXAttackEnd});
  mUnit.DoAttack(mSwing.AttackAnimIndex, mAttackTarget);
  mSwing.HaveAttack = true;
  mUnit.Group->SendActionEvent({UEMakeDamage{&mUnit, &mAttackTarget}, this});
  if (!mUnit.IsRanged && !mAttackTarget.IsRanged && mAttackTarget.IsUnit())
    mAttackTarget.SendActionEvent({UEMakeMeleeAttackDamage{&mUnit, static_cast<Unit*>(&mAttackTarget)}, this});
  mIsEndAttack = mAttackTarget.IsDead();
}

}  // namespace battle
