/*
 * Checks which units, groups and towers a skill finds around a point, and whom its damage and
 * healing then reach. The fixture gives the player a caster and a skill of his; the tests put
 * enemies at chosen distances from Here and compare what SkillHelper finds or SkillAction changes.
 * No battle step is run, so everyone stays where he was put.
 */
#include "battle/skills/skill_helper.h"
#include "tests/battle/hit_points.h"

#include <gmock/gmock.h>

#include "tests/battle/skills/probe_skill.h"

namespace battle {
namespace {

using testing::ElementsAre;

struct SkillTargets : testing::Test {
  Unit& AddEnemy(FVector2 position) {
    Unit& unit = AddDummy(field, Side::Ai, position);
    // The centre is put on the unit, so that a search by group and one by unit see the same
    // distance.
    unit.Group->Center = position;
    return unit;
  }
  static void Kill(Unit& unit) { unit.MadeDamage(DebugDamageSource(), DummyHitPoints, true, true); }

  static constexpr FVector2 Here = {80, 48};
  Field field;
  Unit& caster = AddDummy(field, Side::Player, {81, 48});
  ProbeSkill skill{caster};
};

TEST_F(SkillTargets, KeepToTheSkillsSideAndFlag) {
  Unit& spearman = AddEnemy({70, 48});
  Unit& archer = AddDummy(field, Side::Ai, {71, 48}, chara::Archer);
  AddEnemy({40, 48});
  EXPECT_THAT(SkillHelper::RetriveUnitTargets(skill, Here, 20), ElementsAre(&spearman, &archer));
  skill.TargetSide = ETeamSide::All;
  skill.TargetInfo.TargetUnitFlag = EUnitFlag::Melee;
  EXPECT_THAT(SkillHelper::RetriveUnitTargets(skill, Here, 20), ElementsAre(&caster, &spearman));
}

TEST_F(SkillTargets, GroupsCountUpToTheEdgeAndTheFirstOfEqualsIsNearest) {
  Kill(AddEnemy({79, 48}));
  Unit& first = AddEnemy({70, 48});
  Unit& second = AddEnemy({90, 48});
  AddEnemy({80, 58.1_fi});
  std::vector<BattleGroup*> found;
  // The dead group at distance 1 is skipped, 10 still counts as inside and 10.1 does not.
  SkillHelper::FindUnitGroupTargets(skill, Here, 10, [&](UnitGroup& group) { found.push_back(&group); });
  EXPECT_THAT(found, ElementsAre(first.Group, second.Group));
  EXPECT_EQ(SkillHelper::FindNearestUnitGroup(skill, Here), first.Group);
}

TEST_F(SkillTargets, ATowerIsChosenOnlyWhenNoTroopIsLeft) {
  EXPECT_EQ(SkillHelper::FirstFindNearestUnitGroup(skill, Here), nullptr);
  const Tower& tower = field.AddTower(Side::Ai, AnyTower, {70, 48});
  Unit& distant = AddEnemy({10, 48});
  EXPECT_EQ(SkillHelper::FindNearestBattleGroup(skill, Here), tower.Group);
  // The tower is 10 away and the unit 70, yet the troop comes first.
  EXPECT_EQ(SkillHelper::FirstFindNearestUnitGroup(skill, Here), distant.Group);
  Kill(distant);
  EXPECT_EQ(SkillHelper::FirstFindNearestUnitGroup(skill, Here), tower.Group);
}

TEST_F(SkillTargets, ASectorTakesUnitsByTheirMiddleAndObjectsByTheirBody) {
  Tower& tower = field.AddTower(Side::Ai, AnyTower, {65, 48});
  Unit& inside = AddEnemy({70, 50});
  // 10 across and 10.5 up is 46 degrees off the axis, beyond the 45 on either side, so the middle
  // is outside and just the body reaches in.
  Unit& grazed = AddEnemy({70, 58.5_fi});
  AddEnemy({90, 48});
  const core::Sector sector(Here, 20, FInt::PIOver2, {-1, 0});
  std::vector<BattleObject*> found;
  SkillHelper::FindObjectsTargets(skill, sector, [&](BattleObject& object) { found.push_back(&object); });
  EXPECT_THAT(found, ElementsAre(&inside, &grazed, &tower));

  SkillAction::Damage(skill, 100, sector);
  // Damage goes by the middle: `inside`, about 10.2 away, takes 100 + 10, while `grazed` at 14.5
  // is beyond the circle too.
  SkillAction::Damage(skill, 10, core::Circle{Here, 12});
  EXPECT_EQ(LossOf(inside), 110);
  EXPECT_EQ(LossOf(grazed) + LossOf(tower) + LossOf(caster), 0);
}

TEST_F(SkillTargets, HealsGoToTheLastUnitFoundAndThoseAroundIt) {
  Unit& weak = AddEnemy({70, 48});
  Unit& last = AddEnemy({65, 48});
  Unit& outside = AddEnemy({58, 48});
  SetHitPoints(weak, 200);
  SetHitPoints(last, 500);
  SetHitPoints(outside, 800);
  EXPECT_EQ(SkillAction::HealMostLessHealthTarget(skill, 1, {Here, 20}), &last);
  EXPECT_EQ(SkillAction::HealMostLessHealthTargetWithMultiTargets(skill, 10, {Here, 20}, 9), &last);
  EXPECT_EQ(SkillAction::HealMostLessHealthTargetWithMultiTargets(skill, 20, {Here, 5}, 50), nullptr);
  SkillAction::HealGroup(skill, 40, outside.UnitGroup());
  SkillAction::HealGroup(skill, 80, nullptr);
  // `last` gets 500 + 1 + 10, though `weak` had fewer points. The 10 also reach `weak`, 5 units
  // from it, and `outside`, 7 units from it, which then gets 40 more with its group. The empty
  // circle and the null group heal nobody.
  EXPECT_THAT((std::vector{weak.CurHitPoint, last.CurHitPoint, outside.CurHitPoint}), ElementsAre(210, 511, 850));
}

}  // namespace
}  // namespace battle
