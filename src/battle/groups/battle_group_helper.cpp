/*
 * Builds groups complete with their members, and picks units out of a group. BattleGroupManager
 * makes the group first, because its side, heading and formation are needed to place the members;
 * then come the soldiers and the hero, or one tower, and LaterInit closes the work. Soldiers stand
 * on their slots or, for a random start, are scattered around the formation's centre.
 */
#include "battle/groups/battle_group_helper.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/setup/replay_data.h"
#include "battle/units/unit_helper.h"

namespace battle {
namespace {

Unit* AddNewUnit(UnitGroup& group, const BattleUnitParam& param, FVector2 position) {
  Unit* const unit = BattleObjectManager::CreateUnit(param, position, group.Direction(), group.Side);
  // CreateUnit may return null; the group then has one member fewer, and the caller gets the null
  // too.
  if (unit) group.AddMember(*unit);
  return unit;
}

// Without `scatter` everybody stands on his slot.
void AddTroopMembers(UnitGroup& group, std::optional<FInt> scatter) {
  const BattleTroopParam& troop = group.Data();
  // A Hero reads a BattleHeroParam, but the record of the soldiers is only a BattleUnitParam.
  if (troop.CharacterParam && UnitHelper::GetUnitTargetType(troop.CharacterParam->RId) == EUnitTargetType::Hero)
    throw std::runtime_error(fmt::format("Hero {} cannot be a troop's character", troop.CharacterParam->RId));
  // With CharacterNum 20 and DeadCharacterNum 5, slots 0 to 14 are filled. CharacterParam is
  // demanded only inside the loop, so a troop with no living soldiers may lack it.
  for (int i = 0; i < troop.CharacterNum - troop.DeadCharacterNum; ++i) {
    const BattleUnitParam& param = troop.CharacterParam.value();
    const FVector2 position = scatter ? group.GetGroupFormationCenter() + UnitGroupFormation::DrawPointInDisc(*scatter)
                                      : group.CalcFormationMapPos(i);
    Unit* const unit = AddNewUnit(group, param, position);
    // The list of losses may be shorter than the troop; soldiers beyond its end start without a
    // loss.
    if (unit && i < std::ssize(param.CharacterHPLose)) unit->StartWithLoss(param.CharacterHPLose[i]);
  }
  if (troop.HeroType == 0 || troop.IsHeroDead) return;
  // The hero is not scattered with his soldiers: he starts at the formation's centre.
  const FVector2 offset = scatter ? group.Formation().Center() : group.Formation().HeroSlot().offset;
  AddNewUnit(group, troop.HeroParam.value(), group.FormationPosToMapPos(offset));
}

BattleGroup* WithMembers(BattleGroup* group, FVector2 position, FVector2 direction, std::optional<FInt> scatter = {}) {
  if (UnitGroup* units = group->AsUnitGroup()) {
    AddTroopMembers(*units, scatter);
  } else if (Tower* tower =
                 BattleObjectManager::CreateTower(*group->Data().TowerParam, position, direction, group->Side)) {
    group->AddMember(*tower);
  }
  // Runs after both branches, even when no member could be created.
  group->LaterInit();
  return group;
}

}  // namespace

BattleGroup* BattleGroupHelper::CreateGroup(const BattleGroupData& groupData, ETeamSide side) {
  const FVector2 position = groupData.StartPosition;
  const FVector2 direction = groupData.StartDirection;
  BattleGroup* const group =
      BattleGroupManager::CreateGroup(groupData.Id, position, direction, groupData.TroopParam, side);
  return WithMembers(group, position, direction);
}

BattleGroup* BattleGroupHelper::CreateGroup(FVector2 startPosition, FVector2 startDirection,
                                            const BattleTroopParam& troop, ETeamSide side) {
  BattleGroup* const group = BattleGroupManager::CreateGroup(startPosition, startDirection, troop, side);
  return WithMembers(group, startPosition, startDirection);
}

BattleGroup* BattleGroupHelper::CreateGroupAtRandomPosition(FVector2 startPosition, FVector2 startDirection,
                                                            const BattleTroopParam& troop, ETeamSide side,
                                                            FInt radius) {
  BattleGroup* const group = BattleGroupManager::CreateGroup(startPosition, startDirection, troop, side);
  // The radius concerns only the soldiers: the group itself is created at startPosition, and a
  // tower ignores it.
  return WithMembers(group, startPosition, startDirection, radius);
}

Unit* BattleGroupHelper::GetLowestHealthUnit(const UnitGroup& group) {
  const auto hitPoints = [](const Unit* unit) { return unit->CurHitPoint; };
  // For an empty list min_element returns the end, which must not be dereferenced, hence the
  // check. Among equals the first unit wins.
  return group.IsDead() ? nullptr : *std::ranges::min_element(group.UnitList(), {}, hitPoints);
}

// Finds the last member of each file. From a member it looks back against the heading, one map
// unit at a time, and each new member it meets becomes the point to search from. All starts share
// `visited`, so no unit is returned twice. With the heading along +X and members at x = 10 and x =
// 7, gap 3 reaches the second, and the search then goes on from 7 for up to 5 more units.
std::vector<Unit*> BattleGroupHelper::GetEndPositionUnits(const UnitGroup& group) {
  constexpr int MaxGap = 5;  // map units between two members of a file
  const FVector2 heading = group.Direction().Normalize(1);
  std::vector<Unit*> visited;
  const auto isNewMember = [&](Unit* unit) {
    if (unit->IsDead() || unit->Group != &group || std::ranges::count(visited, unit) > 0) return false;
    visited.push_back(unit);
    return true;
  };

  std::vector<Unit*> ends;
  for (Unit* last : group.UnitList()) {
    if (!isNewMember(last)) continue;
    for (int gap = 1; gap <= MaxGap; ++gap) {
      for (Unit* behind : BattleObjectManager::FindUnit(last->MapPos() - heading * gap, last->Side)) {
        if (!isNewMember(behind)) continue;
        last = behind;
        // The loop's ++gap makes this 1, so the search resumes right behind the new last member.
        gap = 0;
      }
    }
    ends.push_back(last);
  }
  return ends;
}

// Answers from the formation alone: a filled slot marked isBack counts, wherever its unit stands
// at the moment.
std::vector<Unit*> BattleGroupHelper::GetEndPositionUnits2(const UnitGroup& group) {
  std::vector<Unit*> units;
  for (const UnitGroupFormationSlot& slot : group.Formation().Slots())
    if (slot.isBack && slot.unit) units.push_back(slot.unit);
  return units;
}

}  // namespace battle
