/*
 * Checks what becomes of a unit between the killing blow and the end of its body. Slay deals a
 * blow worth all remaining hit points, either from a KillingBlow of a chosen kind or from a real
 * unit, and StepsUntilDestroyed then runs the field until the body is destroyed. Besides positions
 * and heights, the tests compare the recorded cues and the number of random draws a death makes.
 */
#include "battle/units/dead_actions.h"

#include <gmock/gmock.h>

#include "tests/battle/field.h"

namespace battle {
namespace {

using enum EDamageSourceSpecialization;

constexpr FVector2 Scene{50, 50};

// A killing blow by somebody 5 map units to the left of the victim.
struct KillingBlow final : IDamageSource {
  explicit KillingBlow(EDamageSourceSpecialization kind) : spec(kind) {}
  // Hands the points back unchanged, so a blow worth the victim's remaining hit points is exactly
  // enough.
  int CalculateDamagePoint(BattleObject&, int points, bool&) override { return points; }
  EArmyType GetArmyType() const override { return EArmyType::None; }
  EDamageSourceSpecialization Spec() const override { return spec; }
  FVector2 SpecPos() const override { return Scene - FVector2{5, 0}; }
  bool IsTargetShowHP() const override { return false; }

  EDamageSourceSpecialization spec;
};

void Slay(Unit& victim, auto&& blow) { victim.MadeDamage(blow, victim.CurHitPoint, true, false); }

// Expects a victim that is already dying. The extra step comes after the count is taken: it gives
// a repeated event the chance to show itself and is not part of the result.
int StepsUntilDestroyed(Field& field, Unit& body) {
  int events = 0;
  body.OnDestroyEvent.Add(&events, [&](Unit&, UnitDeadAction*) { ++events; });
  const int before = field.Steps();
  field.StepUntil([&] { return body.Status == EBattleObjStatus::Destroyed; });
  const int steps = field.Steps() - before;
  field.Step();
  EXPECT_EQ(events, 1);
  return steps;
}

TEST(Deaths, TheRecordAndTheBlowChooseTheDeathAndItsDraws) {
  struct Case {
    int rid;
    EDamageSourceSpecialization blow;
    const std::type_info& death;
    int draws, minSteps, maxSteps;
  };
  // A helix death makes one draw, so its length is given as a range; the other lengths are fixed.
  // The same blow acts differently by record: BlowOff whirls the mace knight but not the heavy
  // warrior. typeid(void) stands for a unit without a death action, which is gone after one step.
  const Case cases[] = {
      {chara::Swordman, None, typeid(UnitDeadAnimationAction), 0, 63, 63},
      {chara::Archer, BlowOff, typeid(UnitDeadBlowHelixAction), 1, 30, 50},
      {chara::MaceKnight, BlowOff, typeid(UnitDeadBlowHelixAction), 1, 37, 56},
      {chara::MaceKnight, Blast, typeid(UnitDeadAnimationAction), 0, 63, 63},
      {chara::HeavyWarrior, BlowOff, typeid(UnitDeadAnimationAction), 0, 63, 63},
      {chara::GhostRider, Blast, typeid(void), 0, 1, 1},
      {chara::Ballista, Blast, typeid(UnitDead3dAction), 0, 56, 56},
      {Field::AnyHero, Blast, typeid(HeroDead3dAction), 0, 56, 56},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.rid);
    Field field;
    Unit& victim =
        c.rid == Field::AnyHero ? field.AddHero(Side::Ai, c.rid, Scene) : field.AddUnit(Side::Ai, c.rid, Scene);
    // Discards the draws made while the field was set up, so that the later count holds those of
    // the death alone.
    field.TakeDraws();
    Slay(victim, KillingBlow(c.blow));
    const UnitDeadAction* death = victim.DeadAction();
    EXPECT_STREQ((death ? typeid(*death) : typeid(void)).name(), c.death.name());
    // The group counts as dead at once, even where the body stays for another 63 steps.
    EXPECT_TRUE(victim.Group->IsDead());
    EXPECT_THAT(StepsUntilDestroyed(field, victim), testing::AllOf(testing::Ge(c.minSteps), testing::Le(c.maxSteps)));
    EXPECT_EQ(field.TakeDraws(), c.draws);
    EXPECT_EQ(field.Cues<cue::BodyDissolves>().size(), victim.IsHero() ? 1u : 0u);
  }
}

TEST(Deaths, ABlastThrowsSomeAtTheCameraAndTheRestAway) {
  int atCamera = 0;
  for (int seed = 1; seed <= 20; ++seed) {
    Field field(seed);
    Unit& victim = field.AddUnit(Side::Ai, chara::Swordman, Scene);
    field.TakeDraws();
    // A copy taken before the blow yields the same numbers as the generator in use, so the test
    // can foretell each choice. Its calls must keep the same order: first the kind of death, then
    // the length of the flight.
    core::LCG twin = core::SyncRandom::Sync;
    Slay(victim, KillingBlow(Blast));
    const int steps = StepsUntilDestroyed(field, victim);
    if (twin.Range(0, 10) < 2) {
      ++atCamera;
      EXPECT_EQ(field.TakeDraws(), 1);
      EXPECT_EQ(field.Cues<cue::BodyFliesToCamera>().size(), 1u);
      EXPECT_EQ(victim.MapPos(), Scene);
      continue;
    }
    EXPECT_EQ(field.TakeDraws(), 2);
    // A draw of 5 gives 26 steps. At 6 units a second and 0.04 seconds a step the body then ends
    // 6.24 units to the right, away from the blow but still facing it.
    EXPECT_EQ(steps, 5 * twin.Range(5, 15) + 1);
    EXPECT_NEAR((victim.MapPos() - Scene).X.ToDouble(), 6 * 0.04 * steps, 0.01);
    EXPECT_NEAR(victim.AirHeight.ToDouble(), 0, 0.5);
    EXPECT_LT(victim.Direction.X, -0.99_fi);
    EXPECT_EQ(field.Cues<cue::BodyFades>().back().alpha, 0);
  }
  // Without this, twenty seeds that all missed the camera branch would leave it untested
  // unnoticed.
  EXPECT_GT(atCamera, 0);
}

TEST(Deaths, AWhirlPullsTheBodyInAndFlingsItOff) {
  Field field;
  Unit& victim = field.AddUnit(Side::Ai, chara::Swordman, Scene);
  const FVector2 center = KillingBlow(BlowOff).SpecPos();
  Slay(victim, KillingBlow(BlowOff));
  field.Step();
  // The first step brings the body from 5 units to 3 from the centre and turns it by 0.12 pi,
  // about 22 degrees, to an offset of (2.79, 1.10).
  EXPECT_NEAR((victim.MapPos() - center).X.ToDouble(), 3 * std::cos(0.12 * M_PI), 0.01);
  EXPECT_NEAR((victim.MapPos() - center).Y.ToDouble(), 3 * std::sin(0.12 * M_PI), 0.01);

  field.Step(21);
  const FVector2 before = victim.MapPos();
  field.Step();
  // A move of 0.4 is straight flight at 10 units a second. One more step of the whirl at radius 3
  // would cover about 1.12, so by step 23 the fling has begun.
  EXPECT_NEAR((victim.MapPos() - before).Magnitude().ToDouble(), 10 * 0.04, 0.01);
  EXPECT_GT(victim.AirHeight, 1);
  StepsUntilDestroyed(field, victim);
  EXPECT_EQ(victim.AirHeight, 0);
}

TEST(Deaths, ASoldierFacesHisKillerAndFallsAwayFromHim) {
  Field field;
  Unit& killer = field.AddUnit(Side::Player, chara::Swordman, Scene + FVector2{0, 2});
  Unit& soldier = field.AddUnit(Side::Ai, chara::Swordman, Scene);
  Unit& knight = field.AddUnit(Side::Ai, chara::HolyKnight, Scene);
  Unit& burnt = field.AddUnit(Side::Ai, chara::Archer, Scene);
  Slay(soldier, killer);
  Slay(knight, killer);
  Slay(burnt, KillingBlow(None));

  // The falls are recorded as the blows land, before any step, and in the order of the three
  // deaths.
  const auto falls = field.Cues<cue::BodyFalls>();
  ASSERT_EQ(falls.size(), 3u);
  EXPECT_EQ(soldier.Direction, FVector2(0, 1));
  // This is the plain offset from killer to victim, not scaled to length 1 as the facing is. The
  // knight's fall carries no direction, and the archer, whom no unit killed, falls backwards from
  // where he looks.
  EXPECT_EQ(falls[0].direction, FVector2(0, -2));
  EXPECT_EQ(falls[1].direction, std::nullopt);
  EXPECT_EQ(falls[2].direction, -burnt.Direction);
}

TEST(Deaths, ABodyBlownUpRisesAndIsPutBackOnTheGround) {
  Field field;
  Unit& victim = field.AddUnit(Side::Ai, chara::GhostRider, Scene);
  Slay(victim, KillingBlow(None));
  victim.ChangeDeadAction(Make<UnitDeadBlowUpAction>(victim));
  field.Step(12);
  EXPECT_NEAR(victim.AirHeight.ToDouble(), 6.9, 0.1);
  // The whole death takes 26 steps, of which 12 have already run.
  EXPECT_EQ(StepsUntilDestroyed(field, victim), 26 - 12);
  EXPECT_EQ(victim.AirHeight, 0);
}

}  // namespace
}  // namespace battle
