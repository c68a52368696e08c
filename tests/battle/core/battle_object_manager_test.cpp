/*
 * Checks the registry that creates, numbers, finds and removes the units and towers of a battle.
 * Tests place objects at offsets from one centre and compare what the list searches, the grid and
 * the visitors return. The registry is reached through static calls, so its state is shared by all
 * calls of a test, and ids follow the order of creation, which is why results can be compared as
 * plain numbers.
 */
#include "battle/core/battle_object_manager.h"

#include <gmock/gmock.h>

#include "tests/battle/field.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

struct RegistryTest : testing::Test {
  using Registry = BattleObjectManager;
  static constexpr int ArrowTower = 10001;
  static constexpr FVector2 Center{80, 48};

  // The result is dereferenced unchecked, and creation gives null off the map, so the offset must
  // keep the unit within the field.
  Unit& Enemy(FVector2 offset, int rid = chara::Swordman) {
    return *Registry::CreateUnit(rid, Center + offset, {1, 0}, Side::Ai);
  }
  Tower& EnemyTower(FVector2 offset) { return *Registry::CreateTower(ArrowTower, Center + offset, {1, 0}, Side::Ai); }
  static void Kill(BattleObject& object) { object.MadeDamage(DebugDamageSource(), object.CurHitPoint, true, false); }
  // A visitor that collects ids. Met() returns the ids collected since its last call.
  auto Note() {
    return [this](BattleObject& object) { met.push_back(object.Id); };
  }
  std::vector<int> Met() { return std::exchange(met, {}); }

  Field field;
  std::vector<int> met;
};

TEST_F(RegistryTest, NumbersUnitsAndTowersInOneRowAndRefusesPlacesOffTheMap) {
  EXPECT_EQ(Registry::CreateUnit(chara::Swordman, {-1, 5}, {1, 0}, Side::Ai), nullptr);
  EXPECT_EQ(Registry::CreateTower(ArrowTower, {5, Field::Height + 1}, {1, 0}, Side::Ai), nullptr);
  Unit& onTheBorder = *Registry::CreateUnit(chara::Swordman, {Field::Width, Field::Height}, {1, 0}, Side::Player);
  Tower& tower = EnemyTower({});
  Unit& enemy = Enemy({});

  EXPECT_THAT(onTheBorder.Name, EndsWith("_D_0"));
  EXPECT_THAT(tower.Name, EndsWith("_A_1"));
  // The number in the name is not the id: this unit has id 2, after the border unit and the tower.
  // The two refused places have used up no id.
  EXPECT_THAT(enemy.Name, EndsWith("_A_0"));
  EXPECT_EQ(Registry::FindUnit(2), &enemy);
  EXPECT_EQ(Registry::FindTower(1), &tower);
  // Id 1 exists but belongs to the tower; -1 and 3 lie outside the row.
  for (const int noUnit : {-1, 1, 3}) EXPECT_EQ(Registry::FindUnit(noUnit), nullptr);
  EXPECT_THAT(Registry::Find(Side::Ai), ElementsAre(&tower, &enemy));
  EXPECT_THROW(Registry::Find(ETeamSide::None), std::runtime_error);

  onTheBorder.SetMapPos(Center);
  EXPECT_EQ(Registry::FindNearestUnit(Center, 1, Side::Player, EUnitFlag::All), &onTheBorder);
  EXPECT_EQ(Enemy({}, Field::AnyHero).Level, 1) << "as soldiers are";
}

TEST_F(RegistryTest, AUnitMadeForLaterIsAnnouncedAtOnceAndFoundFromTheNextStep) {
  Registry::OnCreateUnitEvent.Add(this, Note());
  Unit& unit = *Registry::CreateUnitLater(chara::Swordman, {10, 10}, {1, 0}, Side::Ai);
  // The event is static and its listener holds this fixture, so it has to go before the fixture
  // does.
  Registry::OnCreateUnitEvent.Remove(this);
  EXPECT_THAT(Met(), ElementsAre(0));

  unit.SetMapPos(Center);
  EXPECT_THAT(Registry::FindUnit(Center, ETeamSide::All), IsEmpty());
  // The step enters the unit where it stands by then, at the centre, and not at the place it was
  // made for.
  field.Step();
  EXPECT_THAT(Registry::FindUnit(Center, ETeamSide::All), ElementsAre(&unit));
}

TEST_F(RegistryTest, TheDeadStayListedAndTheRemovedAreGoneEverywhere) {
  Unit& dead = Enemy({});
  Unit& removed = Enemy({}, Field::AnyHero);
  Unit& last = Enemy({1, 0});
  Kill(dead);
  Registry::Remove(removed);

  EXPECT_THAT(Registry::FindUnit(ETeamSide::All), ElementsAre(&dead, &last));
  EXPECT_THAT(Registry::FindHero(Side::Ai), IsEmpty());
  EXPECT_THAT(Registry::FindUnit(Center, Side::Ai), ElementsAre(&dead));
  // The dead unit is nearer and still listed in its cell, yet the search for the nearest passes
  // over it.
  EXPECT_EQ(Registry::FindNearestUnit(Center, Side::Ai, EUnitFlag::All), &last);
  EXPECT_FALSE(Registry::ExistUnit(dead.Id));
  EXPECT_FALSE(Registry::IsAllDead(Side::Ai));
}

TEST_F(RegistryTest, AnObjectOfBeforeTheResetDoesNotTakeOutItsSuccessor) {
  Unit& stale = Enemy({});
  Registry::Reset();
  Unit& successor = Enemy({});
  ASSERT_EQ(stale.Id, successor.Id);
  // Ids start again after a reset, so both units have the same one. Removal has to compare the
  // object itself, or the new unit would vanish here.
  Registry::Remove(stale);
  EXPECT_EQ(Registry::FindUnit(successor.Id), &successor);
}

TEST_F(RegistryTest, EachRingSearchHasItsOwnBoundsAndOrder) {
  Enemy({10, 0});       // 0: on the outer circle
  Enemy({0, 10.5_fi});  // 1: only its body reaches in
  Enemy({-5, 0});
  Enemy({2, 0});  // 3: on the inner circle
  Enemy({1, 0});
  EnemyTower({0, 1});  // 5: covers the centre
  EnemyTower({0, -9});
  EnemyTower({15, 0});  // 7: only its body reaches in

  Registry::FindAllUnit(Center, 2, 10, Side::Ai, EUnitFlag::All, Note());
  // Both bounds are exclusive here: unit 0 at exactly 10 and unit 3 at exactly 2 are left out.
  EXPECT_THAT(Met(), ElementsAre(2));
  Registry::FindAllUnit(Center, 2, 5, Side::Ai, EUnitFlag::All, Note());
  EXPECT_THAT(Met(), ElementsAre(3, 4, 2));  // the grid begins with the own cell and ignores the inner radius
  Registry::FindAllTower(Center, 2, 10, Side::Ai, Note());
  EXPECT_THAT(Met(), ElementsAre(6));
  Registry::FindAllBattleObject(Center, 2, 10, Side::Ai, Note());
  // Here both bounds are inclusive, so units 0 and 3 count. Tower 5 counts as well, though its
  // centre is only 1 away.
  EXPECT_THAT(Met(), ElementsAre(0, 2, 3, 5, 6));
  Registry::FindAllBattleObjectUsingCollider(Center, 2, 10, Side::Ai, Note());
  // Bodies decide now: unit 1 at 10.5 and tower 7 at 15 reach into the ring, while tower 5 drops
  // out.
  EXPECT_THAT(Met(), ElementsAre(0, 1, 2, 3, 6, 7));
  Registry::FindAllBattleObjectUsingCollider(Center, 0, 100, Side::Player, Note());
  EXPECT_THAT(Met(), IsEmpty());
}

TEST_F(RegistryTest, ASweepSkipsThoseThatItHasKilledAndCanStop) {
  for (int i = 0; i < 4; ++i) Enemy({i, 0});
  EnemyTower({});
  Registry::FindAllBattleObject(Center, 0, 10, Side::Ai, [&](BattleObject& object) {
    met.push_back(object.Id);
    // Unit 1 dies during the visit to unit 0, so the sweep must look at its state when its turn
    // comes. The stop at 2 spares unit 3 and the tower the visit.
    Kill(*Registry::FindUnit(1));
    return object.Id == 2 ? Search::Stop : Search::GoOn;
  });
  EXPECT_THAT(Met(), ElementsAre(0, 2));
}

TEST_F(RegistryTest, TheNearestIsTheFirstOfEqualsWithinTheRing) {
  Unit& first = Enemy({30, 0});
  Enemy({-30, 0});
  Unit& archer = Enemy({0, 40}, chara::Archer);
  EXPECT_EQ(Registry::FindNearestUnit(Center, 30, Side::Ai, EUnitFlag::All), &first);
  EXPECT_EQ(Registry::FindNearestUnit(Center, 29, Side::Ai, EUnitFlag::All), nullptr);

  Enemy({1, 0});
  Unit& inTheRing = Enemy({3, 0});
  // The outer radius comes before the inner one here, the reverse of the FindAll searches. The
  // unit at 1 is too near, and the one at exactly 3 still counts.
  EXPECT_EQ(Registry::FindNearestUnit(Center, 5, 3, Side::Ai, EUnitFlag::All), &inTheRing);
  archer.UnitFlag = EUnitFlag::Ranged;
  EXPECT_EQ(Registry::FindNearestUnit(Center, Side::Ai, EUnitFlag::Ranged), &archer);
  EXPECT_FALSE(Registry::ContainsUnit(Center, 0, 50, Side::Ai, [&](Unit& u) { return &u == &archer; }, EUnitFlag::All));
}

}  // namespace
}  // namespace battle
