/*
 * Moves a group at an enemy in two ways. In a chase, SBUnitGroupChaseEnemy watches the enemy and
 * passes its position as an event to a child SBUnitGroupChase, which sets the group's velocity and
 * moves its map position; the members' SBUnitActionChase copies that velocity. In a charge,
 * SBUnitGroupFormationChasing steers the group itself, and its members hold their slots. Stop and
 * begin reach the chasing members as events that take effect in their next update.
 */
#include "battle/steering/move/group_chase.h"

#include "battle/actions/action_events.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_helper.h"
#include "battle/steering/debug_text.h"
#include "battle/steering/move/member_events.h"
#include "battle/steering/move/slot_keeping.h"
#include "core/time_clock.h"

namespace battle {

using core::TimeClock;

static void HeadFor(UnitGroup& group, FVector2 from, FVector2 to) {
  group.SetVelocity((to - from).Normalize(group.MoveSpeed()));
}

void SBUnitGroupChaseEnemy::Enter() {
  UnitGroupAction::Enter();
  ChangeAction(Make<SBUnitGroupChase>(mGroup, mTargetGroup.MapPos(), this, mChasers));
}

void SBUnitGroupChaseEnemy::ActionUpdate() {
  if (MapHelper::IsOutOfMapRange(mGroup.MapPos())) HeadFor(mGroup, mGroup.MapPos(), mTargetGroup.Center);
  UnitGroupAction::ActionUpdate();
  // mLastPos starts at (-1000, -1000), so the first update normally sends the point too, although
  // the child already got one in Enter.
  if (mTargetGroup.MapPos() != mLastPos) {
    mLastPos = mTargetGroup.MapPos();
    mGroup.SendActionEvent({GEChasePointChanged{mLastPos}, this});
  }

  // Reports changes only. An enemy in sight at the first update is reported at once, one out of
  // sight not until it has been seen and lost. The flag flips before the event goes up, so it is
  // already right when the parent reacts.
  if (mGroup.CheckIsInSight(mTargetGroup, mChasers == Chasers::Everybody) == mIsTargetInSight) return;
  mIsTargetInSight = !mIsTargetInSight;
  if (mIsTargetInSight)
    SendActionEventUpwards(GEOnChasingTargetInSight{&mTargetGroup});
  else
    SendActionEventUpwards(GEOnChasingTargetOutSight{&mTargetGroup});
}

void SBUnitGroupChase::Enter() {
  UnitGroupAction::Enter();
  // The stop distance has to be known before IsNearChasePoint compares with it.
  UpdateStopDistance();
  mIsChased = IsNearChasePoint();
  mIsRunning = !mIsChased;
  if (mIsChased)
    mGroup.SetVelocity(FVector2::Zero);
  else
    HeadFor(mGroup, mGroup.MapPos(), mChasePoint);
  for (Unit* unit : mChasers == Chasers::Everybody ? mGroup.UnitList() : mGroup.CharacterList())
    unit->ChangeAction(Make<SBUnitActionChase>(*unit));

  const auto onModifier = [this](const GroupModifier& modifier) {
    if (modifier.Type == EAttributeType::MoveSpeed) OnMoveSpeedChanged();
  };
  mGroup.OnAddAttributeModifierEvent.Add(this, onModifier);
  mGroup.OnRemoveAttributeModifierEvent.Add(this, onModifier);
}

// The modifier handlers capture this action, so they must be gone before it is. They are
// registered under its pointer, which is also the key for removing them.
void SBUnitGroupChase::Exit() {
  UnitGroupAction::Exit();
  mGroup.OnAddAttributeModifierEvent.Remove(this);
  mGroup.OnRemoveAttributeModifierEvent.Remove(this);
  mGroup.ClearGroupInnerForce();
}

void SBUnitGroupChase::ActionUpdate() {
  UnitGroupAction::ActionUpdate();
  if (mIsChased) return;
  // The check comes before the move, so a group that comes within the stop distance halts in the
  // following update, without another move.
  if (IsNearChasePoint()) return OnStopChasing();
  mGroup.UpdateGroupInnerForce();
  mGroup.SetMapPos(mGroup.MapPos() + mGroup.Velocity() * TimeClock::DeltaTime);
}

void SBUnitGroupChase::HandleActionEvent(ActionEvent& event) {
  if (const auto* changed = event.As<GEChasePointChanged>()) {
    mChasePoint = changed->destination;
    mIsChased = false;
  } else if (event.Is<ActionEventMouseClick>()) {
    mChasePoint = pointerMapPos;
    // A click turns the group only if it had already arrived. During a run it just shifts the
    // point, and the heading stays.
    if (mIsChased) OnBeginChasing();
    mIsChased = false;
  }
}

bool SBUnitGroupChase::IsNearChasePoint() const {
  return (mChasePoint - mGroup.MapPos()).SqrMagnitude() <= mSqrMinDistance;
}

// At speed 10 and a step of 0.04 the distance is 10 * 0.04 * 5 = 2, stored as 4 to spare a square
// root. It follows the speed, so OnMoveSpeedChanged has to refresh it.
void SBUnitGroupChase::UpdateStopDistance() {
  const FInt distance = mGroup.MoveSpeed() * TimeClock::DeltaTime * 5;
  mSqrMinDistance = distance * distance;
}

void SBUnitGroupChase::OnMoveSpeedChanged() {
  UpdateStopDistance();
  if (!mIsRunning) return;
  // Scaling keeps the old heading. After a slowdown to 0 there is no heading left to scale, so it
  // is taken afresh from the chase point.
  if (mGroup.Velocity().SqrMagnitude() > FInt::_0_0_1)
    mGroup.SetVelocity(mGroup.Velocity().Normalize(mGroup.MoveSpeed()));
  else
    HeadFor(mGroup, mGroup.MapPos(), mChasePoint);
}

void SBUnitGroupChase::OnBeginChasing() {
  mGroup.SendActionEventToAllUnits({SBUnitGroupChaseBegin{}, this});
  // If the new point is already near, the group stays at rest, and the next update ends the chase
  // again through OnStopChasing.
  mIsRunning = !IsNearChasePoint();
  if (mIsRunning) HeadFor(mGroup, mGroup.MapPos(), mChasePoint);
}

void SBUnitGroupChase::OnStopChasing() {
  mIsChased = true;
  mIsRunning = false;
  mGroup.SetVelocity(FVector2::Zero);
  mGroup.SendActionEventToAllUnits({SBUnitGroupChaseStop{}, this});
  mGroup.ClearGroupInnerForce();
}

std::string SBUnitGroupChase::DebugInfo() const { return ChaseText(mIsChased, mChasePoint); }

void SBUnitActionChase::ActionUpdate() {
  UnitAction::ActionUpdate();
  if (mMode == Mode::Chasing) {
    const UnitGroup& group = *mUnit.UnitGroup();
    // With a group velocity of (3, 4), a hero whose own speed is 10 runs at (6, 8), while the
    // others take (3, 4).
    mUnit.Velocity = mUnit.IsHero() ? group.Velocity().Normalize(mUnit.MoveSpeed()) : group.Velocity();
    mUnit.ChangeDirectionN(group.Direction());
  } else if (mMode == Mode::StartChasing) {
    mMode = Mode::Chasing;
  } else if (mMode == Mode::StopChasing) {
    // The velocity is cleared once. In Mode::Stop this action leaves it alone.
    mUnit.Velocity = FVector2::Zero;
    mMode = Mode::Stop;
  }
}

void SBUnitActionChase::HandleActionEvent(ActionEvent& event) {
  if (event.Is<SBUnitGroupChaseStop>()) mMode = Mode::StopChasing;
  if (event.Is<SBUnitGroupChaseBegin>()) mMode = Mode::StartChasing;
}

void SBUnitActionChase::OnResume() {
  if (mUnit.MovingState == EUnitMovingState::Static) mUnit.MovingState = EUnitMovingState::None;
}

SBUnitGroupFormationChasing::SBUnitGroupFormationChasing(UnitGroup& group, BattleGroup& target, UnitGroupAction* parent)
    : UnitGroupAction(group, parent), mTarget(target) {
  for (Unit* unit : group.UnitList()) unit->ChangeAction(Make<SBUnitActionFormationChasing>(*unit));
  HeadFor(group, group.Center, target.Center);
}

bool SBUnitGroupFormationChasing::CheckIsMoveAtGoalPosition() const {
  return (mTarget.Center - mGroup.Center).SqrMagnitude() <= 1;
}

std::string SBUnitGroupFormationChasing::DebugInfo() const { return WayPointText(0); }  // a charge has no path

void SBUnitGroupFormationChasing::ActionUpdate() {
  UnitGroupAction::ActionUpdate();
  // Until arrival the heading is renewed in each update. The update that finds the group within 1
  // of the target's centre returns without a move; later ones go on with the last velocity.
  // GEStopChasingGroup sets the same flag and so has the same effect.
  if (!mIsChased) {
    mIsChased = CheckIsMoveAtGoalPosition();
    if (mIsChased) return;
    HeadFor(mGroup, mGroup.Center, mTarget.Center);
  }
  mGroup.SetMapPos(mGroup.MapPos() + mGroup.Velocity() * TimeClock::DeltaTime);
}

void SBUnitGroupFormationChasing::HandleActionEvent(ActionEvent& event) {
  if (event.Is<GEStopChasingGroup>()) mIsChased = true;
}

}  // namespace battle
