// Single skills when targets die, move or are missing, and the steps at which they act.
#include <gmock/gmock.h>

#include "battle/groups/battle_group_manager.h"
#include "battle/projectiles/projectile_manager.h"
#include "tests/battle/hero_skills/skirmish.h"
#include "tests/battle/hit_points.h"

namespace battle {
namespace {

using namespace data::ERId;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

constexpr const char* FishSettings = "HeroDamageFactor:150, DamageRadius:1, SecondTargetMaxFindDistance:60";
// The two factors are percentages of the plain strike of 600 points: a hero who is the target
// loses 900, another hero in the beam 450.
constexpr const char* BeamSettings = "DamageRadius:4, TargetHeroDamageFactor:150, OtherHeroDamageFactor:75";
constexpr const char* BombSettings = "DamageRadius:2, RangedDamageFactor:150, TowerDamageFactor:200";
constexpr const char* ShieldSettings = "MaxDamageAbsorb:1000, MaxDurationSeconds:10";

// Inherits the scene as well as the fixture, so that each test starts from a fresh skirmish and
// can call Cast, Step or Outcome without naming it.
class HeroSkills : public testing::Test, public Skirmish {
 protected:
  // Runs until the skill ends. Returns the steps in which the victim was hit, counted from the skill's action.
  std::vector<int> HitSteps(BaseSkill& skill, BattleObject& victim) {
    // The listener is added once the action has fired, so hits that came before it are not in the
    // list.
    StepUntil([&] { return skill.IsActionFired; });
    std::vector<int> steps;
    // The start is taken once, when the lambda is made, while Steps() inside it is read anew at
    // each hit.
    victim.OnHitEvent.Add(this, [&, start = Steps()](IDamageSource&, int) { steps.push_back(Steps() - start); });
    FinishSkills();
    // The lambda holds a reference to the local list, so it must be gone from the victim's event
    // before this method returns.
    victim.OnHitEvent.Remove(this);
    return steps;
  }
  // The source is the caster even if the victim is on his own side, like the rider. The result is
  // what MadeDamage returns, which the shield tests compare with 0 for a strike that was absorbed.
  int Strike(std::string_view name, int points) { return UnitNamed(name).MadeDamage(*caster, points, true, true); }
  static UnitGroup& NewestTroop(ETeamSide side = Side::Player) {
    // Relies on new groups being put at the end of the list. The side must have at least one
    // group.
    return *BattleGroupManager::FindUnitGroup(side).back();
  }
};

TEST_F(HeroSkills, SnipePassesOverDeadHeroesAndEarnsPointsOnlyForAHero) {
  Kill({"lord"});
  SetHitPoints(UnitNamed("duke"), 600);
  int& points = BattleData::GetTeamData(Side::Player).SkillPoint;
  const auto pointsOfACast = [&] {
    BaseSkill& skill = *Cast(SKILL_SNIPE, "SkillPointBonus:3");
    // Without a delay the action falls into the single update below.
    skill.ActionDelayTime = 0;
    // Set to zero between the cast and the update, so that what is returned comes from the update
    // alone.
    points = 0;
    SkillManager::GameUpdate();
    return points;
  };
  EXPECT_EQ(pointsOfACast(), 3);
  // The 600 points of the strike are just what the duke had left, so the bonus is earned with a
  // kill.
  EXPECT_TRUE(UnitNamed("duke").IsDead());

  SetHitPoints(UnitNamed("bow"), 600);  // the last troop with soldiers
  EXPECT_EQ(pointsOfACast(), 0);
  EXPECT_TRUE(UnitNamed("bow").IsDead());
}

// With the attacked troop dead, the second cast strikes nobody, although the spear, the pike and
// others still stand.
TEST_F(HeroSkills, SnipeWithoutHeroesKeepsToTheAttackedTroopEvenWhenThatIsEmpty) {
  Kill({"lord", "duke"});
  caster->Group->AttackTarget = UnitNamed("knight").Group;
  Cast(SKILL_SNIPE, "SkillPointBonus:3");
  FinishSkills();
  EXPECT_EQ(Outcome(), "knight -600");

  Kill({"knight"});
  // A cast without settings goes on with those of the cast before.
  Cast(SKILL_SNIPE);
  FinishSkills();
  EXPECT_EQ(Outcome(), "");
}

TEST_F(HeroSkills, LightningWithoutHeroesStrikesAsManyUnitsAsItDraws) {
  Kill({"spear", "lord", "duke"});
  Cast(SKILL_LIGHTNING, "StunDuration:2");
  // Reset after the cast, so that the first number drawn from here on is the count of bolts. A
  // second generator with the same seed foretells it.
  core::SyncRandom::Sync.Reset(5);
  const int bolts = core::LCG(5).Range(1, 6);
  FinishSkills();
  const char* const names[] = {"knight", "pike", "rear", "bow"};
  // If all four were struck, the test could not tell a drawn count from a strike on everybody.
  ASSERT_LT(bolts, std::ssize(names)) << "the seed must spare somebody";
  // The names stand in the order in which the skill takes its targets, so the first ones are
  // struck and the rest must be unhurt.
  for (int i = 0; i < std::ssize(names); ++i) EXPECT_EQ(LossOf(UnitNamed(names[i])), i < bolts ? 600 : 0) << names[i];
  EXPECT_EQ(Cues<cue::DamageText>().back().rid, 5);
}

// Without heroes the fire falls on the spear, the nearest unit, and its radius of 1 spares the
// others. The axe then deals 600 x 1.06 = 636, which makes 1236 in all, or 1235 after rounding.
TEST_F(HeroSkills, SearchesFallBackFromHeroesToUnitsToTowers) {
  Kill({"lord", "duke"});
  Cast(SKILL_FIRESTORM, "DamageRadius:1, HeroDamageFactor:200");
  FinishSkills();
  Cast(SKILL_REFINED_AXE, "FindRadius:25, DamageFactor:10");  // 6 percent lost add 6 percent, less the rounding
  FinishSkills();
  EXPECT_THAT(Outcome(), testing::AnyOf("spear -1235", "spear -1236"));

  Kill({"spear", "knight", "pike", "rear", "bow"});
  Cast(SKILL_FIRESTORM, "DamageRadius:1, HeroDamageFactor:200");
  FinishSkills();
  EXPECT_EQ(Outcome(), "tower -600");
}

// The skill ends once its shells are fired, and FinishSkills also waits for their flight. The bow
// is chosen although other units are nearer, and it takes 3 x 600 without the factor for towers.
TEST_F(HeroSkills, ShellsPreferShootersWhenNoTowerStandsAndTheirTotalFadesWithTheLast) {
  Kill({"tower"});
  BaseSkill& skill = *Cast(SKILL_SUPER_POWER,
                           "RepeatCount:3, RepeatInterval:4, BombAreaRadius:1, DamageRadius:1, TowerDamageFactor:150");
  StepUntil([&] { return skill.IsFinished(); });
  EXPECT_EQ(Outcome(), "");  // all bombs are still in the air
  FinishSkills();
  EXPECT_EQ(Outcome(), "bow -1800");
  // Three hits make two additions, since the first one opens the text.
  EXPECT_THAT(Cues<cue::AddToText>(), SizeIs(2));
  EXPECT_THAT(Cues<cue::EndText>(), SizeIs(1));
}

TEST_F(HeroSkills, TheEarthReachesFartherWithEachRepeat) {
  // The four radii are 3, 4, 6 and 12, and the spear stands 12 away.
  BaseSkill& skill = *Cast(
      SKILL_RAGE_OF_EARTH,
      "RepeatCount:4, RepeatInterval:3, DamageRadius:12, BlowOffDuration:1, PushBackForce:8, RiderDamageFactor:150");
  // Puts the pike exactly on the lord, about whom the strikes are centred, so that there is no
  // direction from the centre to it.
  UnitNamed("pike").SetMapPos({80, 48});
  // Strikes come every 3 steps, in steps 1, 4, 7 and 10, and the last alone has the full radius.
  EXPECT_THAT(HitSteps(skill, UnitNamed("spear")), ElementsAre(10));
  EXPECT_EQ(skill.SpecPos(), FVector2(80, 48));
  // A unit on the very centre is thrown along X.
  EXPECT_GT(UnitNamed("pike").MapPos().X, 82);
  EXPECT_EQ(UnitNamed("pike").MapPos().Y, 48);
}

TEST_F(HeroSkills, ATornadoTravelsDuringItsDelay) {
  // After 0.6 seconds the tornado is 12 ahead, past the spear.
  MakeRound(SKILL_TORNADO,
            "RepeatInterval:2, DamageRadius:2, MoveSpeed:20, Distance:30, BlowOffDuration:1, StunDuration:2")
      .ActionDelay = core::Decimal::Parse("0.6");
  Cast(SKILL_TORNADO);
  FinishSkills();
  EXPECT_EQ(Outcome(), "pike -600 thrown, lord -600 thrown");
  // The way of 30 at 20 per second takes 1.5 seconds. At 25 steps per second that is 37.5, so 38
  // steps, and the delay is not added to them.
  EXPECT_EQ(Steps(), 38);
}

TEST_F(HeroSkills, TheTutorialsRainStrikesInItsStep68) {
  // A single entry also shows that the many arrows hurt the spear just once.
  EXPECT_THAT(HitSteps(*Cast(SKILL_RAIN_OF_ARROWS_TUTORIAL), UnitNamed("spear")), ElementsAre(68));
}

// The bow stands at (60, 70), so the middle of both troops is (50, 60). The flight starts 100 to
// one side of it and ends 10 beyond it, at the same Y.
TEST_F(HeroSkills, ThePhoenixAimsBetweenTwoTroopsOfShooters) {
  AddUnit(Side::Ai, chara::Archer, {40, 50});
  Cast(SKILL_FIRE_METEOR_TUTORIAL);
  Step();
  ASSERT_THAT(ProjectileManager::FindAll(), SizeIs(1));
  EXPECT_EQ(ProjectileManager::FindAll()[0]->StartPosition, FVector2(150, 60));
  EXPECT_EQ(ProjectileManager::FindAll()[0]->EndPosition, FVector2(40, 60));
}

// With other groups about, the two bombs fall on different ones. Here each deals the tower 600 x 2
// = 1200.
TEST_F(HeroSkills, BothBombsFallOnALoneGroupEightStepsApart) {
  Kill({"spear", "knight", "pike", "lord", "rear", "bow", "duke"});
  const std::vector<int> steps = HitSteps(*Cast(SKILL_SUPER_BOMB, BombSettings), (*this)["tower"]);
  ASSERT_THAT(steps, SizeIs(2));
  EXPECT_EQ(steps[1] - steps[0], 8);
  EXPECT_EQ(Outcome(), "tower -2400");
}

TEST_F(HeroSkills, TheBeamIsFixedInItsStep20) {
  Cast(SKILL_BURST_LIGHT, BeamSettings);
  Step(19);
  UnitNamed("lord").SetMapPos({80, 59});  // in line with the knight and the bow
  Step();
  // Back in his old place the lord is about 9.6 beside the line that was fixed one step before, so
  // the beam misses its own target.
  UnitNamed("lord").SetMapPos({80, 48});
  FinishSkills();
  EXPECT_EQ(Outcome(), "knight -600, bow -600");
}

// No direction leads from the caster to a target on the same spot. The outcome equals that of the
// plain cast, since he faces the lord's old place, and the lord still counts as the target.
TEST_F(HeroSkills, TheBeamTakesTheCastersFacingWhenItsTargetStandsOnHim) {
  Cast(SKILL_BURST_LIGHT, BeamSettings);
  UnitNamed("lord").SetMapPos(caster->MapPos());
  FinishSkills();
  EXPECT_EQ(Outcome(), "spear -600, pike -600, lord -900, duke -450");
}

// The direction is fixed in step 20, so an action without delay comes before there is any beam.
TEST_F(HeroSkills, ABeamThatActsBeforeItIsLitStrikesNothing) {
  Cast(SKILL_BURST_LIGHT, BeamSettings)->ActionDelayTime = 0;
  FinishSkills();
  EXPECT_EQ(Outcome(), "");
}

TEST_F(HeroSkills, TheSwordFollowsItsTargetButItsTextStays) {
  Cast(SKILL_POWER_OF_SOLEMN, "DamageAreaRadius:3, StunDuration:2, HeroDamageFactor:150");
  // Two away from the bow and far from the pike, so the second victim shows where the sword came
  // down.
  UnitNamed("lord").SetMapPos({60, 68});
  FinishSkills();
  EXPECT_EQ(Outcome(), "lord -900 stun, bow -600 stun");
  // This is where the lord stood when the skill was cast.
  EXPECT_EQ(Cues<cue::Text>().back().mapPos, FVector2(80, 48));
}

TEST_F(HeroSkills, AFishFollowsItsTargetAndStrikesInItsStep16) {
  BaseSkill& skill = *Cast(SKILL_OCEAN_RUSH, FishSettings);
  StepUntil([&] { return skill.IsActionFired; });
  // The fish appears 6 before the lord, on the caster's side.
  EXPECT_EQ(Cues<cue::Model>().at(0).mapPos, FVector2(86, 48));
  UnitNamed("lord").SetMapPos({70, 30});
  EXPECT_THAT(HitSteps(skill, UnitNamed("lord")), ElementsAre(16));
  EXPECT_EQ(Steps(), 8 + 26);
}

TEST_F(HeroSkills, WithoutASecondHeroTheSecondFishTakesTheFarthestAndAKillGivesASoul) {
  Kill({"duke"});
  SetHitPoints(UnitNamed("lord"), 900);
  // Out of reach of the strike on the lord, so that the second fish alone decides who else is
  // hurt.
  UnitNamed("pike").SetMapPos({70, 48});
  // Killing the duke has left cues of its own, which would spoil the count of souls.
  ClearCues();
  Cast(SKILL_OCEAN_RUSH, FishSettings);
  FinishSkills();
  // The fish deals 600 x 1.5 = 900, just what the lord had left. His loss reads higher because it
  // is not counted from the 900 that the test gave him.
  EXPECT_EQ(Outcome(), "lord -5000, bow -600");
  EXPECT_THAT(Cues<cue::HeroSoul>(), SizeIs(2));  // the battle's and the fish's
}

TEST_F(HeroSkills, AFishThatKillsAHeroOfThePlayerGivesNoSoul) {
  // Swaps the roles: the duke becomes the caster for Cast, and the old caster, 50 away and so
  // within the 60 of the search, becomes the victim.
  const Hero& victim = *std::exchange(caster, static_cast<Hero*>(&UnitNamed("duke")));
  SetHitPoints(UnitNamed("caster"), 900);
  Cast(SKILL_OCEAN_RUSH, FishSettings);
  FinishSkills();
  EXPECT_TRUE(victim.IsDead());
  EXPECT_THAT(Cues<cue::HeroSoul>(), IsEmpty());
}

TEST_F(HeroSkills, AnInterruptedOceanRushTakesItsFishAway) {
  data::SkillRecord& record = MakeRound(SKILL_OCEAN_RUSH, FishSettings);
  record.ChantTime = 1;
  record.CanBeInterrupt = true;
  BaseSkill& skill = *Cast(SKILL_OCEAN_RUSH);
  Step(10);
  skill.Interrupt();
  FinishSkills();
  ASSERT_THAT(Cues<cue::Model>(), SizeIs(1));
  ASSERT_THAT(Cues<cue::RemoveModel>(), SizeIs(1));
  // The ids must match, or the fish would stay in the scene while some other model was removed.
  EXPECT_EQ(Cues<cue::RemoveModel>()[0].id, Cues<cue::Model>()[0].id);
  EXPECT_EQ(Outcome(), "");
}

TEST_F(HeroSkills, TheHolyShieldEndsWithItsBudgetAndLeavesTheUnitOpenToBuffs) {
  Cast(SKILL_HOLY_SHIELD, ShieldSettings);
  // After two strikes 200 of the 1000 are left. The third, of 300, exceeds them but is still
  // absorbed whole, and the shield is gone one step later.
  for (const int points : {400, 400, 300}) {
    Step();
    EXPECT_EQ(Strike("rider", points), 0);
  }
  Step();
  EXPECT_THAT(SkillManager::FindAll(), IsEmpty());
  EXPECT_EQ(Strike("rider", 100), 100);
  EXPECT_TRUE(UnitNamed("rider").OnHitEvent.Empty());

  // The ward shows that no immunity is left on the rider to keep buffs away.
  Cast(SKILL_MANA_SHIELD, "DurationSecond:5");
  FinishSkills();
  EXPECT_THAT(Outcome(), HasSubstr("rider -100 ward+20"));
}

TEST_F(HeroSkills, AnInterruptedHolyShieldStopsListeningAndRunsOutAfter15Seconds) {
  BaseSkill& skill = *Cast(SKILL_HOLY_SHIELD, ShieldSettings);
  skill.CanBeInterrupt = true;
  skill.Interrupt();
  Step();
  EXPECT_TRUE(UnitNamed("rider").OnHitEvent.Empty());
  // Twice the budget is absorbed, since nothing counts the strikes any more.
  EXPECT_EQ(Strike("rider", 2000), 0);
  Settle();
  // 15 seconds at 25 steps each are 375, and the state ends in the next step. The 10 seconds of
  // the settings play no part.
  EXPECT_EQ(Steps(), 376);
}

// Each half makes two candidates equal in hit points, so that the second criterion must decide:
// the place in the list for the shield, the armour for the heal.
TEST_F(HeroSkills, TiesGoToTheLaterTroopForTheShieldAndToMoreArmourForAHeal) {
  SetHitPoints(UnitNamed("scout"), 5000);
  Cast(SKILL_HOLY_SHIELD, ShieldSettings);
  EXPECT_TRUE(UnitNamed("scout").IsAttackImmune());
  EXPECT_FALSE(UnitNamed("rider").IsAttackImmune());

  SetHitPoints(*caster, 3000);
  UnitNamed("captain").BaseArmor = 1;
  // A radius of 1 keeps the heal from reaching the one who was not chosen.
  Cast(SKILL_LIGHT_OF_HILL, "HealRadius:1, HeroCureFactor:100");
  FinishSkills();
  EXPECT_EQ(UnitNamed("captain").CurHitPoint, 3600);
  EXPECT_EQ(caster->CurHitPoint, 3000);
}

TEST_F(HeroSkills, ThreeOfTenAreEnoughForASprintButNotForTheRidersRage) {
  UnitGroup& riders = AddTroop(Side::Player, chara::MaceKnight, 10, {30, 20});
  const auto isHastened = [&](int rid, int near) {
    for (int i = 0; i < 10; ++i) {
      riders.UnitList()[i]->SetMapPos(i < near ? FVector2(101, 46 + i) : FVector2(30, 20 + i));
      // Otherwise the speed from the cast before would pass for that of this one.
      riders.UnitList()[i]->AttributeModifier.Clear();
    }
    // One string with the keys of both skills. The share of 30 percent is a setting of the sprint.
    Cast(rid,
         "IncreaseMoveSpeedPercentage:30, IncreaseAttackSpeedPercentage:30, DurationSecond:5, AffectedRadius:5, "
         "AffectRadius:5, RationToAffect:30");
    FinishSkills();
    // The last rider stands far away in every call, so his speed shows that the whole troop is
    // hastened and not just those near the caster.
    return riders.UnitList().back()->AttributeModifier.Has(EAttributeType::MoveSpeed);
  };
  EXPECT_FALSE(isHastened(SKILL_SPRINT_MARCH, 2));
  EXPECT_TRUE(isHastened(SKILL_SPRINT_MARCH, 3));
  EXPECT_FALSE(isHastened(SKILL_KNIGHT_RAGE, 3));
  EXPECT_TRUE(isHastened(SKILL_KNIGHT_RAGE, 4));
}

TEST_F(HeroSkills, LinkedTroopsShareTheirWoundsBothWays) {
  Cast(SKILL_SOUL_LINK, "Duration:5");
  FinishSkills();
  Strike("rider", 100);
  Strike("scout", 30);
  // Each wound is halved between the two troops: 50 from the first strike and 15 from the second
  // make 65 for both.
  EXPECT_EQ(Outcome(), "rider -65 link, scout -65 link");
}

TEST_F(HeroSkills, PoisonAlsoSlowsTheMarchOfTheTroop) {
  Cast(SKILL_POISON, "DurationSecond:5");
  FinishSkills();
  // The soldier's own modifier is not enough here, so this looks at that of his group.
  EXPECT_EQ(UnitNamed("spear").UnitGroup()->AttributeModifier.GetPercentageAmount(EAttributeType::MoveSpeed),
            -FInt::_0_2);
}

TEST_F(HeroSkills, SummonsAppearBehindTheAttackedGroupOrAsFarAsTheMapGoes) {
  caster->Group->AttackTarget = UnitNamed("bow").Group;
  Cast(SKILL_REINFORCEMENT, "SummonNum:3");
  FinishSkills();
  // The bow is at (60, 70), and the summons stand 10 behind it as seen from the caster, facing
  // back towards him.
  EXPECT_EQ(NewestTroop().InitPos, FVector2(50, 70));
  EXPECT_EQ(NewestTroop().StartDirection, FVector2(1, 0));

  caster->Group->AttackTarget->SetMapPos({2, 70});
  Cast(SKILL_REINFORCEMENT);
  FinishSkills();
  ASSERT_EQ(NewestTroop().MemberNum(), 3);
  // Ten behind X = 2 would lie off the map, so all are held at X = 1.
  for (const Unit* const unit : NewestTroop().UnitList()) EXPECT_EQ(unit->MapPos().X, 1);
}

TEST_F(HeroSkills, SoulsAreSoldiersWithAShareOfTheHerosValuesWhoFightAndFade) {
  BattleHeroParam hero(AnyHero);
  hero.HitPoint = 100'001;
  hero.Damage = 300;
  hero.Armor = 80;
  hero.ArmorPenetration = 10;
  hero.CriticalDamage = 5;
  caster = Add(Side::Ai, {hero, std::nullopt, std::nullopt, 0, EFormationType::Square}, {95, 30}).AsUnitGroup()->Hero;
  data::SkillRecord& record = MakeRound(SKILL_SOUL_SPLIT, "");
  // The first parameter is the share in percent, the second the life in seconds.
  record.Parameter1 = {50};
  record.Parameter2 = {8};
  Cast(SKILL_SOUL_SPLIT);
  FinishSkills();

  const UnitGroup& souls = NewestTroop(Side::Ai);
  EXPECT_EQ(souls.StartDirection, FVector2(-1, 0));
  const Unit& soul = *souls.UnitList().at(1);
  EXPECT_FALSE(soul.IsHero());
  // Shares are rounded down: 50000.5 becomes 50000, and the critical damage of 2.5 becomes 2. The
  // attack speed is taken over whole.
  EXPECT_EQ(soul.MaxHitPoint, 50'000);
  EXPECT_EQ(soul.Damage(), 150);
  EXPECT_EQ(soul.Armor(), 40);
  EXPECT_EQ(soul.ArmorPenetration, 5);
  EXPECT_EQ(soul.DataParam().CriticalDamage, 2);
  EXPECT_EQ(soul.AttackSpeed(), hero.AttackSpeed);

  const int start = Steps();
  ASSERT_TRUE(StepUntil([&] { return souls.IsDead(); }));
  // 8 seconds at 25 steps each, and one more step.
  EXPECT_EQ(Steps() - start, 201);
  // Some loss must show, which proves that the souls fought before they faded.
  EXPECT_THAT(Outcome(), HasSubstr(" -"));
}

TEST_F(HeroSkills, ASummonedTroopDoesNotPassForTheCastersWhenLossesAreCounted) {
  BattleTroopParam troop(BattleHeroParam(AnyHero), BattleUnitParam(chara::MaceKnight), std::nullopt, 9,
                         EFormationType::Square);
  // Values other than zero, so that any of them carried over to the summoned troop would be
  // noticed.
  troop.DId = 71;
  troop.DeadCharacterNum = 5;
  caster = Add(Side::Player, troop, {120, 60}).AsUnitGroup()->Hero;
  for (const int skill : {SKILL_SOUL_SPLIT, SKILL_CALL_THE_APPARITION}) {
    Cast(skill);
    FinishSkills();
    const BattleTroopParam& summoned = NewestTroop().Data();
    EXPECT_EQ(std::tuple(summoned.HeroType, summoned.DId, summoned.DeadCharacterNum), std::tuple(0, 0, 0));
  }
}

TEST_F(HeroSkills, NothingIsSummonedByALoneHeroADeadOneOrForBothSides) {
  Hero& loner = AddHero(Side::Player, AnyHero, {120, 60});
  // Counted after the hero was added. The one comparison at the end covers all three failed
  // summons.
  const int groupCount = BattleGroupManager::GroupCount();
  {
    const engine::LogCapture log;
    // Made directly, because Cast would take the scene's caster instead of this hero.
    SkillManager::CreateSkill(SKILL_CALL_THE_APPARITION, loner);
    FinishSkills();
    EXPECT_THAT(log.entries, SizeIs(1));
  }

  MakeRound(SKILL_REINFORCEMENT, "SummonNum:3").TargetTeam = "All";
  Cast(SKILL_REINFORCEMENT);
  FinishSkills();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Can not handle")));

  Cast(SKILL_SOUL_SPLIT);
  // He dies between the cast and its action, which must then summon nobody.
  Kill({"caster"});
  FinishSkills();
  EXPECT_EQ(BattleGroupManager::GroupCount(), groupCount);
}

TEST_F(HeroSkills, ASummonsOfNobodyLeavesNoGroup) {
  const int groupCount = BattleGroupManager::GroupCount();
  Cast(SKILL_REINFORCEMENT, "SummonNum:0");
  FinishSkills();
  EXPECT_EQ(BattleGroupManager::GroupCount(), groupCount);
}

TEST_F(HeroSkills, TheComputersCastsShowNoTotalButThoseOfArrowsShellsAndFish) {
  for (const auto& [rid, record] : data::SkillCsvData::Data) {
    if (record.TargetTeam != "Enemy" || rid >= SKILL_RAIN_OF_ARROWS_TUTORIAL) continue;
    // Restored before each cast, so that the losses from many skills do not add up and kill the
    // targets of later ones.
    for (BattleObject* const object : BattleObjectManager::Find(Side::Player)) SetHitPoints(*object, DummyHitPoints);
    ClearCues();
    SkillManager::CreateSkill(rid, UnitNamed("lord"));
    Settle();
    const auto isTotal = [](const cue::Text& text) { return text.rid == 6 || text.rid == 12 || text.rid == 13; };
    EXPECT_EQ(std::ranges::any_of(Cues<cue::Text>(), isTotal),
              rid == SKILL_RAIN_OF_ARROWS || rid == SKILL_SUPER_POWER || rid == SKILL_OCEAN_RUSH)
        << rid;
  }
}

}  // namespace
}  // namespace battle
