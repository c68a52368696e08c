/*
 * Exercises fighting from a single swing up to whole groups: timing of blows, chasing, choice of
 * targets, getting unstuck, and volleys. Most tests start one action on a unit or group beneath a
 * probe, which counts the events that action reports. They then step the field, 25 steps to a
 * second, and check in which steps a watched value changes. Several conditions handed to the
 * stepping loop also move units, so that someone stays held up or a target keeps walking.
 */
#include <gmock/gmock.h>

#include "battle/projectiles/base_projectile.h"
#include "battle/states/abnormal_state.h"
#include "battle/steering/fight/group_attack.h"
#include "battle/steering/fight/member_attack.h"
#include "battle/steering/fight/start_attack.h"
#include "battle/steering/fight/volley.h"
#include "battle/steering/move/group_chase.h"
#include "battle/tactics/standing.h"
#include "tests/battle/hit_points.h"
#include "tests/battle/steering/probe.h"

namespace battle {
namespace {

using testing::ElementsAre;

// Both entries of each pair get the same value, so the timing does not depend on which one a blow
// uses.
void SetSwing(Unit& unit, FInt interval, int blowFrame, int frames) {
  unit.BaseAttackSpeed = interval;
  unit.AttackAnimationDamageFrame = {blowFrame, blowFrame};
  unit.TotalAttackAnimationFrame = {frames, frames};
}

class Duel : public testing::Test {
 protected:
  Duel() {
    MakeTough(victim);
    SetSwing(striker, 1, 15, 30);
  }

  // Declared ahead of the field, so it is in place before a unit is created and outlives them all.
  const KnownSpeeds speeds;
  Field field;
  Unit& striker = field.AddUnit(Side::Player, chara::Swordman, {82, 48});
  Unit& victim = field.AddUnit(Side::Ai, chara::Swordman, {80, 48});
};

// A swing normally runs one frame per step. Thirty frames do not fit into an interval of one
// second, so the clip is squeezed to 25 steps and the blow at half of it lands in step 13. With
// two seconds there is room: the clip length is reported as 0 and the blow comes in step 16. Later
// blows follow one interval apart, 25 or 50 steps.
TEST_F(Duel, BlowsKeepTheirPlaceInASwingThatIsHurriedToTheInterval) {
  const struct {
    FInt interval;
    int blowFrame, frames;
    std::vector<int> blows;
    float clipSeconds;
  } cases[] = {
      {1, 15, 30, {13, 38, 63}, 1},
      {2, 15, 30, {16, 66}, 0},
      {2, 7, 18, {7, 57}, 0},  // 7 / 18 is rounded down, so the blow comes 6 steps after the start, not 7
  };
  for (const auto& c : cases) {
    SetSwing(striker, c.interval, c.blowFrame, c.frames);
    RunUnderProbe<SBUnitActionStartAttack>(striker, victim);
    // Done after the action is set up and before the first step, so the first clip read below
    // belongs to this case.
    field.ClearCues();
    EXPECT_EQ(StepsThatChange(field, 70, [&] { return victim.CurHitPoint; }), c.blows);
    EXPECT_FLOAT_EQ(field.Cues<cue::Clip>().at(0).seconds, c.clipSeconds);
  }
}

// The blow lands in step 13, but the death is reported in step 27, once the one-second cycle has
// run out. The counter shows that no second blow is started at the dead target.
TEST_F(Duel, AKillIsReportedWhenTheCycleIsOver) {
  SetHitPoints(victim, 1);
  auto& probe = RunUnderProbe<SBUnitActionStartAttack>(striker, victim);
  EXPECT_THAT(StepsThatChange(field, 60, [&] { return probe.Heard<UEAttackTargetDestroy>(); }), ElementsAre(27));
  EXPECT_EQ(striker.AttackCounter, 1);
}

// The target leaves after one step, so the blow in step 12 of the count is the usual step 13.
// Distance does not stop a blow already under way; the loss is reported afterwards, with no
// further blow.
TEST_F(Duel, ATargetThatWalksOffIsStruckOnceMoreAndThenLost) {
  auto& probe = RunUnderProbe<SBUnitActionStartAttack>(striker, victim);
  field.Step();
  victim.SetMapPos({40, 48});
  EXPECT_THAT(StepsThatChange(field, 60, [&] { return victim.CurHitPoint; }), ElementsAre(12));
  EXPECT_EQ(probe.Heard<UEAttackTargetLost>(), 1);
}

TEST_F(Duel, AStunDropsTheBlowThatWasOnItsWay) {
  RunUnderProbe<SBUnitActionStartAttack>(striker, victim);
  // Ten steps in, the blow is three steps away. After the stun it takes a full 13 steps again, so
  // the swing starts over instead of resuming.
  field.Step(10);
  striker.AddAbnormalState(Make<SBUnitStateStun>(striker, 0.3_fi));
  ASSERT_TRUE(field.StepUntil([&] { return striker.Status == EBattleObjStatus::Normal; }));
  EXPECT_THAT(StepsThatChange(field, 20, [&] { return victim.CurHitPoint; }), ElementsAre(13));
}

TEST_F(Duel, AChaseEndsOnTheTargetsRingAndReportsRangeAndDeath) {
  striker.SetMapPos({95, 48});
  auto& probe = RunUnderProbe<SBUnitActionChaseTarget>(striker, victim);
  field.Step(60);
  // He stops at the edge of the target's perception radius, not at its centre, and stands still
  // there.
  EXPECT_NEAR(DistanceBetween(striker.MapPos(), victim.MapPos()), victim.PerceptionRadius().ToDouble(), 0.02);
  EXPECT_EQ(striker.Velocity, FVector2::Zero);
  EXPECT_GT(probe.Heard<UETargetInAttackRange>(), 0);
  Slay(victim);
  field.Step(2);
  EXPECT_EQ(probe.Heard<UEAttackTargetDestroy>(), 1);
}

TEST(ChaseTarget, GetsAlongTheEdgeOfTheMapWhateverPlaceOfTheRingItHasDrawn) {
  // The place on the ring around the target is random, so several seeds are tried. With both units
  // almost on the border, part of that ring lies off the map.
  for (int seed = 1; seed <= 12; ++seed) {
    Field field(seed);
    Unit& hero = field.AddHero(Side::Player, Field::AnyHero, {100, 48});
    Unit& enemy = field.AddUnit(Side::Ai, chara::Archer, {60, 48});
    hero.SetMapPos({100, 0.03_fi});
    enemy.SetMapPos({60, 0.2_fi});
    RunUnderProbe<SBUnitActionChaseTarget>(hero, enemy);
    EXPECT_TRUE(field.StepUntil([&] { return hero.IsInAttackRange(enemy); }, 500)) << "seed " << seed;
  }
}

TEST(Crowd, HoldsUpOnlySoldiersWhoFightInMelee) {
  Field field;
  Unit& victim = field.AddUnit(Side::Ai, chara::Swordman, {20, 48});
  Unit* const stuck[] = {&field.AddUnit(Side::Player, chara::Swordman, {100, 20}),
                         &field.AddUnit(Side::Player, chara::Crossbowman, {100, 40}),
                         &field.AddHero(Side::Player, Field::AnyHero, {100, 60})};
  for (Unit* unit : stuck) {
    // Without speed, none of them can get nearer. The melee soldier reports a crowd once a second,
    // in steps 26 and 51, while the crossbowman and the hero report none; nobody turns while
    // standing still.
    unit->BaseMoveSpeed = 0;
    const FVector2 facing = unit->Direction;
    auto& probe = RunUnderProbe<SBUnitActionChaseTarget>(*unit, victim);
    const std::vector<int> reports = unit == stuck[0] ? std::vector{26, 51} : std::vector<int>();
    EXPECT_EQ(StepsThatChange(field, 60, [&] { return probe.Heard<UECrowd>(); }), reports);
    EXPECT_EQ(unit->Direction, facing);
  }
}

TEST_F(Duel, InACrowdASoldierWaitsAndReachesFurtherUntilHisTargetFalls) {
  striker.SetMapPos({90, 48});
  RunUnderProbe<SBUnitGroupAttack>(*striker.UnitGroup(), *victim.Group);
  ASSERT_TRUE(field.StepUntil([&] { return Does<SBUnitActionChaseTarget>(striker); }, 5));
  EXPECT_GE(field.Steps(), 3);
  // The condition runs after each step and puts him back, so he gains no ground until he gives up
  // and waits.
  const auto waitsWhileHeldUp = [&] {
    striker.SetMapPos({90, 48});
    return Does<UnitBlockingAction>(striker);
  };
  ASSERT_TRUE(field.StepUntil(waitsWhileHeldUp, 30));
  // The wait ends after 38 steps, about a second and a half. The longer reach, 1.8 times the
  // normal one, outlasts the wait and is withdrawn when the target dies.
  EXPECT_THAT(StepsThatChange(field, 45, [&] { return Does<UnitBlockingAction>(striker); }), ElementsAre(38));
  EXPECT_EQ(striker.AttackRangeRadius(), striker.AttackRadius * 1.8_fi);
  Slay(victim);
  field.Step(2);
  EXPECT_EQ(striker.AttackRangeRadius(), striker.AttackRadius);
  EXPECT_TRUE(Does<UnitIdleAction>(striker));
}

TEST_F(Duel, AChasingSoldierTurnsOnWhoeverStrikesHim) {
  Unit& far = field.AddUnit(Side::Player, chara::Swordman, {140, 48});
  victim.BaseMoveSpeed = 0.1_fi;
  RunUnderProbe<SBUnitGroupAttack>(*victim.UnitGroup(), *far.Group);
  RunUnderProbe<SBUnitActionStartAttack>(striker, victim);
  // Stops one step before the striker's first blow, to show that the chase was still on until
  // then.
  field.Step(12);
  EXPECT_TRUE(Does<SBUnitActionChaseTarget>(victim));
  field.Step(16);
  EXPECT_FALSE(striker.IsFullHp());
  // He strikes back without giving up his assigned target, which stays the distant soldier.
  EXPECT_EQ(victim.AttackTarget, &far);
}

TEST(MemberAttack, SoldiersThinkAgainEverySecondButAHeroKeepsHisTarget) {
  for (const int kind : {chara::Swordman, chara::Crossbowman, 0}) {
    Field field;
    Unit& unit = kind ? field.AddUnit(Side::Player, kind, {150, 48}) : field.AddHero(Side::Player, 100, {150, 48});
    UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 2, {20, 48});
    RunUnderProbe<SBUnitGroupAttack>(*unit.UnitGroup(), enemy);
    ASSERT_TRUE(field.StepUntil([&] { return unit.AttackTarget != nullptr; }, 25));
    // The comparison serves as an index: 1 if the target is unit 0, otherwise 0, so it picks the
    // one he is not after. Moved from 20 to 60, that one becomes the nearer.
    enemy.GetUnitByIndex(unit.AttackTarget == enemy.GetUnitByIndex(0))->SetMapPos({60, 48});
    // A soldier reconsiders about a second after his first choice and switches; the hero keeps his
    // target for all 60 steps.
    EXPECT_EQ(StepsThatChange(field, 60, [&] { return unit.AttackTarget; }),
              kind ? std::vector{24} : std::vector<int>());
  }
}

// As in a thick melee: he moves all the time, and the nearest enemy is another every second.
TEST(MemberAttack, ASoldierWhoIsPushedToAndFroReachesFurtherAfterFourSeconds) {
  Field field;
  Unit& soldier = field.AddUnit(Side::Player, chara::Swordman, {100, 48});
  UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 2, {20, 48});
  RunUnderProbe<SBUnitGroupAttack>(*soldier.UnitGroup(), enemy);
  // Each second he is shifted between 100 and 97 while the two enemies swap places. Neither the
  // small shifts nor the changes of target may restart the count of time without progress, or his
  // reach would never grow.
  const auto runForSeconds = [&](int count) {
    for (int second = 0; second < count; ++second) {
      const int isOdd = second % 2;
      soldier.SetMapPos({isOdd ? 97 : 100, 48});
      enemy.GetUnitByIndex(isOdd)->SetMapPos({60, 48});
      enemy.GetUnitByIndex(1 - isOdd)->SetMapPos({20, 48});
      field.Step(25);
    }
  };
  runForSeconds(3);
  EXPECT_EQ(soldier.AttackRangeRadius(), soldier.AttackRadius);
  runForSeconds(3);
  EXPECT_GT(soldier.AttackRangeRadius(), soldier.AttackRadius);
}

TEST(MemberAttack, AHeroWhoGetsNowhereForFiveSecondsTurnsOnTheNearest) {
  Field field;
  Unit& hero = field.AddHero(Side::Player, Field::AnyHero, {150, 48});
  UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 2, {20, 48});
  RunUnderProbe<SBUnitGroupAttack>(*hero.UnitGroup(), enemy);
  ASSERT_TRUE(field.StepUntil([&] { return hero.AttackTarget != nullptr; }, 25));
  Unit* const nearer = enemy.GetUnitByIndex(hero.AttackTarget == enemy.GetUnitByIndex(0));
  nearer->SetMapPos({60, 48});
  // Longer than the five seconds of 125 steps, yet he keeps his target because he is making
  // headway. The same span while pinned to one spot has to make him turn.
  field.Step(130);
  EXPECT_NE(hero.AttackTarget, nearer) << "his way is free";
  const FVector2 wedged = hero.MapPos();
  const auto hasTurned = [&] {
    hero.SetMapPos(wedged);
    return hero.AttackTarget == nearer;
  };
  EXPECT_TRUE(field.StepUntil(hasTurned, 130));
}

TEST(MemberAttack, AHeroWhoRunsInVainStrikesBackAtWhoeverBarsHisWay) {
  Field field;
  Unit& hero = field.AddHero(Side::Player, Field::AnyHero, {100, 48});
  Unit& barrier = field.AddHero(Side::Ai, Field::AnyHero, {98, 48});
  MakeTough(hero);
  RunUnderProbe<SBUnitGroupAttack>(*hero.UnitGroup(), field.AddTroop(Side::Ai, chara::Swordman, 2, {20, 48}));
  RunUnderProbe<SBUnitActionStartAttack>(barrier, hero);
  // Puts him back at each step, so the enemy hero in front of him is never passed. During the
  // first 150 steps he must not strike, though he is being hit.
  const auto strikesBack = [&] {
    hero.SetMapPos({100, 48});
    return hero.AttackCounter > 0;
  };
  EXPECT_FALSE(field.StepUntil(strikesBack, 150)) << "he first tries to get past";
  EXPECT_TRUE(field.StepUntil(strikesBack, 150));
}

TEST(ChaseTarget, WhoeverIsHeldUpReachesFurtherAndThenStepsAside) {
  Field field;
  Unit& victim = field.AddUnit(Side::Ai, chara::Swordman, {20, 48});
  Unit* const runners[] = {&field.AddUnit(Side::Player, chara::Swordman, {100, 20}),
                           &field.AddUnit(Side::Player, chara::Crossbowman, {100, 40}),
                           &field.AddHero(Side::Player, Field::AnyHero, {100, 60})};
  for (Unit* unit : runners) {
    auto& probe = RunUnderProbe<SBUnitActionChaseTarget>(*unit, victim);
    const FVector2 spot = unit->MapPos();
    const auto reports = [&] {
      unit->SetMapPos(spot);
      return probe.Heard<UEWedged>() > 0;
    };
    field.Step(20);
    EXPECT_EQ(unit->AttackRangeRadius(), unit->AttackRadius);
    // Each round lasts up to 30 steps, of which the stun takes about 10. With the 20 steps before,
    // that makes some 120 steps of actual running: enough for a longer reach, while the sidestep
    // may take up to 40 more.
    for (int second = 0; second < 5; ++second) {  // a stun in each second, since only time spent running counts
      unit->AddAbnormalState(Make<SBUnitStateStun>(*unit, 0.4_fi));
      // The result is not needed here; the call keeps him on his spot for the round or until he
      // reports.
      field.StepUntil(reports, 30);
    }
    EXPECT_GT(unit->AttackRangeRadius(), unit->AttackRadius);
    EXPECT_TRUE(field.StepUntil(reports, 40));
    // The target lies mainly along X, so a velocity larger in Y means that he is going sideways
    // around the obstacle.
    EXPECT_GT(FInt::Abs(unit->Velocity.Y), FInt::Abs(unit->Velocity.X));
  }
}

TEST(ChaseTarget, AStuckShooterNeverReachesBeyondWhatHisWeaponHurts) {
  Field field;
  Unit& victim = field.AddUnit(Side::Player, chara::Swordman, {140, 48});
  for (const int kind : {chara::Crossbowman, chara::SteamTank}) {
    Unit& shooter = field.AddUnit(Side::Ai, kind, {60, 48});
    RunUnderProbe<SBUnitActionChaseTarget>(shooter, victim);
    for (int second = 0; second < 10; ++second) {
      shooter.SetMapPos({60, 48});
      field.Step(25);
      shooter.SetMapPos({60, 48});
    }
    // Ten seconds of being stuck may add at most 8 to his reach. Where the weapon has a damage
    // radius, reach plus the victim's own radius must also stay below it, or he would halt where
    // his shots do no harm.
    EXPECT_LE(shooter.AttackRangeRadius(), shooter.AttackRadius + 8);
    if (shooter.DamageRadius > 0)
      EXPECT_LT(shooter.AttackRangeRadius() + victim.ColliderRadius(), shooter.DamageRadius);
  }
}

TEST(ChaseTarget, ASoldierFarFromHisTargetGetsThroughHisComradesWithinTwelveSeconds) {
  Field field;
  Unit& soldier = field.AddUnit(Side::Player, chara::Swordman, {100, 48});
  // These thirty have no orders and stand between him and the enemy. An X below 80 means that he
  // has come out on the far side.
  field.AddTroop(Side::Player, chara::Swordman, 30, {90, 48});
  Unit& enemy = field.AddUnit(Side::Ai, chara::Swordman, {50, 48});
  RunUnderProbe<SBUnitGroupAttack>(*soldier.UnitGroup(), *enemy.Group);
  EXPECT_TRUE(field.StepUntil([&] { return soldier.MapPos().X < 80; }, 12 * 25));
}

TEST(ChaseTarget, AHeroGetsAroundThoseOfHisSideWhoStandInHisWay) {
  Field field;
  Hero& hero = field.AddHero(Side::Player, Field::AnyHero, {100, 48});
  // Three heroes form a wall across the direct line, 3 apart, so a strike at the enemy proves that
  // he found a way past them.
  for (const int y : {45, 48, 51}) field.AddHero(Side::Player, Field::AnyHero, {90, y});
  Unit& enemy = field.AddUnit(Side::Ai, chara::Swordman, {60, 48});
  MakeTough(enemy);
  RunUnderProbe<SBUnitGroupAttack>(*hero.UnitGroup(), *enemy.Group);
  EXPECT_TRUE(field.StepUntil([&] { return hero.AttackCounter > 0; }, 1000));
}

// Nobody dies here, so a few soldiers at the edge may never get a place to strike from.
TEST(GroupAttack, InAThickMeleeNearlyEverybodyGetsToStrike) {
  for (int seed = 1; seed <= 5; ++seed) {
    Field field(seed);
    UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 30, {95, 48}, Field::AnyHero);
    UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 12, {70, 48});
    MakeTough(enemy);
    auto& probe = RunUnderProbe<SBUnitGroupAttack>(troop, enemy);
    field.Step(1000);
    // Counts the soldiers whose attack counter is still 0 after 40 seconds.
    EXPECT_LE(std::ranges::count(troop.UnitList(), 0, &Unit::AttackCounter), 5) << "seed " << seed;
    EXPECT_LT(DistanceBetween(troop.MapPos(), troop.Center), 1);
    // The troop appears once in the list, although many of its members attack.
    EXPECT_THAT(enemy.Attackers, ElementsAre(&troop));

    Slay(enemy);
    field.Step(3);
    EXPECT_EQ(probe.Heard<GEAttackTargetDestroyed>(), 2);
    probe.ExitCurrentAction();
    EXPECT_EQ(troop.AttackTarget, nullptr);
  }
}

TEST(GroupAttack, ShootersAtTheBackReachFurtherOnceEnoughHaveStopped) {
  const struct {
    int count, stopped;
    bool reachesFurther;
  } cases[] = {{8, 2, false}, {8, 3, true}, {10, 3, false}, {10, 4, true}, {7, 6, false}};
  for (const auto& c : cases) {
    Field field;
    UnitGroup& troop = field.AddTroop(Side::Player, chara::Crossbowman, c.count, {130, 48});
    auto& probe = RunUnderProbe<SBUnitRangedGroupAttack>(troop, field.AddTroop(Side::Ai, chara::Swordman, 1, {20, 48}));
    // Set by hand to stand for soldiers who have already halted; the single step that follows lets
    // the group count them.
    for (int i = 0; i < c.stopped; ++i) troop.GetUnitByIndex(i)->MovingState = EUnitMovingState::Static;
    field.Step();
    const Unit& first = *troop.UnitList().front();
    const Unit& last = *troop.UnitList().back();
    EXPECT_EQ(first.AttackRangeRadius(), first.AttackRadius);
    // The extra reach of 4 goes to the back of the list and not to its first soldier. Leaving the
    // action takes it away again.
    EXPECT_EQ(last.AttackRangeRadius(), last.AttackRadius + (c.reachesFurther ? 4 : 0)) << c.stopped << "/" << c.count;
    probe.ExitCurrentAction();
    EXPECT_EQ(last.AttackRangeRadius(), last.AttackRadius);
  }
}

TEST(Victory, OnlyThePlayersHeroesCheerAndABusyOneFinishesFirst) {
  Field field;
  Hero& resting = field.AddHero(Side::Player, Field::AnyHero, {100, 20});
  Hero& busy = field.AddHero(Side::Player, Field::AnyHero, {100, 40});
  Hero& foreign = field.AddHero(Side::Ai, Field::AnyHero, {100, 60});
  busy.PlayAttackAnimation(0);
  for (Hero* hero : {&resting, &busy, &foreign}) RunUnderProbe<SBUnitGroupVictory>(*hero->UnitGroup());
  // Counts all clips so far, so the total rises once per hero: the resting one cheers before the
  // first step, the busy one in step 26 after his attack animation.
  const auto cheers = [&] { return std::ranges::count(field.Cues<cue::Clip>(), "Cheer", &cue::Clip::name); };
  EXPECT_EQ(cheers(), 1);
  EXPECT_THAT(StepsThatChange(field, 60, cheers), ElementsAre(26));
  EXPECT_EQ(field.Cues<cue::FaceCamera>().size(), 2u);
}

class Volley : public testing::Test {
 protected:
  Volley() {
    MakeTough(enemy);
    for (Unit* archer : archers.UnitList()) SetSwing(*archer, 2, 10, 20);
  }
  // The group moves first, so the formation places asked for afterwards belong to its new
  // position.
  void MoveEnemy(FVector2 way) {
    enemy.SetMapPos(enemy.MapPos() + way);
    for (Unit* unit : enemy.UnitList()) unit->SetMapPos(enemy.CalcFormationMapPos(*unit));
  }
  std::vector<const BaseProjectile*> Arrows() const {
    std::vector<const BaseProjectile*> arrows;
    for (const cue::Projectile& cue : field.Cues<cue::Projectile>())
      if (cue.moment == cue::Flight::Launch) arrows.push_back(cue.projectile);
    return arrows;
  }

  Field field;
  UnitGroup& archers = field.AddTroop(Side::Player, chara::Archer, 6, {95, 48});
  UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 6, {75, 48});
};

// Two rounds, 50 steps apart as the interval of two seconds demands, give 6 * 2 = 12 arrows.
TEST_F(Volley, EveryArcherShootsOnceAtHisOwnPlaceInTheEnemy) {
  auto& probe = RunUnderProbe<SBUnitGroupRangedAttack>(archers, enemy);
  EXPECT_THAT(StepsThatChange(field, 100, [&] { return probe.Heard<GERangeStartAttackTarget>(); }),
              ElementsAre(11, 61));
  ASSERT_EQ(Arrows().size(), 12u);
  EXPECT_EQ(probe.Heard<UEMakeDamage>(), 12);
  for (const BaseProjectile* arrow : Arrows()) {
    // Compares the arrow's end, relative to the enemy's centre, with the archer's place relative
    // to his own. An archer 3 to the right of his centre has to aim about 3 to the right of
    // theirs, within 2 on either axis.
    const FVector2 spread = (arrow->EndPosition - enemy.Center) - (arrow->Caller->MapPos() - archers.Center);
    EXPECT_LE(std::max(FInt::Abs(spread.X), FInt::Abs(spread.Y)), 2);
  }
  EXPECT_LT(enemy.CalcCurHPPercentage(true), 1);
}

TEST_F(Volley, ArchersFollowAnEnemyThatIsOutOfSightAndShootAgain) {
  auto& probe = RunUnderProbe<SBUnitGroupRangedAttack>(archers, enemy);
  field.Step(35);
  // Puts the enemy 75 away from the archers. The group handles the pursuit within its own action,
  // so the probe above hears neither of the two chase events; twelve arrows in all mean that a
  // second volley followed.
  MoveEnemy({-55, 0});
  field.Step(10);
  EXPECT_TRUE(probe.CurrentAction()->CurrentActionIs<SBUnitGroupUnitsChaseEnemy>());
  EXPECT_TRUE(field.StepUntil([&] { return Arrows().size() == 12; }, 250));
  EXPECT_EQ(probe.Heard<GERangedAttackTargetLost>() + probe.Heard<GEOnChasingTargetInSight>(), 0);
}

// Their first step brings him into sight, and while they halt he gets out again.
TEST_F(Volley, ArchersShootAtAnEnemyWhoWalksAlongTheEdgeOfTheirSight) {
  MoveEnemy({-12, 0});
  RunUnderProbe<SBUnitGroupRangedAttack>(archers, enemy);
  // Moves the enemy after each step by 0.07, which is 1.75 a second, until the first arrow flies.
  const auto walkOn = [&] {
    MoveEnemy({-0.07_fi, 0});
    return !Arrows().empty();
  };
  EXPECT_TRUE(field.StepUntil(walkOn, 150));
}

TEST_F(Volley, AnOrderThatFindsTheEnemyDeadCancelsTheArrowOnTheString) {
  RunUnderProbe<SBUnitGroupRangedAttack>(archers, enemy);
  // At this point the archers have begun to shoot, but no arrow has left yet.
  field.Step(20);
  ASSERT_TRUE(Arrows().empty());
  Slay(enemy);
  // Orders another shot at a group that has just died; neither this one nor the arrow already on
  // the string may fly.
  archers.SendActionEventToAllUnits(GEStartShoot{});
  // Called to empty the count, so the 6 below covers the last 20 steps alone: one draw for each
  // archer.
  field.TakeDraws();
  field.Step(20);
  EXPECT_TRUE(Arrows().empty());
  EXPECT_EQ(field.TakeDraws(), 6) << "only the delays";
}

}  // namespace
}  // namespace battle
