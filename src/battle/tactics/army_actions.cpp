/*
 * Chooses the root action of a troop by its kind and supplies the decisions in which the kinds
 * differ. The factory runs once for a group; from then on the base class turns events into calls
 * of the overridden hooks, and a hook answers by replacing the child action. Work that must go on
 * in every step, such as the timers of melee troops and ghosts, sits in ActionUpdate, which calls
 * the base version first.
 */
#include "battle/tactics/army_actions.h"

#include <algorithm>

#include "battle/actions/action_events.h"
#include "battle/bosses/group_actions.h"
#include "battle/core/battle_helper.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_helper.h"
#include "battle/setup/replay_data.h"
#include "battle/state_walk.h"
#include "battle/steering/fight/group_attack.h"
#include "battle/steering/fight/volley.h"
#include "battle/tactics/charge_attack.h"
#include "battle/units/unit_helper.h"
#include "core/time_clock.h"

namespace battle {

// Long enough to act as "until the end": at 25 steps a second it lasts 249,975 steps.
static constexpr FInt WholeBattle = 9999;  // seconds

// The null argument is the parent, since the behaviour is a root action. With `marching` false the
// way points are still handed over, but Enter does not look at them.
template <class Behaviour>
static UnitGroupAction* NewBehaviour(UnitGroup& group, const BattleGroupData& data, bool marching = true) {
  return Make<Behaviour>(group, BattleGroupManager::Find(data.PreperredTargetId), data.WayPoints, nullptr, marching);
}

UnitGroupAction* CreateDefaultBattleGroupAction(UnitGroup& group, const BattleGroupData& data) {
  // Tested before the kind of troop, so a boss group gets the boss behaviour whatever its
  // character type is.
  if (group.IsBossGroup) return NewBehaviour<BossGroupBattleAction>(group, data);
  switch (group.CharacterType()) {
    case chara::Swordman:
    case chara::MaceKnight:
    case chara::HeavyWarrior:
    case chara::HolyKnight:
    case chara::Skeleton:
      return NewBehaviour<WarriorBattleAction>(group, data);
    case chara::SteamTank:
      // A steam tank fights like a warrior but skips the opening march: it chases the nearest
      // enemy at once, and marches only if there is none.
      return NewBehaviour<WarriorBattleAction>(group, data, false);
    case chara::Archer:
      return NewBehaviour<ArcherBattleAction>(group, data);
    case chara::Crossbowman:
      return NewBehaviour<RangedBattleAction>(group, data);
    case chara::Ballista:
      return NewBehaviour<RangedBattleAction>(group, data, false);
    case chara::Saboteur:
      return NewBehaviour<SaboteurBattleAction>(group, data);
    case chara::GhostRider:
      return NewBehaviour<GhostRiderBattleAction>(group, data);
    case chara::WarWolf:
      return NewBehaviour<WolfGroupBattleAction>(group, data);
    default:
      return NewBehaviour<UnitGroupBattleAction>(group, data);
  }
}

void ArcherBattleAction::Attack(BattleGroup& enemy) {
  ChangeAction(Make<SBUnitGroupRangedAttack>(mGroup, enemy, this));
}

bool ArcherBattleAction::IsAttacking() const { return CurrentActionIs<SBUnitGroupRangedAttack>(); }

void RangedBattleAction::Attack(BattleGroup& enemy) {
  ChangeAction(Make<SBUnitRangedGroupAttack>(mGroup, enemy, this));
}

bool RangedBattleAction::IsAttacking() const { return CurrentActionIs<SBUnitRangedGroupAttack>(); }

void SaboteurBattleAction::Enter() {
  // The base starts the first march or chase, so it has to be called here too; the override only
  // adds the state.
  RangedBattleAction::Enter();
  for (Unit* unit : mGroup.CharacterList())
    unit->StateBuff.AddModifier(EUnitStateModiferType::Suicide, WholeBattle, nullptr);
}

void WolfGroupBattleAction::Enter() {
  UnitGroupBattleAction::Enter();
  // Units already dead on entering are passed over. The state is given once, so a unit that joined
  // the group later would not have it from here.
  for (Unit* unit : mGroup.UnitList())
    if (!unit->IsDead()) unit->StateBuff.AddModifier(EUnitStateModiferType::HealthSteal, WholeBattle, 1, nullptr);
}

void MeleeBattleAction::ActionUpdate() {
  UnitGroupBattleAction::ActionUpdate();
  // Retaliate sets this timer to 1 and needs it below zero, which takes about 25 steps. Without
  // the countdown here a blow could draw the troop from its target only once.
  mChangeTargetTimer -= core::TimeClock::DeltaTime;
}

FVector2 MeleeBattleAction::GoalAfterMarch() const {
  const bool marchesRight = MapHelper::TeamMoveDirection(mGroup.Side).X > 0;
  // The goal lies 5 inside the edge that the side moves towards: X is 95 on a map 100 wide when it
  // marches right, and 5 when it marches left. Y comes from the initial position, so detours
  // during the fight do not shift the lane.
  return {marchesRight ? MapHelper::MapWidth() - 5 : 5, mGroup.InitPos.Y};
}

FVector2 WarriorBattleAction::OpeningGoal() const {
  const FVector2 farAhead = mGroup.MapPos() + MapHelper::TeamMoveDirection(mGroup.Side) * 1000;
  // Only X is clamped, to between 10 and the width less 10. On a map 200 wide, a troop at X 50
  // that moves right by 1000 gets 1050, cut to 190; moving left it gets -950, raised to 10.
  return {farAhead.X < 10 ? FInt(10) : FInt::Min(farAhead.X, MapHelper::MapWidth() - 10), farAhead.Y};
}

void WarriorBattleAction::OnTargetDetected(BattleGroup& enemy) {
  ChangeAction(Make<UnitGroupChargeAttackAction>(mGroup, enemy, this));
}

void WarriorBattleAction::HandleActionEvent(ActionEvent& event) {
  // A charge by an enemy is dealt with first and goes no further. Of the completed actions only
  // the troop's own charge is taken here; the rest, such as the end of a march, must reach the
  // base class or the troop would stall.
  if (const auto* charged = event.As<GEMakeChargeAttack>()) return OnCharged(*charged->charger);
  const auto* const ended = event.Is<GEActionComplete>() ? event.SourceAs<UnitGroupChargeAttackAction>() : nullptr;
  if (!ended) return MeleeBattleAction::HandleActionEvent(event);

  // After a strike the fight goes on with the same group if it still lives. A charge that ran out
  // of time, or whose target is dead, leads to the nearest group instead; if there is none, the
  // child is not replaced.
  if (ended->HasAttacked() && !ended->ChargedGroup().IsDead())
    Attack(ended->ChargedGroup());
  else if (BattleGroup* const nearest = BattleHelper::FindNearestGroup(mGroup))
    Attack(*nearest);
}

// Two troops that charge each other both go through with it.
void WarriorBattleAction::OnCharged(BattleGroup& charger) {
  // A troop that is charging turns only if its target is not the charger. Any other troop turns
  // only if it has no target, so a charge does not pull it out of a fight.
  const bool isCharging = CurrentActionIs<UnitGroupChargeAttackAction>();
  if (isCharging ? mGroup.AttackTarget != &charger : !mGroup.AttackTarget) Attack(charger);
}

void SplitSoulBattleAction::ActionUpdate() {
  MeleeBattleAction::ActionUpdate();
  mLastTime -= core::TimeClock::DeltaTime;
  // Each ghost takes its whole remaining hit points as damage. The loop runs over a copy, so it
  // stays valid even if a death changes the group's list.
  if (mLastTime <= 0)
    for (Unit* unit : std::vector(mGroup.UnitList()))
      unit->MadeDamage(DebugDamageSource(), unit->CurHitPoint, true, true);
  // With 15 seconds left this gives 1.3, with 10.5 it gives 1, and at the end 0.3, so the ghosts
  // are still faintly visible when they die. The float goes only into the colour, not into the
  // fight.
  const float opacity = mLastTime.ToFloat() / GhostSeconds + 0.3f;
  for (const Unit* unit : mGroup.UnitList()) unit->ChangeColor({.a = opacity});
}

void SplitSoulBattleAction::HandleActionEvent(ActionEvent& event) {
  if (event.Is<GEActionComplete>() && event.IsFrom<UnitGroupChargeAttackAction>())
    ChaseNearest();
  else
    MeleeBattleAction::HandleActionEvent(event);
}

void SplitSoulBattleAction::Walk(StateWalk& walk) const {
  MeleeBattleAction::Walk(walk);
  walk("life", mLastTime);
}

}  // namespace battle
