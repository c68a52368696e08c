// What a moving group tells each of its members. The members then read the new velocity and direction from the group.
#pragma once
#include "core/fvector.h"

namespace battle {

struct SBUnitGroupMarchActionChangeDirection {
  core::FVector2 newDirection;
};
struct SBUnitGroupMarchActionChangeVelocityDirection {
  core::FVector2 velocity;
  core::FVector2 direction;
};
struct SBUnitGroupMarchActionStop {};
struct SBUnitGroupChaseBegin {};
struct SBUnitGroupChaseStop {};

}  // namespace battle
