#include "battle/steering/fight/start_attack.h"

#include <algorithm>
#include <ranges>

#include "battle/actions/action_events.h"
#include "battle/groups/battle_group.h"
#include "battle/map/map_helper.h"
#include "battle/state_walk.h"
#include "battle/steering/steps.h"
#include "battle/units/unit.h"
#include "core/random.h"

namespace battle {

void SBUnitActionChaseTarget::Enter() {
  UnitAction::Enter();
  OnResume();
  const Encircle& ring = *mTarget.Encircle;
  mPlaceOnRing = ring.GetSlotPosition(ring.GetRandomSlotIndex()) - ring.Center;
  mTrail.fill(mUnit.MapPos());
  mUntilLookBack = core::TimeClock::Framerate;
}

void SBUnitActionChaseTarget::OnResume() {
  mUnit.MovingState = EUnitMovingState::Moving;
  mUnit.AiMovment = false;
}

void SBUnitActionChaseTarget::ActionUpdate() {
  UnitAction::ActionUpdate();
  if (mTarget.IsDead())
    SendActionEventUpwards(UEAttackTargetDestroy{&mTarget});
  else if (mUnit.IsInAttackRange(mTarget))
    SendActionEventUpwards(UETargetInAttackRange{&mTarget});
  LookBack();
  RunToRing();
}

void SBUnitActionChaseTarget::Walk(StateWalk& walk) const {
  walk("lookBack", mUntilLookBack);
  walk("onTrail", mSecondsOnTrail);
}

void SBUnitActionChaseTarget::LookBack() {
  if (--mUntilLookBack > 0) return;
  mUntilLookBack = core::TimeClock::Framerate;
  const FVector2 position = mUnit.MapPos();
  const FVector2 start = mTrail.front();
  const FVector2 lastWay = position - mTrail.back();
  std::ranges::copy(mTrail | std::views::drop(1), mTrail.begin());
  mTrail.back() = position;

  if (lastWay.Magnitude() <= mUnit.MoveSpeed() * 0.3_fi) {
    ReachFurther(mUnit);
    if (!mUnit.IsRanged && !mUnit.IsHero()) SendActionEventUpwards(UECrowd{});
  }
  const FVector2 ahead = (mTarget.MapPos() - start).Normalize();
  const FVector2 way = position - start;
  if (++mSecondsOnTrail >= std::ssize(mTrail) && way.Dot(ahead) < mUnit.MoveSpeed()) {
    mSecondsOnTrail = 0;
    StepAside(mUnit, ahead, way);
    SendActionEventUpwards(UEWedged{});
  }
}

// Comrades who stand and fight block the way until the enemy has died. A shooter reaches over one more of their ranks
// each time, and over two at most: a Boiler Wagon's steam hurts nobody beyond.
void ReachFurther(Unit& unit) {
  constexpr FInt Rank = 4;
  const FInt reach = unit.IsRanged ? std::min(unit.AttackRangeRadius() + Rank, unit.AttackRadius + 2 * Rank)
                                   : unit.AttackRadius * 1.8_fi;
  unit.ChangeAttackRangeRadius(reach);
}

void StepAside(Unit& unit, FVector2 ahead, FVector2 way) {
  unit.Headway.StepsAside = 2 * core::TimeClock::Framerate;
  unit.Headway.GoesLeft = ahead.X * way.Y >= ahead.Y * way.X;
}

// The ring of a target at the edge of the map reaches beyond it. The map refuses the whole of a step that would leave
// it, so a unit that has come to the edge on its way to such a place makes for the target itself.
FVector2 SBUnitActionChaseTarget::Destination() const {
  const FVector2 place = mTarget.Encircle->Center + mPlaceOnRing;
  if (mUnit.Headway.StepsAside > 0) {
    const FVector2 ahead = place - mUnit.MapPos();
    return mUnit.MapPos() + (mUnit.Headway.GoesLeft ? FVector2{-ahead.Y, ahead.X} : FVector2{ahead.Y, -ahead.X});
  }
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
