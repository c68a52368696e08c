/*
 * Walks a group along way points while it looks out for enemies. SBUnitGroupMarchPath makes the
 * decisions and runs SBUnitGroupMovePath as its child, which steers the group's velocity and map
 * position towards one goal after another. The child's GEActionComplete ends in the march's
 * HandleActionEvent, which turns it into either a detected target or a completion of its own. The
 * members get SBUnitActionFollowGroup and keep to their slots by themselves.
 */
#include "battle/steering/move/march.h"

#include <algorithm>
#include <stdexcept>

#include "battle/actions/action_events.h"
#include "battle/core/battle_helper.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/map/debug_draw.h"
#include "battle/map/map_helper.h"
#include "battle/state_walk.h"
#include "battle/steering/debug_text.h"
#include "battle/steering/move/slot_keeping.h"
#include "core/time_clock.h"

namespace battle {

using core::TimeClock;

SBUnitGroupMarchPath::SBUnitGroupMarchPath(UnitGroup& group, std::vector<FVector2> wayPoints,
                                           bool changeActionBehindAllEnemy, BattleGroup* perferredTarget,
                                           UnitGroupAction* parent)
    : UnitGroupAction(group, parent),
      mWayPoints(std::move(wayPoints)),
      mChangeActionBehindAllEnemy(changeActionBehindAllEnemy) {
  group.PerferredTarget = perferredTarget;
}

void SBUnitGroupMarchPath::Enter() {
  UnitGroupAction::Enter();
  // The child would take an empty path as already finished and report completion at once, so the
  // mistake is stopped here.
  if (mWayPoints.empty()) throw std::runtime_error("missing way points");
  mGroup.ClearGroupInnerForce();
  ChangeAction(Make<SBUnitGroupMovePath>(mGroup, mWayPoints, this));
  mDust.RaiseIfHeavy(mGroup);
}

void SBUnitGroupMarchPath::Exit() {
  UnitGroupAction::Exit();
  // The marching flag stays set if the parent has a PreAction.
  if (!ParentAction() || !ParentAction()->PreAction()) mGroup.IsMarchingState = false;
  mDust.Stop();
}

void SBUnitGroupMarchPath::ActionUpdate() {
  UnitGroupAction::ActionUpdate();
  // The counter starts at 0, so the first update looks out. From 10 it then takes eleven updates
  // to fall below 0, which makes every eleventh update a lookout.
  if (--mDetectionActionTick >= 0) return;
  mDetectionActionTick = 10;
  UpdateDetecteEnemy();
}

// May send two events in one step. The parent reacts to the first.
void SBUnitGroupMarchPath::UpdateDetecteEnemy() {
  // A preferred target rules out the search for a best one as long as the pointer is set, even if
  // that target is dead or out of sight. Then only the overlap test below can report an enemy.
  if (BattleGroup* const preferred = mGroup.PerferredTarget) {
    if (!preferred->IsDead() && mGroup.CheckIsInSight(*preferred, true))
      return SendActionEventUpwards(GEAttackTargetDetected{preferred});
  } else if (mChangeActionBehindAllEnemy) {
    BattleGroup* const best = BattleHelper::FindBestGroupTarget(mGroup);
    if (best &&
        (mGroup.CheckIsInSight(*best, true) || (CheckRunBehindAllEnemies() && mGroup.CheckIsInDetection(*best))))
      SendActionEventUpwards(GEAttackTargetDetected{best});
  }
  for (BattleGroup* enemy : BattleGroupManager::Find(mGroup.EnemySide))
    if (mGroup.CheckIsOverLap(*enemy)) return SendActionEventUpwards(GEAttackTargetDetected{enemy});
}

// The group counts as past the enemies once it is within 5 of the farthest one or beyond it. With
// enemies at X 40 and 60, a group moving towards +X needs at least 55, and one moving the other
// way at most 45, unless the starting limit asks for more. Without enemies that starting limit
// decides alone.
bool SBUnitGroupMarchPath::CheckRunBehindAllEnemies() const {
  constexpr FInt Margin = 5;
  const std::vector<BattleGroup*>& enemies = BattleGroupManager::Find(mGroup.EnemySide);
  if (MapHelper::TeamMoveDirection(mGroup.Side).X == 1) {
    FInt limit = MapSettings::BroadWidth;
    for (const BattleGroup* enemy : enemies) limit = std::max(limit, enemy->MapPos().X - Margin);
    return mGroup.MapPos().X >= limit;
  }
  FInt limit = MapHelper::MapBroadWidth();
  for (const BattleGroup* enemy : enemies) limit = std::min(limit, enemy->MapPos().X + Margin);
  return mGroup.MapPos().X <= limit;
}

void SBUnitGroupMarchPath::HandleActionEvent(ActionEvent& event) {
  if (!event.Is<GEActionComplete>()) return;
  // The child's event is used up here so that the parent gets the march's own answer instead.
  // mChangeActionBehindAllEnemy is not asked at the end of the path: a best target in detection or
  // in sight is enough.
  event.SetUsed();
  BattleGroup* const best = BattleHelper::FindBestGroupTarget(mGroup);
  if (best && (mGroup.CheckIsInDetection(*best) || mGroup.CheckIsInSight(*best, true)))
    SendActionEventUpwards(GEAttackTargetDetected{best});
  else
    SendActionEventUpwards(GEActionComplete{});
}

void SBUnitGroupMarchPath::Walk(StateWalk& walk) const { walk("lookOut", mDetectionActionTick); }

SBUnitGroupMovePath::SBUnitGroupMovePath(UnitGroup& group, std::vector<FVector2> path, UnitGroupAction* parent)
    : UnitGroupAction(group, parent),
      mWayPoints(std::move(path)),
      mMoveSpeed(group.MoveSpeed() / 2),
      mAccel(group.SpeedAccele * TimeClock::DeltaTime) {
  // Leading way points that the group already covers are skipped; the first one outside ends the
  // search. If none is left, the goal becomes the group's own place and Enter completes at once.
  while (mNextWayPoint < mWayPoints.size() && group.BoxColliderRange.IsIntersect(mWayPoints[mNextWayPoint]))
    ++mNextWayPoint;
  // The first goal also stays the next way point, so it gets a second allowance of time after the slow start.
  SetGoal(mNextWayPoint < mWayPoints.size() ? mWayPoints[mNextWayPoint] : group.MapPos());
  group.SetVelocity(group.Direction() * mMoveSpeed);
  for (Unit* unit : group.UnitList()) unit->ChangeAction(Make<SBUnitActionFollowGroup>(*unit));
}

void SBUnitGroupMovePath::Enter() {
  UnitGroupAction::Enter();
  if (CheckIsMoveAtGoalPosition()) return OnComplete();
  const auto takeNewSpeed = [this](const GroupModifier& modifier) {
    // While the group speeds up, the update reads MoveSpeed itself as the upper limit, so only a
    // group at full speed needs the new value here.
    if (modifier.Type == EAttributeType::MoveSpeed && mKind == Kind::MaxSpeed) mMoveSpeed = mGroup.MoveSpeed();
  };
  mGroup.OnAddAttributeModifierEvent.Add(this, takeNewSpeed);
  mGroup.OnRemoveAttributeModifierEvent.Add(this, takeNewSpeed);
}

void SBUnitGroupMovePath::Exit() {
  UnitGroupAction::Exit();
  mGroup.OnAddAttributeModifierEvent.Remove(this);
  mGroup.OnRemoveAttributeModifierEvent.Remove(this);
}

bool SBUnitGroupMovePath::CheckIsMoveAtGoalPosition() const {
  // The exact comparison works because SetGoal receives the group's own position once the path is
  // used up.
  return mNextWayPoint == mWayPoints.size() && mGroup.MapPos() == mGoal;
}

void SBUnitGroupMovePath::ActionUpdate() {
  constexpr FInt SqrArrivalDistance = 4;
  UnitGroupAction::ActionUpdate();
  DrawGizmo();
  if (CheckIsMoveAtGoalPosition()) return OnComplete();
  if (mKind == Kind::SpeedUp) {
    // With a full speed of 10 and a gain of 0.2 a step, the limit climbs from 5 to 10 in about 25
    // steps.
    mMoveSpeed += mAccel;
    if (mMoveSpeed >= mGroup.MoveSpeed()) {
      mMoveSpeed = mGroup.MoveSpeed();
      mKind = Kind::MaxSpeed;
    }
  }
  mTime -= TimeClock::DeltaTime;
  Steer(mGroup, mGoal, mMoveSpeed);
  mGroup.SetMapPos(mGroup.MapPos() + mGroup.Velocity() * TimeClock::DeltaTime);
  // A goal counts as reached within a distance of 2, or is given up when its time runs out. For
  // way points A and B the goals are A, A again, B, and then the group's own place, which the next
  // update reports as completion.
  if ((mGroup.MapPos() - mGoal).SqrMagnitude() < SqrArrivalDistance || mTime < 0)
    SetGoal(mNextWayPoint < mWayPoints.size() ? mWayPoints[mNextWayPoint++] : mGroup.MapPos());
}

void SBUnitGroupMovePath::Steer(UnitGroup& group, FVector2 goal, FInt maxSpeed) {
  // At velocity (5, 0) with a far goal straight along +Y, the push is (0, 1). The sum (5, 1) is
  // longer than a limit of 5 and is cut to about (4.9, 0.98), so the group turns a little in each
  // step.
  FVector2 steering = goal - group.MapPos();
  if (steering.SqrMagnitude() > 1)
    steering = steering.Normalize(1);
  else if (steering.Magnitude() < FInt::_0_1)
    steering = steering.Normalize(FInt::_0_1);
  const FVector2 velocity = group.Velocity() + steering;
  group.SetVelocity(velocity.Magnitude() > maxSpeed ? velocity.Normalize(maxSpeed) : velocity);
}

void SBUnitGroupMovePath::SetGoal(FVector2 goal) {
  const FInt speed = mGroup.MoveSpeed();
  mGoal = goal;
  // A goal 30 away at speed 10 gets about 3 seconds. At speed 0 the test avoids a division by
  // zero, and the goal is given up in the next step.
  mTime = speed.IsZero() ? FInt() : (goal - mGroup.MapPos()).ApproxMagnitude() / speed;
}

void SBUnitGroupMovePath::OnComplete() {
  mGroup.SetVelocity(FVector2::Zero);
  SendActionEventUpwards(GEActionComplete{});
}

std::string SBUnitGroupMovePath::DebugInfo() const { return WayPointText(mWayPoints.size() - mNextWayPoint); }

void SBUnitGroupMovePath::DrawGizmo() const {
  constexpr Tint Yellow = {1, 0.85f, 0.2f};
  constexpr float Seconds = 0.08f;  // two steps, or the line would flicker
  FVector2 start = mGroup.MapPos();
  // The exchange hands over the old start and leaves the end as the start of the next line, so the
  // calls join into one track.
  const auto lineTo = [&](FVector2 end) { DebugDraw::DrawLine(std::exchange(start, end), end, Yellow, Seconds); };
  lineTo(mGoal);
  for (std::size_t i = mNextWayPoint; i < mWayPoints.size(); ++i) lineTo(mWayPoints[i]);
}

void SBUnitGroupMovePath::Walk(StateWalk& walk) const {
  walk("goal", mGoal);
  walk("timeForGoal", mTime);
}

}  // namespace battle
