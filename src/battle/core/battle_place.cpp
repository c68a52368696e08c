/*
 * Keeps the duel places of the running battle in clusters, one for each unordered pair of groups,
 * and spreads them out step by step. A request finds or makes the cluster, wakes it and adds a
 * place between the two units. Each update then lets the overlapping places of a cluster push each
 * other, and moves them by the summed pushes. Places of different clusters do not affect each
 * other. All state sits in one registry, which holds plain pointers: dropping a place from it does
 * not destroy the place.
 */
#include "battle/core/battle_place.h"

#include <algorithm>
#include <vector>

#include "battle/battle_memory.h"
#include "battle/groups/battle_group.h"
#include "battle/map/debug_draw.h"
#include "battle/rules/battle_config.h"
#include "battle/state_walk.h"
#include "battle/units/unit.h"
#include "core/random.h"
#include "core/time_clock.h"

namespace battle {
namespace {

// The places of one pair of groups. The cluster is skipped after a step in which no place was pushed, until it gets a
// new one.
struct BattlePlaceCluster {
  int id;
  const BattleGroup* groupA;
  const BattleGroup* groupB;
  FVector2 directionA2B;
  std::vector<BattlePlace*> places;
  bool isAsleep = false;

  // Handles each pair once, adding the same push to one place and subtracting it from the other.
  // The push has full strength however small the overlap is. Two places on the very same spot are
  // skipped, because their difference gives no direction.
  void UpdateSteeringForce() {
    for (std::size_t i = 0; i < places.size(); ++i) {
      for (std::size_t j = i + 1; j < places.size(); ++j) {
        const FVector2 apart = places[i]->MapPos - places[j]->MapPos;
        const FInt reach = places[i]->Radius + places[j]->Radius;
        const FInt sqrDistance = apart.SqrMagnitude();
        if (sqrDistance >= reach * reach || sqrDistance.IsZero()) continue;
        const FVector2 push = apart.Normalize(BoidConfig::MaxBattlePlaceInnerForce);
        places[i]->SteeringForce += push;
        places[j]->SteeringForce -= push;
      }
    }
  }

  void UpdateBattlePosition() {
    const FInt least = BoidConfig::MinBattlePlaceInnerForce;
    const FInt most = BoidConfig::MaxBattlePlaceInnerForce;
    // One place that is not still is enough to keep the whole cluster awake.
    isAsleep = true;
    for (BattlePlace* place : places) {
      // Taking the sum also empties it, so that the next step starts from zero.
      FVector2 force = std::exchange(place->SteeringForce, {});
      const FInt sqrForce = force.SqrMagnitude();
      const bool isStill = sqrForce <= most * most && sqrForce <= FInt::_0_0_0_1;
      // With limits of 1 and 4, a sum of length 6 is cut to 4 and one of 0.5 is raised to 1. A sum
      // small enough to count as still is not raised, or the place would never come to rest.
      if (sqrForce > most * most)
        force = force.Normalize(most);
      else if (!isStill && sqrForce < least * least)
        force = force.Normalize(least);
      place->MapPos += force * core::TimeClock::DeltaTime;
      isAsleep &= isStill;
    }
  }
};

struct PlaceRegistry {
  std::vector<BattlePlaceCluster> clusters;
  int lastPlaceId = 0;
  int lastClusterId = 0;

  // The order of the groups does not matter for the search, but the first request fixes which is
  // groupA and the direction between them. Later movement of the groups does not change it. The
  // returned reference holds only until the list of clusters changes.
  BattlePlaceCluster& ClusterOf(const BattleGroup* a, const BattleGroup* b) {
    for (BattlePlaceCluster& cluster : clusters)
      if ((cluster.groupA == a && cluster.groupB == b) || (cluster.groupA == b && cluster.groupB == a)) return cluster;
    const FVector2 apart = b->MapPos() - a->MapPos();
    const bool onOneSpot = apart.SqrMagnitude() < FInt::_0_0_1 * FInt::_0_0_1;
    clusters.push_back({++lastClusterId, a, b, onOneSpot ? FVector2{1, 0} : apart.Normalize()});
    return clusters.back();
  }
};
PlaceRegistry placeRegistry;

}  // namespace

BattlePlace::BattlePlace(int id, int clusterId, FVector2 directionA2B, Unit& unitA, Unit& unitB)
    : Id(id),
      ClusterId(clusterId),
      UnitA(&unitA),
      UnitB(&unitB),
      Radius(unitA.PerceptionRadius() + unitB.PerceptionRadius() + BoidConfig::BattlePlaceOutRadius),
      MapPos((unitA.MapPos() + unitB.MapPos()) / 2) {
  FVector2 axis = directionA2B;
  // The second number is drawn only when the first asks for a turn, so changing these draws shifts
  // what later users of this generator get.
  if (core::SyncRandom::Sync.Range(FInt(0), FInt(1)) < BoidConfig::RandomBattlePlaceDirectionPossibility) {
    const FInt angle = core::SyncRandom::Sync.Range(FInt(-1), FInt(1));
    const FInt cos = FInt::Cos(angle);
    const FInt sin = FInt::Sin(angle);
    axis = {axis.X * cos - axis.Y * sin, axis.X * sin + axis.Y * cos};
  }
  // Each unit's distance from the centre uses the other's radius. With radii 1 for A and 2 for B
  // and an inner radius of 0.5, A stands 2.5 back and B 1.5 ahead, 4 apart.
  mStands[0].offset = -(axis * (unitB.PerceptionRadius() + BoidConfig::BattlePlaceInnerRadius));
  mStands[1].offset = axis * (unitA.PerceptionRadius() + BoidConfig::BattlePlaceInnerRadius);
}

int BattlePlace::IndexOf(const Unit& unit) const {
  if (&unit != UnitA && &unit != UnitB) throw std::runtime_error("can not found unit positon");
  return &unit == UnitA ? 0 : 1;
}

void BattlePlaceManager::Clear() { placeRegistry = {}; }

BattlePlace* BattlePlaceManager::RequestBattlePlace(Unit& unitA, Unit& unitB) {
  if (!unitA.Group || !unitB.Group) throw std::runtime_error("A battle place needs units that belong to groups");
  BattlePlaceCluster& cluster = placeRegistry.ClusterOf(unitA.Group, unitB.Group);
  // The units are swapped if needed, so that UnitA comes from groupA and its stand point lies on
  // that group's side of the axis.
  const bool inOrder = unitA.Group == cluster.groupA;
  cluster.isAsleep = false;
  return cluster.places.emplace_back(Make<BattlePlace>(++placeRegistry.lastPlaceId, cluster.id, cluster.directionA2B,
                                                       inOrder ? unitA : unitB, inOrder ? unitB : unitA));
}

void BattlePlaceManager::RemovePlace(const BattlePlace& place) {
  for (BattlePlaceCluster& cluster : placeRegistry.clusters) std::erase(cluster.places, &place);
  // No empty cluster stays behind. If the same two groups meet again, they get a new cluster with
  // a new id and a fresh direction.
  std::erase_if(placeRegistry.clusters, [](const BattlePlaceCluster& cluster) { return cluster.places.empty(); });
}

bool BattlePlaceManager::Contains(const BattlePlace& place) {
  return std::ranges::any_of(placeRegistry.clusters, [&](const BattlePlaceCluster& cluster) {
    return std::ranges::count(cluster.places, &place) > 0;
  });
}

int BattlePlaceManager::PlaceNum() {
  std::size_t count = 0;
  for (const BattlePlaceCluster& cluster : placeRegistry.clusters) count += cluster.places.size();
  return static_cast<int>(count);
}

int BattlePlaceManager::ClusterNum() { return static_cast<int>(placeRegistry.clusters.size()); }

void BattlePlaceManager::GameUpdate() {
  for (BattlePlaceCluster& cluster : placeRegistry.clusters) {
    if (cluster.isAsleep) continue;
    // The pushes of the whole cluster are summed before any place moves, so they all rest on the
    // same positions.
    cluster.UpdateSteeringForce();
    cluster.UpdateBattlePosition();
  }
}

void BattlePlaceManager::Walk(StateWalk& walk) {
  for (const BattlePlaceCluster& cluster : placeRegistry.clusters) {
    for (const BattlePlace* place : cluster.places) {
      walk.Begin("place", place->Id);
      walk("position", place->MapPos);
    }
  }
}

void BattlePlaceManager::DrawGizmo() {
  constexpr Tint Violet = {0.8f, 0.45f, 1};
  for (const BattlePlaceCluster& cluster : placeRegistry.clusters) {
    for (const BattlePlace* place : cluster.places) {
      DebugDraw::DrawCircle({place->MapPos, place->Radius}, Violet, 0);
      DebugDraw::DrawLine(place->UnitAPos(), place->UnitBPos(), Violet, 0);
    }
  }
}

}  // namespace battle
