// The orders in which skills choose among groups. Groups without members are left out, and equal ones keep the order of
// their creation.
#pragma once
#include <algorithm>
#include <vector>

#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"

namespace battle {

// The caster's troop, even after its death. Throws for a unit that has none.
UnitGroup& TroopOf(const Unit& caster);

template <class Group>
std::vector<Group*> LivingGroups(std::vector<Group*> groups) {
  std::erase_if(groups, [](const Group* group) { return group->IsDead(); });
  return groups;
}
inline std::vector<UnitGroup*> LivingTroops(ETeamSide side) {
  return LivingGroups(BattleGroupManager::FindUnitGroup(side));
}

// Returns the side's groups, towers too, sorted by the distance of their Center from `point`.
std::vector<BattleGroup*> GroupsNearestFirst(ETeamSide side, FVector2 point);
// Returns the side's troops, sorted by the share of hit points that their living members have left, the lowest first.
std::vector<UnitGroup*> TroopsWeakestFirst(ETeamSide side);
// Returns the troop whose hero has the lowest share of hit points, and among equals the most armour. Null without
// heroes.
UnitGroup* TroopOfWeakestHero(ETeamSide side);

// The first `count` of a list, or all of a shorter one.
inline std::vector<UnitGroup*> FirstTroops(std::vector<UnitGroup*> troops, std::size_t count) {
  troops.resize(std::min(troops.size(), count));
  return troops;
}

}  // namespace battle
