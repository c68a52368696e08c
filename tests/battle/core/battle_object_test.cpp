/*
 * Follows a blow from the damage source through immunity, armour, factors and buffers to the loss
 * of hit points, the events and death, and checks healing, attack targets and damage texts beside
 * it. Dummies supply the plain numbers, so that each expected result can be worked out by hand;
 * real units appear where groups and army types matter. The last test covers Signal, which carries
 * the events.
 */
#include "battle/core/battle_object.h"

#include <gmock/gmock.h>

#include <set>

#include "battle/groups/battle_group_manager.h"
#include "battle/rules/jamming_rule.h"
#include "tests/battle/core/dummy.h"
#include "tests/battle/field.h"
#include "tests/battle/hit_points.h"

namespace battle {
namespace {

using testing::ElementsAre;

struct BattleObjectTest : testing::Test {
  Field field;
  Dummy attacker{Side::Player};
  Dummy victim{Side::Ai};
  DebugDamageSource nobody;
};

TEST_F(BattleObjectTest, DamageGoesThroughEachFactorWithItsOwnRounding) {
  struct Case {
    const char* name;
    void (*arrange)(Dummy& attacker, Dummy& victim);
    int damage;  // of 1000 points
  };
  // Armour leaves 1600 / (1600 + armour) of the damage, which fits 1600 giving one half.
  // Penetration beyond the armour counts as no armour and adds nothing. The two buffers multiply,
  // 1.5 * 0.5 = 0.75, where a sum would leave the full 1000, and neither can push the damage below
  // 0.
  const Case cases[] = {
      {"bare", [](Dummy&, Dummy&) {}, 1000},
      {"armour", [](Dummy&, Dummy& v) { v.BaseArmor = 1600; }, 500},
      {"penetration beyond the armour", [](Dummy& a, Dummy& v) { a.ArmorPenetration = 2 * (v.BaseArmor = 800); }, 1000},
      {"magic ignores armour",
       [](Dummy& a, Dummy& v) {
         // Penetration is taken off as points: 5000 - 200 = 4800, and 1600 / (1600 + 4800) leaves
         // a quarter. The 1600 of armour play no part.
         a.DamageType = EDamageType::Magical;
         a.MagicPenetration = 200;
         v.BaseArmor = 1600;
         v.BaseMagicDef = 5000;
       },
       250},
      {"90 per cent is less than 0.9", [](Dummy& a, Dummy&) { a.AttackJammingFactor = FInt(90) / 100; }, 899},
      {"three levels behind", [](Dummy&, Dummy& v) { v.DifferentLevel = 3; }, 740},
      {"cut before the critical factor",
       [](Dummy& a, Dummy&) {
         // The fraction is lost before the doubling: 899 * 2 = 1798. Cutting afterwards would give
         // 1799.
         a.AttackJammingFactor = FInt(90) / 100;
         a.critical = 2;
       },
       1798},
      {"both buffers", [](Dummy& a, Dummy& v) { v.takenBuffer = -(a.dealtBuffer = 0.5_fi); }, 750},
      {"weakened below nothing", [](Dummy& a, Dummy&) { a.dealtBuffer = -2; }, 0},
      {"protected beyond all does not heal", [](Dummy&, Dummy& v) { v.takenBuffer = -1.4_fi; }, 0},
  };
  for (const Case& c : cases) {
    Dummy from(Side::Player), to(Side::Ai);
    c.arrange(from, to);
    EXPECT_EQ(to.MadeDamage(from, 1000, false, true), c.damage) << c.name;
    EXPECT_EQ(to.CurHitPoint, 10000 - c.damage) << c.name;
    // With the third argument true none of the factors above applies, so every case takes the full
    // 1000.
    EXPECT_EQ(to.MadeDamage(from, 1000, true, true), 1000) << c.name;
  }
}

TEST_F(BattleObjectTest, TheImmuneHearOfAHitButTakeNothing) {
  int hits = 0;
  victim.OnHitEvent.Add(this, [&](IDamageSource&, int points) { hits += points; });
  victim.immuneTo = EDamageType::Physical;
  EXPECT_EQ(victim.MadeDamage(attacker, 10, true, true), 0);
  // The last argument decides whether an immunity to one damage type is respected; immunity to
  // everything holds in both cases.
  EXPECT_EQ(victim.MadeDamage(attacker, 10, true, false), 10);
  attacker.DamageType = EDamageType::Magical;
  EXPECT_EQ(victim.MadeDamage(attacker, 10, true, true), 10);
  victim.immuneToAll = true;
  EXPECT_EQ(victim.MadeDamage(attacker, 10, true, false), 0);
  // Four blows of 10 were reported, including the two that did nothing.
  EXPECT_EQ(hits, 40);
}

TEST_F(BattleObjectTest, DiesOnceEvenWhenAHandlerDealsTheLastBlow) {
  std::vector<std::string> events;
  SetHitPoints(victim, 200);
  victim.OnMadeDamageEvent.Add(this, [&](BattleObject&, IDamageSource&, int damage, int left, int) {
    events.push_back(fmt::format("took {}, has {}", damage, left));
    // Strikes again from inside the first blow. The inner blow kills, so the outer one must not
    // announce death a second time when it goes on. The result is the full 500, although only 150
    // points were left.
    if (left > 0) EXPECT_EQ(victim.MadeDamage(nobody, 500, true, true), 500);
  });
  victim.OnDeadEvent.Add(this, [&](BattleObject&, IDamageSource&) { events.push_back("dead"); });

  EXPECT_EQ(victim.MadeDamage(nobody, 50, true, true), 50);
  EXPECT_EQ(victim.MadeDamage(nobody, 50, true, true), 0);
  // Healing does not bring back the dead: the hit points stay at 0.
  victim.Cure(attacker, 100);

  EXPECT_THAT(events, ElementsAre("took 50, has 150", "took 500, has 0", "dead"));
  EXPECT_EQ(victim.deaths, 1);
  EXPECT_EQ(victim.Status, EBattleObjStatus::Die);
  EXPECT_EQ(victim.CurHitPoint, 0);
}

TEST_F(BattleObjectTest, AMeleeBlowVariesByThreePerCent) {
  std::set<int> drawn;
  attacker.OnAttackEvent.Add(this, [&](BattleObject&, int points, int) { drawn.insert(points); });
  attacker.BaseDamage = 100;
  for (int i = 0; i < 200; ++i) attacker.DoAttack(victim);  // the second half of the blows hits a dead target
  // The upper end is exclusive, so 103 never comes up.
  EXPECT_THAT(drawn, ElementsAre(97, 98, 99, 100, 101, 102));
  EXPECT_EQ(field.TakeDraws(), 200);

  attacker.BaseDamage = 33;
  attacker.DoAttack(victim);
  EXPECT_EQ(field.TakeDraws(), 0);
  // Three per cent of 33 is less than one point, which leaves a single possible value, 32, and no
  // draw is made.
  EXPECT_EQ(*drawn.begin(), 32);
}

TEST_F(BattleObjectTest, OnlyTheEnemyShowsNumbersAndOnlyThoseOfHeroes) {
  Dummy hero(Side::Player, EObjectClass::Hero);
  victim.MadeDamage(attacker, 10, false, true);
  attacker.MadeDamage(hero, 20, false, true);
  victim.MadeDamage(hero, 30, false, true);
  hero.critical = 2;
  victim.MadeDamage(hero, 40, false, true);

  std::vector<std::pair<int, int>> texts;
  for (const cue::DamageText& text : field.Cues<cue::DamageText>()) texts.emplace_back(text.rid, text.damage);
  // The blow of a mere unit and the one against the player's side show nothing. The first number
  // of each pair tells a plain hit, 1, from a critical one, 2, whose text has the doubled damage.
  EXPECT_THAT(texts, ElementsAre(std::pair(1, 30), std::pair(2, 80)));
}

TEST_F(BattleObjectTest, ARuleScalesOnlyTheHealsOfSkills) {
  struct Spell final : ICureSource {
    bool IsFromSkillSource() const override { return true; }
  } spell;
  JammingRuleManager::Add(CuringSkillJammingRule{{Side::Ai}, 50});
  SetHitPoints(victim, 1000);
  SetHitPoints(attacker, 1000);
  victim.Cure(spell, 100);
  victim.Cure(attacker, 100);
  attacker.Cure(spell, 100);
  // 1000 + 50 from the halved spell + 100 from the attacker, whose healing is not that of a skill.
  EXPECT_EQ(victim.CurHitPoint, 1150);
  EXPECT_EQ(attacker.CurHitPoint, 1100);
  attacker.Cure(spell, INT32_MAX / 2);
  EXPECT_TRUE(attacker.IsFullHp());
}

TEST_F(BattleObjectTest, CarriedLossesNeverKill) {
  // Each loss is counted from the maximum and not from what the pass before left.
  for (const auto [loss, left] : {std::pair(300, 9700), {10000, 1}, {99999, 1}, {-5, 10000}}) {
    victim.StartWithLoss(loss);
    EXPECT_EQ(victim.CurHitPoint, left);
  }
}

TEST_F(BattleObjectTest, ATargetKnowsItsAttackersInTheOrderOfTheirChoice) {
  Dummy second;
  attacker.ChooseAttackTarget(victim);
  second.ChooseAttackTarget(victim);
  // Choosing the same target again moves the attacker to the end of the list and does not enter it
  // twice.
  attacker.ChooseAttackTarget(victim);
  EXPECT_THAT(victim.Attackers, ElementsAre(&second, &attacker));
  second.ReleaseAttackTarget();
  EXPECT_THAT(victim.Attackers, ElementsAre(&attacker));
}

TEST_F(BattleObjectTest, TheShotOfAGroupThatIsGoneStillHitsOneThatCameLater) {
  Unit& archer = field.AddUnit(Side::Player, chara::Archer, {100, 40});
  archer.MadeDamage(nobody, archer.CurHitPoint, true, false);
  field.Step();
  ASSERT_EQ(BattleGroupManager::GroupCount(), 0);

  Unit& spearman = field.AddUnit(Side::Ai, chara::Swordman, {90, 40});
  spearman.BaseArmor = 0;
  // The archer's type still gives the bonus after its group has been removed. Armour is set to 0
  // so that 114 shows this bonus alone.
  EXPECT_EQ(spearman.MadeDamage(archer, 100, false, true), 114);  // ranged beats melee
}

TEST_F(BattleObjectTest, AChargeIsCreditedToItsGroupAndHurtsOnlyWithItsOwnPoints) {
  UnitGroup& riders = field.AddTroop(Side::Player, chara::MaceKnight, 2, {100, 40});
  ChargeAttackDamageSource charge(riders, {1, 2}, EArmyType::Rider);
  EXPECT_EQ(charge.GetGroup(), &riders);
  // Points that would have to pass through the factors come to nothing; only exact ones hurt.
  EXPECT_EQ(victim.MadeDamage(charge, 70, false, true), 0);
  EXPECT_EQ(victim.MadeDamage(charge, 70, true, true), 70);
}

TEST(Signal, RunsOverASnapshotAndKeepsTheErrorsOfListenersFromTheStep) {
  struct View : engine::Referable {};
  engine::LogCapture log;
  Signal<int> signal;
  std::string heard;
  int first = 0, second = 0;
  signal.Add(&first, [&](int) {
    heard += "a";
    // The handler removes itself while it runs and uses its captures afterwards, so the snapshot
    // has to keep it alive. The second listener is still heard in this round, the new one only in
    // the next.
    signal.Remove(&first);
    signal.Remove(&second);
    signal.Add(&first, [&](int) { heard += "c"; });
  });
  signal.Add(&second, [&](int) { heard += "b"; });
  signal.Raise(0);
  signal.Raise(0);
  EXPECT_EQ(heard, "abc");

  {
    View view;
    signal.Listen(&view, [](int) { throw std::runtime_error("broken view"); });
    signal.Raise(0);
  }
  // The view is gone and is not called again, so the log keeps its single entry.
  signal.Raise(0);
  EXPECT_EQ(log.entries.size(), 1u);

  signal.Add(&second, [](int) { throw std::runtime_error("broken skill"); });
  EXPECT_THROW(signal.Raise(0), std::runtime_error);
}

}  // namespace
}  // namespace battle
