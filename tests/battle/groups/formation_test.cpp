#include "battle/groups/formation.h"

#include <gmock/gmock.h>

#include "tests/battle/field.h"

namespace battle {
namespace {

using enum EFormationType;

std::vector<FVector2> OffsetsOf(EFormationType type, int troopNum, FInt biase = 0) {
  const UnitGroupFormation formation(type, 2, 3, biase, troopNum);
  std::vector<FVector2> offsets;
  for (const auto& slot : formation.Slots()) offsets.push_back(slot.offset);
  return offsets;
}

TEST(Formation, ShapesHaveTheirSlotsBackRowsAndDraws) {
  struct Case {
    EFormationType type;
    int troopNum, troopSlots, draws, firstBack, backSlots;
  };
  const Case cases[] = {
      {Cone, 0, 1, 0, 0, 1},      {Cone, 1, 1, 0, 0, 1},       {Cone, 2, 3, 4, 1, 2},
      {Cone, 10, 10, 18, 6, 4},   {Rhombus, 0, 1, 2, 0, 1},    {Rhombus, 1, 1, 2, 0, 1},
      {Rhombus, 5, 9, 18, 4, 5},  {Round, 1, 1, 2, 0, 0},      {Round, 7, 7, 14, 3, 3},
      {Round, 8, 20, 40, 11, 6},  {Round, 40, 40, 80, 26, 10}, {Round, 41, 67, 134, 47, 14},
      {Square, 0, 0, 0, 0, 0},    {Square, 3, 3, 6, 0, 3},     {Square, 10, 12, 24, 8, 4},
      {Wings, 17, 20, 40, 15, 5}, {Square, 26, 30, 60, 24, 6}, {Square, 37, 42, 84, 35, 7},
  };
  Field field;
  for (const Case& c : cases) {
    SCOPED_TRACE(fmt::format("type {}, {} troops", static_cast<int>(c.type), c.troopNum));
    const UnitGroupFormation formation(c.type, 2, 3, 0.15_fi, c.troopNum);
    EXPECT_EQ(field.TakeDraws(), c.draws);
    ASSERT_EQ(formation.SlotNum(), c.troopSlots + 1);
    EXPECT_EQ(formation.HeroSlot().offset, FVector2(4, 0));
    for (int i = 0; i < formation.SlotNum(); ++i)
      EXPECT_EQ(formation.Slots()[i].isBack, i >= c.firstBack && i < c.firstBack + c.backSlots) << i;
  }
  EXPECT_THROW(OffsetsOf(None, 3), std::runtime_error);
  EXPECT_EQ(UnitGroupFormation::Random(3, 0, 5).SlotNum(), 6);
  EXPECT_EQ(field.TakeDraws(), 20);
}

TEST(Formation, SlotsComeInTheirOrder) {
  using testing::ElementsAre;
  const FVector2 hero{4, 0};
  const FVector2 l{FInt::FromRaw(-113508), 1}, r{FInt::FromRaw(-113508), -1};
  EXPECT_THAT(OffsetsOf(Cone, 4), ElementsAre(FVector2(), l, r, l + l, l + r, r + r, hero));

  const FInt d = 2 / FInt::Sqrt(2);
  const FVector2 p{-2, 0}, a{-d, d}, b{-d, -d}, c = a + b;
  EXPECT_THAT(OffsetsOf(Rhombus, 5),
              ElementsAre(p, p + a, p + b, p + c, p + a + a, p + b + b, p + c + a, p + c + b, p + c + c, hero));

  EXPECT_THAT(OffsetsOf(Square, 3), ElementsAre(FVector2(0, 3), FVector2(0, 0), FVector2(0, -3), hero));
  EXPECT_EQ(OffsetsOf(Square, 10)[4], FVector2(-2, 4.5_fi));

  const FVector2 secondOfSecondRing = OffsetsOf(Round, 20)[8];
  EXPECT_NEAR(secondOfSecondRing.X.ToDouble(), -6 + 4 * std::cos(2 * M_PI / 13), 0.01);
  EXPECT_NEAR(secondOfSecondRing.Y.ToDouble(), 4 * std::sin(2 * M_PI / 13), 0.01);
}

TEST(Formation, JitterIsDrawnXFirstAndDoesNotAddUp) {
  Field field;
  const std::vector<FVector2> exact = OffsetsOf(Cone, 10);
  core::LCG twin = core::SyncRandom::Sync;
  const std::vector<FVector2> jittered = OffsetsOf(Cone, 10, 0.15_fi);
  for (int i = 1; i < 10; ++i) {
    EXPECT_EQ(jittered[i].X, exact[i].X + twin.Range(-0.15_fi, 0.15_fi));
    EXPECT_EQ(jittered[i].Y, exact[i].Y + twin.Range(-0.15_fi, 0.15_fi));
  }
}

TEST(Formation, KnowsItsSize) {
  struct Case {
    EFormationType type;
    int troopNum;
    double centerX;
    int cellWidth, cellHeight;
  };
  const Case cases[] = {{Cone, 4, -2, 6, 6},
                        {Rhombus, 5, -4.243, 9, 9},
                        {Round, 7, -4, 8, 8},
                        {Square, 10, -2, 6, 12},
                        {Square, 0, 1, 0, 15}};
  for (const Case& c : cases) {
    const UnitGroupFormation formation(c.type, 2, 3, 0, c.troopNum);
    EXPECT_NEAR(formation.Center().X.ToDouble(), c.centerX, 0.001);
    EXPECT_EQ(formation.CellWidth(), c.cellWidth);
    EXPECT_EQ(formation.CellHeight(), c.cellHeight);
  }
}

TEST(Formation, NewcomersTakeFreedSlotsAndThenGetNewOnes) {
  Field field;
  UnitGroup& group = field.AddTroop(Side::Ai, chara::Swordman, 3, {50, 50}, Field::AnyHero);
  const FVector2 heroPlace = group.CalcFormationMapPos(*group.Hero);
  const auto join = [&]() -> Unit& {
    Unit& unit = *BattleObjectManager::CreateUnit(chara::Swordman, {40, 40}, {1, 0}, Side::Ai);
    group.AddMember(unit);
    return unit;
  };
  group.GetUnitByIndex(1)->MadeDamage(DebugDamageSource(), 1'000'000, true, true);
  EXPECT_EQ(group.CalcFormationMapPos(join()), group.CalcFormationMapPos(1));
  EXPECT_EQ(group.CalcFormationMapPos(join()), group.GetGroupFormationCenter());
  EXPECT_EQ(group.Formation().SlotNum(), 5);
  EXPECT_EQ(group.CalcFormationMapPos(*group.Hero), heroPlace);
}

}  // namespace
}  // namespace battle
