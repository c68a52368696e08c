/*
 * Builds small battles and checks which object, unit or group BattleHelper picks from them, what a
 * skill costs and why a troop is refused. The fixture gives each test its own field; killing,
 * wounding or redirecting somebody between two calls shows what a choice rests on. Weights contain
 * a number from the shared generator, so draws are predicted or counted. Rules given to
 * JammingRuleManager stay in force for the later calls of a test.
 */
#include "battle/core/battle_helper.h"

#include <gmock/gmock.h>

#include <deque>

#include "battle/rules/jamming_rule.h"
#include "battle/setup/battle_database.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "data/tables/Skill.h"
#include "tests/battle/core/dummy.h"
#include "tests/battle/field.h"
#include "tests/battle/hit_points.h"

namespace battle {
namespace {

using testing::ElementsAre;

struct BattleHelperTest : testing::Test {
  UnitGroup& Lone(ETeamSide side, int rid, FVector2 position) {
    return *field.AddUnit(side, rid, position).UnitGroup();
  }
  // Deals exactly what the object has left. The true makes the points count in full, without
  // armour or other factors, and the false passes over an immunity to the damage type, so one blow
  // is enough.
  static void Kill(BattleObject& object) { object.MadeDamage(DebugDamageSource(), object.CurHitPoint, true, false); }

  Field field;
};

TEST_F(BattleHelperTest, EqualDistancesComeInTheOrderOfTheSwaps) {
  std::deque<Dummy> objects(5);
  std::vector<BattleObject*> set;
  for (const int x : {5, -5, 1, 0, 9}) {
    set.push_back(&objects[set.size()]);
    set.back()->SetMapPos({x, 0});
  }
  Kill(*set[3]);
  // A count of 0 returns all the living. Bringing the one at distance 1 to the front swaps it with
  // object 0, which lands behind object 1, so of the two at distance 5 the later one comes first.
  EXPECT_THAT(BattleHelper::FindNearestN({}, set, 0), ElementsAre(set[2], set[1], set[0], set[4]));
  EXPECT_THAT(BattleHelper::FindNearestN({}, set, 2), ElementsAre(set[2], set[1]));
  Kill(*set[2]);
  EXPECT_EQ(BattleHelper::FindNearestN({}, set), set[0]);
}

TEST_F(BattleHelperTest, WeighsHeroesRevengeAndFreeTargets) {
  struct Case {
    EObjectClass attacker, target;
    bool attacksMe, isFree;
    int weight;
  };
  using enum EObjectClass;
  for (const Case& c : {Case{Hero, Hero, true, true, 1620},
                        {Hero, Hero, false, false, 1000},
                        {Hero, Unit, true, false, 500},
                        {Hero, Tower, false, false, 0},
                        {Unit, Hero, true, false, 1000},
                        {Unit, Unit, false, true, 620}}) {
    Dummy attacker(Side::Player, c.attacker), target(Side::Ai, c.target), rival;
    target.SetMapPos({10, 5});  // about 12 away
    if (c.attacksMe) target.ChooseAttackTarget(attacker);
    if (!c.isFree) rival.ChooseAttackTarget(target);
    // The temporary generator starts from the state of the shared one and so foretells the number
    // that the call below draws, without using it up. Nothing may draw between the two lines.
    const int draw = core::LCG(core::SyncRandom::Sync).Range(0, 5);
    EXPECT_EQ(BattleHelper::CalculateFindBestBattleTargetWeight(attacker, target), c.weight - 12 + draw);
  }
}

TEST_F(BattleHelperTest, AUnitChoosesAmongTheFortyNearestOfThoseItsGroupFights) {
  Unit& me = field.AddUnit(Side::Player, chara::Swordman, {120, 48});
  UnitGroup& many = field.AddTroop(Side::Ai, chara::Swordman, 45, {90, 48});
  UnitGroup& few = field.AddTroop(Side::Ai, chara::Swordman, 3, {60, 20});
  field.TakeDraws();
  // No group fights yet, so there are no candidates and both searches give null although 48
  // enemies are present.
  EXPECT_EQ(BattleHelper::FindBestBattleTarget(me), nullptr);
  EXPECT_EQ(BattleHelper::FindBestBattleTargetForVolley(me), nullptr);

  few.ChangeAttackTarget(*me.Group);
  many.ChangeAttackTarget(*me.Group);
  EXPECT_EQ(BattleHelper::FindBestBattleTarget(me)->Group, &many);
  // Each weighed candidate costs one draw: 45 + 3 enemies fight this group, and the list is cut to
  // 40 before the weighing.
  EXPECT_EQ(field.TakeDraws(), 40);

  me.Group->ChangeAttackTarget(few);
  few.GetUnitByIndex(2)->ChooseAttackTarget(me);
  // Once the own group has a target, only its members are weighed, though the other troop stands
  // nearer. The three draws counted below all belong to this call; the search for the nearest
  // needs none.
  EXPECT_EQ(BattleHelper::FindBestBattleTarget(me), few.GetUnitByIndex(2));
  EXPECT_EQ(BattleHelper::FindNearestBattleTarget(me)->Group, &few);
  EXPECT_EQ(field.TakeDraws(), 3);
}

TEST_F(BattleHelperTest, GroupsPreferTroopsToTowersAndThoseWhoAttackThem) {
  UnitGroup& me = Lone(Side::Player, chara::Swordman, {120, 48});
  BattleGroup& tower = *field.AddTower(Side::Ai, 10001, {110, 48}).Group;
  UnitGroup& spearmen = Lone(Side::Ai, chara::Swordman, {103, 48});
  UnitGroup& archers = Lone(Side::Ai, chara::Archer, {50, 48});

  EXPECT_EQ(BattleHelper::FindNearestGroup(me), &tower);
  EXPECT_EQ(BattleHelper::FindNearestUnitGroup(me, Side::Ai), nullptr);
  EXPECT_EQ(BattleHelper::FindBestUnitGroupTarget(me), nullptr);
  spearmen.ChangeAttackTarget(me);
  EXPECT_EQ(BattleHelper::FindBestGroupTarget(me), &spearmen);

  EXPECT_EQ(BattleHelper::FindNearestCureGroup(spearmen, Side::Ai), nullptr);
  me.ChangeAttackTarget(archers);
  EXPECT_EQ(BattleHelper::FindNearestCureGroup(spearmen, Side::Ai), &archers);

  // The archers come first although they are 70 away, because their type is asked for; then the
  // spearmen at 17 before the tower at 10. Each group has a single member, so one kill takes it
  // out of the next search.
  for (BattleGroup* expected : std::initializer_list<BattleGroup*>{&archers, &spearmen, &tower}) {
    EXPECT_EQ(BattleHelper::FindNearestMovingGroup(me, Side::Ai, EArmyType::Ranged), expected);
    Kill(*expected->MemberList()[0]);
  }
  EXPECT_EQ(BattleHelper::FindNearestMovingGroup(me, Side::Ai, EArmyType::Ranged), nullptr);
}

TEST_F(BattleHelperTest, SkillsAndHealersTurnToHeroesFirstAndNeverToTheDead) {
  const FVector2 here{100, 48};
  Tower& tower = field.AddTower(Side::Ai, 10001, {95, 48});
  Unit& soldier = field.AddUnit(Side::Ai, chara::Swordman, {80, 48});
  Hero& hero = field.AddHero(Side::Ai, Field::AnyHero, {60, 48});
  EXPECT_EQ(BattleHelper::FindBestCureTarget(here, Side::Ai, 50), nullptr);
  SetHitPoints(soldier, soldier.CurHitPoint - 1);
  SetHitPoints(hero, hero.CurHitPoint - 1);
  // The hero is 40 away and the reach includes its edge: 39 leaves only the soldier, while 40 in
  // the loop below lets the hero in.
  EXPECT_EQ(BattleHelper::FindBestCureTarget(here, Side::Ai, 39), &soldier);

  for (Unit* expected : std::initializer_list<Unit*>{&hero, &soldier}) {
    EXPECT_EQ(BattleHelper::FirstFindNearestHero(here, Side::Ai), expected);
    EXPECT_EQ(BattleHelper::FindBestCureTarget(here, Side::Ai, 40), expected);
    Kill(*expected);
  }
  EXPECT_EQ(BattleHelper::FirstFindNearestHero(here, Side::Ai), &tower);
}

TEST_F(BattleHelperTest, TheFrontOfAFileIsItsFirstTwo) {
  UnitGroup& file = field.AddTroop(Side::Ai, chara::Swordman, 4, {80, 48});
  const std::vector<Unit*>& units = file.UnitList();
  for (int i = 0; i < 4; ++i) units[i]->SetMapPos({80 + 3 * i, 48});
  // They stand at 80, 83, 86 and 89. Along x the last two are the front and come back in list
  // order; along y all four stand level, so the whole troop is returned.
  EXPECT_THAT(BattleHelper::GetBoardUnitsByGroupDirection(file, {5, 0}), ElementsAre(units[2], units[3]));
  EXPECT_EQ(BattleHelper::GetBoardUnitsByGroupDirection(file, {0, 1}), units);
}

TEST_F(BattleHelperTest, RulesScaleTheCostAndTheCoolDownOfASkill) {
  Hero& hero = field.AddHero(Side::Player, Field::AnyHero, {100, 48});
  const int mana = data::SkillCsvData::Mana(hero.SkillType);
  // The cost is rounded up, so 7 mana at 50 per cent would become 4; 1 per cent still costs 1, and
  // the cost stops at 15.
  for (const auto [percentage, cost] : {std::pair(50, (mana + 1) / 2), {1, 1}, {2000, 15}}) {
    JammingRuleManager::Clear();
    JammingRuleManager::Add(SkillManaCostJammingRule{{Side::Player}, percentage});
    EXPECT_EQ(BattleHelper::CalculateSkillManaPoint(hero), cost);
  }
  JammingRuleManager::Add(SkillCooldownJammingRule{{Side::Ai}, 0});
  JammingRuleManager::Add(SkillCooldownJammingRule{{Side::Player}, 25});
  EXPECT_EQ(BattleHelper::CalculateSkillCoolDownTime(hero), hero.SkillCoolDownTime / 4);
}

TEST_F(BattleHelperTest, ARefusedTroopIsToldTheLastRuleThatItBreaks) {
  using namespace data::ERId;
  data::LocalizationMgr::Init();
  const BattleTroopData manWithSpearmen{1, BattleDatabase::GetTroopParamByCsvHeroAndCharadterInfo(
                                               HERO_BAREN, chara::Swordman, 4, EFormationType::Square)};
  const BattleTroopData loneMan{2, BattleDatabase::GetTroopParamByCsvHeroInfo(HERO_BAREN)};
  const auto refusal = [](const BattleTroopData& troop) {
    // Starts with a text, so that an allowed troop also proves that the helper empties it.
    std::string tips = "old";
    const bool allowed = BattleHelper::CanAssignTroopOnBattleByJammingRule(troop, Side::Player, tips);
    EXPECT_EQ(allowed, tips.empty());
    return tips;
  };
  EXPECT_FALSE(BattleHelper::HasLimitedTroopJammingRule());

  JammingRuleManager::Add(BattleLimitArmyTypeJammingRule{{Side::Player}, EArmyType(6)});
  EXPECT_TRUE(BattleHelper::HasLimitedTroopJammingRule());
  EXPECT_EQ(refusal(manWithSpearmen), data::Loc::Str(LOC_NO_INFANTRY_ON));
  EXPECT_EQ(refusal(loneMan), "");
  JammingRuleManager::Add(BattleLimitHeroGenderJammingRule{{Side::Player}, EGender::Female});
  EXPECT_EQ(refusal(manWithSpearmen), data::Loc::Str(LOC_ONLY_FEMALE_HERO_ON));
  JammingRuleManager::Add(BattleCharacterAttackRangedJammingRule{{Side::Player}, EUnitFlag::Ranged});
  EXPECT_EQ(refusal(manWithSpearmen), data::Loc::Str(LOC_ONLY_REMOTE_ON));
  // The man without soldiers breaks only the rule about gender, so the rule added after it leaves
  // that text in place.
  EXPECT_EQ(refusal(loneMan), data::Loc::Str(LOC_ONLY_FEMALE_HERO_ON));
}

}  // namespace
}  // namespace battle
