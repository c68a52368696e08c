/*
 * Exercises the timed states of a unit: how long they last, when they tick, and how they change
 * the hits it takes or deals. The fixture sets a dummy of the player beside an enemy dummy whose
 * probe skill serves as the source of states and as a way to strike. Tests add a state, step the
 * field, and compare lost hit points or the steps in which they changed. With 25 steps to a
 * second, those step numbers pin down the timing.
 */
#include "battle/states/unit_state.h"

#include <gmock/gmock.h>

#include "battle/states/abnormal_state.h"
#include "core/time_clock.h"
#include "tests/battle/hit_points.h"
#include "tests/battle/skills/probe_skill.h"

namespace battle {
namespace {

using State = EUnitStateModiferType;

struct UnitStates : testing::Test {
  // The steps, among the next `count`, in which the object's hit points change.
  std::vector<int> StepsThatChange(const BattleObject& object, int count) {
    std::vector<int> steps;
    // Counting starts at 1 in each call, so after an earlier run the expected numbers are relative
    // to where that run stopped.
    for (int step = 1; step <= count; ++step) {
      const int before = object.CurHitPoint;
      field.Step();
      if (object.CurHitPoint != before) steps.push_back(step);
    }
    return steps;
  }
  // The link is one-way: the state sits on the unit and names the troop by id, while the members
  // carry no link of their own.
  UnitGroup& AddLinkedTroop() {
    UnitGroup& group = field.AddTroop(Side::Ai, chara::Swordman, 4, {30, 48});
    for (Unit* const member : group.UnitList()) MakeDummy(*member);
    states.AddModifier(State::SoulLink, 10, group.Id, &skill);
    return group;
  }

  // Members are built in this order, and it matters: the units need the field, and the skill needs
  // the enemy.
  Field field;
  Unit& unit = AddDummy(field, Side::Player, {100, 48});
  Unit& enemy = AddDummy(field, Side::Ai, {98, 48});
  UnitStateBuff& states = unit.StateBuff;
  ProbeSkill skill{enemy};
};

// Adding the state again with a shorter time returns the same object and leaves its time alone.
// One step brings the duration to exactly zero, which still counts as present; the second takes it
// below zero and ends it. Attribute modifiers, in contrast, end at zero.
TEST_F(UnitStates, EndBelowZeroAndAreOnlyEverLengthened) {
  const UnitStateModifier* const state = states.AddModifier(State::BossWeak, core::TimeClock::DeltaTime, nullptr);
  EXPECT_EQ(states.AddModifier(State::BossWeak, 0, &skill), state);
  field.Step();
  EXPECT_TRUE(states.Contains(State::BossWeak));
  field.Step();
  EXPECT_FALSE(states.Contains(State::BossWeak));
  EXPECT_FALSE(states.RemoveModifier(State::BossWeak));
}

TEST_F(UnitStates, ThoseThatCannotBeMadeThrowAndLeaveNothing) {
  for (const State type : {State::Poision, State::Cure, State::FlameShield, State::All})
    EXPECT_THROW(states.AddModifier(type, 5, nullptr), std::runtime_error);
  // With a source present, the flame shield still fails because this skill's data lacks the key.
  // The failure must come before the state is stored or its effect shown, as the checks below
  // require.
  EXPECT_THAT([&] { states.AddModifier(State::FlameShield, 5, &skill); },
              testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("Lightning: key FlameDamageInterval")));
  EXPECT_FALSE(states.Contains(State::All));
  EXPECT_TRUE(field.Cues<cue::Effect>().empty());
}

// Ticks fall on steps 50, 100 and 150 from the start; after the first 60 steps the last two are
// numbered 40 and 90. A beat restarted by the second call would give 50 and 100. Magic defence
// does count: three ticks cost 150, so 50 each, while an unshielded tick on a plain dummy is worth
// 100.
TEST_F(UnitStates, PoisonTicksEveryTwoSecondsThroughTheDefenceAndKeepsItsBeatWhenLengthened) {
  unit.BaseMagicDef = 1600;
  states.AddModifier(State::Poision, 3, &skill);
  EXPECT_FLOAT_EQ(unit.AbnormalColor.r, 0.361f);
  EXPECT_EQ(StepsThatChange(unit, 60), std::vector{50});
  states.AddModifier(State::Poision, 4, &skill);
  EXPECT_EQ(StepsThatChange(unit, 200), (std::vector{40, 90}));
  EXPECT_EQ(LossOf(unit), 150);
  EXPECT_EQ(unit.AbnormalColor.r, 1);
}

// The head start makes two ticks due at once, but one is paid out per step, hence steps 1 and 2.
// The normal beat of a second follows with 26 and 51, and the four ticks restore 400 together.
TEST_F(UnitStates, CureStartsTwoSecondsAhead) {
  SetHitPoints(unit, 1000);
  states.AddModifier(State::Cure, 2.5_fi, 1, &skill);
  EXPECT_EQ(StepsThatChange(unit, 100), (std::vector{1, 2, 26, 51}));
  EXPECT_EQ(unit.CurHitPoint, 1400);
}

TEST_F(UnitStates, AFlameShieldBurnsTheEnemiesInItsReach) {
  ProbeSkill flames(unit, data::ERId::SKILL_FLAME_SHIELD);  // 7 units, every 2 seconds
  // Its centre is 7.5 away, beyond the reach of 7, yet it is burnt because its body extends into
  // the circle. The other dummy, 9 away, is not.
  const Unit& touching = AddDummy(field, Side::Ai, {100, 55.5_fi});
  const Unit& outside = AddDummy(field, Side::Ai, {100, 39});
  states.AddModifier(State::FlameShield, 4, &flames);
  EXPECT_EQ(StepsThatChange(enemy, 150), (std::vector{38, 88}));
  EXPECT_EQ(LossOf(touching), 200);
  EXPECT_EQ(LossOf(outside) + LossOf(unit), 0);
  EXPECT_EQ(field.Cues<cue::StopEffect>().at(0).id, field.Cues<cue::Effect>().at(0).id);
}

TEST_F(UnitStates, IgniteIgnoresDefenceAndACastPutsItOut) {
  Hero& hero = MakeDummy(field.AddHero(Side::Player, Field::AnyHero, {120, 48}));
  hero.BaseArmor = 4000;
  hero.StateBuff.AddModifier(State::Ignite, 10, 33, nullptr);
  // The run stops at 74 because the third tick is due in step 75. The cast comes just before it,
  // so the single step afterwards shows that the tick is dropped.
  EXPECT_EQ(StepsThatChange(hero, 74), (std::vector{25, 50}));
  EXPECT_EQ(LossOf(hero), 66);
  hero.StartCastSkill();
  EXPECT_TRUE(StepsThatChange(hero, 1).empty());
  EXPECT_FALSE(hero.StateBuff.Contains(State::Ignite));
}

TEST_F(UnitStates, ImmunityRefusesEverythingAndGivesTheMasksBack) {
  // A mask other than the default shows that immunity restores the earlier value instead of
  // resetting it to everything.
  unit.ActiveAttributeBuffType = EAttributeType::Armor;
  states.AddModifier(State::AttackImmune, 1, &skill);
  // The mask refuses even a second immunity, so unlike other repeated states this one is not
  // lengthened.
  EXPECT_EQ(states.AddModifier(State::AttackImmune, 9, &skill), nullptr);
  unit.AddAbnormalState(Make<SBUnitStateStun>(unit, 1));
  EXPECT_EQ(unit.Status, EBattleObjStatus::Normal);
  EXPECT_EQ(skill.Hit(unit, 100), 0);

  EXPECT_TRUE(states.RemoveModifier(State::AttackImmune));
  EXPECT_EQ(unit.ActiveAttributeBuffType, EAttributeType::Armor);
  EXPECT_EQ(unit.ActiveModifierType, State::All);
  EXPECT_EQ(unit.ActiveAbnormalStateType, EUnitAbnormalStateKind::All);
  EXPECT_EQ(skill.Hit(unit, 100), 100);
}

// Ignite kills in step 25, the same step in which the spray runs below zero, so one state could be
// ended both by time and by death. Three stop cues for three states show that none ends twice. The
// last state had counted 24 steps when death cleared it, before its turn in the deadly step.
TEST_F(UnitStates, ADeadlyTickEndsEachStateOnce) {
  SetHitPoints(unit, 10);
  states.AddModifier(State::SprayAttack, core::TimeClock::DeltaTime * 24, &skill);  // ends in the deadly step
  states.AddModifier(State::Ignite, 10, 33, nullptr);
  const UnitStateModifier& later = *states.AddModifier(State::SoulLink, 10, &skill);
  field.Step(30);
  EXPECT_TRUE(unit.IsDead());
  EXPECT_FALSE(states.Contains(State::All));
  EXPECT_EQ(field.Cues<cue::StopEffect>().size(), 3u);
  EXPECT_EQ(later.Duration, 10 - core::TimeClock::DeltaTime * 24);
}

TEST_F(UnitStates, AManaShieldSoftensOneHitOfASkill) {
  states.AddModifier(State::ManaShield, 10, &skill);
  // Damage dealt directly, not through a skill, passes in full and does not use up the shield.
  EXPECT_EQ(unit.MadeDamage(enemy, 100, false, true), 100);
  EXPECT_EQ(skill.Hit(unit, 100), 60);
  EXPECT_EQ(skill.Hit(unit, 100), 100);
}

// The poison tick of step 50 is softened from 100 to 60 and removes the shield while the states
// are being stepped. A state further along must not be skipped by that removal, so its duration
// has to show all 50 steps.
TEST_F(UnitStates, ATickThatUsesUpAManaShieldCostsNoOtherStateItsStep) {
  states.AddModifier(State::ManaShield, 10, &skill);
  states.AddModifier(State::Poision, 10, &skill);
  const UnitStateModifier& last = *states.AddModifier(State::BossWeak, 10, nullptr);
  field.Step(50);
  EXPECT_EQ(LossOf(unit), 60);
  EXPECT_EQ(last.Duration, 10 - core::TimeClock::DeltaTime * 50);
}

TEST_F(UnitStates, HealthStealHealsByAShareOfEachHitWhileItLasts) {
  SetHitPoints(unit, 1000);
  states.AddModifier(State::HealthSteal, 10, 0.5_fi, nullptr);
  unit.DoAttack(enemy);
  // Taken before the second attack, which adds to the enemy's loss. The check for more than 20
  // below keeps the test from passing when nothing was dealt.
  const int stolen = LossOf(enemy) / 2;
  states.RemoveModifier(State::HealthSteal);
  unit.DoAttack(enemy);
  EXPECT_GT(stolen, 20);
  EXPECT_EQ(unit.CurHitPoint, 1000 + stolen);
}

// Besides the target, the spray hits the dummy at (97, 50) for 0.7 of the target's loss, rounded
// down: a loss of 50 gives 35, and the text shows 85. The one behind the unit and the one 7 away
// are spared.
TEST_F(UnitStates, ASprayHitsTheOthersBeforeTheUnitAndShowsTheSum) {
  const Unit& before = AddDummy(field, Side::Ai, {97, 50});
  const Unit& behind = AddDummy(field, Side::Ai, {103, 48});
  const Unit& tooFar = AddDummy(field, Side::Ai, {93, 48});
  states.AddModifier(State::SprayAttack, 10, &skill);
  unit.DoAttack(enemy);
  EXPECT_NEAR(LossOf(enemy), 50, 2);
  EXPECT_EQ(LossOf(before), (LossOf(enemy) * 0.7_fi).ToInt());
  EXPECT_EQ(LossOf(behind) + LossOf(tooFar), 0);
  EXPECT_EQ(field.Cues<cue::Text>().at(0).first.number, LossOf(enemy) + LossOf(before));

  ProbeSkill titan(unit, data::ERId::SKILL_RAGE_OF_TITAN);
  // Adding over a running state returns that same state, so the old one goes first to let the new
  // source take effect. With that source no further text appears.
  states.RemoveModifier(State::SprayAttack);
  states.AddModifier(State::SprayAttack, 10, &titan);
  unit.DoAttack(enemy);
  EXPECT_EQ(field.Cues<cue::Text>().size(), 1u);
}

TEST_F(UnitStates, ASoulLinkSharesEachHitAmongAGroupAndNeverChains) {
  const std::vector<Unit*> members = AddLinkedTroop().UnitList();
  // Links the first member back to the unit's own group. If shared damage were shared again, part
  // of it would return and the unit would lose more than 11.
  members[0]->StateBuff.AddModifier(State::SoulLink, 10, unit.Group->Id, &skill);
  skill.Hit(unit, 20);  // the group takes half of the hit: 3, 3, 2, 2
  // Half of 2 is a single point, and it goes to the first member: 3 + 1 = 4.
  skill.Hit(unit, 2);
  std::vector<int> losses;
  for (const Unit* const member : members) losses.push_back(LossOf(*member));
  EXPECT_EQ(losses, (std::vector{4, 3, 2, 2}));
  EXPECT_EQ(LossOf(unit), 11);
}

TEST_F(UnitStates, ASoulLinkHalvesEveryKindOfHitButNotTheEndOfAUnitsTime) {
  const std::vector<Unit*> members = AddLinkedTroop().UnitList();
  const auto linkedLoss = [&] {
    int loss = 0;
    for (const Unit* const member : members) loss += LossOf(*member);
    return loss;
  };
  states.AddModifier(State::Ignite, 1, 101, nullptr);
  field.Step(30);
  // Of an odd hit the unit keeps the larger part: 101 splits into 51 and 50.
  EXPECT_EQ(LossOf(unit), 51);
  EXPECT_EQ(linkedLoss(), 50);
  unit.MadeDamage(ChargeAttackDamageSource(*enemy.Group, enemy.MapPos(), EArmyType::Rider), 1000, true, true);
  EXPECT_EQ(LossOf(unit), 551);
  EXPECT_EQ(linkedLoss(), 550);
  // This hit equals the remaining hit points, so halving it would leave the unit alive.
  unit.MadeDamage(DebugDamageSource(), unit.CurHitPoint, true, true);
  EXPECT_TRUE(unit.IsDead());
  EXPECT_EQ(linkedLoss(), 550);
}

TEST_F(UnitStates, ASoulLinkHalvesEachHitUntilItsGroupIsDead) {
  for (Unit* const member : AddLinkedTroop().UnitList()) SetHitPoints(*member, 1);
  // Doubles the damage the unit takes: 100 becomes 200, and half of that is the 100 returned by
  // the first hit. That hit kills the linked members, so the next one costs the full 200, although
  // the state itself is still listed until a later step.
  unit.AddAttributeModifier(EAttributeType::MadeDamage, 1, 10, &skill, EAttriubteModifierType::Percentage);
  EXPECT_EQ(skill.Hit(unit, 100), 100);
  field.Step();
  EXPECT_TRUE(states.Contains(State::SoulLink));
  EXPECT_EQ(skill.Hit(unit, 100), 200);
  field.Step();
  EXPECT_FALSE(states.Contains(State::SoulLink));
}

TEST_F(UnitStates, SuicideBlowsTheUnitUpThreeSecondsAfterItFellBelowAFifth) {
  const Unit& outside = AddDummy(field, Side::Ai, {100, 51.5_fi});
  states.AddModifier(State::Suicide, 100, nullptr);
  // The countdown has to run even while the unit's mask admits no abnormal state.
  unit.ActiveAbnormalStateType = EUnitAbnormalStateKind::None;
  SetHitPoints(unit, DummyHitPoints * 21 / 100);
  field.Step(5);
  EXPECT_EQ(unit.Status, EBattleObjStatus::Normal);
  SetHitPoints(unit, DummyHitPoints * 19 / 100);
  // At 21 percent nothing had started, so the count runs from the drop to 19: three seconds are 75
  // steps, and the blast comes in the next one. It reaches the enemy 2 away but not the dummy at
  // 3.5.
  EXPECT_EQ(StepsThatChange(enemy, 200), std::vector{76});
  EXPECT_TRUE(unit.IsDead());
  EXPECT_EQ(LossOf(enemy), 150);
  EXPECT_EQ(LossOf(outside), 0);
}

}  // namespace
}  // namespace battle
