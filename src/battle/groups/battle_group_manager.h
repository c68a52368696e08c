// The groups of the running battle. Its lists are in the order of creation, which is also the order of the step and of
// every search.
#pragma once
#include <vector>

#include "battle/core/kinds.h"
#include "core/shapes.h"

namespace battle {

class BattleGroup;
class StateWalk;
class UnitGroup;
struct BattleTroopParam;

struct BattleGroupManager {
  static void Init() { Clear(); }
  static void Reset();  // runs the groups' Deinit, then forgets them
  static void Deinit() { Reset(); }
  static void Clear();  // forgets them; ids start at 1 again

  // Makes a group without members (BattleGroupHelper makes whole ones). It keeps its own copy of the record. An id
  // below 1 or in use throws std::runtime_error.
  static BattleGroup* CreateGroup(int id, FVector2 startPosition, FVector2 startDirection,
                                  const BattleTroopParam& troopParam, ETeamSide teamSide);
  static BattleGroup* CreateGroup(FVector2 startPosition, FVector2 startDirection, const BattleTroopParam& troopParam,
                                  ETeamSide teamSide);
  // Takes the group and its members out of the battle. A later group with the same id is left alone.
  static void DestroyGroup(BattleGroup& group);

  // A group that is made during a step is stepped in that step.
  static void GameUpdate();
  static void LaterGameUpdate();  // ends with RemoveEmptyGroups
  static void RemoveEmptyGroups();
  static void Walk(StateWalk& walk);

  // The lists themselves, with the groups that have died in this step. To make or destroy groups, walk a copy.
  static const std::vector<BattleGroup*>& Find(ETeamSide side) { return mGroups[static_cast<int>(side)]; }
  static const std::vector<UnitGroup*>& FindUnitGroup(ETeamSide side) { return mUnitGroups[static_cast<int>(side)]; }
  static BattleGroup* Find(int id);  // null when there is none
  static int GetBattleGroupNum(ETeamSide side) { return static_cast<int>(Find(side).size()); }
  static int GroupCount() { return GetBattleGroupNum(ETeamSide::All); }

  // The living group whose Center is nearest, the earliest of equals, or null. The radii are included. The box must
  // hold the group's MapPos.
  static BattleGroup* FindNearestGroup(FVector2 currentPos, FInt minRadius, FInt maxRadius,
                                       ETeamSide side = ETeamSide::All);
  static BattleGroup* FindNearestGroup(FVector2 currentPos, const core::Box2D& boxRange, ETeamSide side);
  static UnitGroup* FindNearestUnitGroup(FVector2 currentPos, FInt minRadius, FInt maxRadius,
                                         ETeamSide side = ETeamSide::All);
  static UnitGroup* FindNearestUnitGroup(FVector2 currentPos, const core::Box2D& boxRange, ETeamSide side);

 private:
  // By ETeamSide: a group is in its team's list and in that of All.
  static inline std::vector<BattleGroup*> mGroups[4];
  static inline std::vector<UnitGroup*> mUnitGroups[4];
  static inline int mCurrentUsedId = 0;
};

}  // namespace battle
