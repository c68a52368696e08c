// Whom the blows and skills of bosses reach, and what bosses take.
#include "battle/bosses/kinds/astaroth.h"
#include "battle/bosses/kinds/desert_wolf.h"
#include "battle/bosses/kinds/dragon.h"
#include "battle/bosses/kinds/ice_bear.h"
#include "battle/bosses/kinds/minotaur.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/states/buff_sources.h"
#include "data/tables/BossSkill.h"
#include "data/tables/Heroes.h"
#include "tests/battle/bosses/boss_field.h"
#include "tests/battle/hit_points.h"

namespace battle {
namespace {

using namespace data::ERId;
using testing::ElementsAre;

struct SkillHit final : IDamageSource {
  int CalculateDamagePoint(BattleObject&, int points, bool&) override { return points; }
  EArmyType GetArmyType() const override { return EArmyType::Ranged; }
  FVector2 SpecPos() const override { return {}; }
  bool IsTargetShowHP() const override { return true; }
  bool IsFromSkillSource() const override { return true; }
  EDamageSourceSpecialization Spec() const override { return EDamageSourceSpecialization::Blast; }
};

TEST(Boss, WeighsAHitByWhoStrikes) {
  const struct {
    int boss;
    FInt ranged, rider, melee, hero;
  } cases[] = {
      {BOSS_DRAGON, 0.15_fi, 0, 0, 0},
      {BOSS_ICE_BEAR, 0, 0, 0, 0},
      {BOSS_DESERT_WOLF, -0.4_fi, -0.4_fi, -0.4_fi, 0.4_fi},
      {BOSS_MINOTAUR, -0.7_fi, 0.4_fi, 0, 0},
  };
  for (const auto& [rid, ranged, rider, melee, hero] : cases) {
    SCOPED_TRACE(rid);
    BossField field(rid);
    Unit& archer = field.AddToughSoldier({90, 48}, chara::Archer);
    EXPECT_EQ(field.boss.GetDamageBuffer(archer), ranged);
    EXPECT_EQ(field.boss.GetDamageBuffer(ProjectileEmitter::Emit(archer.ProjectileRId, archer, field.boss, nullptr)),
              ranged);
    EXPECT_EQ(field.boss.GetDamageBuffer(field.AddToughSoldier({90, 20}, chara::MaceKnight)), rider);
    EXPECT_EQ(field.boss.GetDamageBuffer(field.AddToughSoldier({90, 30})), melee);
    EXPECT_EQ(field.boss.GetDamageBuffer(field.hero), hero);
    EXPECT_EQ(field.boss.GetDamageBuffer(SkillHit()), 0);
  }
}

TEST(Boss, TakesNoBuffsAndLeavesHisBodyOnTheField) {
  LoadTables();
  for (const auto& [rid, row] : data::BossCsvData::Data) {
    SCOPED_TRACE(rid);
    BossField field(rid);
    for (const auto& [skill, values] : data::BossSkillCsvData::Data)
      for (const auto* list : {&values.Damage, &values.Radius, &values.ExtraParam1, &values.ExtraParam2})
        EXPECT_LT(field.boss.SkillLevel, std::ssize(*list));
    EXPECT_FALSE(field.boss.StateBuff.AddModifier(EUnitStateModiferType::Ignite, 5, nullptr));
    EXPECT_FALSE(field.boss.AddAttributeModifier(EAttributeType::MoveSpeed, -1, 5, &EmptyBuffSource,
                                                 EAttriubteModifierType::Constant));
    field.boss.MadeDamage(SkillHit(), field.boss.CurHitPoint, true, true);
    field.Step(500);
    EXPECT_EQ(field.boss.Status, EBattleObjStatus::Die);
    EXPECT_EQ(field.boss.MapPos(), FVector2(60, 48));
  }
}

// The boss stands at (60, 48) and his target at (69, 48).
TEST(Boss, NormalAttacksReachTheirAreas) {
  const FVector2 besideTarget{69, 51}, farAhead{88, 48}, behind{50, 48};
  const struct {
    int boss, index;
    std::array<bool, 3> struck;
  } cases[] = {
      {BOSS_DRAGON, 1, {false, false, false}},    {BOSS_ICE_BEAR, 0, {false, false, false}},
      {BOSS_ICE_BEAR, 1, {true, false, false}},   {BOSS_DESERT_WOLF, 0, {true, false, true}},
      {BOSS_DESERT_WOLF, 1, {true, true, false}}, {BOSS_MINOTAUR, 0, {false, false, false}},
      {BOSS_MINOTAUR, 1, {true, false, false}},
  };
  for (const auto& [rid, index, struck] : cases) {
    SCOPED_TRACE(testing::Message() << rid << " attack " << index);
    BossField field(rid);
    const Unit* others[] = {&field.AddToughSoldier(besideTarget), &field.AddToughSoldier(farAhead),
                            &field.AddToughSoldier(behind)};
    int hitsOnTarget = 0;
    field.hero.OnHitEvent.Add(this, [&](IDamageSource&, int) { ++hitsOnTarget; });
    field.TakeDraws();
    field.boss.DoAttack(index, field.hero);
    EXPECT_EQ(field.TakeDraws(), 1);
    EXPECT_EQ(hitsOnTarget, 1);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(!others[i]->IsFullHp(), struck[i]) << i;
  }
}

TEST(Boss, LeapsAndChargesEndWhereTheyShould) {
  const struct {
    int boss;
    void (*start)(BossField&);
    double endX;
  } cases[] = {
      {BOSS_DRAGON, [](BossField& f) { f.Cast<DragonJumpAttackAction>(FVector2(90, 48)); }, 60 + 30.0 * 14 / 15},
      {BOSS_DRAGON, [](BossField& f) { f.Cast<DragonJumpAttackAction>(FVector2(60, 48)); }, 60},
      {BOSS_ICE_BEAR, [](BossField& f) { f.Cast<IceBearSkillJumpAction>(FVector2(90, 48)); }, 90},
      {BOSS_ICE_BEAR, [](BossField& f) { f.Cast<IceBearSkillJumpAction>(FVector2(60, 48)); }, 60},
      {BOSS_MINOTAUR, [](BossField& f) { f.Cast<MinotaurSkillJumpAction>(FVector2(130, 48)); }, 90},
      {BOSS_MINOTAUR, [](BossField& f) { f.Cast<MinotaurSkillJumpAction>(FVector2(85, 48)); }, 45},
      {BOSS_DESERT_WOLF, [](BossField& f) { f.Cast<DesertWolfSkillChargeAction>(*f.hero.Group); }, 60 + 30.0 * 14 / 15},
  };
  for (const auto& [rid, start, endX] : cases) {
    BossField field(rid);
    start(field);
    field.hero.SetMapPos({69, 10});  // a hero in the way holds a leap up
    field.Step(50);
    EXPECT_NEAR(field.boss.MapPos().X.ToDouble(), endX, 0.1) << rid;
  }
}

TEST(Boss, TheDragonFliesAnArcAndFallsWhenItDiesOnTheWay) {
  BossField field(BOSS_DRAGON);
  field.Cast<DragonJumpAttackAction>(FVector2(90, 48));
  field.Step(13);
  std::vector<int> heights;
  for (int step = 14; step <= 28; ++step) {
    field.Step();
    heights.push_back(field.boss.AirHeight.ToInt());
  }
  EXPECT_THAT(heights, ElementsAre(0, 13, 24, 33, 40, 45, 48, 49, 48, 45, 40, 30, 15, 0, 0));

  field.Cast<DragonJumpAttackAction>(FVector2(60, 48));
  field.Step(20);
  field.boss.MadeDamage(SkillHit(), field.boss.CurHitPoint, true, true);
  EXPECT_EQ(field.boss.AirHeight, 0);
}

TEST(Boss, ABlastThrowsBackTheSurvivorsNearBy) {
  BossField field(BOSS_DRAGON);
  const Unit& near = field.AddToughSoldier({60, 56});
  const Unit& far = field.AddToughSoldier({60, 28}, chara::Archer);  // 20 away, where the search ends
  field.Cast<DragonTailKickAction>();
  field.Step(10);
  EXPECT_TRUE(near.ContainsAbnormalState(EUnitAbnormalStateKind::Knockback));
  field.Step(20);
  EXPECT_NEAR(near.MapPos().Y.ToDouble(), 56 + 30 * 0.2, 0.1);
  EXPECT_TRUE(far.IsFullHp());
}

TEST(Boss, TheBearSparesHeavyWarriorsAndTheirHero) {
  BossField field(BOSS_ICE_BEAR);
  const UnitGroup& heavy = field.AddTroop(Side::Player, chara::HeavyWarrior, 2, {100, 48}, Field::AnyHero);
  for (const Unit* unit : heavy.UnitList()) EXPECT_EQ(field.boss.GetAttackDamageBuffer(*unit), -0.3_fi);
  EXPECT_EQ(field.boss.GetAttackDamageBuffer(field.hero), 0);
}

TEST(Boss, TheRoarWeakensAllInRangeAndTellsTroopsThatItReachesWell) {
  BossField field(BOSS_ICE_BEAR);
  field.hero.SetMapPos({150, 10});
  const auto troopWithInRange = [&](int count) {
    const UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 3, {140, 48});
    for (int i = 0; i < count; ++i) troop.GetUnitByIndex(i)->SetMapPos({80 + 5 * i, 40 + 5 * count});
    return &troop;
  };
  const UnitGroup& barely = *troopWithInRange(1);
  troopWithInRange(2);
  field.Cast<IceBearSkillRoarAction>();
  field.Step(75);
  const FInt change = FInt(data::BossSkillCsvData::ExtraParam2FromArray(6, field.boss.SkillLevel)) / 100;
  EXPECT_LT(change, 0);
  EXPECT_EQ(barely.GetUnitByIndex(0)->GetAttackDamageBuffer(field.boss), change);
  EXPECT_EQ(barely.GetUnitByIndex(1)->GetAttackDamageBuffer(field.boss), 0);
  EXPECT_EQ(field.Cues<cue::Text>().size(), 1u);
}

TEST(Boss, TheCubCuresTheFirstOfTheMostWounded) {
  BossField field(BOSS_ICE_BEAR_SON);
  std::vector<Unit*> friends;
  for (const int hitPoints : {500, 100, 100}) {
    Unit& unit = *friends.emplace_back(&field.AddUnit(Side::Ai, chara::Swordman, {20, 20}));
    unit.MaxHitPoint = 1001;
    SetHitPoints(unit, hitPoints);
  }
  SetHitPoints(field.hero, 1);
  field.Cast<IceBearSkillCureAction>();
  field.Step(75);
  EXPECT_THAT((std::array{friends[0]->CurHitPoint, friends[1]->CurHitPoint, friends[2]->CurHitPoint}),
              ElementsAre(500, 600, 100));
}

TEST(Boss, SkillsAtHeroesReachAcrossTheMap) {
  const struct {
    int boss;
    void (*start)(BossField&);
    bool (*isStruck)(const Hero&);
    int struck, draws;
  } cases[] = {
      {BOSS_DESERT_WOLF, [](BossField& f) { f.Cast<DesertWolfSkillSandStormAction>(); },
       [](const Hero& hero) { return std::abs(hero.CurHitPoint - 700'000) < 10; }, 3, 3},
      {BOSS_DESERT_WOLF, [](BossField& f) { f.Cast<DesertWolfSkillSandShadowStrikeAction>(); },
       [](const Hero& hero) { return hero.ContainsAbnormalState(EUnitAbnormalStateKind::Stun); }, 4, 0},
      {BOSS_MINOTAUR, [](BossField& f) { f.Cast<MinotaurSkillMagicFireAction>(); },
       [](const Hero& hero) { return hero.StateBuff.Contains(EUnitStateModiferType::Ignite); }, 2, 3},
  };
  for (const auto& [rid, start, isStruck, struck, draws] : cases) {
    BossField field(rid);
    for (const int y : {10, 30, 50, 70}) field.AddToughHero({150, y});
    field.hero.MadeDamage(SkillHit(), BossField::Tough, true, true);
    field.TakeDraws();
    start(field);
    field.Step(40);
    const auto& heroes = BattleObjectManager::FindHero(Side::Player);
    EXPECT_EQ(std::ranges::count_if(heroes, [&](const Hero* hero) { return isStruck(*hero); }), struck);
    EXPECT_EQ(field.TakeDraws(), draws);
  }
}

TEST(Boss, TheMinotaurHastensThePlayersSkillPointsOnce) {
  BossField field(BOSS_MINOTAUR);
  BattleData::Team1SkillPointAddRate = BattleData::Team2SkillPointAddRate = 2;
  field.Step();
  EXPECT_EQ(BattleData::Team1SkillPointAddRate, 2);
  field.Step(20);
  EXPECT_EQ(BattleData::Team1SkillPointAddRate, 1.5_fi);
  EXPECT_EQ(BattleData::Team2SkillPointAddRate, 2);
}

TEST(Boss, AstarothFellsCountedNumbersWhereverTheyStand) {
  BossField field(BOSS_ASTAROTH);
  field.hero.SetMapPos({5, 5});
  const UnitGroup& front = field.AddTroop(Side::Player, chara::Swordman, 30, {130, 30}, HERO_SEVEN_DRAGON);
  const UnitGroup& rear = field.AddTroop(Side::Player, chara::Archer, 30, {130, 70}, HERO_SEVEN_GOAT);
  for (Hero* hero : {front.Hero, rear.Hero}) {
    SetMaxHitPoints(*hero, BossField::Tough);
    hero->SetMapPos({155, 48});
  }
  const auto soldiersAfter = [&](int steps) {
    field.Step(steps);
    return std::pair(front.CharacterNum(), rear.CharacterNum());
  };
  field.Cast<AstarothAttackNormalAttackAction>(0);
  EXPECT_EQ(soldiersAfter(50), std::pair(25, 25));
  field.Cast<AstarothAttackSkillAttackAction>();
  EXPECT_EQ(soldiersAfter(30), std::pair(19, 22));
  EXPECT_FALSE(front.Hero->IsFullHp());
  EXPECT_EQ(soldiersAfter(24), std::pair(13, 19));
  EXPECT_EQ(soldiersAfter(39), std::pair(0, 9));
  EXPECT_EQ(soldiersAfter(14), std::pair(0, 0));
  EXPECT_TRUE(rear.Hero->IsFullHp());
}

TEST(Boss, NobodyIsToldToStrikeADeadDragon) {
  BossField field(BOSS_DRAGON);
  field.Cast<DragonWeakAction>(10);
  field.Step(5);
  EXPECT_THAT(field.Cues<cue::EndText>(), testing::IsEmpty());
  field.boss.MadeDamage(SkillHit(), field.boss.CurHitPoint, true, true);
  field.Step(2);
  ASSERT_THAT(field.Cues<cue::EndText>(), testing::SizeIs(1));
  EXPECT_NE(field.Cues<cue::EndText>().front().id, TextId::None);
}

TEST(Boss, SkillsDealAWeakDragonElevenTimesTheirDamage) {
  BossField field(BOSS_DRAGON);
  field.Cast<DragonWeakAction>(10);
  EXPECT_EQ(field.boss.MadeDamage(SkillHit(), 100, false, true), 1100);
  EXPECT_EQ(field.boss.GetDamageBuffer(field.hero), 0);
  field.Step(252);
  EXPECT_EQ(field.boss.MadeDamage(SkillHit(), 100, false, true), 100);
}

}  // namespace
}  // namespace battle
