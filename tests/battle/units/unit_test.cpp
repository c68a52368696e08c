/*
 * Exercises a living unit: running commands, moving and facing, pushing and being pushed, taking
 * damage, being stunned and casting skills. The fixture puts a soldier and a hero far apart on one
 * field, so they do not meet unless a test brings them together. Tests set an action, a velocity
 * or a force, then step the field or call the late step directly, and many compare exact step
 * counts. Casts and stuns suspend the unit's current action and resume it later, which Errand
 * makes visible by counting.
 */
#include "battle/units/unit.h"

#include <gmock/gmock.h>

#include "battle/actions/action_events.h"
#include "battle/skills/base_skill.h"
#include "battle/skills/skill_manager.h"
#include "battle/states/abnormal_state.h"
#include "battle/units/cast_skill_action.h"
#include "battle/units/idle_actions.h"
#include "core/time_clock.h"
#include "tests/battle/field.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A step is 0.04 seconds, so one second is 25 steps.
constexpr FInt OneStep = core::TimeClock::DeltaTime;
constexpr int HarmlessSkill = 5;

class RestCommand final : public Command {
 public:
  explicit RestCommand(FInt seconds) : mSeconds(seconds) {}

 private:
  // Builds a new action on each call, which is what lets a test push or run the same command
  // again.
  UnitAction* CreateAction(Unit& unit) const override { return Make<UnitIdleAction>(unit, mSeconds); }
  FInt mSeconds;
};

class CommandListener final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;
  std::vector<Command*> completed;

 private:
  // As gives null for other kinds of event, and those are ignored.
  void HandleActionEvent(ActionEvent& event) override {
    if (const auto* report = event.As<ActionEventUnitCommandComplete>()) completed.push_back(report->command);
  }
};

// An action that counts its steps, pauses, resumptions and reports.
class Errand final : public UnitAction {
 public:
  using UnitAction::UnitAction;
  int steps = 0, pauses = 0, resumptions = 0, reports = 0;

 private:
  void ActionUpdate() override {
    UnitAction::ActionUpdate();
    ++steps;
  }
  void HandleActionEvent(ActionEvent& event) override { reports += event.Is<UEActionComplete>(); }
  void OnPending() override { ++pauses; }
  void OnResume() override { ++resumptions; }
};

class Units : public testing::Test {
 protected:
  static Errand& SendOnErrand(Unit& unit) {
    Errand* const errand = Make<Errand>(unit);
    unit.ChangeAction(errand);
    return *errand;
  }
  static void Stun(Unit& unit, FInt seconds) { unit.AddAbnormalState(Make<SBUnitStateStun>(unit, seconds)); }
  // Returns the steps taken since the call, and fails the test if StepUntil gives up before the
  // condition holds.
  int StepsUntil(const std::function<bool()>& done) {
    const int before = field.Steps();
    EXPECT_TRUE(field.StepUntil(done));
    return field.Steps() - before;
  }

  // Must stay ahead of the two units, whose initialisers create them on it.
  Field field;
  Unit& soldier = field.AddUnit(Side::Ai, chara::Swordman, {20, 20});
  Hero& hero = field.AddHero(Side::Player, Field::AnyHero, {120, 70});
};

TEST_F(Units, CommandsRunInTurnAndAreReportedToTheGroup) {
  auto* const listener = Make<CommandListener>(*soldier.UnitGroup());
  soldier.Group->ChangeAction(listener);
  Command* const first = Make<RestCommand>(OneStep);
  Command* const second = Make<RestCommand>(1);
  soldier.PushCommand(first);
  soldier.PushCommand(second);
  // A rest takes its own time and one step more: 1 + 1 = 2 here, and 25 + 1 = 26 for the second.
  EXPECT_EQ(StepsUntil([&] { return soldier.CurrentCommand() == second; }), 2);
  EXPECT_THAT(listener->completed, ElementsAre(first));
  EXPECT_EQ(StepsUntil([&] { return !soldier.CurrentCommand(); }), 26);
  EXPECT_NE(dynamic_cast<UnitDefaultAction*>(soldier.CurAction), nullptr);

  soldier.PushCommand(Make<StartIdleCommand>());
  soldier.PushCommand(second);
  soldier.RunCommand(first);  // replaces both commands that were pushed
  // Sixty steps would be enough for a leftover rest of one second to finish. The middle entry
  // below comes from the earlier run of the second command, so the replaced commands are not
  // reported.
  field.Step(60);
  EXPECT_THAT(listener->completed, ElementsAre(first, second, first));
}

TEST_F(Units, ATimedIdleKeepsReportingAndAStaticOnePinsTheUnit) {
  Errand& errand = SendOnErrand(soldier);
  errand.ChangeAction(Make<UnitIdleStaticAction>(soldier, OneStep, &errand));
  soldier.Velocity = {5, 0};
  field.Step(5);
  // The idle is not left when its one step is over, so it reports three times in five steps.
  EXPECT_EQ(errand.reports, 3);
  EXPECT_EQ(soldier.MapPos(), FVector2(20, 20));
  EXPECT_EQ(soldier.AnimationType, EAnimationType::Idle);
  // The velocity set earlier was held back, not lost: once the static idle is gone it moves the
  // soldier by 5 * 0.04 = 0.2.
  errand.ExitCurrentAction();
  field.Step();
  EXPECT_EQ(soldier.MapPos(), FVector2(20 + 5 * OneStep, 20));
  EXPECT_EQ(soldier.AnimationType, EAnimationType::Run);
}

TEST_F(Units, TheLateStepTurnsVelocityAndForcesIntoMovement) {
  struct Case {
    const char* what;
    FVector2 velocity, inner, hero, tower;
    double x, y;  // as multiples of the way that a speed of 1 covers in a step
  };
  // The speed is 2. Velocity plus group force picks the branch: up to 2 is slow, above it is fast.
  // Slow adds the group and hero forces twice and the tower's once, as in y = 2 * (1 + 2) = 6.
  // Fast cuts the sum to length 2 and adds the force again: 2 + 1 = 3. In the last case the
  // tower's 100 bends the velocity as if it were 4: (3, 4) cut to length 2 is (1.2, 1.6), and then
  // the whole 100 is added.
  const Case cases[] = {
      {"no force", {9, 0}, {}, {}, {}, 9, 0},
      {"standing", {}, {1, 0}, {1, 0}, {1, 0}, 0, 0},
      {"slow: inner and hero force count twice", {1, 0}, {0, 1}, {0, 2}, {}, 1, 6},
      {"slow: the tower counts once", {1, 0}, {}, {}, {0, 3}, 1, 3},
      {"exactly full speed is slow", {1, 0}, {1, 0}, {}, {}, 3, 0},
      {"fast: cut to the speed, then shifted", {2, 0}, {1, 0}, {}, {}, 3, 0},
      {"fast: the tower bends and shifts", {3, 0}, {}, {}, {0, 100}, 1.2, 101.6},
  };
  soldier.BaseMoveSpeed = 2;
  for (const Case& c : cases) {
    soldier.SetMapPos({20, 20});
    soldier.Velocity = c.velocity;
    soldier.Forces.Group = c.inner;
    soldier.Forces.Hero = c.hero;
    soldier.Forces.Tower = c.tower;
    soldier.LaterGameUpdate();
    const FVector2 moved = (soldier.MapPos() - FVector2{20, 20}) / OneStep;
    EXPECT_NEAR(moved.X.ToDouble(), c.x, 0.002) << c.what;
    EXPECT_NEAR(moved.Y.ToDouble(), c.y, 0.002) << c.what;
    // The group force outlasts the late step, while the hero and tower forces are used up by it
    // and must be built anew for the next one.
    EXPECT_EQ(soldier.Forces.Group, c.inner);
    EXPECT_TRUE(soldier.Forces.Hero.IsZero() && soldier.Forces.Tower.IsZero());
  }
}

TEST_F(Units, ThePositionStaysInsideTheMapAndCarriesCirclesRingAndCell) {
  // The borders themselves count as outside, so a coordinate of 0, Width or Height is refused. A
  // refused position is ignored, not clamped to the edge.
  for (FVector2 outside : {FVector2{0, 5}, {Field::Width, 5}, {5, 0}, {5, Field::Height}}) soldier.SetMapPos(outside);
  EXPECT_EQ(soldier.MapPos(), FVector2(20, 20));

  soldier.SetMapPos({40, 30});
  EXPECT_TRUE(soldier.IsInColliderRange(FVector2{40, 30}));
  EXPECT_EQ(soldier.Encircle->Center, FVector2(40, 30));
  EXPECT_THAT(BattleObjectManager::FindUnit({40, 30}, Side::Ai), ElementsAre(&soldier));
  EXPECT_THAT(BattleObjectManager::FindUnit({20, 20}, Side::Ai), IsEmpty());

  soldier.MadeDamage(DebugDamageSource(), soldier.CurHitPoint, true, true);
  soldier.SetMapPos({60, 30});
  // A dead body can still be moved, but its circle stays where the unit died.
  EXPECT_EQ(soldier.MapPos(), FVector2(60, 30));
  EXPECT_EQ(soldier.UnitCircle().Center, FVector2(40, 30));
}

TEST_F(Units, AUnitKeepsItsFacingWhenThereIsNoDirection) {
  soldier.ChangeDirectionAndVelocity({0, 8}, 2);
  EXPECT_EQ(soldier.Velocity, FVector2(0, 2));
  // Each of these calls has a direction or a speed too small to count, so none of them turns the
  // unit. The velocity ends at zero.
  soldier.ChangeDirection({0.01_fi, 0});
  soldier.ChangeDirectionAndVelocity({0.001_fi, 0}, 2);
  soldier.ChangeDirectionAndVelocity({100, 0}, 0.001_fi);
  soldier.ChangeDirectionAndVelocity({1, 0}, 0);
  EXPECT_EQ(soldier.Direction, FVector2(0, 1));
  EXPECT_EQ(soldier.Velocity, FVector2());
}

TEST_F(Units, AHeroPushesSoldiersButArchersAndYieldsOnlyWhileHeMoves) {
  const FVector2 spot = hero.MapPos();
  Unit& archer = field.AddUnit(Side::Ai, chara::Archer, spot + FVector2{0, 1});
  Hero& rival = field.AddHero(Side::Ai, Field::AnyHero, spot + FVector2{0, -1});
  soldier.SetMapPos(spot + FVector2{1, 0});
  // Must not carry the hero along: at first he has no velocity, and later he even ends up higher,
  // against this force.
  hero.Forces.Group = {0, -50};
  // Run for the hero alone, because the soldier's own late step would clear the force that is
  // checked next.
  hero.LaterGameUpdate();
  EXPECT_EQ(hero.MapPos(), spot);
  // The push fades from 10 at the hero's centre to 0 where the two bodies just touch. If the radii
  // added up to 2, a distance of 1 would give 10 * (1 - 1 / 2) = 5.
  EXPECT_NEAR(soldier.Forces.Hero.X.ToDouble(),
              10 * (1 - 1 / (hero.ColliderRadius() + soldier.ColliderRadius()).ToDouble()), 0.01);
  EXPECT_TRUE(archer.Forces.Hero.IsZero() && rival.Forces.Hero.IsZero());

  hero.Velocity = {1, 0};
  // Before the battle he does not yield even while moving. Once it is on, he moves up, away from
  // the rival one unit below him.
  BattleData::BattleState = EBattleState::PreBattle;
  hero.LaterGameUpdate();
  EXPECT_EQ(hero.MapPos().Y, spot.Y);
  BattleData::BattleState = EBattleState::Battle;
  hero.LaterGameUpdate();
  EXPECT_GT(hero.MapPos().Y, spot.Y + 0.4_fi);
}

TEST_F(Units, OnlyHeroesDrawForCriticalHits) {
  BattleHeroParam leader(Field::AnyHero);
  BattleUnitParam follower(chara::Swordman);
  // Both get the same value, so the different results below can come only from the kind of unit.
  leader.CriticalHit = follower.CriticalHit = 2;
  UnitGroup& troop =
      *field.Add(Side::Ai, {leader, follower, std::nullopt, 1, EFormationType::Square}, {60, 60}).AsUnitGroup();
  field.TakeDraws();
  EXPECT_FALSE(troop.CharacterList()[0]->IsCriticalAttack());
  EXPECT_EQ(field.TakeDraws(), 0);
  EXPECT_TRUE(troop.Hero->IsCriticalAttack());
  EXPECT_EQ(field.TakeDraws(), 1);
}

TEST_F(Units, AManaShieldWeakensOneHitOfASkill) {
  struct Spell final : IDamageSource {
    int CalculateDamagePoint(BattleObject&, int points, bool&) override { return points; }
    EArmyType GetArmyType() const override { return EArmyType::None; }
    FVector2 SpecPos() const override { return {}; }
    bool IsTargetShowHP() const override { return false; }
    bool IsFromSkillSource() const override { return true; }
  };
  hero.StateBuff.AddModifier(EUnitStateModiferType::ManaShield, 10, nullptr);
  // A blow that is not from a skill lands whole and leaves the shield unspent. The first spell is
  // cut from 10 to 6 and uses the shield up, so the second lands in full.
  EXPECT_EQ(hero.MadeDamage(DebugDamageSource(), 10, false, true), 10);
  EXPECT_EQ(hero.MadeDamage(Spell(), 10, false, true), 6);
  EXPECT_EQ(hero.MadeDamage(Spell(), 10, false, true), 10);
}

TEST_F(Units, AbnormalStatesSuspendTheActionUntilTheLastHasEnded) {
  Errand& errand = SendOnErrand(soldier);
  Stun(soldier, 3 * OneStep);
  Stun(soldier, 2 * OneStep);  // a shorter stun is added beside the first
  Stun(soldier, 4 * OneStep);  // a longer one extends the first
  // The first stun now lasts 4 steps and the second 2. They run side by side, so the unit is free
  // after 4 steps and not after 6, with a single pause and a single resumption.
  EXPECT_EQ(soldier.AbnormalUnitStateList().size(), 2u);
  EXPECT_TRUE(soldier.ContainsAbnormalState(EUnitAbnormalStateKind::Stun));
  EXPECT_EQ(StepsUntil([&] { return soldier.Status == EBattleObjStatus::Normal; }), 4);
  EXPECT_EQ(errand.steps, 0);
  EXPECT_EQ(errand.pauses, 1);
  EXPECT_EQ(errand.resumptions, 1);

  // While a knockback is the active state, a new stun leaves the status as it is.
  soldier.ActiveAbnormalStateType = EUnitAbnormalStateKind::Knockback;
  Stun(soldier, 1);
  EXPECT_EQ(soldier.Status, EBattleObjStatus::Normal);
}

TEST_F(Units, NoAbnormalStateBringsTheDeadBack) {
  Unit& ghost = field.AddUnit(Side::Ai, chara::GhostRider, {60, 60});
  ghost.MadeDamage(DebugDamageSource(), ghost.CurHitPoint, true, true);
  Stun(soldier, 2 * OneStep);
  // The suicide is due after one step and the stun after two, so the stun runs out on a soldier
  // who is already dying. Its end must not set him back to Normal, and neither may the stun put on
  // the ghost after its death.
  soldier.AddAbnormalState(Make<SBUnitStateSuicide>(soldier, OneStep));
  field.Step();
  Stun(ghost, OneStep);
  field.Step(100);
  EXPECT_EQ(ghost.Status, EBattleObjStatus::Destroyed);
  EXPECT_EQ(soldier.Status, EBattleObjStatus::Destroyed);
}

TEST_F(Units, ACastFiresAtItsTickAndLastsForClipChantAndTail) {
  Errand& errand = SendOnErrand(hero);
  hero.SkillType = HarmlessSkill;
  hero.CastTicks.Fire = 12;
  hero.CastTicks.Total = 30;
  // With no cool-down, CanCastSkill turns true as soon as the cast itself is over, which the
  // second count relies on.
  hero.SkillCoolDownTime = 0;
  // The skill already exists when this event is raised and is the last in the list, so its chant
  // can be set here.
  hero.CastSkillEvent.Add(this, [] { SkillManager::FindAll().back()->ChantTime = 0.4_fi; });
  hero.Velocity = {3, 0};
  ASSERT_TRUE(hero.CanCastSkill());
  hero.StartCastSkill();
  EXPECT_FALSE(hero.CanCastSkill());  // he is casting already, though no cool-down runs

  const UnitCastSkillAction& cast = *hero.CastAction();
  EXPECT_EQ(StepsUntil([&] { return cast.IsCastSkill(); }), 12);
  EXPECT_EQ(hero.AnimationType, EAnimationType::Skill);
  // The clip takes 30 steps, the chant of 0.4 seconds 10 and the tail 5. Of these 45, 12 have
  // passed, which leaves 33.
  EXPECT_EQ(StepsUntil([&] { return hero.CanCastSkill(); }), 30 + 10 + 5 - 12);
  EXPECT_EQ(hero.MapPos(), FVector2(120, 70));
  EXPECT_FALSE(hero.AiMovment);
  EXPECT_EQ(errand.steps, 0);
  EXPECT_EQ(errand.resumptions, 1);
}

TEST_F(Units, AnOrderDuringACastTakesEffectOnlyAfterIt) {
  hero.SkillType = HarmlessSkill;
  hero.ChangeAction(Make<UnitIdleStaticAction>(hero));  // keeps him in place, as a charge does
  hero.StartCastSkill();
  // Accepted during the cast, but it has to wait: until the solo action is over the velocity moves
  // nothing and the skill clip plays on.
  hero.ChangeAction(Make<UnitIdleAction>(hero));
  hero.Velocity = {3, 0};
  field.Step(2);
  EXPECT_EQ(hero.MapPos(), FVector2(120, 70));
  EXPECT_EQ(hero.AnimationType, EAnimationType::Skill);

  StepsUntil([&] { return !hero.SoloAction(); });
  field.Step();
  EXPECT_GT(hero.MapPos().X, 120);
  EXPECT_EQ(hero.AnimationType, EAnimationType::Run);
}

TEST_F(Units, ACastByCommandKeepsItsClipAndCompletes) {
  hero.SkillType = HarmlessSkill;
  hero.RunCommand(Make<CastSkillCommand>());
  field.Step(2);
  EXPECT_EQ(hero.AnimationType, EAnimationType::Skill);
  // The command has to end with its cast, since commands run in turn and one that stayed current
  // would hold up those behind it.
  StepsUntil([&] { return !hero.CurrentCommand(); });
  EXPECT_EQ(hero.MovingState, EUnitMovingState::None);
}

TEST_F(Units, AStunAfterTheFiringTickCancelsTheChant) {
  hero.SkillType = HarmlessSkill;
  hero.CastSkillEvent.Add(this, [] { SkillManager::FindAll().back()->ActionDelayTime += 2; });  // a long chant
  hero.StartCastSkill();
  StepsUntil([&] { return hero.CastAction()->IsCastSkill(); });
  ASSERT_EQ(SkillManager::FindAll().size(), 1u);
  BaseSkill& skill = *SkillManager::FindAll()[0];
  skill.CanBeInterrupt = true;
  Stun(hero, OneStep);
  EXPECT_TRUE(skill.IsInterrupt);
  // The lengthened chant alone would last two seconds, or 50 steps. Interrupted, the cast ends
  // after the stun's single step and one more.
  EXPECT_EQ(StepsUntil([&] { return !hero.SoloAction(); }), 1 + 1);
}

TEST_F(Units, AStunBeforeTheFiringTickWastesTheCast) {
  int fired = 0;
  hero.CastSkillEvent.Add(this, [&] { ++fired; });
  hero.CastTicks.Fire = 3;
  hero.SkillCoolDownTime = 1;
  hero.StartCastSkill();
  field.Step(2);
  Stun(hero, 5 * OneStep);
  EXPECT_EQ(StepsUntil([&] { return !hero.SoloAction(); }), 5 + 1);
  EXPECT_EQ(fired, 0);
  // The cool-down of 25 + 1 steps runs from the start of the cast, though the skill did not fire.
  // Two steps before the stun and six after it are gone, so 18 remain.
  EXPECT_EQ(StepsUntil([&] { return hero.CanCastSkill(); }), 26 - 8);
}

TEST_F(Units, ACastTellsWhenItsSlowMotionBeginsAndEnds) {
  hero.CastTicks.BeginSlow = 2;
  hero.CastTicks.EndSlow = 4;
  hero.StartCastSkill();
  // Both ticks count from the start of the cast: the clip slows to an eighth at 2 and is back at
  // full speed at 4, two steps later.
  EXPECT_EQ(StepsUntil([&] { return hero.CastAction()->SlowPlayAnimationIfAtSlowTick(); }), 2);
  EXPECT_EQ(field.Cues<cue::ClipSpeed>().back().factor, 0.125f);
  EXPECT_EQ(StepsUntil([&] { return hero.CastAction()->IsSlowEnd(); }), 2);
  EXPECT_EQ(field.Cues<cue::ClipSpeed>().back().factor, 1);
}

TEST_F(Units, TheRingRunsClockwiseAndHandsOutTheSlotFreeLongest) {
  Encircle ring({10, 10}, 2, 4);
  // Slot 0 lies straight up the Y axis from the centre, at (10, 12), and slot 1 a quarter turn
  // clockwise from it, at (12, 10).
  EXPECT_NEAR(ring.GetSlotPosition(0).Y.ToDouble(), 12, 0.001);
  EXPECT_NEAR(ring.GetSlotPosition(1).X.ToDouble(), 12, 0.001);

  Encircle pair({}, 1, 2);
  Unit& third = field.AddUnit(Side::Ai, chara::Archer, {30, 30});
  EXPECT_EQ(pair.BindUnit(soldier), 0);
  EXPECT_EQ(pair.BindUnit(hero), 1);
  EXPECT_EQ(pair.BindUnit(third), -1);
  // Slot 1 is freed first, so the next unit gets it although slot 0 is free too and has the lower
  // number.
  pair.UnbindUnit(hero);
  pair.UnbindUnit(soldier);
  EXPECT_EQ(pair.BindUnit(third), 1);
  // Slot 0 is still free, so the error comes from binding the same unit twice; a full ring answers
  // -1 instead.
  EXPECT_THROW(pair.BindUnit(third), std::runtime_error);
}

}  // namespace
}  // namespace battle
