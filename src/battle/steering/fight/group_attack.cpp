/*
 * Runs a troop's attack on one target and its behaviour after a win. Enter gives the group its
 * target and each unit an action of its own, and Exit releases the target again. The ranged
 * version also lengthens the reach of units that are not yet shooting, once enough others are.
 */
#include "battle/steering/fight/group_attack.h"

#include <algorithm>

#include "battle/actions/action_events.h"
#include "battle/groups/unit_group.h"
#include "battle/steering/fight/member_attack.h"
#include "battle/tactics/standing.h"
#include "core/time_clock.h"

namespace battle {

// The hero test comes first, so a ranged hero still gets the hero's attack.
UnitAction* SBUnitGroupAttack::NewMemberAttack(Unit& unit) const {
  if (unit.IsHero()) return Make<SBUnitActionHeroAttack>(unit);
  if (unit.IsRanged) return Make<SBUnitActionRangeUnitAttack>(unit);
  return Make<SBUnitActionAttack>(unit);
}

void SBUnitGroupAttack::Enter() {
  UnitGroupAction::Enter();
  mGroup.ChangeAttackTarget(mTarget);
  for (Unit* unit : mGroup.UnitList()) unit->ChangeAction(NewMemberAttack(*unit));
}

void SBUnitGroupAttack::Exit() {
  UnitGroupAction::Exit();
  mGroup.ReleaseAttackTarget();
  mGroup.ClearGroupInnerForce();
}

void SBUnitGroupAttack::ActionUpdate() {
  UnitGroupAction::ActionUpdate();
  mGroup.UpdateGroupInnerForce();
  // The group's position closes a tenth of the gap to its centre each step: a gap of 10 shrinks to
  // 9, then to 8.1.
  mGroup.SetMapPos(mGroup.MapPos() + (mGroup.Center - mGroup.MapPos()) * FInt::_0_1);
  if (mTarget.IsDead()) SendActionEventUpwards(GEAttackTargetDestroyed{&mTarget});
}

static constexpr int SmallestTroopWithLongerReach = 8;

void SBUnitRangedGroupAttack::Enter() {
  SBUnitGroupAttack::Enter();
  mShouldIncreaseAttackRadius = mGroup.CharacterNum() >= SmallestTroopWithLongerReach;
}

void SBUnitRangedGroupAttack::Exit() {
  SBUnitGroupAttack::Exit();
  if (!mIsIncreaseAttackRadius) return;
  for (Unit* unit : mGroup.CharacterList()) unit->ChangeAttackRangeRadius(unit->AttackRadius);
}

void SBUnitRangedGroupAttack::ActionUpdate() {
  SBUnitGroupAttack::ActionUpdate();
  // The counter only runs while the question is open, and then allows one check a second.
  if (mIsIncreaseAttackRadius || !mShouldIncreaseAttackRadius || --mCheckIncreaseAttackRadiusTick > 0) return;
  mCheckIncreaseAttackRadiusTick = core::TimeClock::Framerate;
  UpdateAttackRadius();
}

void SBUnitRangedGroupAttack::UpdateAttackRadius() {
  const int count = mGroup.CharacterNum();
  mShouldIncreaseAttackRadius = count >= SmallestTroopWithLongerReach;
  if (!mShouldIncreaseAttackRadius) return;

  const auto isShooting = [](const Unit* unit) { return unit->MovingState == EUnitMovingState::Static; };
  const FInt shooting = std::ranges::count_if(mGroup.CharacterList(), isShooting);
  // The part that must be exceeded falls as the troop grows. With 8 characters it is 0.37, so 3
  // must stand still; with 20 it is 0.22, so 5 must. The count is an FInt because a division of
  // integers would drop the fraction.
  if (shooting / count <= 0.12_fi + FInt(2) / count) return;
  for (Unit* unit : mGroup.CharacterList())
    if (!isShooting(unit)) unit->ChangeAttackRangeRadius(unit->AttackRadius + 4);
  mIsIncreaseAttackRadius = true;
}

void SBUnitGroupVictory::Enter() {
  UnitGroupAction::Enter();
  for (Unit* unit : mGroup.UnitList()) {
    // Only the player's heroes go on to face the camera and cheer; the other units just idle.
    if (!unit->IsHero() || unit->Side != Side::Player) {
      unit->ChangeAction(Make<UnitIdleAction>(*unit));
      continue;
    }
    Show(cue::FaceCamera{unit});
    const bool isBusy = unit->AnimationType == EAnimationType::Attack || unit->AnimationType == EAnimationType::Skill;
    unit->ChangeAction(Make<UnitCheerAction>(*unit, 0, isBusy ? 1 : 0));
  }
}

}  // namespace battle
