// The push that keeps the members of a UnitGroup off each other and off the members of other groups. Every neighbour
// within reach adds a push of the same strength, straight away from itself. The sums are exact, so their order is free.
#include <algorithm>

#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/rules/battle_config.h"

namespace battle {
namespace {

constexpr int InnerForceInterval = 4;  // calls

struct Pusher {
  FVector2 position;
  FInt sqrReach;
};

// The living members of the group and of the groups whose boxes meet its own. The first member's body stands for all
// of a group. Those that are too far from every member to matter are left out.
void CollectPushers(const UnitGroup& group, std::vector<Pusher>& pushers) {
  FVector2 low = group.UnitList()[0]->MapPos();
  FVector2 high = low;
  for (const Unit* unit : group.UnitList()) {
    const FVector2 position = unit->MapPos();
    low = {std::min(low.X, position.X), std::min(low.Y, position.Y)};
    high = {std::max(high.X, position.X), std::max(high.Y, position.Y)};
  }

  pushers.clear();
  for (const BattleGroup* other : BattleGroupManager::Find(ETeamSide::All)) {
    if (other->IsDead()) continue;
    if (other != &group && !other->AABBBoundingBox.IsIntersect(group.AABBBoundingBox)) continue;
    const FInt reach = group.UnitList()[0]->ColliderRadius() + other->MemberList()[0]->ColliderRadius();
    const FInt margin = reach + FInt::_0_1;  // more than the rounding of the squares can make up
    for (const BattleObject* member : other->MemberList()) {
      const FVector2 at = member->MapPos();
      const bool isNear =
          at.X >= low.X - margin && at.X <= high.X + margin && at.Y >= low.Y - margin && at.Y <= high.Y + margin;
      if (isNear && !member->IsDead()) pushers.push_back({at, reach * reach});
    }
  }
}

// The unit is among the pushers itself. Like anybody else on the very same spot, it has no direction to push in.
FVector2 SumOfPushes(const Unit& unit, const std::vector<Pusher>& pushers) {
  const FInt sqrMinimum = BoidConfig::MinRadiusIgnoreInnerForce * BoidConfig::MinRadiusIgnoreInnerForce;
  const FVector2 position = unit.MapPos();
  FVector2 sum;
  for (const Pusher& pusher : pushers) {
    const FVector2 away = position - pusher.position;
    const FInt sqrDistance = away.SqrMagnitude();
    if (sqrDistance > pusher.sqrReach || sqrDistance < sqrMinimum || away.IsZero()) continue;
    sum += away / away.ApproxMagnitude() * unit.Forces.PushOfOne;
  }
  return sum;
}

// The mean of this pass and the last decides whether the force is cut or dropped. In between, this pass's sum stands.
FVector2 SmoothedForce(const Unit& unit, FVector2 sum) {
  const FVector2 mean = (sum + unit.Forces.LastGroupSum) / 2;
  const FInt sqrMean = mean.SqrMagnitude();
  const FInt ceiling = unit.Forces.MaxGroupPush;
  if (sqrMean > ceiling * ceiling) return mean.Normalize(ceiling);
  return sqrMean < BoidConfig::MinInnerForce * BoidConfig::MinInnerForce ? FVector2() : sum;
}

}  // namespace

void UnitGroup::UpdateGroupInnerForce() {
  if (--mInnerForceTicker > 0) return;
  mInnerForceTicker = InnerForceInterval;
  if (mUnits.empty()) return;

  static std::vector<Pusher> pushers;  // kept only for its capacity
  CollectPushers(*this, pushers);
  for (Unit* unit : mUnits) {
    const FVector2 sum = SumOfPushes(*unit, pushers);
    unit->Forces.Group = SmoothedForce(*unit, sum);
    unit->Forces.LastGroupSum = sum;
  }
}

void UnitGroup::ClearGroupInnerForce() {
  for (Unit* unit : mUnits) {
    unit->Forces.Group = {};
    unit->Forces.LastGroupSum = {};
  }
}

}  // namespace battle
