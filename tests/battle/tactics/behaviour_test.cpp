#include <gmock/gmock.h>

#include "battle/rules/battle_config.h"
#include "battle/steering/fight/group_attack.h"
#include "battle/steering/fight/volley.h"
#include "battle/steering/move/group_chase.h"
#include "battle/steering/move/march.h"
#include "battle/tactics/army_actions.h"
#include "battle/tactics/charge_attack.h"
#include "battle/tactics/preparation.h"
#include "battle/tactics/standing.h"
#include "data/tables/Characters.h"
#include "data/tables/Effects.h"
#include "tests/battle/hit_points.h"
#include "tests/battle/steering/probe.h"

namespace battle {
namespace {

using testing::ElementsAre;

void GiveBehaviour(UnitGroup& group, const BattleGroup* preferred = nullptr, std::vector<FVector2> wayPoints = {}) {
  group.ChangeAction(CreateDefaultBattleGroupAction(group, BattleGroupData::Of(group, preferred, wayPoints)));
}

// A letter for the action with which the troop is busy.
char StageOf(const UnitGroup& group) {
  if (Does<SBUnitGroupMarchPath>(group)) return 'm';
  if (Does<SBUnitGroupChaseEnemy>(group)) return 'c';
  if (Does<UnitGroupChargeAttackAction>(group)) return '!';
  if (Does<SBUnitGroupRangedAttack>(group)) return 'V';
  if (Does<SBUnitRangedGroupAttack>(group)) return 'S';
  if (Does<SBUnitGroupAttack>(group)) return 'A';
  return Does<SBUnitGroupVictory>(group) ? '*' : '?';
}

TEST(ArmyBehaviour, EachKindGoesThroughItsOwnStagesAgainstTwoEnemies) {
  // m march, c chase, ! charge; attack in melee (A), by volleys (V) or as single shooters (S); * victory.
  const std::pair<int, std::string> cases[] = {
      {chara::Swordman, "m!AcA*"},   {chara::MaceKnight, "m!AcA*"},
      {chara::Skeleton, "m!AcA*"},   {chara::SteamTank, "cAcA*"},
      {chara::Archer, "mcVcV*"},     {chara::Crossbowman, "mcScS*"},
      {chara::Ballista, "cScS*"},    {chara::WarWolf, "mcAcA*"},
      {chara::GhostRider, "mcAcA*"}, {data::ERId::CHARA_NECROMANCE, "mcAcA*"},
  };
  for (const auto& [kind, expected] : cases) {
    Field field;
    UnitGroup& troop = field.AddTroop(Side::Player, kind, 4, {125, 48});
    SetHitPoints(field.AddUnit(Side::Ai, data::ERId::CHARA_STONE_ELEMENTAL, {75, 48}), 1);
    SetHitPoints(field.AddUnit(Side::Ai, data::ERId::CHARA_STONE_ELEMENTAL, {50, 70}), 1);
    GiveBehaviour(troop);
    std::string stages;
    field.StepUntil([&] {
      if (!stages.ends_with(StageOf(troop))) stages += StageOf(troop);
      return stages.ends_with('*');
    });
    EXPECT_EQ(stages, expected) << "character " << kind;
  }
}

TEST(ArmyBehaviour, WithoutAnEnemyATroopMarchesToTheFarEdge) {
  for (const int kind : {chara::Swordman, chara::SteamTank, chara::Ballista, chara::Archer}) {
    for (const ETeamSide side : BothTeams) {
      Field field;
      UnitGroup& troop = field.AddTroop(side, kind, 1, {80, 30});
      GiveBehaviour(troop);
      field.Step(600);
      EXPECT_LT(DistanceBetween(troop.MapPos(), {side == Side::Player ? 5 : 155, 30}), 4) << kind;
      EXPECT_EQ(StageOf(troop), 'm');
    }
  }
}

TEST(ArmyBehaviour, AtTheEndOfItsPathATroopGoesForItsPreferredTargetAndNotTheNearest) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Crossbowman, 4, {140, 20});
  field.AddTroop(Side::Ai, chara::Swordman, 4, {70, 15});
  UnitGroup& preferred = field.AddTroop(Side::Ai, chara::Swordman, 4, {20, 85});
  GiveBehaviour(troop, &preferred, {{125, 20}});
  ASSERT_TRUE(field.StepUntil([&] { return troop.AttackTarget != nullptr; }));
  EXPECT_EQ(troop.AttackTarget, &preferred);
}

TEST(Retaliation, TheFirstBlowInMeleeDrawsAMarchingTroopButAShotDoesNot) {
  for (const int kind : {chara::Swordman, chara::Crossbowman}) {
    Field field;
    UnitGroup& marchers = field.AddTroop(Side::Player, data::ERId::CHARA_STONE_ELEMENTAL, 1, {120, 48});
    UnitGroup& attackers = field.AddTroop(Side::Ai, kind, 1, {60, 80});
    GiveBehaviour(marchers, nullptr, {{120, 10}});
    GiveBehaviour(attackers);
    field.Step();
    attackers.ChangeAttackTarget(marchers);
    attackers.SendActionEvent(UEMakeDamage{});
    field.Step(2);
    EXPECT_TRUE(attackers.HasMadeDamageToAttackTarget);
    EXPECT_EQ(marchers.AttackTarget, kind == chara::Swordman ? &attackers : nullptr);
  }
}

TEST(Retaliation, AChargeGivesWayToOthersButAnAttackDoesNot) {
  const struct {
    const char* name;
    bool isCharged, byItsTarget;
    char stage;
  } cases[] = {
      {"struck by its target", false, true, '!'},
      {"struck by another", false, false, 'A'},
      {"charged by its target", true, true, '!'},
      {"charged by another", true, false, 'A'},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    Field field;
    UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {120, 48});
    UnitGroup& target = field.AddTroop(Side::Ai, chara::Swordman, 4, {85, 48});
    UnitGroup& other = field.AddTroop(Side::Ai, chara::Swordman, 4, {20, 48});
    const auto provoke = [&](UnitGroup& enemy) {
      troop.SendActionEvent(c.isCharged ? ActionEvent(GEMakeChargeAttack{&enemy}) : ActionEvent(GEMadeDamage{&enemy}));
      field.Step();
    };
    GiveBehaviour(troop);
    ASSERT_TRUE(field.StepUntil([&] { return StageOf(troop) == '!'; }, 3));
    provoke(c.byItsTarget ? target : other);
    EXPECT_EQ(StageOf(troop), c.stage);
    field.Step(30);
    provoke(target);
    EXPECT_EQ(troop.AttackTarget, c.byItsTarget ? &target : &other);
  }
}

TEST(ArmyBehaviour, SaboteursCarryTheirBombsAndAllOfAWolfPackSteals) {
  Field field;
  UnitGroup& saboteurs = field.AddTroop(Side::Player, chara::Saboteur, 2, {120, 20}, Field::AnyHero);
  UnitGroup& wolves = field.AddTroop(Side::Player, chara::WarWolf, 2, {120, 60}, Field::AnyHero);
  field.Fight();
  for (const Unit* unit : saboteurs.UnitList())
    EXPECT_EQ(unit->StateBuff.Contains(EUnitStateModiferType::Suicide), !unit->IsHero());
  for (const Unit* unit : wolves.UnitList()) EXPECT_TRUE(unit->StateBuff.Contains(EUnitStateModiferType::HealthSteal));
}

TEST(ArmyBehaviour, GhostsFadeAndDieTogetherWhenTheirTimeIsUp) {
  Field field;
  UnitGroup& riders = field.AddTroop(Side::Player, chara::GhostRider, 5, {150, 20});
  UnitGroup& souls = field.AddTroop(Side::Player, data::ERId::CHARA_WUYING_SOUL, 3, {150, 60});
  GiveBehaviour(riders);
  souls.ChangeAction(Make<SplitSoulBattleAction>(souls, nullptr, std::vector<FVector2>(), nullptr, 2, false));
  EXPECT_THAT(StepsThatChange(field, 400, [&] { return riders.MemberNum() + souls.MemberNum(); }),
              ElementsAre(51, 376));
  EXPECT_TRUE(riders.IsDead() && souls.IsDead());
  EXPECT_NEAR(field.Cues<cue::Colour>().back().tint.a, 0.3, 0.01);
}

TEST(StartMove, EndsExactlyOnTheTroopsPlaceAndHandsOverToItsBehaviour) {
  for (const auto& [distance, steps] : {std::pair{3.6_fi, 46}, {0_fi, 0}}) {
    Field field;
    BattleConfig::BattleStartGroupBackDistance = distance;
    UnitGroup& troop = field.AddTroop(Side::Player, chara::Archer, 4, {120, 48});
    troop.ChangeAction(Make<UnitGroupBattleStartMoveAction>(troop, BattleGroupData::Of(troop)));
    field.StepUntil([&] { return dynamic_cast<ArcherBattleAction*>(troop.CurAction()) != nullptr; }, 100);
    EXPECT_EQ(field.Steps(), steps);
    EXPECT_EQ(troop.MapPos(), FVector2(120 - distance, 48));
    EXPECT_EQ(std::ssize(field.Cues<cue::StopEffect>()), EffectsPlayed(field, data::ERId::EFFECT_WALK_DUST));
  }
}

TEST(Preparation, ATroopWaitsWalksToItsPlaceAndStandsWithoutADraw) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 6, {130, 48});
  field.TakeDraws();
  troop.ChangeAction(Make<UnitGroupPreparationAction>(troop, FVector2(120, 48)));
  EXPECT_THAT(StepsThatChange(field, 60, [&] { return UnitGroupPreparationAction::IsWalking(troop); }),
              ElementsAre(10, 47));
  EXPECT_EQ(troop.MapPos(), FVector2(120, 48));
  for (const Unit* unit : troop.UnitList()) {
    EXPECT_LT(DistanceBetween(unit->MapPos(), troop.CalcFormationMapPos(*unit)), 1);
    EXPECT_EQ(unit->Velocity, FVector2::Zero);
  }
  EXPECT_GT(EffectsPlayed(field, data::ERId::EFFECT_WALK_DUST), 0);
  EXPECT_EQ(field.TakeDraws(), 0);
}

TEST(Preparation, ABossIsOnItsPlaceAtOnceAndMarkedUntilTheBattle) {
  Field field;
  BattleTroopParam troop(std::nullopt, BattleUnitParam(chara::Swordman), std::nullopt, 1, EFormationType::Square);
  troop.IsBoss = true;
  UnitGroup& boss = *field.Add(Side::Ai, troop, {35, 48}).AsUnitGroup();
  boss.ChangeAction(Make<UnitGroupPreparationAction>(boss, FVector2(40, 48)));
  EXPECT_EQ(boss.MapPos(), FVector2(40, 48));
  EXPECT_EQ(boss.GetUnitByIndex(0)->MapPos(), boss.CalcFormationMapPos(*boss.GetUnitByIndex(0)));
  field.Step(20);
  EXPECT_FALSE(UnitGroupPreparationAction::IsWalking(boss));
  EXPECT_EQ(EffectsPlayed(field, data::ERId::EFFECT_WALK_DUST), 0);
  const EffectId marker = field.Cues<cue::Effect>().back().id;
  boss.ChangeAction(Make<UnitGroupDebugAction>(boss));
  EXPECT_EQ(field.Cues<cue::StopEffect>().at(0).id, marker);
}

TEST(Standing, AnIdleTroopKeepsWatchButAStaticOneDoesNot) {
  Field field;
  auto& watchful = RunUnderProbe<UnitGroupIdleAction>(field.AddTroop(Side::Player, chara::Swordman, 2, {90, 20}));
  auto& still = RunUnderProbe<UnitGroupStaticIdleAction>(field.AddTroop(Side::Player, chara::Swordman, 2, {90, 40}));
  field.AddTroop(Side::Ai, chara::Swordman, 2, {85, 80});
  field.Step(3);
  EXPECT_EQ(watchful.Heard<GEAttackTargetDetected>(), 2);
  EXPECT_EQ(still.Heard<GEAttackTargetDetected>(), 0);
}

TEST(Standing, ATimedCheerCountsItsWaitAsPartOfItsTime) {
  Field field;
  auto& probe = RunUnderProbe<UnitCheerAction>(field.AddUnit(Side::Player, chara::Swordman, {90, 20}), 1, 0.5_fi);
  EXPECT_THAT(StepsThatChange(field, 28, [&] { return probe.Heard<UEActionComplete>(); }), ElementsAre(27, 28));
}

}  // namespace
}  // namespace battle
