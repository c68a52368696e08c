/*
 * Tests how a tower wakes, picks a target, strikes it and stands in the way as an obstacle. The
 * fixture's Build places a tower 20 map units from the victim and replaces its table values with
 * round ones; a test then sets an action by hand and reads the blows from HitsIn. Step numbers
 * count from the call, beginning at 1, and 25 steps make a second.
 */
#include <gmock/gmock.h>

#include "battle/projectiles/base_projectile.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/towers/tower_actions.h"
#include "battle/towers/tower_group.h"
#include "core/time_clock.h"
#include "data/tables/Projectiles.h"
#include "data/tables/Towers.h"
#include "tests/battle/steering/probe.h"

namespace battle {
namespace {

using testing::ElementsAre;

// A tower that strikes at once, in the fifth step of every second, and a victim who can take it.
class TowerTest : public testing::Test {
 protected:
  // Must run before a test counts hits, because it also makes the victim tough enough to outlive
  // them. With no projectile a blow has no flight time, and the victim, 20 units off, stands
  // inside the radius of 30.
  Tower& Build(int rid) {
    Tower& tower = field.AddTower(Side::Ai, rid, {50, 48});
    tower.ProjectileRId = 0;
    tower.BaseAttackSpeed = 1;
    tower.AttackAnimationDamageFrame = {5, 5};
    tower.AttackRadius = 30;
    tower.MiniAttackRadius = 0;
    MakeTough(victim);
    return tower;
  }
  // Watches the victim alone, so a blow that lands on another unit shows up as a gap in the list.
  std::vector<int> HitsIn(int steps) {
    return StepsThatChange(field, steps, [&] { return victim.CurHitPoint; });
  }

  Field field;
  // Declared after the field because its initialiser uses it, and members are initialised in order
  // of declaration.
  Unit& victim = field.AddUnit(Side::Player, chara::Swordman, {70, 48});
};

TEST_F(TowerTest, WakesAfterItsDelaySearchesAndThenAttacksAtItsPace) {
  Tower& tower = Build(Tower::ArrowRid);
  tower.Group->ChangeAction(Make<TowerGroupBattleAction>(static_cast<TowerGroup&>(*tower.Group), 1.5_fi));
  // The delay of 1.5 seconds is 37.5 steps and counts as 37. Ten more pass until the blow starts,
  // and it lands in its fifth step: 52, then 77 and 102 at 25 steps a blow.
  EXPECT_THAT(HitsIn(110), ElementsAre(37 + 10 + 5, 77, 102));
  Slay(tower);
  EXPECT_TRUE(tower.Group->IsDead());
  EXPECT_THAT(HitsIn(50), testing::IsEmpty());
}

TEST_F(TowerTest, SearchesEveryEighthStepAndNoticesALossOnlyAtTheEndOfAnAttack) {
  Tower& tower = Build(data::ERId::TOWER_BUNKER);
  victim.SetMapPos({140, 48});
  tower.ChangeAction(Make<TowerBattleAction>(tower));
  field.Step(10);
  victim.SetMapPos({70, 48});
  // The victim came into range after ten steps and is noticed nine steps later, not at once.
  EXPECT_THAT(StepsThatChange(field, 9, [&] { return Does<TowerStartAttackAction>(tower); }), ElementsAre(9));
  victim.SetMapPos({140, 48});
  // The blow has already begun, so it still lands although the victim has left. No second one
  // follows.
  EXPECT_THAT(HitsIn(60), ElementsAre(4));
  EXPECT_TRUE(Does<TowerFindTargetAction>(tower));
}

TEST_F(TowerTest, TurnsToANearerEnemyOnlyWhenItsTargetHasHadItsTime) {
  Tower& tower = Build(Tower::ArrowRid);
  tower.SecondsToChangeTarget = 2;
  tower.ChangeAction(Make<TowerBattleAction>(tower));
  field.Step(10);
  const Unit& nearer = field.AddUnit(Side::Player, chara::Swordman, {60, 48});
  // Two seconds are 50 steps, which run out around the third blow. That one still goes to the old
  // target; the fourth, due at 80, is missing here and shows as the loss of the nearer unit.
  EXPECT_THAT(HitsIn(100), ElementsAre(5, 30, 55));
  EXPECT_FALSE(nearer.IsFullHp());
}

TEST_F(TowerTest, TheCannonFiresOnlyOnceItsGunIsAimed) {
  // An angle of 180 points along positive X, where the gun starts. A quarter turn puts the first
  // shot at step 9 and a half turn at 18, ten degrees a step; without a turn the fifth step of the
  // blow decides. The last target is a tiny fraction off the vertical and must behave like the
  // exact one.
  const struct {
    FVector2 target;
    int firstShot;
    double gunAngle;
  } cases[] = {{{70, 48}, 5, 180},
               {{50, 68}, 9, 90},
               {{50, 28}, 9, 270},
               {{30, 48}, 18, 0},
               {{50 + FInt::FromRaw(15), 58}, 9, 90}};
  Tower& cannon = Build(Tower::CannonRid);
  for (const auto& c : cases) {
    victim.SetMapPos(c.target);
    cannon.GunAngle = 180;
    cannon.ChangeAction(Make<TowerCannonStartAttackAction>(cannon, victim));
    // The second shot falls at 25 + 5 = 30 however late the first was, so the pace counts from the
    // start of the attack.
    EXPECT_THAT(HitsIn(35), ElementsAre(c.firstShot, 30));
    EXPECT_NEAR(cannon.GunAngle.ToDouble(), c.gunAngle, 0.5);
  }
}

TEST_F(TowerTest, OnlyTheArrowTowerAnswersTheNearestArcherWhoShootsFromAfar) {
  victim.SetMapPos({140, 48});
  for (const int rid : {Tower::ArrowRid, data::ERId::TOWER_BUNKER}) {
    Tower& tower = Build(rid);
    // All three stand beyond the radius of 30, at distances of 50, 40 and 35. The crossbowman is
    // the closest, yet the answer goes to the archer at 40. The field outlives the pass, so the
    // second tower needs new shooters with full hit points.
    Unit* const shooters[] = {&field.AddUnit(Side::Player, chara::Archer, {100, 48}),
                              &field.AddUnit(Side::Player, chara::Archer, {90, 48}),
                              &field.AddUnit(Side::Player, chara::Crossbowman, {85, 48})};
    for (Unit* shooter : shooters) {
      MakeTough(*shooter);
      shooter->ChooseAttackTarget(tower);
    }
    tower.ChangeAction(Make<TowerBattleAction>(tower));
    field.Step(60);
    for (const Unit* shooter : shooters)
      EXPECT_EQ(!shooter->IsFullHp(), rid == Tower::ArrowRid && shooter == shooters[1]);
  }
}

TEST_F(TowerTest, ABodyIsInRangeBetweenTheTwoCircles) {
  Tower& tower = Build(Tower::CannonRid);
  tower.MiniAttackRadius = 3;
  tower.AttackRadius = 10;
  const FInt body = victim.ColliderRadius();
  for (const auto& [edge, inRange] : {std::pair{2.9_fi, false}, {3_fi, true}, {9.9_fi, true}, {10_fi, false}}) {
    // Range is measured to the near edge of the body, hence the added collider radius. The inner
    // circle belongs to the range and the outer one does not: 3 is in, 10 is out.
    victim.SetMapPos({50 + edge + body, 48});
    EXPECT_EQ(tower.IsInAttackRange(victim), inRange) << edge.ToString();
  }
}

TEST_F(TowerTest, ASectorMustReachItsBodyAndHoldItsCentre) {
  const Tower& tower = Build(Tower::CannonRid);
  // The centres are 20 units apart, so an arc of this radius just touches the body. Touching is
  // not enough; 0.1 more is.
  const FInt gap = 20 - tower.ColliderRadius();
  const auto sector = [](FInt radius, FVector2 direction) {
    return core::Sector({30, 48}, radius, FInt::PIOver2, direction);
  };
  EXPECT_TRUE(tower.IsInColliderRange(sector(gap + 0.1_fi, {10, 9})));
  EXPECT_FALSE(tower.IsInColliderRange(sector(gap, {1, 0})));
  // The quarter circle opens 45 degrees to each side of its direction. The tower's centre lies
  // about 42 degrees from (10, 9) but 48 from (9, 10), so here even a long radius does not help.
  EXPECT_FALSE(tower.IsInColliderRange(sector(30, {9, 10})));
}

TEST_F(TowerTest, EvenARuinPushesUnitsOutOfItsBody) {
  Tower& tower = Build(Tower::ArrowRid);
  Slay(tower);
  victim.BaseMoveSpeed = 2;
  for (const auto& [offset, force] : {std::pair{0_fi, 0.0}, {0.5_fi, 1.9}, {3_fi, -0.6}, {20_fi, 0.0}}) {
    victim.SetMapPos({50 + offset, 48});
    // A unit's late step clears this force, but it does not run in this loop. Without the reset a
    // case that expects no force could still see that of the case before.
    victim.Forces.Tower = {};
    tower.GameUpdate();
    EXPECT_NEAR(victim.Forces.Tower.X.ToDouble(), force, 0.001);
  }
}

TEST_F(TowerTest, StartsWithItsEarlierLossesButNeverDead) {
  BattleTowerParam param(Tower::ArrowRid, 1, 1);
  param.HitPoint = 100;
  // A loss of 30 from 100 leaves 70; a loss of 500 would go far below zero and is held at 1.
  for (const auto& [loss, left] : {std::pair{30, 70}, {500, 1}}) {
    param.InitHPLose = loss;
    const BattleGroup& group = field.Add(Side::Ai, BattleTroopParam(param), {50, 48});
    EXPECT_EQ(group.MemberList().at(0)->CurHitPoint, left);
    EXPECT_EQ(group.MaxHitPoint, 100);
    EXPECT_EQ(group.BoxColliderRange.Width, param.ColliderRadius * 2);
    EXPECT_EQ(group.ColliderRange.Radius, param.ColliderRadius);
  }
}

TEST_F(TowerTest, AFortFightsOnceItHasClosed) {
  Tower& tower = Build(Tower::CannonRid);
  for (const std::string_view clip : {"Open", "Close"}) {
    auto* fort = Make<TowerFortBattleAction>(tower);
    tower.ChangeAction(fort);
    fort->ChangeAction(Make<TowerPlayAnimationAction>(tower, clip, 0.3_fi, fort));
    // The clip lasts 7.5 steps. After closing, the fort searches and lands its blow by step 14;
    // after opening, nothing happens in 20 steps although the victim is in range.
    EXPECT_EQ(HitsIn(20), clip == "Close" ? std::vector{14} : std::vector<int>());
  }
}

TEST_F(TowerTest, AnArrowAlwaysHitsWhateverItsTimeOfFlight) {
  Tower& tower = Build(Tower::ArrowRid);
  for (const FInt flight : {0_fi, 2 * core::TimeClock::DeltaTime, 0.2_fi}) {
    BaseProjectile& arrow =
        ProjectileEmitter::Emit(data::ERId::PROJ_TOWER_ARROW, tower, &victim, victim.MapPos(), nullptr);
    arrow.As<TimeProjectile>().Duration = flight;
    // The hit comes one step after the flight: 0, 2 and 0.2 / 0.04 = 5 steps of flight give 1, 3
    // and 6.
    EXPECT_THAT(HitsIn(10), ElementsAre((flight / core::TimeClock::DeltaTime).ToInt() + 1));
  }
  ProjectileEmitter::Emit(data::ERId::PROJ_TOWER_ARROW, tower, &victim, tower.MapPos(), nullptr);
  EXPECT_THAT(HitsIn(10), ElementsAre(1)) << "a shot at the tower's own feet";

  const BaseProjectile& arrow =
      ProjectileEmitter::Emit(data::ERId::PROJ_TOWER_ARROW, tower, &victim, victim.MapPos(), nullptr);
  EXPECT_GT(arrow.Height, 5);
  field.Step(30);
  EXPECT_NEAR(arrow.Height.ToDouble(), 0, 2);
}

TEST(Towers, EachKindKillsWithItsOwnWeapon) {
  for (const int rid : {Tower::ArrowRid, Tower::CannonRid, data::ERId::TOWER_BUNKER}) {
    // Built without the fixture, so the towers keep the values of their tables. A new field for
    // each tower keeps an earlier one from doing the killing.
    Field field;
    Tower& tower = field.AddTower(Side::Ai, rid, {50, 48});
    field.Fight();
    const UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 1, {63, 48});
    EXPECT_TRUE(field.StepUntil([&] { return troop.IsDead(); })) << tower.Name;
  }
}

}  // namespace
}  // namespace battle
