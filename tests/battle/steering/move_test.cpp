#include <gmock/gmock.h>

#include "battle/states/buff_sources.h"
#include "battle/steering/move/enter_battle.h"
#include "battle/steering/move/group_chase.h"
#include "battle/steering/move/march.h"
#include "battle/steering/move/member_events.h"
#include "battle/steering/move/slot_keeping.h"
#include "battle/units/idle_actions.h"
#include "data/tables/Effects.h"
#include "tests/battle/steering/probe.h"

namespace battle {
namespace {

using Path = std::vector<FVector2>;

double SpeedOf(const UnitGroup& group) { return group.Velocity().Magnitude().ToDouble(); }

double FarthestFromSlot(const UnitGroup& group) {
  double farthest = 0;
  for (const Unit* unit : group.UnitList())
    farthest = std::max(farthest, DistanceBetween(unit->MapPos(), group.CalcFormationMapPos(*unit)));
  return farthest;
}

void HalveSpeed(UnitGroup& group, FInt seconds) {
  group.AddAttributeModifier(EAttributeType::MoveSpeed, -0.5_fi, seconds, &EmptyBuffSource,
                             EAttriubteModifierType::Percentage);
}

TEST(March, GathersSpeedPassesItsWayPointsInFormationAndReportsTheEnd) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 9, {130, 48});
  troop.BaseSpeed = 8;
  troop.SpeedAccele = 8;
  auto& probe = RunUnderProbe<SBUnitGroupMarchPath>(troop, Path{{100, 48}, {70, 70}}, false, nullptr);
  EXPECT_NEAR(SpeedOf(troop), 4, 0.01);
  field.Step(5);
  EXPECT_NEAR(SpeedOf(troop), 4 + 5 * 0.32, 0.01);
  field.Step(20);
  EXPECT_NEAR(SpeedOf(troop), 8, 0.01);
  EXPECT_LT(FarthestFromSlot(troop), 0.01);

  EXPECT_TRUE(field.StepUntil([&] { return DistanceBetween(troop.MapPos(), {100, 48}) < 2; }, 100));
  EXPECT_TRUE(field.StepUntil([&] { return probe.Heard<GEActionComplete>() > 0; }, 200));
  EXPECT_LT(DistanceBetween(troop.MapPos(), {70, 70}), 2);
  EXPECT_EQ(troop.Velocity(), FVector2::Zero);
  EXPECT_EQ(probe.Heard<GEActionComplete>(), 1) << "the report of the child must not come through as well";
}

TEST(March, GivesUpAGoalWhoseTimeHasRunOutTwice) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {130, 48});
  troop.SpeedAccele = 0;
  auto& probe = RunUnderProbe<SBUnitGroupMarchPath>(troop, Path{{50, 48}}, false, nullptr);
  ASSERT_TRUE(field.StepUntil([&] { return probe.Heard<GEActionComplete>() > 0; }));
  EXPECT_NEAR(troop.MapPos().X.ToDouble(), 70, 0.5) << "half the way, and half of the rest";
}

TEST(March, NeedsWayPointsAndSkipsThoseUnderItsFeet) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 9, {130, 48});
  EXPECT_THROW(RunUnderProbe<SBUnitGroupMarchPath>(troop, Path{}, false, nullptr), std::runtime_error);
  auto& probe = RunUnderProbe<SBUnitGroupMarchPath>(troop, Path{troop.FormationCenter}, false, nullptr);
  field.Step(3);
  EXPECT_EQ(probe.Heard<GEActionComplete>(), 1);
  EXPECT_EQ(troop.MapPos(), FVector2(130, 48));
}

TEST(March, LooksOutInEveryEleventhStep) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {130, 48});
  field.AddTroop(Side::Ai, chara::Swordman, 4, {100, 48});
  auto& probe = RunUnderProbe<SBUnitGroupMarchPath>(troop, Path{{10, 48}}, true, nullptr);
  EXPECT_THAT(StepsThatChange(field, 30, [&] { return probe.Heard<GEAttackTargetDetected>(); }),
              testing::ElementsAre(2, 13, 24));
}

TEST(March, TakesOnTheEnemyThatItsOrdersAllow) {
  const struct {
    const char* name;
    int otherY;
    bool prefersFarOne, anyInSight;
    bool takesOther;
    int fromX, toX;  // where the troop stands when it detects an enemy
  } cases[] = {
      {"the first in sight", 66, false, true, true, 110, 130},
      {"its preferred one, past another in sight", 66, true, true, false, 50, 62},
      {"one that it runs into, though it prefers another", 48, true, false, true, 88, 97},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    Field field;
    UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {140, 48});
    UnitGroup& other = field.AddTroop(Side::Ai, chara::Swordman, 4, {90, c.otherY});
    UnitGroup& far = field.AddTroop(Side::Ai, chara::Swordman, 4, {20, 48});
    auto& probe =
        RunUnderProbe<SBUnitGroupMarchPath>(troop, Path{{10, 48}}, c.anyInSight, c.prefersFarOne ? &far : nullptr);
    ASSERT_TRUE(field.StepUntil([&] { return probe.Heard<GEAttackTargetDetected>() > 0; }));
    EXPECT_EQ(probe.First<GEAttackTargetDetected>().emenyGroup, c.takesOther ? &other : &far);
    EXPECT_THAT(troop.MapPos().X.ToInt(), testing::AllOf(testing::Ge(c.fromX), testing::Le(c.toX)));
  }
}

TEST(March, TurnsToAnEnemyAbreastOnlyWhenItHasPassedThemAll) {
  for (const ETeamSide side : BothTeams) {
    Field field;
    const bool leftwards = side == Side::Player;
    UnitGroup& troop = field.AddTroop(side, chara::Swordman, 4, {leftwards ? 140 : 20, 10});
    field.AddTroop(EnemyOf(side), chara::Swordman, 4, {80, 85});
    auto& probe = RunUnderProbe<SBUnitGroupMarchPath>(troop, Path{{leftwards ? 10 : 150, 10}}, true, nullptr);
    ASSERT_TRUE(field.StepUntil([&] { return probe.Heard<GEAttackTargetDetected>() > 0; }));
    EXPECT_NEAR(troop.MapPos().X.ToDouble(), leftwards ? 83 : 77, 2.2);
  }
}

TEST(March, HeavyTroopsRaiseDustThatSettlesWithTheMarch) {
  for (const int kind : {chara::Swordman, chara::Archer}) {
    Field field;
    UnitGroup& troop = field.AddTroop(Side::Player, kind, 9, {130, 48});
    RunUnderProbe<SBUnitGroupMarchPath>(troop, Path{{10, 48}}, false, nullptr);
    const int dust = EffectsPlayed(field, data::ERId::EFFECT_WALK_DUST);
    EXPECT_EQ(dust > 0, kind == chara::Swordman);
    troop.ChangeAction(Make<DefaultUnitGroupAction>(troop));
    EXPECT_EQ(std::ssize(field.Cues<cue::StopEffect>()), dust);
  }
}

TEST(GroupSpeed, FollowsAModifierOnTheMarchAndInTheChase) {
  for (const bool marches : {true, false}) {
    Field field;
    UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {140, 48});
    troop.BaseSpeed = 8;
    if (marches)
      RunUnderProbe<SBUnitGroupMovePath>(troop, Path{{10, 48}});
    else
      RunUnderProbe<SBUnitGroupChase>(troop, FVector2(10, 48));
    field.Step(30);
    HalveSpeed(troop, 1);
    field.Step(2);
    EXPECT_NEAR(SpeedOf(troop), 4, 0.01);
    field.Step(35);
    EXPECT_NEAR(SpeedOf(troop), 8, 0.01);
    troop.ChangeAction(Make<DefaultUnitGroupAction>(troop));
    EXPECT_TRUE(troop.OnAddAttributeModifierEvent.Empty() && troop.OnRemoveAttributeModifierEvent.Empty());
  }
}

TEST(GroupSpeed, ThatComesBackSetsAChaseGoingAgainUnlessItHasArrived) {
  const KnownSpeeds speeds;
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {140, 48});
  RunUnderProbe<SBUnitGroupChase>(troop, FVector2(60, 48));
  const auto haltFor = [&](FInt seconds) {
    troop.AddAttributeModifier(EAttributeType::MoveSpeed, -1, seconds, &EmptyBuffSource,
                               EAttriubteModifierType::Percentage);
  };
  field.Step(10);
  haltFor(1);
  field.Step(2);
  EXPECT_EQ(SpeedOf(troop), 0);
  field.Step(40);
  EXPECT_NEAR(SpeedOf(troop), 8, 0.01);
  EXPECT_LT(troop.GetUnitByIndex(0)->Velocity.X, -7);

  ASSERT_TRUE(field.StepUntil([&] { return SpeedOf(troop) == 0; }));
  troop.SendActionEvent(GEChasePointChanged{{20, 48}});
  haltFor(1);
  field.Step(40);
  EXPECT_EQ(SpeedOf(troop), 0) << "its members have stopped too";
}

TEST(GroupSpeed, OfZeroHaltsEveryMoveWithoutAnError) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {140, 48});
  UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 4, {40, 48});
  troop.BaseSpeed = 0;
  for (Unit* unit : troop.UnitList()) unit->BaseMoveSpeed = 0;
  troop.GetUnitByIndex(0)->SetMapPos({120, 40});
  RunUnderProbe<SBUnitGroupMarchPath>(troop, Path{{10, 48}}, true, nullptr);
  field.Step(5);
  RunUnderProbe<SBUnitGroupChaseEnemy>(troop, enemy);
  field.Step(5);
  RunUnderProbe<SBUnitGroupFormationChasing>(troop, enemy);
  field.Step(5);
  EXPECT_EQ(troop.MapPos(), FVector2(140, 48));
  EXPECT_EQ(troop.GetUnitByIndex(0)->MapPos(), FVector2(120, 40));
}

TEST(SlotKeeping, AStoppedMemberLooksAtItsSlotEvery21StepsAndRunsBackAtThriceItsSpeed) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {100, 48});
  Unit& unit = *troop.GetUnitByIndex(0);
  auto* action = Make<SBUnitGroupMoveAction>(unit);
  unit.ChangeAction(action);
  field.Step();
  unit.SendActionEvent(SBUnitGroupMarchActionStop{});
  unit.SetMapPos(unit.MapPos() + FVector2(0, 6));
  field.Step(20);
  EXPECT_EQ(action->MoveKind(), SlotKeepingAction::Kind::Stop);
  field.Step();
  EXPECT_NEAR(unit.Velocity.Y.ToDouble(), -3 * unit.MoveSpeed().ToDouble(), 0.01);
  field.Step(10);
  EXPECT_EQ(action->MoveKind(), SlotKeepingAction::Kind::FollowGroup);
  EXPECT_LT(FarthestFromSlot(troop), 1);
}

TEST(SlotKeeping, AFollowerRunsAtTwiceItsSpeedAndEndsExactlyOnItsSlot) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {100, 48});
  Unit& unit = *troop.GetUnitByIndex(0);
  unit.SetMapPos(unit.MapPos() + FVector2(0, 4));
  unit.ChangeAction(Make<SBUnitActionFollowGroup>(unit));
  field.Step();
  EXPECT_NEAR(unit.Velocity.Y.ToDouble(), -2 * unit.MoveSpeed().ToDouble(), 0.01);
  field.Step(10);
  EXPECT_EQ(unit.MapPos(), troop.CalcFormationMapPos(unit));
}

TEST(GroupChase, StopsNearItsPointAndOnlyAClickStartsItAgain) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {100, 48}, Field::AnyHero);
  troop.Hero->BaseMoveSpeed = 3;
  RunUnderProbe<SBUnitGroupChase>(troop, FVector2(80, 48));
  Unit& soldier = *troop.CharacterList()[0];
  field.Step();
  EXPECT_EQ(soldier.Velocity, FVector2::Zero);
  field.Step();
  EXPECT_EQ(soldier.Velocity, troop.Velocity());
  EXPECT_NEAR(troop.Hero->Velocity.X.ToDouble(), -3, 0.01);

  field.Step(100);
  EXPECT_NEAR(troop.MapPos().X.ToDouble(), 80 + 4.5 * 0.04 * troop.MoveSpeed().ToDouble(), 0.2);
  EXPECT_EQ(soldier.Velocity, FVector2::Zero);
  pointerMapPos = {80, 70};
  troop.SendActionEvent(ActionEventMouseClick{});
  field.Step(100);
  EXPECT_LT(DistanceBetween(troop.MapPos(), {80, 70}), 2);
  troop.SendActionEvent(GEChasePointChanged{{20, 20}});
  EXPECT_THAT(StepsThatChange(field, 10, [&] { return troop.MapPos(); }), testing::IsEmpty());
}

TEST(GroupChase, KeepsItsHeadingUntilItHasLeftTheMap) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {100, 10});
  UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 4, {30, 10});
  auto& probe = RunUnderProbe<SBUnitGroupChaseEnemy>(troop, enemy);
  enemy.SetMapPos({120, 85});
  for (Unit* unit : enemy.UnitList()) unit->SetMapPos(enemy.CalcFormationMapPos(*unit));
  ASSERT_TRUE(field.StepUntil([&] { return troop.MapPos().X < 1; }));
  EXPECT_EQ(troop.MapPos().Y, 10);
  EXPECT_TRUE(field.StepUntil([&] { return probe.Heard<GEOnChasingTargetInSight>() == 1; }));
  enemy.SetMapPos({10, 85});
  for (Unit* unit : enemy.UnitList()) unit->SetMapPos(enemy.CalcFormationMapPos(*unit));
  field.Step(12);
  EXPECT_EQ(probe.Heard<GEOnChasingTargetOutSight>(), 1);
}

TEST(GroupChase, OfTheTroopsAloneLeavesTheHeroToHisAction) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Archer, 4, {120, 48}, Field::AnyHero);
  UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 4, {30, 48});
  const Action* const before = troop.Hero->CurAction;
  RunUnderProbe<SBUnitGroupUnitsChaseEnemy>(troop, enemy);
  field.Step(3);
  EXPECT_EQ(troop.Hero->CurAction, before);
  EXPECT_LT(troop.CharacterList()[0]->Velocity.X, 0);
}

TEST(DebugTexts, TellWhatAnActionIsAfter) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Archer, 2, {100, 48});
  Unit& enemy = field.AddUnit(Side::Ai, chara::Archer, {90, 48});
  auto& path = RunUnderProbe<SBUnitGroupMovePath>(troop, std::vector<FVector2>{troop.MapPos(), {60, 48}, {40, 48}});
  EXPECT_EQ(path.Child().DebugInfo(), "WayPointNum: 2");
  auto& chase = RunUnderProbe<SBUnitGroupChaseEnemy>(troop, *enemy.Group).Child();
  EXPECT_THAT(chase.CurrentAction()->DebugInfo(), testing::StartsWith("IsChased: False\nChase Position: "));
}

TEST(EnterBattle, MembersAreScatteredFadeInAndEndStillOnTheirSlots) {
  for (int seed = 1; seed <= 10; ++seed) {
    Field field(seed);
    UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 12, {100, 48}, Field::AnyHero);
    BattleData::BattleState = EBattleState::Preparation;
    field.TakeDraws();
    troop.ChangeAction(Make<SBUnitGroupEnterBattle>(troop));
    EXPECT_EQ(field.TakeDraws(), 3 * 13);
    for (const Unit* unit : troop.UnitList())
      EXPECT_NEAR(DistanceBetween(unit->MapPos(), troop.CalcFormationMapPos(*unit)), 6, 2.01);
    EXPECT_TRUE(SBUnitGroupEnterBattle::IsEntering(troop));

    EXPECT_TRUE(field.StepUntil([&] { return !SBUnitGroupEnterBattle::IsEntering(troop); }, 40));
    field.Step(7);
    EXPECT_EQ(FarthestFromSlot(troop), 0);
    EXPECT_EQ(std::ranges::count(field.Cues<cue::FadeSprite>(), 1.f, &cue::FadeSprite::alpha), 13);
    for (const Unit* unit : troop.UnitList()) {
      EXPECT_EQ(unit->Direction, troop.StartDirection);
      EXPECT_TRUE(dynamic_cast<UnitIdleStaticAction*>(unit->CurAction));
    }
  }
}

TEST(LeaveBattle, MembersRunOffInTheFifthStepAndFadeOnce) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 3, {100, 48});
  troop.ChangeAction(Make<SBUnitGroupLeaveBattle>(troop));
  const Unit& unit = *troop.GetUnitByIndex(0);
  EXPECT_THAT(StepsThatChange(field, 12, [&] { return unit.Velocity; }), testing::ElementsAre(5));
  EXPECT_EQ(unit.Velocity, FVector2(13, 0));
  EXPECT_THAT(StepsThatChange(field, 12, [&] { return field.Cues<cue::FadeSprite>().size(); }),
              testing::ElementsAre(1));
}

}  // namespace
}  // namespace battle
