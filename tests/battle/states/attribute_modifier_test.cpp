/*
 * Exercises timed attribute modifiers on a unit and on its group: how values combine, what a
 * repeated source does, and when modifiers end. The fixture subscribes to the unit's events before
 * a test adds anything, so its log holds the whole sequence of additions and removals. Tests add
 * modifiers, step the field to let time run out, then compare the computed attributes and the log.
 */
#include "battle/states/attribute_modifier.h"

#include <gmock/gmock.h>

#include "battle/states/buff_sources.h"
#include "core/time_clock.h"
#include "tests/battle/skills/probe_skill.h"

namespace battle {
namespace {

using enum EAttributeType;
using enum EAttriubteModifierType;

// Two separate objects share id 1, so a match by id can be told from a match by address.
constexpr FixedBuffSource FirstSource(1), SameAsFirstSource(1), SecondSource(2);

struct AttributeModifiers : testing::Test {
  AttributeModifiers() {
    unit.OnAddAttributeModifierEvent.Add(this, [this](UnitModifier& m) { news.push_back(static_cast<int>(m.Type)); });
    unit.OnRemoveAttributeModifierEvent.Add(this,
                                            [this](UnitModifier& m) { news.push_back(-static_cast<int>(m.Type)); });
  }
  std::vector<int> news;  // the type of each added modifier, and minus the type of each removed one
  Field field;
  Unit& unit = AddDummy(field, Side::Player, {100, 48});
};

// The result is (base + constant) * (1 + percentage): move speed gives (3 + 1) * 1.5 = 6, not 3 *
// 1.5 + 1 = 5.5. Damage is cut to a whole number, 51 * 1.5 = 76.5 becoming 76, and a result below
// zero becomes 0. A negative percentage on attack speed divides instead: 1.5 / (1 + 2) = 0.5.
TEST_F(AttributeModifiers, AddTheConstantsAndThenThePercentages) {
  unit.BaseMoveSpeed = 3;
  unit.BaseAttackSpeed = 1.5_fi;
  unit.BaseArmor = 40;
  unit.BaseMagicDef = 20;
  unit.BaseMagic = 10;
  const auto read = [&](EAttributeType type) {
    const std::map<EAttributeType, FInt> values = {{MoveSpeed, unit.MoveSpeed()},
                                                   {Damage, unit.Damage()},
                                                   {AttackSpeed, unit.AttackSpeed()},
                                                   {Armor, unit.Armor()},
                                                   {MagicDef, unit.MagicDef()},
                                                   {Magic, unit.Magic()},
                                                   {MadeDamage, unit.AttributeModifier.GetMadeDamage(100)}};
    return values.at(type).ToDouble();
  };
  const struct {
    EAttributeType type;
    FInt constant, percentage;
    double result;
  } cases[] = {
      {MoveSpeed, 1, 0.5_fi, 6},    {Damage, 1, 0.5_fi, 76},       {Damage, 0, -1.2_fi, 0},
      {AttackSpeed, 0, -0.5_fi, 1}, {AttackSpeed, 0, -2, 0.5},     {AttackSpeed, 0, 0.5_fi, 2.25},
      {Armor, -50, 0, 0},           {Armor, 10, -0.5_fi, 25},      {MagicDef, 5, 1, 50},
      {Magic, 0, 0.25_fi, 12.5},    {MadeDamage, 10, -0.5_fi, 55},
  };
  for (const auto& [type, constant, percentage, result] : cases) {
    // The percentage goes in first to show that the order of adding does not matter. The two
    // sources must differ, or the second call would refresh the first modifier.
    unit.AddAttributeModifier(type, percentage, 9, &FirstSource, Percentage);
    unit.AddAttributeModifier(type, constant, 9, &SecondSource, Constant);
    EXPECT_NEAR(read(type), result, 0.001) << static_cast<int>(type);
    unit.AttributeModifier.Clear(type);
  }
  // With no modifier left, a negative base comes back as it is; the floor of zero showed up above
  // on a modified armor.
  unit.BaseArmor = -5;
  EXPECT_EQ(unit.Armor(), -5);
}

// The second call changes 10 to 4 and five seconds to one, but the modifier stays a constant: 50 +
// 4 = 54, where a percentage of 4 would give 250. A refresh raises no second add event. After 25
// steps a trace of the second is left, so the end comes in step 26.
TEST_F(AttributeModifiers, ASourceOfTheSameIdRefreshesValueAndTimeButNotTheKind) {
  const UnitModifier* const first = unit.AddAttributeModifier(Damage, 10, 5, &FirstSource, Constant);
  EXPECT_EQ(unit.AddAttributeModifier(Damage, 4, 1, &SameAsFirstSource, Percentage), first);
  EXPECT_EQ(unit.Damage(), 54);
  field.Step(25);
  EXPECT_EQ(news, std::vector{2});
  field.Step();
  EXPECT_EQ(news, (std::vector{2, -2}));
  EXPECT_EQ(unit.Damage(), 50);
  EXPECT_FALSE(unit.RemoveAttributeModifier(first));
}

TEST_F(AttributeModifiers, ThoseWithoutASourceStack) {
  unit.AddAttributeModifier(Damage, 1, 5, nullptr, Constant);
  unit.AddAttributeModifier(Damage, 2, 5, nullptr, Constant);
  unit.AddAttributeModifier(Damage, 4, 5, &FirstSource, Constant);
  EXPECT_EQ(unit.Damage(), 57);
  // A null source matches nothing, not even modifiers added without one; the 4 from id 1 is the
  // part that goes, 57 - 4 = 53.
  EXPECT_FALSE(unit.RemoveAttributeModifier(Damage, nullptr));
  EXPECT_TRUE(unit.RemoveAttributeModifier(Damage, &SameAsFirstSource));
  EXPECT_EQ(unit.Damage(), 53);
}

// One step uses up a duration of DeltaTime exactly, and that is enough to end a modifier. Removal
// runs by ascending type number, whatever the order of adding.
TEST_F(AttributeModifiers, EndAtZeroInTheOrderOfTheirTypes) {
  for (const EAttributeType type : {Magic, MoveSpeed, Armor})
    unit.AddAttributeModifier(type, 1, core::TimeClock::DeltaTime, &FirstSource, Constant);
  field.Step();
  EXPECT_EQ(news, (std::vector{64, 1, 16, -1, -16, -64}));
}

TEST_F(AttributeModifiers, AMaskRefusesAndASetOfTypesThrows) {
  EXPECT_THAT([&] { unit.AddAttributeModifier(All, 1, 1, &FirstSource, Constant); },
              testing::ThrowsMessage<std::runtime_error>("Can not handle attribute type All"));
  unit.ActiveAttributeBuffType = Armor;
  EXPECT_EQ(unit.AddAttributeModifier(Damage, 1, 1, &FirstSource, Constant), nullptr);
  EXPECT_FALSE(unit.RemoveAttributeModifier(nullptr));
  EXPECT_TRUE(news.empty());
}

// The second call refreshes the first without an event, so the speed of 0 is never noted. The
// removal event comes after the modifier has stopped counting, hence the 2.
TEST_F(AttributeModifiers, AGroupKeepsItsSpeedAlone) {
  UnitGroup& group = *unit.UnitGroup();
  group.BaseSpeed = 2;
  std::vector<FInt> speeds;
  const auto noteSpeed = [&](GroupModifier& modifier) { speeds.push_back(modifier.TargetGroup->MoveSpeed()); };
  group.OnAddAttributeModifierEvent.Add(this, noteSpeed);
  group.OnRemoveAttributeModifierEvent.Add(this, noteSpeed);
  group.AddAttributeModifier(MoveSpeed, -0.25_fi, 5, &FirstSource, Percentage);
  group.AddAttributeModifier(MoveSpeed, -1.5_fi, 0.1_fi, &FirstSource, Percentage);
  EXPECT_EQ(group.MoveSpeed(), 0);
  field.Step(3);
  EXPECT_EQ(speeds, (std::vector<FInt>{1.5_fi, 2}));
  EXPECT_THAT([&] { group.AddAttributeModifier(AttackSpeed, 1, 1, &FirstSource, Constant); },
              testing::ThrowsMessage<std::runtime_error>("Can not handle attribute type AttackSpeed"));
}

}  // namespace
}  // namespace battle
