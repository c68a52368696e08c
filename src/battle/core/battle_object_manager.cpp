/*
 * Keeps the registry of all units and towers in a battle and drives their updates. Creating an
 * object takes an id, initialises it, registers it at once or queues it for the next GameUpdate(),
 * and connects its events to the registry's own. Registered objects are filed by id, in lists for
 * their side and for all sides, and units also in lookup grids for searches by distance. Init()
 * must come before objects are made, as it sizes the grids from the map. The dead stay registered
 * until Remove() or Reset(), so searches that want the living test for it themselves.
 */
#include "battle/core/battle_object_manager.h"

#include <algorithm>

#include "battle/battle_memory.h"
#include "battle/map/map_helper.h"
#include "battle/setup/battle_param.h"
#include "battle/state_walk.h"
#include "battle/units/hero.h"
#include "battle/units/unit_helper.h"
#include "data/tables/Towers.h"

namespace battle {
namespace {

// An entry for each id that has been given out; null while its object is not registered.
std::vector<BattleObject*> objectsById;
// Units from CreateUnitLater() that wait for the next GameUpdate(). Until then no search finds
// them, by id or by place.
std::vector<Unit*> unitsToAdd;

int TakeObjectId() {
  // The entry stays null until Register() fills it. Ids are not reused before Clear(), so an id
  // kept after a removal cannot lead to another object.
  objectsById.push_back(nullptr);
  return static_cast<int>(objectsById.size()) - 1;
}

std::string ObjectName(std::string_view kind, ETeamSide side, int number) {
  // For example, kind "x" with number 3 gives "x_D_3" for Team1 and "x_A_3" for any other side.
  return fmt::format("{}{}{}", kind, side == ETeamSide::Team1 ? "_D_" : "_A_", number);
}

const BattleUnitParam& ParamFromTables(int rid) {
  if (UnitHelper::GetUnitTargetType(rid) == EUnitTargetType::Hero) return *Make<BattleHeroParam>(rid, 1);
  return *Make<BattleUnitParam>(rid);
}

Unit* MakeUnit(const BattleUnitParam& param, FVector2 mapPos, FVector2 direction, ETeamSide side, int number) {
  // This makes and initialises the unit but does not file it; the caller decides whether that
  // happens now or later.
  const int id = TakeObjectId();
  Unit* const unit = UnitHelper::CreateInstance(param.RId);
  unit->Name = ObjectName(UnitHelper::GetName(param.RId), side, number);
  unit->Init(side, id, param, mapPos, direction);
  return unit;
}

// Passes the new object's events on to the registry's own.
void Announce(BattleObject& object) {
  using Registry = BattleObjectManager;
  // The address of `objectsById` serves merely as the key of the subscription; the handlers
  // capture nothing.
  object.OnDeadEvent.Add(&objectsById, [](BattleObject& dead, IDamageSource& source) {
    Registry::OnBatlteObjectDeadEvent.Raise(dead, source);
  });
  object.OnMadeDamageEvent.Add(&objectsById, [](BattleObject& victim, IDamageSource& source, int damage, int, int) {
    Registry::OnBattleObjectMadeDamageEvent.Raise(victim, source, damage);
  });
  // Comes last, so that whatever a creation handler does to the object already reaches the
  // registry's events.
  Registry::OnCreateUnitEvent.Raise(object);
}

// Objects exactly at a radius count.
template <class Object>
Object* NearestOfList(const std::vector<Object*>& list, FVector2 center, FInt minRadius, FInt radius, auto&& takes) {
  const FInt inner = minRadius * minRadius;
  const FInt outer = radius * radius;
  Nearest<Object> nearest;
  for (Object* object : list) {
    // The dead are sorted out first, so `takes` sees living objects only.
    if (object->IsDead() || !takes(*object)) continue;
    const FInt sqrDistance = SqrDistance(*object, center);
    if (inner <= sqrDistance && sqrDistance <= outer) nearest.Offer(*object, sqrDistance);
  }
  return nearest.found;
}

auto HasFlag(EUnitFlag flag) {
  return [flag](const BattleObject& unit) { return SharesBit(unit.UnitFlag, flag); };
}

}  // namespace

// One set for each team and one for all sides. An object is in exactly two of them, so a change to
// one has to be made in the other as well.
BattleObjectManager::Lists BattleObjectManager::mLists[3];

void BattleObjectManager::Init() {
  // Clearing comes first because new grids replace the old ones, which may still hold units of an
  // earlier battle.
  Clear();
  for (Lists& lists : mLists) lists.lookup = UnitLookup(MapHelper::MapWidth(), MapHelper::MapHeight());
}

void BattleObjectManager::Reset() {
  // A copy, so that the loop holds even if a Deinit() changes the lists.
  const std::vector<BattleObject*> objects = Find(ETeamSide::All);
  for (BattleObject* object : objects) object->Deinit();
  Clear();
}

void BattleObjectManager::Clear() {
  for (Lists& lists : mLists) {
    lists.lookup.Clear();
    // Empties every list but moves the grids across, so they keep their size and the next battle
    // on this map needs no new ones.
    lists = {.lookup = std::move(lists.lookup)};
  }
  objectsById.clear();
  unitsToAdd.clear();
}

void BattleObjectManager::Deinit() {
  Reset();
  // Drops the grids too, so Init() is needed before the registry can be used again.
  for (Lists& lists : mLists) lists = {};
}

Unit* BattleObjectManager::CreateUnit(const BattleUnitParam& param, FVector2 mapPos, FVector2 direction,
                                      ETeamSide side) {
  // Tested before an id is taken, so a refused unit leaves no gap in the ids. Callers must expect
  // null.
  if (MapHelper::IsOutOfMapRange(mapPos)) return nullptr;
  Unit* const unit = MakeUnit(param, mapPos, direction, side, UnitCount(side));
  // Registered before it is announced, so a handler of the creation event can already find the
  // unit by its id.
  Register(*unit);
  Announce(*unit);
  return unit;
}

Unit* BattleObjectManager::CreateUnit(int rid, FVector2 mapPos, FVector2 direction, ETeamSide side) {
  return CreateUnit(ParamFromTables(rid), mapPos, direction, side);
}

Unit* BattleObjectManager::CreateUnitLater(const BattleUnitParam& param, FVector2 mapPos, FVector2 direction,
                                           ETeamSide side) {
  if (MapHelper::IsOutOfMapRange(mapPos)) return nullptr;
  // The number counts the registered units of this side with the same RID, whereas CreateUnit()
  // counts all units of the side.
  Unit* const unit = MakeUnit(param, mapPos, direction, side, static_cast<int>(RetriveUnit(side, param.RId).size()));
  unitsToAdd.push_back(unit);
  // The unit is announced now although it is not registered, so a creation handler must use the
  // reference and not look it up.
  Announce(*unit);
  return unit;
}

Unit* BattleObjectManager::CreateUnitLater(int rid, FVector2 mapPos, FVector2 direction, ETeamSide side) {
  return CreateUnitLater(ParamFromTables(rid), mapPos, direction, side);
}

Tower* BattleObjectManager::CreateTower(const BattleTowerParam& param, FVector2 mapPos, FVector2 direction,
                                        ETeamSide side) {
  if (MapHelper::IsOutOfMapRange(mapPos)) return nullptr;
  const int id = TakeObjectId();
  Tower* const tower = Make<Tower>(param.RId);
  // Towers are numbered by their id, not by a count.
  tower->Name = ObjectName(data::TowersCsvData::Name(param.RId), side, id);
  tower->Init(side, id, param, mapPos, direction);
  Register(*tower);
  Announce(*tower);
  return tower;
}

Tower* BattleObjectManager::CreateTower(int rid, FVector2 mapPos, FVector2 direction, ETeamSide side) {
  return CreateTower(*Make<BattleTowerParam>(rid, 1, 1), mapPos, direction, side);
}

void BattleObjectManager::Register(BattleObject& object) {
  objectsById[object.Id] = &object;
  // Side must be final here, since Remove() uses it to find the same lists again. Appending makes
  // the order of registration the order of the updates.
  for (Lists* lists : {&Of(object.Side), &Of(ETeamSide::All)}) {
    lists->objects.push_back(&object);
    if (object.IsTower()) {
      lists->towers.push_back(static_cast<Tower*>(&object));
      continue;
    }
    lists->units.push_back(static_cast<Unit*>(&object));
    // A hero is in the unit list as well, so a loop over both lists meets it twice.
    if (object.IsHero()) lists->heroes.push_back(static_cast<Hero*>(&object));
    lists->lookup.AddUnit(object);
  }
}

void BattleObjectManager::Remove(BattleObject& object) {
  // Makes a second removal harmless, and ignores a unit that still waits in `unitsToAdd`.
  if (Find(object.Id) != &object) return;
  objectsById[object.Id] = nullptr;
  for (Lists* lists : {&Of(object.Side), &Of(ETeamSide::All)}) {
    std::erase(lists->objects, &object);
    std::erase(lists->units, &object);
    std::erase(lists->heroes, &object);
    std::erase(lists->towers, &object);
    lists->lookup.RemoveUnit(object);
  }
  // Comes after the object has left all lists, so code that runs in Deinit() no longer finds it.
  object.Deinit();
}

void BattleObjectManager::UpdateCoord(CellCoord oldCoord, CellCoord newCoord, ETeamSide side, Unit& unit) {
  // A unit that waits for its registration, or has been removed, must not get into the grids by moving.
  if (oldCoord == newCoord || Find(unit.Id) != &unit) return;
  Of(side).lookup.UpdateUnit(oldCoord, newCoord, unit);
  Of(ETeamSide::All).lookup.UpdateUnit(oldCoord, newCoord, unit);
}

// The loops go by index: an object that is made in the middle of one must not break it.
void BattleObjectManager::GameUpdate() {
  // The queue is emptied before the loop, so units queued from here on wait for the next step.
  for (Unit* unit : std::exchange(unitsToAdd, {})) Register(*unit);
  for (const ETeamSide side : BothTeams) {
    const std::vector<Unit*>& units = FindUnit(side);
    // The size is read anew each time, so a unit registered on this side during the loop is still
    // updated in this step. All units of both teams go before the first tower.
    for (std::size_t i = 0; i < units.size(); ++i) {
      units[i]->UpdateBuffer();
      units[i]->GameUpdate();
    }
  }
  for (const ETeamSide side : BothTeams) {
    const std::vector<Tower*>& towers = FindTower(side);
    for (std::size_t i = 0; i < towers.size(); ++i) towers[i]->GameUpdate();
  }
}

void BattleObjectManager::LaterGameUpdate() {
  // Team2 goes first here, and towers take no part.
  for (const ETeamSide side : {ETeamSide::Team2, ETeamSide::Team1}) {
    const std::vector<Unit*>& units = FindUnit(side);
    for (std::size_t i = 0; i < units.size(); ++i) units[i]->LaterGameUpdate();
  }
}

void BattleObjectManager::Walk(StateWalk& walk) {
  // Every object gets a brief glance, while full entries are written only for some ids: a first id
  // of 3 and a stride of 8 would give 3, 11, 19 and so on.
  for (const BattleObject* object : Find(ETeamSide::All)) {
    walk.Glance(object->MapPos(), object->CurHitPoint);
  }
  for (size_t id = walk.FirstId(); id < objectsById.size(); id += walk.IdStride()) {
    const BattleObject* const object = objectsById[id];
    if (object && object->Status != EBattleObjStatus::Destroyed) object->Walk(walk);
  }
}

// Also true for a side without units. Towers do not count, nor do units that still wait for
// registration.
bool BattleObjectManager::IsAllDead(ETeamSide side) { return std::ranges::all_of(FindUnit(side), &Unit::IsDead); }

BattleObject* BattleObjectManager::Find(int id) {
  // Null for an id that was never given out, for a removed object and for a unit that is still
  // waiting.
  return id >= 0 && id < std::ssize(objectsById) ? objectsById[id] : nullptr;
}

Unit* BattleObjectManager::FindUnit(int id) {
  BattleObject* const object = Find(id);
  return object && object->IsUnit() ? static_cast<Unit*>(object) : nullptr;
}

Tower* BattleObjectManager::FindTower(int id) {
  BattleObject* const object = Find(id);
  return object && object->IsTower() ? static_cast<Tower*>(object) : nullptr;
}

bool BattleObjectManager::ExistUnit(int id) {
  const Unit* const unit = FindUnit(id);
  return unit && !unit->IsDead();
}

std::vector<Unit*> BattleObjectManager::RetriveUnit(ETeamSide side, int rid) {
  std::vector<Unit*> found;
  // The dead are included as long as they are registered.
  std::ranges::copy_if(FindUnit(side), std::back_inserter(found), [&](const Unit* unit) { return unit->RID == rid; });
  return found;
}

std::vector<Unit*> BattleObjectManager::FindUnit(FVector2 position, ETeamSide side) {
  std::vector<Unit*> found;
  // The cast holds because Register() puts no towers into the grids.
  for (BattleObject* unit : Of(side).lookup.FindAll(position)) found.push_back(static_cast<Unit*>(unit));
  return found;
}

std::vector<Unit*> BattleObjectManager::RetriveUnit(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side,
                                                    EUnitFlag flag) {
  std::vector<Unit*> found;
  // The result is a separate list, so the caller may create or remove units while going through
  // it.
  ScanUnits(center, minRadius, maxRadius, side, flag, [&](Unit& unit) { found.push_back(&unit); });
  return found;
}

bool BattleObjectManager::ContainsUnit(FVector2 center, FInt minRadius, FInt maxRadius, ETeamSide side,
                                       const std::function<bool(Unit&)>& test, EUnitFlag flag) {
  bool passes = false;
  ScanUnits(center, minRadius, maxRadius, side, flag, [&](Unit& unit) {
    passes = !test || test(unit);
    return Search::Stop;
  });
  return passes;
}

Unit* BattleObjectManager::FindNearestUnit(FVector2 center, FInt radius, ETeamSide side, EUnitFlag flag) {
  if (BattleObject* near = Of(side).lookup.FindNearest(center, radius, flag)) return static_cast<Unit*>(near);
  // The grids see only as far as SqrReach. Within it their empty answer is final; beyond it a unit
  // may have been missed, and the whole list is scanned.
  if (radius * radius < UnitLookup::SqrReach) return nullptr;
  return NearestOfList(FindUnit(side), center, 0, radius, HasFlag(flag));
}

Unit* BattleObjectManager::FindNearestUnit(FVector2 center, FInt radius, FInt minRadius, ETeamSide side,
                                           EUnitFlag flag) {
  // The grid only tells whether a scan is worth it: its nearest unit may stand inside the inner circle.
  if (radius * radius < UnitLookup::SqrReach && !Of(side).lookup.FindNearest(center, radius, flag)) return nullptr;
  return NearestOfList(FindUnit(side), center, minRadius, radius, HasFlag(flag));
}

Unit* BattleObjectManager::FindNearestHero(FVector2 center, FInt radius, ETeamSide side, EUnitFlag flag) {
  return NearestOfList(FindHero(side), center, 0, radius, HasFlag(flag));
}

Tower* BattleObjectManager::FindNearestTower(FVector2 center, FInt radius, ETeamSide side) {
  // Towers are in no grid, so their list is always scanned.
  return NearestOfList(FindTower(side), center, 0, radius, [](const Tower&) { return true; });
}

}  // namespace battle
