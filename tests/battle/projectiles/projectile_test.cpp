/*
 * Fires projectiles into a fixed scene of dummies and checks when they blast, whom they hit, for
 * how many points and with how many random draws. Range builds the scene and notes each hit by a
 * letter and its points, and the table of shots holds what to expect of each record. Steps are
 * counted from the start of the scene and not from a call, so a test must ask for the blast before
 * it asks for the end. A shot can still be read after it has ended.
 */
#include <gmock/gmock.h>

#include <set>

#include "battle/projectiles/arrows.h"
#include "battle/projectiles/balls.h"
#include "battle/projectiles/bombs.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/projectiles/projectile_manager.h"
#include "battle/projectiles/skill_bombs.h"
#include "battle/states/abnormal_state.h"
#include "core/time_clock.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Projectiles.h"
#include "tests/battle/hit_points.h"
#include "tests/battle/skills/probe_skill.h"

namespace battle {
namespace {

using namespace data::ERId;
using testing::HasSubstr;
using testing::ThrowsMessage;

// A shooter, and 30 units before him his target with others around it.
struct Range {
  // The handlers keep a pointer to this Range, so it must stay where it was made and not be
  // copied.
  explicit Range(int seed = 1) : field(seed) {
    shooter.Height = 4;
    shooter.DamageRadius = 5;
    const std::pair<char, BattleObject*> named[] = {{'T', &target}, {'N', &neighbour}, {'C', &close},
                                                    {'F', &far},    {'W', &tower},     {'A', &ally}};
    for (const auto& [letter, object] : named) {
      object->OnHitEvent.Add(this, [this, letter](IDamageSource&, int hitPoints) {
        // Inserts the letter in its sorted place, so the order of the hits does not matter. An
        // object that is hit twice shows its letter twice.
        victims.insert(std::ranges::upper_bound(victims, letter), letter);
        points.insert(hitPoints);
      });
    }
    core::SyncRandom::Sync.Reset(seed);  // undoes the draws of the set-up
  }
  // Without a source the shot is the shooter's own and deals his damage. With one it speaks for
  // the skill.
  BaseProjectile& Shoot(int rid, BaseSkill* source = nullptr) {
    return ProjectileEmitter::Emit(rid, shooter, target, source);
  }
  // Gives the steps since the scene was made, including those before this call.
  int StepsToBlast(const BaseProjectile& shot) {
    EXPECT_TRUE(field.StepUntil([&] { return shot.IsBlast; }));
    return field.Steps();
  }
  int StepsToEnd() {
    EXPECT_TRUE(field.StepUntil([] { return ProjectileManager::FindAll().empty(); }));
    return field.Steps();
  }

  // The field must be declared first: the objects below are made in it, in the order of these
  // lines.
  Field field;
  Unit& shooter = AddDummy(field, Side::Player, {100, 48});
  Unit& target = AddDummy(field, Side::Ai, {70, 48});
  // Stands 3.5 units from the target, within the shooter's damage radius of 5. As an archer it
  // also shows a factor for ranged troops.
  Unit& neighbour = AddDummy(field, Side::Ai, {70, 51.5_fi}, chara::Archer);
  Unit& close = AddDummy(field, Side::Ai, {97, 46});
  // Stands 32 units from the target, so a blast there does not reach it.
  Unit& far = AddDummy(field, Side::Ai, {70, 80});
  // Stands right beside the target, so a blast that hurt its own side would add an A to the
  // victims.
  Unit& ally = AddDummy(field, Side::Player, {70, 47});
  Tower& tower = MakeDummy(field.AddTower(Side::Ai, AnyTower, {69, 47}));
  ProbeSkill skill{shooter};
  std::string victims;  // a letter for each object that was hit, sorted
  std::set<int> points;
};

struct Shot {
  int rid;
  bool bySkill;  // true: a skill's shot, which deals 100 points; else the shooter's own, with 50
  // The step in which the blast is first seen. There are 25 steps in a second, so the 1.05 seconds
  // of a thrown shot are 26.25 steps, and it blasts in step 27.
  int blastStep;
  std::string victims;
  int points;
  // Counts from the launch to the end of the shot, because Range resets the generator as the last
  // act of its set-up.
  int draws;
  bool endsOnTheGround = false;
  // Steps from the blast to the end. With 0 the shot is gone in the step of its blast.
  int lingerSteps = 0;
};

// The target is 30 units away. A straight shot blasts after 29.8 units at the record's speed, a homing one a step
// sooner, and a thrown one after 1.05 seconds.
const Shot Shots[] = {
    {PROJ_FIRE_BALL, false, 16, "T", 50, 0},           {PROJ_ANGELA_BALL, false, 16, "T", 50, 0},
    {PROJ_NECROMANCE_BALL, false, 18, "T", 50, 0},     {PROJ_CROSSBOW_ARROW, false, 13, "T", 50, 0},
    {PROJ_HERO_ARROW, false, 15, "T", 50, 0},          {PROJ_BLADE_ARROW, false, 15, "T", 50, 0},
    {PROJ_TOWER_ARROW, false, 14, "T", 50, 0, true},   {PROJ_BALISTA_ARROW, false, 63, "CTW", 50, 0},
    {PROJ_BOW_ARROW, false, 27, "T", 50, 1, true},     {PROJ_POISON_BALL, false, 27, "T", 50, 0, true},
    {PROJ_SNOW_BALL, false, 27, "T", 1000, 0, true},   {PROJ_CANNON_BALL, false, 27, "NT", 50, 0, true},
    {PROJ_SUICIDE_BOMB, false, 27, "NT", 50, 0, true}, {PROJ_BIG_SUICIDE_BOMB, false, 27, "NT", 50, 0, true},
    {PROJ_BUNKER_BOMBER, false, 1, "C", 50, 0},        {PROJ_STEAM_TANK_BOMBER, false, 8, "C", 50, 0},
    {PROJ_SUPER_BOMB, true, 27, "NTW", 100, 0, true},  {PROJ_BULLET_BALL, true, 26, "TW", 100, 0, true},
    {PROJ_METEORITE, true, 5, "F", 100, 0, true},      {PROJ_PHONIX, true, 17, "CFNT", 100, 0},
    {PROJ_SKY_ARROW, true, 51, "T", 100, 3, true},     {PROJ_ULTRA_SKY_ARROW, true, 20, "T", 100, 1, true, 25},
};

// With this seed the first draw is 0.616: a bow arrow does not stick, and an ultra arrow takes 20 steps.
constexpr int ShotSeed = 15;

TEST(Projectiles, EachRecordFliesAndHitsInItsOwnWay) {
  LoadTables();
  // A new record without a line in the table fails here.
  EXPECT_EQ(std::size(Shots), data::ProjectilesCsvData::Data.size());
  for (const Shot& expected : Shots) {
    SCOPED_TRACE(data::ProjectilesCsvData::Name(expected.rid));
    Range range(ShotSeed);
    BaseProjectile& shot = range.Shoot(expected.rid, expected.bySkill ? &range.skill : nullptr);
    // A meteorite hits the members of its group and nobody else, so the far unit becomes the
    // victim though the shot is aimed at the target.
    if (expected.rid == PROJ_METEORITE) shot.As<Meteorite>().targetGroup = range.far.Group;
    // With both factors at 1 every victim takes the same 100 points, as the table expects.
    if (expected.rid == PROJ_SUPER_BOMB) {
      auto& bomb = shot.As<SuperBombProjectile>();
      bomb.DamageRadius = 5;
      bomb.damageFactorForRanged = 1;
      bomb.damageFactorForTower = 1;
    }
    range.shooter.BaseDamage = 7;  // the shot keeps the damage that it was fired with

    EXPECT_EQ(range.StepsToBlast(shot), expected.blastStep);
    EXPECT_EQ(range.StepsToEnd(), expected.blastStep + expected.lingerSteps);
    EXPECT_EQ(range.victims, expected.victims);
    // A set with one number: each victim took the same points.
    EXPECT_EQ(range.points, std::set{expected.points});
    EXPECT_EQ(range.field.TakeDraws(), expected.draws);
    EXPECT_EQ(shot.Height < 1.5_fi, expected.endsOnTheGround) << shot.Height.ToString();
    // Most shots end at their target. The ballista arrow goes on to the border at x = 0, and the
    // bunker's bomb goes off where the shooter stands.
    const FVector2 end = expected.rid == PROJ_BALISTA_ARROW   ? FVector2(0, 48)
                         : expected.rid == PROJ_BUNKER_BOMBER ? range.shooter.MapPos()
                                                              : range.target.MapPos();
    // The ultra arrow dives for six steps at a speed that is meant for five, so it ends farther from its target.
    EXPECT_LT((shot.MapPos - end).Magnitude(), expected.rid == PROJ_ULTRA_SKY_ARROW ? 7 : 2) << shot.MapPos.ToString();

    std::vector<cue::Flight> moments;
    for (const cue::Projectile& cue : range.field.Cues<cue::Projectile>()) moments.push_back(cue.moment);
    EXPECT_EQ(moments, (std::vector{cue::Flight::Launch, cue::Flight::Blast, cue::Flight::End}));
  }
}

TEST(Projectiles, AShotAtTheShootersOwnFeetEnds) {
  for (const Shot& kind : Shots) {
    SCOPED_TRACE(kind.rid);
    Range range;
    range.shooter.Height = 0;
    // Shooter and target share one spot on the ground, so the shot has neither a distance nor a
    // direction.
    range.target.SetMapPos(range.shooter.MapPos());
    range.StepsToBlast(range.Shoot(kind.rid, &range.skill));
    // The limit leaves room for a bow arrow that sticks, as it may lie for up to 101 steps after
    // its blast.
    EXPECT_LT(range.StepsToEnd(), 110);
  }
}

TEST(Projectiles, ABadLaunchLeavesTheBattleAsItWas) {
  Range range;
  for (const int rid : {0, 6, 14, 28, 103}) {
    EXPECT_THAT([&] { ProjectileManager::CreateProjectile(rid, {}); },
                ThrowsMessage<std::runtime_error>("Can not find projectile with type id " + std::to_string(rid)));
  }
  // These shots cannot be fired at a mere position.
  for (const int rid : {PROJ_FIRE_BALL, PROJ_SNOW_BALL, PROJ_POISON_BALL, PROJ_BUNKER_BOMBER, PROJ_STEAM_TANK_BOMBER}) {
    EXPECT_THAT([&] { ProjectileEmitter::Emit(rid, range.shooter, nullptr, {70, 48}, nullptr); },
                ThrowsMessage<std::runtime_error>(HasSubstr("needs a target")));
  }
  // The failed launches have used up no number, so the first good shot still gets 1.
  EXPECT_EQ(range.Shoot(PROJ_HERO_ARROW).Id, 1);
}

TEST(Projectiles, WithoutATargetOnlyThoseThatSeekTheEnemyHit) {
  // All are fired at the place where the target stands, but with no target named. The cannon ball,
  // which hits N and T in the table above, then hits nobody, while the last two look for victims
  // themselves.
  const std::pair<int, std::string> cases[] = {{PROJ_CANNON_BALL, ""},     {PROJ_BOW_ARROW, ""},
                                               {PROJ_ULTRA_SKY_ARROW, ""}, {PROJ_METEORITE, ""},
                                               {PROJ_SKY_ARROW, "TW"},     {PROJ_PHONIX, "CFNT"}};
  for (const auto& [rid, victims] : cases) {
    Range range;
    range.StepsToBlast(ProjectileEmitter::Emit(rid, range.shooter, nullptr, {70, 48}, &range.skill));
    EXPECT_EQ(range.victims, victims) << rid;
  }
}

TEST(ProjectileManager, AShotFromABlastWaitsAndAResetBlastsNothing) {
  Range range;
  BaseProjectile* second = nullptr;
  // Fires from inside the blast of another shot, while the manager is still at work on its step.
  range.close.OnHitEvent.Add(this, [&](IDamageSource&, int) { second = &range.Shoot(PROJ_HERO_ARROW); });
  range.Shoot(PROJ_BUNKER_BOMBER);
  // A new shot waits outside the list until the next step begins.
  EXPECT_TRUE(ProjectileManager::FindAll().empty());
  range.field.Step();
  ASSERT_TRUE(second);
  EXPECT_EQ(second->Id, 2);
  EXPECT_EQ(second->MapPos, second->StartPosition);
  // The bomb has ended in the step of its blast, and the arrow that it set off has not joined yet,
  // so the list is empty and the arrow has not moved.
  EXPECT_TRUE(ProjectileManager::FindAll().empty());
  range.field.Step();
  EXPECT_THAT(ProjectileManager::FindAll(), testing::ElementsAre(second));

  ProjectileManager::Reset();
  // A reset tells of the end without a blast. The 30 steps that follow would be enough for the
  // arrow to arrive, since it needs 15 from the shooter to the target.
  EXPECT_EQ(range.field.Cues<cue::Projectile>().back().moment, cue::Flight::End);
  range.field.Step(30);
  EXPECT_EQ(range.victims, "C");
  // The reset also starts the numbers again at 1.
  EXPECT_EQ(range.Shoot(PROJ_HERO_ARROW).Id, 1);
}

TEST(ProjectileManager, AnErrorEndsItsProjectileAlone) {
  struct Dud final : TimeProjectile {
    using TimeProjectile::TimeProjectile;
    void OnBlast() override { throw std::runtime_error("it does not go off"); }
    // It never finishes by itself, so only the error can have removed it from the list.
    bool IsFinished() const override { return false; }
  };
  Range range;
  // Launched before the bomb, so the error comes while the bomb still waits for its turn in the
  // same step.
  ProjectileManager::Launch(*Make<Dud>(PROJ_HERO_ARROW), {});
  range.Shoot(PROJ_BUNKER_BOMBER);
  range.field.Step();
  EXPECT_EQ(range.victims, "C");
  EXPECT_TRUE(ProjectileManager::FindAll().empty());
  EXPECT_THAT(range.field.TakeErrors(),
              testing::ElementsAre(fmt::format("it does not go off | projectile {}", PROJ_HERO_ARROW)));
}

TEST(ProjectileEmitter, PlacesAndAimsTheShot) {
  Range range;
  range.shooter.AirHeight = 3;
  const BaseProjectile& straight = range.Shoot(PROJ_CROSSBOW_ARROW);
  // The shot starts 0.2 units from the shooter's middle, on the side of the target.
  EXPECT_NEAR(straight.MapPos.X.ToDouble(), 99.8, 0.001);
  EXPECT_EQ(straight.Height, 5);
  EXPECT_EQ(ProjectileEmitter::Emit(PROJ_CROSSBOW_ARROW, range.tower, range.ally, nullptr).Height, range.tower.Height);

  const BaseProjectile& dropped =
      ProjectileEmitter::AirDropEmit(PROJ_CROSSBOW_ARROW, range.shooter, &range.far, nullptr);
  // Starts 0.2 units on the other side of the shooter and right at his air height. It flies
  // straight along -X, though its target stands at y = 80.
  EXPECT_NEAR(dropped.MapPos.X.ToDouble(), 100.2, 0.001);
  EXPECT_EQ(dropped.Height, 3);
  EXPECT_EQ(dropped.Velocity, FVector2(-60, 0));

  // The throw takes 1.4 seconds over any of these distances. So the climb is the same 33.6, and
  // only the speed over the ground differs: 7 / 1.4 = 5 and 70 / 1.4 = 50.
  for (const int distance : {7, 70}) {
    const core::FVector3 trace = ProjectileEmitter::CalcuateThrowTrace({}, {0, distance}, 0);
    EXPECT_NEAR(trace.Y.ToDouble(), 33.6, 0.01);
    EXPECT_NEAR(trace.Z.ToDouble(), distance / 1.4, 0.01);
  }
}

TEST(Projectiles, SpeakForTheirSkillOrElseTheirShooter) {
  Range range;
  range.target.BaseArmor = 1600;  // halves a physical hit, and leaves a magical one
  bool critical = true;
  BaseProjectile& own = range.Shoot(PROJ_CANNON_BALL);
  EXPECT_EQ(own.CalculateDamagePoint(range.target, 100, critical), 50);
  EXPECT_EQ(own.GetArmyType(), EArmyType::Ranged);
  EXPECT_EQ(own.GetDamageType(), EDamageType::Physical);
  EXPECT_EQ(own.Spec(), EDamageSourceSpecialization::Blast);
  EXPECT_EQ(own.GetGroup(), range.shooter.Group);
  EXPECT_FALSE(own.IsFromSkillSource() || own.IsTargetShowHP());

  // The same record as above, but now the skill answers: the hit is magical, so the armour leaves
  // all 100 points, and no army type counts.
  BaseProjectile& skills = range.Shoot(PROJ_CANNON_BALL, &range.skill);
  EXPECT_EQ(skills.CalculateDamagePoint(range.target, 100, critical), 100);
  EXPECT_EQ(skills.GetArmyType(), EArmyType::None);
  EXPECT_EQ(skills.GetDamageType(), EDamageType::Magical);
  EXPECT_TRUE(skills.IsFromSkillSource() && skills.IsTargetShowHP());

  // With neither a skill nor a shooter there is nobody to ask, so the damage is 0 and not
  // critical.
  BaseProjectile& nobodys = ProjectileManager::CreateProjectile(PROJ_HERO_ARROW, {});
  EXPECT_EQ(nobodys.CalculateDamagePoint(range.target, 100, critical), 0);
  EXPECT_FALSE(critical);

  Hero& hero = range.field.AddHero(Side::Player, Field::AnyHero, {100, 60});
  EXPECT_EQ(own.DamageTextRid(), 0);
  // Only a hero's own shot has a damage text. The same shot for a skill has none, and neither has
  // that of a common unit.
  EXPECT_EQ(ProjectileEmitter::Emit(PROJ_HERO_ARROW, hero, range.target, nullptr).DamageTextRid(), 1);
  EXPECT_EQ(ProjectileEmitter::Emit(PROJ_HERO_ARROW, hero, range.target, &range.skill).DamageTextRid(), 0);
}

TEST(BowArrow, SticksWhereItHitWhenItsFirstDrawIsZero) {
  std::set<int> drawCounts;
  for (int seed = 1; seed <= 8; ++seed) {
    Range range(seed);
    // A copy of the generator, taken before the shot, foretells the arrow's first draw without
    // using up one of the shared draws.
    core::LCG dice = core::SyncRandom::Sync;
    const BaseProjectile& arrow = range.Shoot(PROJ_BOW_ARROW);
    // Must be read right after the launch, so that it counts only the draws made there.
    const int draws = range.field.TakeDraws();
    const int blast = range.StepsToBlast(arrow);
    const FVector2 place = arrow.MapPos;
    const int lying = range.StepsToEnd() - blast;
    EXPECT_EQ(draws, dice.Range(0, 2) == 0 ? 2 : 1);
    // A second draw is made only for an arrow that sticks. It lies for 2 to 4 seconds, which are
    // 50 to 100 steps, with one step to spare on each side.
    EXPECT_TRUE(draws == 2 ? lying >= 49 && lying <= 101 : lying == 0) << lying;
    EXPECT_EQ(arrow.MapPos, place);
    EXPECT_EQ(range.victims, "T");
    drawCounts.insert(draws);
  }
  // Shows that the eight seeds have covered both cases, the arrow that sticks and the one that
  // does not.
  EXPECT_EQ(drawCounts.size(), 2u);
}

TEST(BowArrow, HitsThoughItsFlightIsAWholeNumberOfSteps) {
  Range range(ShotSeed);
  auto& arrow = range.Shoot(PROJ_BOW_ARROW).As<BowArrow>();
  // Shortened after the launch, so the arrow has covered only a part of its way when its time is
  // up. After exactly three steps the time is reached but not passed, so the blast comes in the
  // fourth, and it still hits the target.
  arrow.Duration = core::TimeClock::DeltaTime * 3;
  EXPECT_EQ(range.StepsToBlast(arrow), 4);
  EXPECT_EQ(range.victims, "T");
}

TEST(Projectiles, BallsFollowATargetThatMoves) {
  for (const int rid : {PROJ_FIRE_BALL, PROJ_POISON_BALL}) {
    Range range;
    const BaseProjectile& ball = range.Shoot(rid);
    range.field.Step(5);
    // Moves the target while the ball is on its way, which must then end near (80, 20) and not at
    // (70, 48).
    range.target.SetMapPos({80, 20});
    range.StepsToBlast(ball);
    EXPECT_LT((ball.MapPos - range.target.MapPos()).Magnitude(), 2);
  }
}

TEST(FireBall, HitsAfterTwentySecondsWhereverItIs) {
  Range range;
  // At one unit a second the ball has covered 20 of its 30 units when the 20 seconds, or 500
  // steps, are over. It blasts in the next step and hits the target from afar.
  const auto& slow = ProjectileManager::CreateProjectile(
      PROJ_FIRE_BALL,
      {.startPos = {100, 48}, .startVelocity = {1, 0}, .caller = &range.shooter, .target = &range.target});
  EXPECT_EQ(range.StepsToBlast(slow), 501);
  EXPECT_EQ(range.victims, "T");
}

TEST(BallistaArrow, HitsNobodyTwice) {
  Range range;
  // At 4 units a second it moves 0.16 in a step, so it stays close to each victim for many steps.
  // A second hit would double a letter.
  range.StepsToBlast(ProjectileManager::CreateProjectile(
      PROJ_BALISTA_ARROW, {.startPos = {80, 48}, .startVelocity = {-4, 0}, .caller = &range.shooter}));
  EXPECT_EQ(range.victims, "NTW");
}

TEST(SkyArrow, ClimbsThenFallsOnItsPointAndReportsTheSum) {
  Range range;
  auto& arrow = ProjectileEmitter::Emit(PROJ_SKY_ARROW, range.shooter, nullptr, {70, 48}, &range.skill).As<SkyArrow>();
  // The neighbour's middle is 3.5 units from the point, and a radius of 3 still hits it.
  arrow.damageRadius = 3;
  // Collects every report, so the check at the end also shows that there is a single one with the
  // whole sum.
  std::vector<int> reports;
  arrow.OnMadeDamageEvent.Add(this, [&](int damage) { reports.push_back(damage); });
  // The arrow climbs for one second. In the step after that it stands above its point at a height
  // of 96, from where it falls.
  range.field.Step(25);
  EXPECT_GT(arrow.Height, 189);
  range.field.Step();
  EXPECT_EQ(arrow.MapPos, FVector2(70, 48));
  EXPECT_NEAR(arrow.Height.ToDouble(), 96, 0.01);
  range.StepsToEnd();
  EXPECT_EQ(range.victims, "NTW");
  EXPECT_EQ(reports, std::vector{LossOf(range.target) + LossOf(range.neighbour) + LossOf(range.tower)});
}

TEST(BulletBall, ScalesItsPointsForTowers) {
  Range range;
  auto& ball = range.Shoot(PROJ_BULLET_BALL, &range.skill).As<BulletBall>();
  // 100 * 0.255 gives 25.5 points, of which the tower takes 25: the fraction is cut off.
  ball.DamageFactorForTower = 0.255_fi;
  int reported = 0;
  ball.OnMadeDamageEvent.Add(this, [&](int damage) { reported += damage; });
  range.StepsToBlast(ball);
  EXPECT_EQ(range.points, (std::set{25, 100}));
  EXPECT_EQ(reported, LossOf(range.target) + LossOf(range.tower));
}

TEST(SuperBomb, WeighsItsVictimsAndKnocksBackThoseThatLive) {
  Range range;
  // With one hit point the target dies in the blast, so it must get no knockback.
  SetHitPoints(range.target, 1);
  auto& bomb = range.Shoot(PROJ_SUPER_BOMB, &range.skill).As<SuperBombProjectile>();
  bomb.DamageRadius = 5;
  bomb.damageFactorForRanged = 2;
  bomb.damageFactorForTower = 3;
  // The sound comes in step 7, well before the blast.
  range.field.Step(6);
  EXPECT_TRUE(range.field.Cues<cue::Sound>().empty());
  range.field.Step();
  EXPECT_EQ(range.field.Cues<cue::Sound>().size(), 1u);
  range.StepsToBlast(bomb);

  // The target takes the plain 100 points, the archer beside it 200 and the tower 300.
  EXPECT_EQ(range.points, (std::set{100, 200, 300}));
  EXPECT_EQ(LossOf(range.neighbour), 200);
  EXPECT_TRUE(range.target.AbnormalUnitStateList().empty());
  EXPECT_EQ(range.field.Cues<cue::Camera>().size(), 1u);
  // The 300 are 100 for the target and 200 for the neighbour. So a victim that dies counts with
  // the full hit and not with the single point that it had left.
  EXPECT_EQ(range.field.Cues<cue::Text>().at(0).first.number, 300 + LossOf(range.tower));
  range.field.Step(20);
  // The push is 4 units long and leads away from the bomb, so y goes from 51.5 to about 55.5.
  EXPECT_NEAR((range.neighbour.MapPos() - FVector2(70, 51.5_fi)).Magnitude().ToDouble(), 4, 0.01);
  EXPECT_GT(range.neighbour.MapPos().Y, 55);
}

TEST(Meteorite, StunsThoseOfItsGroupThatLiveAndShowsOnlyThePlayersTotal) {
  for (const ETeamSide side : BothTeams) {
    Field field;
    Unit& caster = AddDummy(field, side, {100, 48});
    UnitGroup& group = field.AddTroop(EnemyOf(side), chara::Swordman, 4, {30, 20});
    const std::vector<Unit*> members = group.UnitList();
    for (Unit* const member : members) MakeDummy(*member);
    SetHitPoints(*members[1], 1);
    ProbeSkill skill(caster);
    // The meteor comes down at (70, 80), far from the group at (30, 20), as its victims are chosen
    // by group and not by distance.
    auto& meteor = ProjectileEmitter::LinearEmit(PROJ_METEORITE, caster, nullptr, {100, 80}, {70, 80}, &skill);
    meteor.As<Meteorite>().targetGroup = &group;
    meteor.As<Meteorite>().stunDuration = 3;
    field.StepUntil([&] { return meteor.IsBlast; });

    // One of the four had a single hit point and is dead. The three others are stunned.
    EXPECT_EQ(group.MemberNum(), 3);
    for (const Unit* const member : group.UnitList()) EXPECT_EQ(member->AbnormalUnitStateList().at(0)->Duration, 3);
    const auto texts = field.Cues<cue::Text>();
    ASSERT_EQ(texts.size(), side == Side::Player ? 1u : 0u);
    // Four hits of 100 points, with that of the dead member counted in full.
    if (!texts.empty()) EXPECT_EQ(texts[0].first.number, 400);
  }
}

TEST(SnowBall, StunsALivingUnitForSixSeconds) {
  Range range;
  SetHitPoints(range.far, 1);
  // One ball each goes to a building, to a unit that dies of the hit and to one that survives it.
  // Of the two units only the survivor is stunned.
  ProjectileEmitter::Emit(PROJ_SNOW_BALL, range.shooter, range.tower, nullptr);
  ProjectileEmitter::Emit(PROJ_SNOW_BALL, range.shooter, range.far, nullptr);
  range.StepsToBlast(range.Shoot(PROJ_SNOW_BALL));
  EXPECT_EQ(range.target.AbnormalUnitStateList().at(0)->Duration, 6);
  range.StepsToEnd();
  EXPECT_EQ(range.victims, "FTW");
  EXPECT_TRUE(range.far.AbnormalUnitStateList().empty());
}

TEST(Phonix, SweepsAFifthOfASecondBeforeItsEndAndLevelsOut) {
  Range range;
  auto& phoenix =
      ProjectileEmitter::LinearEmit(PROJ_PHONIX, range.shooter, &range.target, {150, 48}, {60, 48}, &range.skill);
  range.field.StepUntil([&] { return !range.victims.empty(); });
  EXPECT_EQ(range.field.Steps(), 46);
  // The first hit comes in step 46 and the blast in step 51. The 5 steps between them are the
  // fifth of a second.
  EXPECT_EQ(range.StepsToBlast(phoenix), 51);
  EXPECT_EQ(phoenix.ZSpeed, 0);
  EXPECT_NEAR(phoenix.Height.ToDouble(), 15.3, 0.1);
  EXPECT_GE(range.field.Cues<cue::Text>().at(0).first.number, 100'000);
}

TEST(ProjectilesWithoutARecord, BurnHealAndBomb) {
  Range range;
  // All three shots start one unit beside the target and 10 above the ground, so what they do adds
  // up on the same victims.
  const ProjectileLaunch launch = {.startPos = {71, 48},
                                   .startHeight = 10,
                                   .startVelocity = {-1, 0},
                                   .caller = &range.shooter,
                                   .target = &range.target,
                                   .endPosition = {70, 48}};
  // These classes have no record of their own, so each is made with the record of another shot.
  auto& bomb = *Make<GyrocopterBomber>(PROJ_CANNON_BALL);
  ProjectileManager::Launch(bomb, launch);
  EXPECT_EQ(range.StepsToBlast(bomb), 26);
  EXPECT_EQ(range.victims, "NT");

  auto& arrow = *Make<FireBowArrow>(PROJ_BOW_ARROW);
  ProjectileManager::Launch(arrow, launch);
  range.StepsToBlast(arrow);
  // The set holds the points of both shots so far: 100 from the bomb and 400 from the arrow.
  EXPECT_EQ(range.points, (std::set{100, 400}));

  const int neighbourLoss = LossOf(range.neighbour);
  auto& therapy = *Make<TherapyBall>(PROJ_FIRE_BALL);
  therapy.HealPoint = 30;
  ProjectileManager::Launch(therapy, launch);
  range.StepsToBlast(therapy);
  // 100 from the bomb and 400 from the arrow, less the 30 that were healed. The neighbour's loss
  // stays as it was, so the healing reaches the target alone.
  EXPECT_EQ(LossOf(range.target), 470);
  EXPECT_EQ(LossOf(range.neighbour), neighbourLoss);

  // Starts at x = -5, outside the map, and the error is reported in its first step.
  ProjectileManager::Launch(*Make<GyrocopterBomber>(PROJ_CANNON_BALL),
                            {.startPos = {-5, 48}, .caller = &range.shooter});
  range.field.Step();
  EXPECT_THAT(range.field.TakeErrors(), testing::ElementsAre("Bomber position is out of battle area"));
}

TEST(ProjectileData, EveryNormalAttackCanHurtWhatItIsFiredAt) {
  LoadTables();
  int areaShooters = 0;
  const auto check = [&](int rid) {
    SCOPED_TRACE(rid);
    const int projectile = UnitHelper::GetProjectile(rid);
    if (projectile == 0) return;
    // Relies on a line in the table for each projectile, since the result of the search is used
    // unchecked.
    const Shot& kind = *std::ranges::find(Shots, projectile, &Shot::rid);
    EXPECT_FALSE(kind.bySkill);  // without a skill it would have no damage
    // Such a shot takes its reach from the shooter, so with a radius of 0 its blast would cover no
    // area.
    if (kind.victims == "NT") EXPECT_GT(UnitHelper::GetDamageRadius(rid), 0);
    if (kind.victims != "C") return;
    // A shot with these victims hits around the shooter. His reach grows in a crowd, and the blast must cover it.
    ++areaShooters;
    // An attack radius of 2 counts as 3.6 for a melee shooter and stays 2 for a ranged one. The
    // body of the mace knight is added to that.
    const FInt reach = FInt(UnitHelper::GetAttackRadius(rid)) * (UnitHelper::IsRangedAttack(rid) ? 1 : 1.8_fi);
    EXPECT_GE(UnitHelper::GetDamageRadius(rid), reach + UnitHelper::GetColliderRadius(chara::MaceKnight));
  };
  for (const auto& [rid, record] : data::CharactersCsvData::Data) check(rid);
  for (const auto& [rid, record] : data::HeroesCsvData::Data) check(rid);
  // Without any such shooter in the tables the check of the reach would pass without having tested
  // anything.
  EXPECT_GT(areaShooters, 0);
}

}  // namespace
}  // namespace battle
