// The classic steering behaviours, as functions without state.
#pragma once
#include "battle/core/kinds.h"

namespace battle {

class Unit;
class UnitGroup;

struct SteeringBehaviourHelper {
  // Return the desired velocity minus the present one. Seek slows down when the target is less than a second's run
  // away.
  static FVector2 Seek(const Unit& unit, FVector2 targetPos);
  static FVector2 Seek(const UnitGroup& group, FVector2 targetPos);
  static FVector2 Arrive(const Unit& unit, FVector2 targetPos, FInt slowRadius);
  // A push of length 2 away from the comrades who are near, or zero.
  static FVector2 Separation(const Unit& unit);

  // These accelerate towards the desired velocity for one step, then turn and move. A group moves without its members.
  static void DoSeek(Unit& unit, FVector2 targetPos);
  static void DoSeek(UnitGroup& group, FVector2 targetPos);
  static void DoArrive(Unit& unit, FVector2 targetPos);
};

// The push that a unit gets from the members of its own group. Without a group it is zero.
struct SteeringForceManager {
  // Each neighbour between the radii adds 0.7 to 1, whatever his distance. One on the very same spot adds nothing.
  static FVector2 PushOfNeighbours(const Unit& unit, FInt maxRadius, FInt minRadius);
  // Both are at most BoidConfig::MaxInnerForce. A push above 0.01 is raised: to 0.1 by the first, to 1 by the second.
  static FVector2 UnitGroupInnerForce(const Unit& unit);
  static FVector2 UnitGroupInnerForceFast(const Unit& unit);
};

}  // namespace battle
