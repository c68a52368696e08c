/*
 * Puts a unit into abnormal states and measures how long they last, how far and how high they
 * carry it, and what cuts them short. Ordeal builds a field with one dummy at Stand, Adding
 * supplies the state, and Run steps the field until the unit is Normal again. A step is 0.04
 * seconds, and several tests also count or foretell random draws.
 */
#include "battle/states/abnormal_state.h"

#include <gmock/gmock.h>

#include "battle/states/blow_off.h"
#include "battle/states/knockback.h"
#include "tests/battle/skills/probe_skill.h"

namespace battle {
namespace {

constexpr FVector2 Stand = {80, 48};

// Lets a unit go through abnormal states until it is Normal again, and measures them.
struct Ordeal {
  // Draws made while the field was built are thrown away, so that TakeDraws later counts the
  // state's own.
  explicit Ordeal(int seed = 1) : field(seed) { field.TakeDraws(); }
  void Run() {
    EXPECT_TRUE(field.StepUntil([&] {
      peak = std::max(peak, unit.AirHeight.ToDouble());
      return unit.Status == EBattleObjStatus::Normal;
    }));
    EXPECT_EQ(unit.AirHeight, 0);
  }
  double Way() const { return (unit.MapPos() - Stand).Magnitude().ToDouble(); }

  Field field;
  Unit& unit = AddDummy(field, Side::Player, Stand);
  double peak = 0;
};

template <class Kind, class... Arguments>
std::function<void(Unit&)> Adding(Arguments... arguments) {
  // A state needs its unit, which does not exist yet when a table of cases is written, so making
  // it waits for the call.
  return [=](Unit& unit) { unit.AddAbnormalState(Make<Kind>(unit, arguments...)); };
}

TEST(AbnormalStates, EachMovesItsUnitAndLetsItGo) {
  const FVector2 push = {5, 0};
  const struct {
    const char* name;
    std::function<void(Unit&)> add;
    int steps;
    double way, peak;
  } cases[] = {
      {"stun", Adding<SBUnitStateStun>(2), 51, 0, 0},
      {"knockback", Adding<SBUnitStateKnockback>(0.2_fi, push), 18, 1, 0},
      // Ten steps of 0.2 units, each a tenth shorter than the last.
      {"slowing knockback", Adding<SBUnitStateKnockback2>(0.4_fi, push), 23, 1.30, 0},
      {"knockback without time", Adding<SBUnitStateKnockback2>(0, push), 13, 0, 0},
      {"blow-off", Adding<SBUnitStateBlowOff>(push, 1), 26, 5.2, 2.30},
      {"blow-off and stun", Adding<SBUnitStateBlowOffAndStun>(0.4_fi, 2), 61, 0, 0.96},
  };
  // A stun of 2 seconds is 50 steps and one more. The knockbacks take 13 steps beyond their push:
  // 0.2 seconds are 5 and make 18, 0.4 are 10 and make 23. The plain blow-off moves 0.2 in each of
  // its 26 steps, hence 5.2.
  for (const auto& [name, add, steps, way, peak] : cases) {
    SCOPED_TRACE(name);
    Ordeal ordeal;
    add(ordeal.unit);
    ordeal.Run();
    EXPECT_EQ(ordeal.field.Steps(), steps);
    EXPECT_NEAR(ordeal.Way(), way, 0.01);
    EXPECT_NEAR(ordeal.peak, peak, 0.01);
    EXPECT_EQ(ordeal.field.TakeDraws(), 0);
    EXPECT_EQ(ordeal.field.Cues<cue::Effect>().size(), ordeal.field.Cues<cue::StopEffect>().size());
  }
}

TEST(AbnormalStates, ALongerKnockbackLengthensTheFirstAndAShorterOneRunsBesideIt) {
  Ordeal ordeal;
  Unit& unit = ordeal.unit;
  unit.AddAbnormalState(Make<SBUnitStateKnockback>(unit, 0.2_fi, FVector2(5, 0)));
  unit.AddAbnormalState(Make<SBUnitStateKnockback>(unit, 0.4_fi, FVector2(-50, 0)));
  unit.AddAbnormalState(Make<SBUnitStateKnockback>(unit, 0.2_fi, FVector2(0, 5)));
  ordeal.Run();
  // The longer knockback gives the first its 0.4 seconds but not its own push: 5 * 0.4 = 2. The
  // shorter one adds 5 * 0.2 = 1 in Y.
  EXPECT_NEAR(unit.MapPos().X.ToDouble(), 82, 0.01);
  EXPECT_NEAR(unit.MapPos().Y.ToDouble(), 49, 0.01);
}

TEST(AbnormalStates, AStepBackSlidesOnAndStopsUnlessItsFirstDrawIsZero) {
  for (int seed = 1; seed <= 6; ++seed) {
    Ordeal ordeal(seed);
    // A copy of the generator, taken before the state is made, foretells its two draws, which must
    // come in this order.
    core::LCG dice = core::SyncRandom::Sync;
    const double stop = dice.Range(0, 2) == 0 ? 0 : 0.3;
    const double slide = dice.Range(0.1_fi, 0.4_fi).ToDouble();
    ordeal.unit.AddAbnormalState(Make<SBUnitStateBlowOffAndStepBack>(ordeal.unit, FVector2(0, 5), 1));
    EXPECT_EQ(ordeal.unit.Direction, FVector2(0, -1));
    ordeal.Run();
    EXPECT_NEAR(ordeal.field.Steps() * 0.04, 1 + slide + stop + 0.02, 0.021);
    // The throw covers 5. The slide then starts at a speed of 5 and slows at 5 per second, so that
    // 0.4 seconds add 5 * (0.4 - 0.08) = 1.6.
    EXPECT_NEAR(ordeal.Way(), 5 + 5 * (slide - slide * slide / 2), 0.3);
    EXPECT_NEAR(ordeal.peak, 2.30, 0.01);
  }
}

TEST(AbnormalStates, ThrowsDrawThoughTheUnitRefusesThem) {
  Ordeal ordeal;
  ordeal.unit.ActiveAbnormalStateType = EUnitAbnormalStateKind::Stun;
  Adding<SBUnitStateBlowOffAndStepBack>(FVector2(0, 5), 1)(ordeal.unit);
  // A refused throw still spends its draws, which moves the random sequence on for whatever draws
  // next.
  EXPECT_EQ(ordeal.field.TakeDraws(), 2);
  Adding<SBUnitStateBlowOffHelix>(Stand, 1)(ordeal.unit);
  EXPECT_EQ(ordeal.field.TakeDraws(), 1);
  EXPECT_EQ(ordeal.unit.Status, EBattleObjStatus::Normal);
}

TEST(AbnormalStates, AHelixWhirlsFlingsAndEndsASecondAfterTheLanding) {
  for (const int radius : {0, 6}) {
    Ordeal ordeal;
    Unit& unit = ordeal.unit;
    const FVector2 center = Stand - FVector2(0, radius);
    unit.AddAbnormalState(Make<SBUnitStateBlowOffHelix>(unit, center, 50));
    ordeal.field.Step();  // a tenth of a turn to the left
    // The sine of 36 degrees is 0.588, so a radius of 6 gives about -3.53.
    EXPECT_NEAR((unit.MapPos() - center).X.ToDouble(), -0.588 * radius, 0.02);
    ordeal.field.Step(18);
    EXPECT_NEAR((unit.MapPos() - center).Magnitude().ToDouble(), radius, 0.02);

    ordeal.field.Step(14);  // past the longest whirl
    const FVector2 before = unit.MapPos();
    ordeal.field.Step();
    // The fling goes 0.4 a step. At radius 0 the unit is in the centre itself and stays where it
    // is.
    EXPECT_NEAR((unit.MapPos() - before).Magnitude().ToDouble(), radius ? 0.4 : 0, 0.01);

    ordeal.field.StepUntil([&] { return !ordeal.field.Cues<cue::Shadow>().back().shown; });
    const int landing = ordeal.field.Steps();
    const FVector2 landingPlace = unit.MapPos();
    ordeal.Run();
    EXPECT_EQ(ordeal.field.Steps() - landing, 26);
    EXPECT_NEAR((unit.MapPos() - landingPlace).Magnitude().ToDouble(), radius ? 2.6 : 0, 0.01);
  }
}

TEST(AbnormalStates, AUnitThatIsKilledInTheAirComesDownAndStaysDead) {
  for (const auto& add : {Adding<SBUnitStateBlowOffAndStun>(1, 2), Adding<SBUnitStateBlowOffHelix>(Stand, 1),
                          Adding<SBUnitStateBlowOffAndStepBack>(FVector2(1, 0), 1)}) {
    Ordeal ordeal;
    add(ordeal.unit);
    ordeal.field.Step(10);
    ordeal.unit.MadeDamage(DebugDamageSource(), DummyHitPoints, true, true);
    EXPECT_EQ(ordeal.unit.AirHeight, 0);
    // 300 steps are 12 seconds, long enough to show a state that sets the dead unit back to Normal
    // when it ends.
    ordeal.field.Step(300);
    EXPECT_EQ(ordeal.unit.Status, EBattleObjStatus::Destroyed);
  }
}

TEST(AbnormalStates, AnImmuneUnitOutlivesItsOwnBlastAndBlastsOnce) {
  Ordeal ordeal;
  const Unit& enemy = AddDummy(ordeal.field, Side::Ai, Stand + FVector2(3, 0));
  ordeal.unit.StateBuff.AddModifier(EUnitStateModiferType::AttackImmune, 2, nullptr);
  Adding<SBUnitStateSuicide>(1)(ordeal.unit);
  ordeal.field.Step(200);
  // 200 steps are 8 seconds, and a second blast of the same strength would raise the loss to 300.
  EXPECT_EQ(LossOf(enemy), 150);
  EXPECT_EQ(ordeal.unit.Status, EBattleObjStatus::Abnormal);
}

}  // namespace
}  // namespace battle
