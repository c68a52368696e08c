#pragma once
#include <vector>

#include "battle/core/kinds.h"

namespace battle {

class BattleGroup;
class Unit;
class UnitGroup;
struct BattleGroupData;
struct BattleTroopParam;

// Turns a troop record into a registered group with its members: the living characters with their carried losses, then
// the hero; or the tower. A member whose place lies outside the map is left out.
struct BattleGroupHelper {
  static BattleGroup* CreateGroup(const BattleGroupData& groupData, ETeamSide side);  // with the record's id
  static BattleGroup* CreateGroup(FVector2 startPosition, FVector2 startDirection, const BattleTroopParam& troop,
                                  ETeamSide side);
  // The characters stand anywhere within `radius` of the formation's centre, and the hero on it.
  static BattleGroup* CreateGroupAtRandomPosition(FVector2 startPosition, FVector2 startDirection,
                                                  const BattleTroopParam& troop, ETeamSide side, FInt radius);

  static Unit* GetLowestHealthUnit(const UnitGroup& group);  // the first of equals; null for an empty group
  // The rearmost member of each file of members that stand behind one another.
  static std::vector<Unit*> GetEndPositionUnits(const UnitGroup& group);
  // The members that hold the formation's back slots.
  static std::vector<Unit*> GetEndPositionUnits2(const UnitGroup& group);
};

}  // namespace battle
