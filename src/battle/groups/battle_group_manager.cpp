#include "battle/groups/battle_group_manager.h"

#include <algorithm>
#include <stdexcept>

#include "battle/core/battle_object_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/setup/battle_troop.h"
#include "battle/state_walk.h"
#include "battle/towers/tower_group.h"

namespace battle {
namespace {

// `qualifies` gets a living group and the square of its distance.
template <class Group>
Group* NearestOfGroups(const std::vector<Group*>& groups, FVector2 position, auto qualifies) {
  Group* nearest = nullptr;
  FInt least = FInt::Max;
  for (Group* group : groups) {
    const FInt sqrDistance = (group->Center - position).SqrMagnitude();
    if (group->IsDead() || sqrDistance >= least || !qualifies(*group, sqrDistance)) continue;
    nearest = group;
    least = sqrDistance;
  }
  return nearest;
}

auto CenterBetween(FInt minRadius, FInt maxRadius) {
  return [inner = minRadius * minRadius, outer = maxRadius * maxRadius](const BattleGroup&, FInt sqrDistance) {
    return inner <= sqrDistance && sqrDistance <= outer;
  };
}

auto PositionInside(const core::Box2D& box) {
  return [&box](const BattleGroup& group, FInt) { return box.IsIntersect(group.MapPos()); };
}

}  // namespace

void BattleGroupManager::Reset() {
  for (BattleGroup* group : std::vector(Find(ETeamSide::All))) group->Deinit();
  Clear();
}

void BattleGroupManager::Clear() {
  for (auto& list : mGroups) list.clear();
  for (auto& list : mUnitGroups) list.clear();
  mCurrentUsedId = 0;
}

BattleGroup* BattleGroupManager::CreateGroup(FVector2 startPosition, FVector2 startDirection,
                                             const BattleTroopParam& troopParam, ETeamSide teamSide) {
  return CreateGroup(mCurrentUsedId + 1, startPosition, startDirection, troopParam, teamSide);
}

BattleGroup* BattleGroupManager::CreateGroup(int id, FVector2 startPosition, FVector2 startDirection,
                                             const BattleTroopParam& troopParam, ETeamSide teamSide) {
  if (id < 1 || Find(id)) throw std::runtime_error("Invaild group id");
  mCurrentUsedId = std::max(mCurrentUsedId, id);
  BattleGroup* group;
  if (troopParam.TowerParam)
    group = Make<TowerGroup>(id, teamSide);
  else
    group = Make<UnitGroup>(id, teamSide);
  group->Init(startPosition, startDirection, *Make<BattleTroopParam>(troopParam));

  for (ETeamSide side : {teamSide, ETeamSide::All}) {
    mGroups[static_cast<int>(side)].push_back(group);
    if (UnitGroup* units = group->AsUnitGroup()) mUnitGroups[static_cast<int>(side)].push_back(units);
  }
  return group;
}

void BattleGroupManager::DestroyGroup(BattleGroup& group) {
  for (BattleObject* member : std::vector(group.MemberList())) {
    group.RemoveMember(*member);
    BattleObjectManager::Remove(*member);
  }
  for (auto& list : mGroups) std::erase(list, &group);
  for (auto& list : mUnitGroups) std::erase(list, &group);
  group.Deinit();
}

void BattleGroupManager::GameUpdate() {
  const auto& groups = Find(ETeamSide::All);
  for (std::size_t i = 0; i < groups.size(); ++i) groups[i]->GameUpdate();
}

void BattleGroupManager::LaterGameUpdate() {
  const auto& groups = Find(ETeamSide::All);
  for (std::size_t i = 0; i < groups.size(); ++i) groups[i]->LaterGameUpdate();
  RemoveEmptyGroups();
}

void BattleGroupManager::RemoveEmptyGroups() {
  std::vector<BattleGroup*> empty;
  std::ranges::copy_if(Find(ETeamSide::All), std::back_inserter(empty), &BattleGroup::IsDead);
  for (BattleGroup* group : empty) DestroyGroup(*group);
}

void BattleGroupManager::Walk(StateWalk& walk) {
  for (const BattleGroup* group : Find(ETeamSide::All))
    if (walk.LooksInto(group->Id)) group->Walk(walk);
}

BattleGroup* BattleGroupManager::Find(int id) {
  const auto& groups = Find(ETeamSide::All);
  const auto found = std::ranges::find(groups, id, &BattleGroup::Id);
  return found == groups.end() ? nullptr : *found;
}

BattleGroup* BattleGroupManager::FindNearestGroup(FVector2 currentPos, FInt minRadius, FInt maxRadius, ETeamSide side) {
  return NearestOfGroups(Find(side), currentPos, CenterBetween(minRadius, maxRadius));
}

BattleGroup* BattleGroupManager::FindNearestGroup(FVector2 currentPos, const core::Box2D& boxRange, ETeamSide side) {
  return NearestOfGroups(Find(side), currentPos, PositionInside(boxRange));
}

UnitGroup* BattleGroupManager::FindNearestUnitGroup(FVector2 currentPos, FInt minRadius, FInt maxRadius,
                                                    ETeamSide side) {
  return NearestOfGroups(FindUnitGroup(side), currentPos, CenterBetween(minRadius, maxRadius));
}

UnitGroup* BattleGroupManager::FindNearestUnitGroup(FVector2 currentPos, const core::Box2D& boxRange, ETeamSide side) {
  return NearestOfGroups(FindUnitGroup(side), currentPos, PositionInside(boxRange));
}

}  // namespace battle
