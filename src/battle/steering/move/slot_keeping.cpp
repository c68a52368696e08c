/*
 * Keeps single units on their formation slots while the group moves. SlotKeepingAction holds the
 * move kind and the shared decision between following the group and catching up, and three actions
 * build on it. SBUnitGroupMoveAction looks at its slot at intervals, SBUnitActionFollowGroup
 * corrects itself in each update, and SBUnitActionFormationChasing is set onto its slot once it is
 * close. The unit must belong to a group, as the constructor dereferences it.
 */
#include "battle/steering/move/slot_keeping.h"

#include <stdexcept>

#include "battle/groups/unit_group.h"
#include "battle/steering/move/member_events.h"
#include "battle/steering/steps.h"
#include "core/time_clock.h"

namespace battle {

using core::TimeClock;

SlotKeepingAction::SlotKeepingAction(Unit& unit, UnitAction* parent)
    : UnitAction(unit, parent), mUnitGroup(*unit.UnitGroup()) {}

void SlotKeepingAction::Enter() {
  UnitAction::Enter();
  DetermineMoveKind();
}

void SlotKeepingAction::HandleActionEvent(ActionEvent& event) {
  if (event.Is<SBUnitGroupMarchActionChangeDirection>()) {
    DetermineMoveKind();
  } else if (event.Is<SBUnitGroupMarchActionStop>()) {
    mUnit.ChangeDirectionN(mUnitGroup.Direction());
    mUnit.Velocity = FVector2::Zero;
    mMoveKind = Kind::Stop;
  }
}

// This compares a squared distance with a plain one. Recorded battles depend on that.
void SlotKeepingAction::DetermineMoveKind() {
  // At speed 5 and a step of 0.04 the limit is 0.2, which as a squared distance lets a unit follow
  // from about 0.45 away.
  if ((mUnit.MapPos() - Slot()).SqrMagnitude() <= mUnit.MoveSpeed() * TimeClock::DeltaTime)
    Follow();
  else
    mMoveKind = Kind::ChaseGroup;
}

// Velocity and direction are copied, so a follower needs another call when the group changes
// course.
void SlotKeepingAction::Follow() {
  mMoveKind = Kind::FollowGroup;
  mUnit.Velocity = mUnitGroup.Velocity();
  mUnit.ChangeDirectionN(mUnitGroup.Direction());
}

FVector2 SlotKeepingAction::Slot() const { return mUnitGroup.CalcFormationMapPos(mUnit); }

std::string SlotKeepingAction::DebugInfo() const {
  // The names are indexed by the value of Kind and must keep its order.
  constexpr const char* Names[] = {"None", "FollowGroup", "ChaseGroup", "Stop"};
  return std::string("\nMoveKind: ") + Names[static_cast<int>(mMoveKind)];
}

SBUnitGroupMoveAction::SBUnitGroupMoveAction(Unit& unit, UnitAction* parent, int chaseFactor)
    : SlotKeepingAction(unit, parent),
      mChaseSpeed(unit.MoveSpeed() * chaseFactor),
      mEpsilon(SqrRunOfOneStep(mChaseSpeed)) {}

void SBUnitGroupMoveAction::ActionUpdate() {
  SlotKeepingAction::ActionUpdate();
  if (mMoveKind == Kind::None) throw std::runtime_error("Can not handle");
  const bool isCatchingUp = mMoveKind == Kind::ChaseGroup;
  const bool looks = --mDirectionTimer < 0;
  if (looks) {
    // A unit that catches up looks again after 11 updates, a follower after 21. In between, both
    // compare with the remembered slot.
    mDirectionTimer = isCatchingUp ? 10 : 20;
    mDesiredPos = Slot();
  }

  const FVector2 offset = mDesiredPos - mUnit.MapPos();
  if (offset.SqrMagnitude() <= mEpsilon) {
    if (isCatchingUp) Follow();
  } else if (looks) {
    mMoveKind = Kind::ChaseGroup;
    mUnit.ChangeDirectionAndVelocity(offset, mChaseSpeed);
  }
}

SBUnitActionFollowGroup::SBUnitActionFollowGroup(Unit& unit, UnitAction* parent)
    : SlotKeepingAction(unit, parent), mChaseSpeed(unit.MoveSpeed() * 2), mEpsilon(SqrRunOfOneStep(mChaseSpeed)) {}

void SBUnitActionFollowGroup::ActionUpdate() {
  SlotKeepingAction::ActionUpdate();
  const FVector2 slot = Slot();
  const FVector2 offset = slot - mUnit.MapPos();
  // Farther off than mEpsilon the unit runs at double speed; nearer, it is put on the slot, so it
  // does not run past it.
  if (offset.SqrMagnitude() > mEpsilon) return mUnit.ChangeDirectionAndVelocity(offset, mChaseSpeed);
  mUnit.SetMapPos(slot);
  Follow();
}

void SBUnitActionFormationChasing::Enter() {
  // Enter of the base class comes second, as its Follow may replace the run velocity set here with
  // the group's.
  CarryOrRunTo(Slot());
  SlotKeepingAction::Enter();
}

void SBUnitActionFormationChasing::Exit() {
  SlotKeepingAction::Exit();
  // The flag belongs to the unit and would outlast this action. The velocity is cut because the
  // run used the group's speed, which may exceed the unit's own.
  mUnit.AiMovment = false;
  mUnit.Velocity = mUnit.Velocity.Truncate(mUnit.MoveSpeed());
}

void SBUnitActionFormationChasing::ActionUpdate() {
  SlotKeepingAction::ActionUpdate();
  // Read before CarryOrRunTo overwrites it. The unit thus turns to the group's direction from its
  // second carried update on.
  const bool wasCarried = mUnit.AiMovment;
  const FVector2 slot = Slot();
  if (!CarryOrRunTo(slot)) return;
  mUnit.SetMapPos(slot);
  if (wasCarried) mUnit.ChangeDirection(mUnitGroup.Direction());
}

bool SBUnitActionFormationChasing::CarryOrRunTo(FVector2 slot) {
  const FInt speed = mUnitGroup.MoveSpeed();
  const FVector2 offset = slot - mUnit.MapPos();
  // Both sides are squared here: at speed 5 and a step of 0.04 the unit is carried from 0.2 away,
  // the run of one step.
  mUnit.AiMovment = offset.SqrMagnitude() <= speed * TimeClock::DeltaTime * speed * TimeClock::DeltaTime;
  if (!mUnit.AiMovment) mUnit.ChangeDirectionAndVelocity(offset, speed);
  return mUnit.AiMovment;
}

void SBUnitActionFormationChasing::HandleActionEvent(ActionEvent& event) {
  SlotKeepingAction::HandleActionEvent(event);
  if (event.Is<SBUnitGroupMarchActionChangeVelocityDirection>()) DetermineMoveKind();
}

}  // namespace battle
