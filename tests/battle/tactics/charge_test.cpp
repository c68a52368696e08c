#include <gmock/gmock.h>

#include "battle/steering/move/group_chase.h"
#include "battle/tactics/charge_attack.h"
#include "data/tables/Effects.h"
#include "tests/battle/steering/probe.h"

namespace battle {
namespace {

using namespace data::ERId;

const UnitGroupChargeAttackAction& ChargeOf(const UnitGroupAction& parent) {
  return static_cast<const UnitGroupChargeAttackAction&>(*parent.CurrentAction());
}

TEST(Charge, SharesItsDamageAmongShooters) {
  const std::vector<int> cases[] = {{15}, {30, 30}, {22, 22, 45}, {30, 30, 30, 30}, {37, 37, 25, 25, 25}};
  for (const std::vector<int>& shares : cases)
    for (int i = 0; i < std::ssize(shares); ++i)
      EXPECT_EQ(UnitGroupChargeAttackAction::DamageToRanged(10, i, std::ssize(shares)), shares[i]);
}

TEST(Charge, HurtsAndThrowsOnlyAnArmyTypeThatItBeats) {
  const struct {
    int charger, defender;
    int drawsForEachVictim;  // 0: nobody is hurt
  } cases[] = {
      {chara::MaceKnight, chara::Archer, 3},   {chara::MaceKnight, chara::Crossbowman, 1},
      {chara::Swordman, chara::MaceKnight, 1}, {chara::MaceKnight, chara::Swordman, 0},
      {chara::Swordman, chara::Swordman, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(fmt::format("{} charges {}", c.charger, c.defender));
    Field field;
    UnitGroup& troop = field.AddTroop(Side::Player, c.charger, 6, {110, 48});
    UnitGroup& enemy = field.AddTroop(Side::Ai, c.defender, 9, {75, 48});
    MakeTough(enemy);
    auto& warned = RunUnderProbe<DefaultUnitGroupAction>(enemy);
    auto& probe = RunUnderProbe<UnitGroupChargeAttackAction>(troop, enemy);
    field.TakeDraws();
    ASSERT_TRUE(field.StepUntil([&] { return ChargeOf(probe).HasAttacked(); }, 100));

    int victims = 0;
    for (const Unit* unit : enemy.UnitList()) {
      victims += !unit->IsFullHp();
      EXPECT_EQ(unit->Status == EBattleObjStatus::Abnormal, !unit->IsFullHp());
      if (!unit->IsFullHp() && c.defender == chara::MaceKnight)
        EXPECT_EQ(unit->MaxHitPoint - unit->CurHitPoint, troop.GetUnitByIndex(0)->Damage());
    }
    EXPECT_EQ(victims > 0, c.drawsForEachVictim > 0);
    EXPECT_EQ(field.TakeDraws(), victims * c.drawsForEachVictim);
    EXPECT_EQ(warned.Heard<GEMakeChargeAttack>(), 1);
    probe.ExitCurrentAction();
    EXPECT_EQ(EffectsPlayed(field, EFFECT_CHARGE_SUCCEED), victims > 0);
    EXPECT_EQ(EffectsPlayed(field, EFFECT_CHARGE_FAILED_BLUE), victims == 0);
  }
}

TEST(Charge, RunsInFormationUpToItsTopSpeedAndLeavesNothingBehind) {
  Field field;
  UnitGroup& troop = field.AddTroop(Side::Player, chara::MaceKnight, 6, {130, 48});
  UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 6, {70, 48});
  const FInt speed = troop.BaseSpeed;
  troop.ChargeMaxSpeed = speed * 3 / 2;  // so that he reaches it before the enemy
  auto& probe = RunUnderProbe<UnitGroupChargeAttackAction>(troop, enemy);
  field.Step(10);
  EXPECT_EQ(troop.BaseSpeed, speed) << "the enemy is too far for the run-up";
  ASSERT_TRUE(field.StepUntil([&] { return troop.BaseSpeed > troop.ChargeMaxSpeed; }, 80));
  EXPECT_THAT(StepsThatChange(field, 5, [&] { return troop.BaseSpeed; }), testing::IsEmpty());
  for (const Unit* unit : troop.UnitList())
    EXPECT_LT(DistanceBetween(unit->MapPos(), troop.CalcFormationMapPos(*unit)), 2);

  probe.ExitCurrentAction();
  EXPECT_EQ(troop.BaseSpeed, speed);
  EXPECT_EQ(troop.AttackTarget, nullptr);
  EXPECT_EQ(EffectsPlayed(field, EFFECT_CHARGE_TRIANGLE_BLUE), 1);
  EXPECT_EQ(EffectsPlayed(field, EFFECT_CHARGE_FAILED_BLUE), 1);
  EXPECT_EQ(std::ssize(field.Cues<cue::StopEffect>()), 1 + EffectsPlayed(field, EFFECT_WALK_DUST));
  Unit& rider = *troop.GetUnitByIndex(0);
  rider.CurAction->Exit();
  EXPECT_FALSE(rider.AiMovment);
  EXPECT_LE(rider.Velocity.Magnitude(), rider.MoveSpeed());
}

TEST(Charge, IsGivenUpAfterFourSecondsOrWhenTheEnemyKeepsDrawingAway) {
  for (const bool drawsAway : {false, true}) {
    Field field;
    UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {150, 48});
    UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 4, {60, 48});
    troop.BaseSpeed = 1;
    auto& probe = RunUnderProbe<UnitGroupChargeAttackAction>(troop, enemy);
    field.StepUntil([&] {
      if (drawsAway) {
        for (Unit* unit : enemy.UnitList()) unit->SetMapPos(unit->MapPos() - FVector2(1, 0));
        enemy.UpdateCharacterAndHeroCenter();
      }
      return probe.Heard<GEActionComplete>() > 0;
    });
    EXPECT_EQ(field.Steps(), drawsAway ? 22 : 102);
    EXPECT_FALSE(ChargeOf(probe).HasAttacked());
  }
}

TEST(Charge, StartsItsStrikeAtAHeroOnlyWhenHeIsAlone) {
  for (const int soldiers : {0, 1}) {
    Field field;
    UnitGroup& troop = field.AddTroop(Side::Player, chara::Swordman, 4, {110, 48});
    UnitGroup& enemy = field.AddTroop(Side::Ai, chara::Swordman, 1, {60, 48}, Field::AnyHero);
    if (soldiers == 0) Slay(*enemy.CharacterList()[0]);
    enemy.Hero->SetMapPos({100, 48});
    auto& probe = RunUnderProbe<UnitGroupChargeAttackAction>(troop, enemy);
    field.Step(20);
    EXPECT_EQ(ChargeOf(probe).HasAttacked(), soldiers == 0);
  }
}

}  // namespace
}  // namespace battle
