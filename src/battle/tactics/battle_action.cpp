/*
 * Drives a troop as a state machine whose state is the current child action. Enter picks the first
 * child; later events, from the child or from other groups, pick the next through virtual hooks.
 * Two facts kept on the group, its attack target and whether it has struck that target, decide
 * together with mChangeTargetTimer whether a blow may redirect it.
 */
#include "battle/tactics/battle_action.h"

#include "battle/actions/action_events.h"
#include "battle/core/battle_helper.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_helper.h"
#include "battle/state_walk.h"
#include "battle/steering/fight/group_attack.h"
#include "battle/steering/fight/volley.h"
#include "battle/steering/move/group_chase.h"
#include "battle/steering/move/march.h"
#include "battle/tactics/standing.h"
#include "battle/units/unit_helper.h"
#include "core/time_clock.h"

namespace battle {

UnitGroupBattleAction::UnitGroupBattleAction(UnitGroup& group, BattleGroup* preferred, std::vector<FVector2> wayPoints,
                                             UnitGroupAction* parent, bool marching)
    : UnitGroupAction(group, parent),
      mPreferredTarget(preferred),
      mMarchingWayPoints(std::move(wayPoints)),
      mIsStartMarching(marching) {}

void UnitGroupBattleAction::Enter() {
  UnitGroupAction::Enter();
  // One step off the fresh timer puts it below zero, which Retaliate requires; otherwise the first
  // blow could not draw the troop away from a target.
  mChangeTargetTimer -= core::TimeClock::DeltaTime;
  if (!mIsStartMarching) {
    // With nobody to chase the troop still needs a child action, so it marches, and without a
    // preferred target.
    if (!ChaseNearest()) MarchTo(GoalWithoutEnemy(), nullptr);
  } else if (mMarchingWayPoints.empty()) {
    MarchTo(OpeningGoal(), mPreferredTarget);
  } else {
    ChangeAction(Make<SBUnitGroupMarchPath>(mGroup, mMarchingWayPoints, false, mPreferredTarget, this));
  }
}

void UnitGroupBattleAction::HandleActionEvent(ActionEvent& event) {
  if (event.Is<UEMakeDamage>()) {
    OnMakeDamage();
  } else if (const auto* detected = event.As<GEAttackTargetDetected>()) {
    // A detected enemy counts only while the troop marches or idles. During a chase or an attack
    // the event is dropped, so the troop is not diverted by each group that it passes.
    if (CurrentActionIs<SBUnitGroupMarchPath>() || CurrentActionIs<UnitGroupIdleAction>())
      OnTargetDetected(*detected->emenyGroup);
  } else if (const auto* seen = event.As<GEOnChasingTargetInSight>()) {
    OnTargetInSight(*seen->chasingGroup);
  } else if (const auto* lost = event.As<GERangedAttackTargetLost>()) {
    // Shooters that lose their target go after that same group, not the nearest one.
    Chase(*lost->attackingGroup);
  } else if (event.Is<GEAttackTargetDestroyed>()) {
    // Victory is the fallback: it begins only when the search finds no further group.
    if (!ChaseNearest()) ChangeAction(Make<SBUnitGroupVictory>(mGroup, this));
  } else if (const auto* struck = event.As<GEMadeDamage>()) {
    // Arrives from the enemy's OnMakeDamage, so the damage source is the group that struck.
    Retaliate(*struck->damageSource);
  } else if (event.Is<GEActionComplete>() && event.IsFrom<SBUnitGroupMarchPath>()) {
    OnMarchComplete();
  }
}

void UnitGroupBattleAction::OnTargetInSight(BattleGroup& enemy) {
  if (mGroup.IsLongRange && mGroup.CharacterType() == chara::Archer)
    ChangeAction(Make<SBUnitGroupRangedAttack>(mGroup, enemy, this));
  else
    Attack(enemy);
}

void UnitGroupBattleAction::Attack(BattleGroup& enemy) { ChangeAction(Make<SBUnitGroupAttack>(mGroup, enemy, this)); }

bool UnitGroupBattleAction::IsAttacking() const { return CurrentActionIs<SBUnitGroupAttack>(); }

void UnitGroupBattleAction::Chase(BattleGroup& enemy) {
  ChangeAction(Make<SBUnitGroupChaseEnemy>(mGroup, enemy, this));
}

bool UnitGroupBattleAction::ChaseNearest() {
  BattleGroup* const nearest = BattleHelper::FindNearestGroup(mGroup);
  // When nothing is found the present child stays, so the caller has to provide another action if
  // it needs one.
  if (nearest) Chase(*nearest);
  return nearest != nullptr;
}

FVector2 UnitGroupBattleAction::MapBoundaryAhead() const {
  // Measured from the initial position, so the goal stays the same however far the troop has
  // moved.
  return MapHelper::GetMapBoundaryPositionByXAxisDirection(mGroup.InitPos, MapHelper::TeamMoveDirection(mGroup.Side));
}

void UnitGroupBattleAction::MarchTo(FVector2 goal, BattleGroup* preferred) {
  ChangeAction(Make<SBUnitGroupMarchPath>(mGroup, std::vector{goal}, true, preferred, this));
}

void UnitGroupBattleAction::OnMarchComplete() {
  // This is the target stored on the group, not the mPreferredTarget that Enter hands to the
  // march. It goes before any nearer enemy.
  if (mGroup.PerferredTarget)
    Chase(*mGroup.PerferredTarget);
  else if (!ChaseNearest())
    MarchTo(GoalAfterMarch(), nullptr);
}

// The first blow in melee tells the enemy who is upon it.
void UnitGroupBattleAction::OnMakeDamage() {
  // The flag lets the message out once and also makes Retaliate keep the target. Long-range troops
  // set it as well, but send nothing.
  if (mGroup.HasMadeDamageToAttackTarget) return;
  mGroup.HasMadeDamageToAttackTarget = true;
  if (!mGroup.IsLongRange && mGroup.AttackTarget) mGroup.AttackTarget->SendActionEvent({GEMadeDamage{&mGroup}, this});
}

void UnitGroupBattleAction::Retaliate(BattleGroup& attacker) {
  // A troop without a target always accepts its attacker, whatever the timer says. With a target,
  // any one of the four reasons keeps it. Example: a troop chasing A that has not struck yet, with
  // its timer at -0.04, is hit by B; none applies, so it attacks B.
  const bool keepsTarget =
      mGroup.AttackTarget && (mGroup.HasMadeDamageToAttackTarget || mGroup.AttackTarget == &attacker ||
                              mChangeTargetTimer >= 0 || IsAttacking());
  if (keepsTarget) return;
  Attack(attacker);
  mChangeTargetTimer = 1;
}

void UnitGroupBattleAction::Walk(StateWalk& walk) const { walk("changeTarget", mChangeTargetTimer); }

}  // namespace battle
