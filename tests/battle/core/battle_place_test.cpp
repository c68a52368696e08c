/*
 * Checks where two duelling units are told to stand and how the places of several duels push each
 * other apart. Each duel is requested from BattlePlaceManager for one unit of each troop, and
 * stepping the field moves the places. The settings in BoidConfig are static, so the fixture sets
 * them before every test.
 */
#include "battle/core/battle_place.h"

#include <gtest/gtest.h>

#include "battle/rules/battle_config.h"
#include "tests/battle/field.h"

namespace battle {
namespace {

struct BattlePlaceTest : testing::Test {
  BattlePlaceTest() {
    BoidConfig::BattlePlaceInnerRadius = 1;
    BoidConfig::BattlePlaceOutRadius = 2;
    BoidConfig::MinBattlePlaceInnerForce = 1;
    BoidConfig::MaxBattlePlaceInnerForce = 5;
    BoidConfig::RandomBattlePlaceDirectionPossibility = 0;
    // Drops the draws made while the troops were added, so that the tests count only their own.
    field.TakeDraws();
  }
  // A duel of the members with this index, around (80, y).
  BattlePlace& Duel(int index, FInt y) {
    left.GetUnitByIndex(index)->SetMapPos({78, y});
    right.GetUnitByIndex(index)->SetMapPos({82, y});
    return *BattlePlaceManager::RequestBattlePlace(*left.GetUnitByIndex(index), *right.GetUnitByIndex(index));
  }

  Field field;
  UnitGroup& left = field.AddTroop(Side::Ai, chara::Swordman, 3, {76, 48});
  UnitGroup& right = field.AddTroop(Side::Player, chara::MaceKnight, 3, {84, 48});
};

TEST_F(BattlePlaceTest, EachStandsOnTheSideOfHisGroupWhoeverAsks) {
  BattlePlace& place = Duel(0, 40);
  EXPECT_EQ(field.TakeDraws(), 1);
  // The middle lies at 80; each stands 1 away from it plus the perception radius of the opponent.
  EXPECT_EQ(place.GetUnitPos(*place.UnitA), FVector2(79 - place.UnitB->PerceptionRadius(), 40));
  EXPECT_EQ(place.GetUnitPos(*place.UnitB), FVector2(81 + place.UnitA->PerceptionRadius(), 40));
  place.MarkArrival(*place.UnitA);
  EXPECT_FALSE(place.IsAllArrival());
  place.MarkArrival(*place.UnitB);
  EXPECT_TRUE(place.IsAllArrival());
  EXPECT_THROW(place.MarkArrival(*left.GetUnitByIndex(1)), std::runtime_error);

  BoidConfig::RandomBattlePlaceDirectionPossibility = 2;
  const BattlePlace& askew = *BattlePlaceManager::RequestBattlePlace(*right.GetUnitByIndex(1), *left.GetUnitByIndex(1));
  // The first draw decides whether the line is tilted, the second how.
  EXPECT_EQ(field.TakeDraws(), 2);
  EXPECT_EQ(askew.UnitA->Group, &left);
  EXPECT_NE(askew.UnitAPos().Y, askew.UnitBPos().Y);

  BattlePlaceManager::RemovePlace(place);
  EXPECT_EQ(BattlePlaceManager::ClusterNum(), 1);
  BattlePlaceManager::RemovePlace(askew);
  EXPECT_FALSE(BattlePlaceManager::Contains(askew));
  // Removed clusters do not give their number back.
  EXPECT_EQ(Duel(2, 40).ClusterId, 2);
}

TEST_F(BattlePlaceTest, PlacesPushEachOtherApartThenSleepUntilANewOneComes) {
  BattlePlace& lower = Duel(0, 47);
  BattlePlace& upper = Duel(1, 49);
  field.Step(100);
  const FInt gap = upper.MapPos.Y - lower.MapPos.Y - upper.Radius - lower.Radius;
  EXPECT_TRUE(gap >= 0 && gap < 0.5_fi) << gap.ToString();

  upper.MapPos = lower.MapPos + FVector2{0, 1};
  const FVector2 asleepAt = upper.MapPos;
  field.Step();
  EXPECT_EQ(upper.MapPos, asleepAt);
  // A new duel wakes the others even from far away, at y 5 against about 48.
  Duel(2, 5);
  field.Step();
  EXPECT_GT(upper.MapPos.Y, asleepAt.Y);
}

TEST_F(BattlePlaceTest, TwoOnOneSpotHaveNoWayToGo) {
  BattlePlace& place = Duel(0, 48);
  Duel(1, 48.001_fi);
  // A distance of 0.001 is too small to give the push a direction, so the place stays put.
  field.Step(2);
  EXPECT_EQ(place.MapPos, FVector2(80, 48));
}

}  // namespace
}  // namespace battle
