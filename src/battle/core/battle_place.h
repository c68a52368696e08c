// The spot of a duel. Two units that have chosen each other get a place, each with a stand point on its own side of the
// centre. The places of one pair of groups push each other apart, so that the duels spread out.
#pragma once
#include "battle/core/kinds.h"

namespace battle {

class StateWalk;
class Unit;

class BattlePlace {
 public:
  // Draws a random number, and another if the first says that the pair stands at an angle.
  BattlePlace(int id, int clusterId, FVector2 directionA2B, Unit& unitA, Unit& unitB);

  FVector2 UnitAPos() const { return MapPos + mStands[0].offset; }
  FVector2 UnitBPos() const { return MapPos + mStands[1].offset; }
  // These three throw for a unit that is neither of the two.
  FVector2 GetUnitPos(const Unit& unit) const { return MapPos + mStands[IndexOf(unit)].offset; }
  void MarkArrival(const Unit& unit) { mStands[IndexOf(unit)].hasArrived = true; }
  void MarkNotArrival(const Unit& unit) { mStands[IndexOf(unit)].hasArrived = false; }
  bool IsAllArrival() const { return mStands[0].hasArrived && mStands[1].hasArrived; }

  const int Id;
  const int ClusterId;
  Unit* const UnitA;  // of the group whose unit asked for the cluster's first place
  Unit* const UnitB;
  const FInt Radius;
  FVector2 MapPos;
  FVector2 SteeringForce;  // the sum of the pushes of this step

 private:
  struct Stand {
    FVector2 offset;
    bool hasArrived = false;
  };
  int IndexOf(const Unit& unit) const;

  Stand mStands[2];
};

struct BattlePlaceManager {
  static void Clear();  // ids start at 1 again
  // Both units must belong to groups. The place lives as long as the battle.
  static BattlePlace* RequestBattlePlace(Unit& unitA, Unit& unitB);
  static void RemovePlace(const BattlePlace& place);  // does nothing if it is removed already
  static bool Contains(const BattlePlace& place);
  static int PlaceNum();
  static int ClusterNum();

  static void GameUpdate();
  static void Walk(StateWalk& walk);
  static void DrawGizmo();  // each place with its two stand points, for one frame
};

}  // namespace battle
