// The registry of the units and towers of the running battle: it makes, steps, finds and removes them.
//
//   BattleObjectManager::FindAllBattleObjectUsingCollider(center, 0, radius, EnemySide, [&](BattleObject& victim) {
//     total += victim.MadeDamage(*this, points, false, true);
//   });
//
// Every list keeps the order of registration, which is the order of the step and decides ties. The dead stay listed
// and are stepped; searches by distance skip them. A search hands each object to its visitor as it reaches it, so one
// that an earlier visit has killed is skipped. A visitor may return Search::Stop. It must not move or remove units.
//
// A side is Team1, Team2 or All; anything else throws.
#pragma once
#include <vector>

#include "battle/core/unit_lookup.h"
#include "battle/towers/tower.h"
#include "battle/units/unit.h"

namespace battle {

class Hero;
struct BattleTowerParam;
struct BattleUnitParam;

struct BattleObjectManager {
  // These signals keep their listeners from battle to battle.
  static inline Signal<BattleObject&, IDamageSource&> OnBatlteObjectDeadEvent;
  static inline Signal<BattleObject&, IDamageSource&, int> OnBattleObjectMadeDamageEvent;
  static inline Signal<BattleObject&> OnCreateUnitEvent;  // towers too

  static void Init();    // the grids take the size of MapHelper's map
  static void Reset();   // tears every object down and forgets it; ids start at 0 again
  static void Clear();   // forgets the objects without a tear-down
  static void Deinit();  // Reset(), and the grids go

  // All Create functions return null for a position outside the map. The object refers to `param`, which must live as
  // long as the battle and be a BattleHeroParam for a hero.
  static Unit* CreateUnit(const BattleUnitParam& param, FVector2 mapPos, FVector2 direction, ETeamSide side);
  static Unit* CreateUnit(int rid, FVector2 mapPos, FVector2 direction, ETeamSide side);
  static Tower* CreateTower(const BattleTowerParam& param, FVector2 mapPos, FVector2 direction, ETeamSide side);
  static Tower* CreateTower(int rid, FVector2 mapPos, FVector2 direction, ETeamSide side);
  // Like CreateUnit, but the unit is registered when the next step begins. Use these inside a unit's own step.
  static Unit* CreateUnitLater(const BattleUnitParam& param, FVector2 mapPos, FVector2 direction, ETeamSide side);
  static Unit* CreateUnitLater(int rid, FVector2 mapPos, FVector2 direction, ETeamSide side);
  // Unregisters the object and tears it down. Does nothing if it is not registered, even if another object has its id.
  static void Remove(BattleObject& object);
  // Called by a living unit when it enters another cell.
  static void UpdateCoord(CellCoord oldCoord, CellCoord newCoord, ETeamSide side, Unit& unit);

  static void GameUpdate();       // Team1's units, Team2's units, then the towers
  static void LaterGameUpdate();  // Team2's units, then Team1's
  static void Walk(StateWalk& walk);

  // The lists themselves: copy one before you create or remove objects in a loop over it.
  static const std::vector<BattleObject*>& Find(ETeamSide side) { return Of(side).objects; }
  static const std::vector<Unit*>& FindUnit(ETeamSide side) { return Of(side).units; }
  static const std::vector<Hero*>& FindHero(ETeamSide side) { return Of(side).heroes; }
  static const std::vector<Tower*>& FindTower(ETeamSide side) { return Of(side).towers; }
  static int UnitCount(ETeamSide side) { return static_cast<int>(FindUnit(side).size()); }
  static bool IsAllDead(ETeamSide side);  // units only

  // Null for an id that names no registered object of that class.
  static BattleObject* Find(int id);
  static Unit* FindUnit(int id);
  static Tower* FindTower(int id);
  static bool ExistUnit(int id);  // true if the unit is registered and alive

  // These return units dead or alive: those of record `rid`, and those in the cell of `position`.
  static std::vector<Unit*> RetriveUnit(ETeamSide side, int rid);
  static std::vector<Unit*> FindUnit(FVector2 position, ETeamSide side);
  // Returns the living units strictly between the radii, in the order of the list.
  static std::vector<Unit*> RetriveUnit(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side,
                                        EUnitFlag flag);
  // Looks only at the first of these units: true if it passes `test`, or if there is no test.
  static bool ContainsUnit(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side,
                           const std::function<bool(Unit&)>& test, EUnitFlag flag);

  // A unit exactly at a radius counts. The first overload searches the grid. From radius 8 up, it searches the whole
  // list if the grid finds nobody.
  static constexpr FInt Anywhere = 1000;
  static Unit* FindNearestUnit(FVector2 center, FInt radius, ETeamSide side, EUnitFlag flag);
  static Unit* FindNearestUnit(FVector2 center, ETeamSide side, EUnitFlag flag) {
    return FindNearestUnit(center, Anywhere, side, flag);
  }
  static Unit* FindNearestUnit(FVector2 center, FInt radius, FInt minRadius, ETeamSide side, EUnitFlag flag);
  static Unit* FindNearestHero(FVector2 center, FInt radius, ETeamSide side, EUnitFlag flag);
  static Tower* FindNearestTower(FVector2 center, FInt radius, ETeamSide side);
  static Tower* FindNearestTower(FVector2 center, ETeamSide side) { return FindNearestTower(center, Anywhere, side); }

  // Visits Unit&. Up to a maxRadius of 8 it visits in grid order, includes units exactly at the radius, and ignores
  // minRadius. Above 8 it visits the units strictly between the radii in the order of the list.
  static void FindAllUnit(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side, EUnitFlag flag,
                          auto&& visit);
  // Visits Tower&, for the towers strictly between the radii.
  static void FindAllTower(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side, auto&& visit);
  // Visits BattleObject&, units before towers. One exactly at a radius counts, and so does a tower whose body covers
  // the centre.
  static void FindAllBattleObject(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side, auto&& visit);
  // Like FindAllBattleObject, but an object also counts when only its body reaches into the outer circle.
  static void FindAllBattleObjectUsingCollider(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side,
                                               auto&& visit);

 private:
  struct Lists {
    std::vector<BattleObject*> objects;
    std::vector<Unit*> units;
    std::vector<Hero*> heroes;
    std::vector<Tower*> towers;
    UnitLookup lookup;
  };
  static Lists mLists[3];  // Team1, Team2, All

  static Lists& Of(ETeamSide side) {
    const unsigned index = static_cast<unsigned>(side) - 1;
    if (index > 2) [[unlikely]]
      throw std::runtime_error("Unknow side");
    return mLists[index];
  }
  static void Register(BattleObject& object);

  // Visits the living ones for which `takes(object, squared distance)` holds.
  template <class Object>
  static Search Scan(const std::vector<Object*>& list, FVector2 center, auto&& takes, auto&& visit) {
    for (std::size_t i = 0; i < list.size(); ++i) {
      Object& object = *list[i];
      if (object.IsDead() || !takes(object, SqrDistance(object, center))) continue;
      if (Visit(visit, object) == Search::Stop) return Search::Stop;
    }
    return Search::GoOn;
  }
  static auto StrictlyInside(FInt minRadius, FInt maxRadius) {
    return [inner = minRadius * minRadius, outer = maxRadius * maxRadius](const BattleObject&, FInt sqrDistance) {
      return inner < sqrDistance && sqrDistance < outer;
    };
  }
  static void ScanUnits(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side, EUnitFlag flag, auto&& visit) {
    Scan(FindUnit(side), center, StrictlyInside(minRadius, maxRadius),
         [&](Unit& unit) { return SharesBit(unit.UnitFlag, flag) ? Visit(visit, unit) : Search::GoOn; });
  }
};

void BattleObjectManager::FindAllUnit(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side, EUnitFlag flag,
                                      auto&& visit) {
  if (maxRadius * maxRadius > UnitLookup::SqrReach) return ScanUnits(center, minRadius, maxRadius, side, flag, visit);
  Of(side).lookup.FindAll(center, maxRadius, flag,
                          [&](BattleObject& unit) { return Visit(visit, static_cast<Unit&>(unit)); });
}

void BattleObjectManager::FindAllTower(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side, auto&& visit) {
  Scan(FindTower(side), center, StrictlyInside(minRadius, maxRadius), visit);
}

void BattleObjectManager::FindAllBattleObject(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side,
                                              auto&& visit) {
  const auto inRing = [inner = minRadius * minRadius, outer = maxRadius * maxRadius](const BattleObject&, FInt sqr) {
    return inner <= sqr && sqr <= outer;
  };
  const auto inRingOrBody = [&](const Tower& tower, FInt sqr) {
    return inRing(tower, sqr) || sqr <= tower.ColliderRadius() * tower.ColliderRadius();
  };
  if (Scan(FindUnit(side), center, inRing, visit) == Search::GoOn) Scan(FindTower(side), center, inRingOrBody, visit);
}

void BattleObjectManager::FindAllBattleObjectUsingCollider(FVector2 center, FInt minRadius, FInt maxRadius,
                                                           ETeamSide side, auto&& visit) {
  const FInt inner = minRadius * minRadius;
  const FInt outer = maxRadius * maxRadius;
  const auto touches = [&](const BattleObject& object, FInt sqr) {
    const FInt reach = maxRadius + object.ColliderRadius();
    return sqr >= inner && (sqr <= outer || sqr <= reach * reach);
  };
  if (Scan(FindUnit(side), center, touches, visit) == Search::GoOn) Scan(FindTower(side), center, touches, visit);
}

}  // namespace battle
