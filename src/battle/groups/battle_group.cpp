/*
 * Ties a group to its members, its action and its target. The target link has two ends,
 * AttackTarget here and Attackers on the other group, which ChangeAttackTarget and
 * ReleaseAttackTarget change together, so neither end should be set alone.
 */
#include "battle/groups/battle_group.h"

#include <algorithm>
#include <stdexcept>

#include "battle/core/battle_object.h"
#include "battle/state_walk.h"

namespace battle {

BattleGroup::BattleGroup(int id, ETeamSide side) : Id(id), Side(side), EnemySide(EnemyOf(side)) {
  if (side != ETeamSide::Team1 && side != ETeamSide::Team2) throw std::runtime_error("unknow side");
}

void BattleGroup::AddMember(BattleObject& member) {
  mMembers.push_back(&member);
  member.Group = this;
}

void BattleGroup::RemoveMember(BattleObject& member) { std::erase(mMembers, &member); }

void BattleGroup::OnMemberDie(BattleObject& member) {
  RemoveMember(member);
  if (IsDead() && mAction) mAction->Exit();
}

void BattleGroup::UpdateAABBBoundingBox() {
  FVector2 low{10000, 10000};
  FVector2 high;
  for (const BattleObject* member : mMembers) {
    const FVector2 position = member->MapPos();
    low = {std::min(low.X, position.X), std::min(low.Y, position.Y)};
    high = {std::max(high.X, position.X), std::max(high.Y, position.Y)};
  }
  // A lone member's radius is the margin: at (4, 6) with radius 1 the corners are (3, 7) and (5,
  // 5), the first with the larger Y.
  const FInt margin = MemberNum() == 1 ? mMembers[0]->ColliderRadius() : FInt::_0_5;
  AABBBoundingBox = core::Rectangle({low.X - margin, high.Y + margin}, {high.X + margin, low.Y - margin});
}

void BattleGroup::ChangeAction(Action* newAction) {
  if (mAction) mAction->Exit();
  // Set before Enter, so that an event sent to the group from within Enter reaches the new action.
  mAction = newAction;
  newAction->Enter();
}

void BattleGroup::ChangeAttackTarget(BattleGroup& target) {
  // Leaving the old target first keeps the group from standing in two Attackers lists. Choosing
  // the same target again moves it to the end of the list.
  ReleaseAttackTarget();
  AttackTarget = &target;
  HasMadeDamageToAttackTarget = false;
  target.Attackers.push_back(this);
}

void BattleGroup::ReleaseAttackTarget() {
  if (!AttackTarget) return;
  std::erase(AttackTarget->Attackers, this);
  AttackTarget = nullptr;
  HasMadeDamageToAttackTarget = false;
}

void BattleGroup::ShowSelectedCircle() const { Show(cue::GroupSelected{this, IsBossGroup ? mMapPos : Center}); }

void BattleGroup::Walk(StateWalk& walk) const {
  walk.Begin("group", Id);
  walk("position", mMapPos);
  walk("direction", mDirection);
  walk("center", Center);
  walk("members", MemberNum());
  walk("target", AttackTarget ? AttackTarget->Id : 0);
  if (mAction) mAction->WalkChain(walk);
}

}  // namespace battle
