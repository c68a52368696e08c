/*
 * Chooses whom a unit or a group attacks, follows or heals. Searches for single opponents gather
 * candidates from the groups that the unit's group is engaged with, while searches for groups go
 * through the registered groups of a side. Most choices are by distance, and some add weights for
 * heroes, for being attacked back or for being unclaimed. The list searches share one static
 * candidate list, so its contents last only until the next of them begins. Weighing and volleys
 * draw from the synchronised random source, which makes the number and order of the calls part of
 * the battle's result.
 */
#include <algorithm>

#include "battle/core/battle_helper.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/units/hero.h"
#include "core/random.h"

namespace battle {
namespace {

constexpr int WeighedTargets = 40;

// The dead count as infinitely far, but keep their place: the swaps of the selection go through them.
struct Candidate {
  FInt sqrDistance;
  BattleObject* object;
};

// Returns an empty list that all searches share, to save allocations. No search runs inside another.
std::vector<Candidate>& EmptyCandidates() {
  static std::vector<Candidate> candidates;
  candidates.clear();
  return candidates;
}

Candidate CandidateFrom(FVector2 position, BattleObject& object) {
  return {object.IsDead() ? FInt::Max : SqrDistance(object, position), &object};
}

// Leaves the nearest `num`, nearest first. Equal distances come in the order that these swaps give, and the order
// decides which draw a candidate gets: a sort would change battles.
void KeepNearest(std::vector<Candidate>& candidates, int num) {
  // A selection that stops early: each round swaps the nearest of the rest to the front. With
  // squared distances 9, 4, Max, 1 and `num` 2, the first round gives 1, 4, Max, 9, the second
  // leaves 4 in place, and the rest is erased. Meeting Max as the minimum means that only the dead
  // are left.
  auto next = candidates.begin();
  while (next != candidates.end()) {
    const auto nearest = std::ranges::min_element(next, candidates.end(), {}, &Candidate::sqrDistance);
    if (nearest->sqrDistance == FInt::Max) break;
    std::iter_swap(next, nearest);
    if (++next - candidates.begin() == num) break;
  }
  candidates.erase(next, candidates.end());
}

template <class Object>
std::vector<Object*> ObjectsOf(const std::vector<Candidate>& candidates) {
  std::vector<Object*> objects;
  objects.reserve(candidates.size());
  // The cast is unchecked, so the list must have been filled with objects of this type.
  for (const Candidate& candidate : candidates) objects.push_back(static_cast<Object*>(candidate.object));
  return objects;
}

template <class Object>
std::vector<Object*> NearestN(FVector2 position, std::span<Object* const> findSet, int num) {
  std::vector<Candidate>& candidates = EmptyCandidates();
  for (Object* object : findSet) candidates.push_back(CandidateFrom(position, *object));
  KeepNearest(candidates, num);
  return ObjectsOf<Object>(candidates);
}

// Visits the members of the group that the unit's own group attacks, or else of all groups that attack it.
void VisitOpponents(const Unit& attacker, auto&& visit) {
  const BattleGroup* const own = attacker.Group;
  if (!own) return;
  // A group with a target looks at that target alone, even while others attack it. Dead members
  // are handed on too, so each visitor has to deal with them.
  const auto engaged = own->AttackTarget ? std::span(&own->AttackTarget, 1) : std::span(own->Attackers);
  for (const BattleGroup* group : engaged)
    for (BattleObject* member : group->MemberList()) visit(*member);
}

const std::vector<Candidate>& NearestOpponents(const Unit& attacker) {
  std::vector<Candidate>& candidates = EmptyCandidates();
  VisitOpponents(attacker,
                 [&](BattleObject& opponent) { candidates.push_back(CandidateFrom(attacker.MapPos(), opponent)); });
  KeepNearest(candidates, WeighedTargets);
  return candidates;
}

void OfferIfLiving(Nearest<BattleObject>& nearest, BattleObject& object, FVector2 position) {
  if (!object.IsDead()) nearest.Offer(object, SqrDistance(object, position));
}

BattleGroup* NearestOtherGroup(const BattleGroup& finder, ETeamSide side, auto&& takes) {
  Nearest<BattleGroup> nearest;
  for (BattleGroup* group : BattleGroupManager::Find(side)) {
    // The cheap tests run first, so `takes` is asked only about living groups other than the
    // finder.
    if (group != &finder && !group->IsDead() && takes(*group))
      nearest.Offer(*group, (group->Center - finder.Center).SqrMagnitude());
  }
  return nearest.found;
}

bool AnyGroup(const BattleGroup&) { return true; }

UnitGroup* UnlessTower(BattleGroup* group) { return group ? group->AsUnitGroup() : nullptr; }

}  // namespace

BattleObject* BattleHelper::FindBestBattleTarget(Unit& attacker) {
  BattleObject* best = nullptr;
  // A weight of -1000 or less never wins, so a target that is far enough away leaves the result
  // null. On equal weights the earlier candidate stays, which is the nearer one or its equal in
  // distance.
  int bestWeight = -1000;
  for (const Candidate& candidate : NearestOpponents(attacker)) {
    const int weight = CalculateFindBestBattleTargetWeight(attacker, *candidate.object);
    if (weight <= bestWeight) continue;
    best = candidate.object;
    bestWeight = weight;
  }
  return best;
}

int BattleHelper::CalculateFindBestBattleTargetWeight(const BattleObject& attacker, const BattleObject& target) {
  // Every call draws once, also for a candidate that cannot win. A hero that weighs an unclaimed
  // hero 30 away who aims at it gets 500 + 500 + 500 + 120 - 30 = 1590 plus the draw; for a target
  // that is no hero the same sum gives 590.
  int weight = 500 + core::SyncRandom::Sync.Range(0, 5);
  if (target.AttackTarget == &attacker) weight += 500;
  if (attacker.IsHero()) weight += target.IsHero() ? 500 : -500;
  // The attacker itself is in this list once it has chosen the target, so its present target gets
  // no bonus.
  if (target.Attackers.empty()) weight += 120;
  return weight - (target.MapPos() - attacker.MapPos()).ApproxMagnitude().ToInt();
}

std::vector<BattleObject*> BattleHelper::FindNearestBattleObjectInAttackTarget(Unit& attacker) {
  return ObjectsOf<BattleObject>(NearestOpponents(attacker));
}

BattleObject* BattleHelper::FindNearestBattleTarget(Unit& attacker) {
  Nearest<BattleObject> nearest;
  VisitOpponents(attacker, [&](BattleObject& opponent) { OfferIfLiving(nearest, opponent, attacker.MapPos()); });
  return nearest.found;
}

BattleObject* BattleHelper::FindBestBattleTargetForVolley(Unit& attacker) {
  const BattleGroup* const target = attacker.Group ? attacker.Group->AttackTarget : nullptr;
  // Returning here leaves the random source untouched; otherwise a volley costs one draw, and
  // distance plays no part.
  if (!target || target->IsDead()) return nullptr;
  return target->MemberList()[core::SyncRandom::Sync.Range(0, target->MemberNum())];
}

std::vector<BattleObject*> BattleHelper::FindNearestN(FVector2 pos, std::span<BattleObject* const> findSet, int num) {
  return NearestN(pos, findSet, num);
}

std::vector<Unit*> BattleHelper::FindNearestN(FVector2 pos, std::span<Unit* const> findSet, int num) {
  return NearestN(pos, findSet, num);
}

BattleObject* BattleHelper::FindNearestN(FVector2 pos, std::span<BattleObject* const> findSet) {
  Nearest<BattleObject> nearest;
  // Despite its name this overload gives one object, the nearest living one, and needs no
  // candidate list.
  for (BattleObject* object : findSet) OfferIfLiving(nearest, *object, pos);
  return nearest.found;
}

BattleGroup* BattleHelper::FindNearestGroup(UnitGroup& finder) {
  return BattleGroupManager::FindNearestGroup(finder.Center, 0, 2000, finder.EnemySide);
}

BattleGroup* BattleHelper::FindNearestEnemyInDetectionRange(UnitGroup& finder) {
  return BattleGroupManager::FindNearestGroup(finder.Center, finder.DetectionRange, finder.EnemySide);
}

BattleGroup* BattleHelper::FindBestGroupTarget(BattleGroup& finder) {
  BattleGroup* best = nullptr;
  FInt bestWeight = 0;
  for (BattleGroup* group : BattleGroupManager::Find(finder.EnemySide)) {
    if (group->IsDead()) continue;
    // Being attacked by a group is worth 8 units of distance: an attacker 100 away weighs 408 and
    // beats an idle group 95 away with 405. As a weight must exceed 0, a group 500 away drops out,
    // or 508 if it attacks the finder.
    const FInt weight = 500 - (group->Center - finder.Center).Magnitude() + (group->AttackTarget == &finder ? 8 : 0);
    if (weight <= bestWeight) continue;
    best = group;
    bestWeight = weight;
  }
  return best;
}

// The conversion follows the choice, so when a tower wins, the next best unit group is not tried.
UnitGroup* BattleHelper::FindBestUnitGroupTarget(UnitGroup& finder) { return UnlessTower(FindBestGroupTarget(finder)); }

UnitGroup* BattleHelper::FindNearestUnitGroup(BattleGroup& finder, ETeamSide side) {
  return UnlessTower(NearestOtherGroup(finder, side, AnyGroup));
}

UnitGroup* BattleHelper::FindNearestCureGroup(UnitGroup& finder, ETeamSide side) {
  // A group under attack is preferred at any distance; only when there is none does the nearest
  // group count.
  BattleGroup* const attacked =
      NearestOtherGroup(finder, side, [](const BattleGroup& group) { return !group.Attackers.empty(); });
  return attacked ? attacked->AsUnitGroup() : FindNearestUnitGroup(finder, side);
}

BattleGroup* BattleHelper::FindNearestMovingGroup(BattleGroup& finder, ETeamSide side, EArmyType preferArmyType) {
  // Four passes, from strict to loose: preferred troops, other troops, preferred groups with
  // towers, then anything. A troop of another type therefore beats a tower of the preferred type,
  // however near the tower is.
  for (const bool troopsOnly : {true, false}) {
    for (const bool preferredOnly : {true, false}) {
      BattleGroup* const nearest = NearestOtherGroup(finder, side, [&](const BattleGroup& group) {
        return !(troopsOnly && group.IsTowerGroup()) && (!preferredOnly || SharesBit(group.ArmyType, preferArmyType));
      });
      if (nearest) return nearest;
    }
  }
  return nullptr;
}

BattleObject* BattleHelper::FirstFindNearestHero(FVector2 center, ETeamSide side) {
  Nearest<BattleObject> nearest;
  for (Hero* hero : BattleObjectManager::FindHero(side)) OfferIfLiving(nearest, *hero, center);
  // Each kind is searched only if the one before gave nothing, so a distant hero goes before a
  // soldier close by.
  if (nearest.found) return nearest.found;
  if (Unit* unit = BattleObjectManager::FindNearestUnit(center, side, EUnitFlag::All)) return unit;
  return BattleObjectManager::FindNearestTower(center, side);
}

Unit* BattleHelper::FindBestCureTarget(FVector2 position, ETeamSide side, FInt radius) {
  const auto needsCure = [&](const Unit& unit) {
    return !unit.IsDead() && !unit.IsFullHp() && SqrDistance(unit, position) <= radius * radius;
  };
  // The first match in list order is taken, not the nearest or the most wounded. Heroes are also
  // in the unit list, but going through their own list first gives them precedence.
  for (Hero* hero : BattleObjectManager::FindHero(side))
    if (needsCure(*hero)) return hero;
  for (Unit* unit : BattleObjectManager::FindUnit(side))
    if (needsCure(*unit)) return unit;
  return nullptr;
}

std::vector<Unit*> BattleHelper::GetBoardUnitsByGroupDirection(UnitGroup& group, FVector2 direction) {
  const FVector2 forward = direction.Normalize();
  // Within 10 map units and 60 degrees of the direction, or on the very spot.
  const auto isCloseAhead = [&](FVector2 offset) {
    const FInt sqrDistance = offset.SqrMagnitude();
    if (sqrDistance >= 100) return false;
    // The first test also keeps a zero distance out of the division. The dot product of two unit
    // vectors is the cosine of their angle, and 0.5 is that of 60 degrees.
    return sqrDistance < FInt::_0_0_1 || forward.Dot(offset / FInt::Sqrt(sqrDistance)) > FInt::_0_5;
  };
  std::vector<Unit*> front;
  for (Unit* unit : group.UnitList()) {
    int ahead = 0;
    for (const Unit* other : group.UnitList()) {
      if (other != unit && isCloseAhead(other->MapPos() - unit->MapPos())) ++ahead;
      // Two in front are enough to rule a unit out. In a single file of four, one map unit apart,
      // the first has none ahead and the second one, so these two form the front.
      if (ahead == 2) break;
    }
    if (ahead < 2) front.push_back(unit);
  }
  return front;
}

}  // namespace battle
