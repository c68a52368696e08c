/*
 * Covers what a unit gets from its table record: its values, its creation, and the special
 * behaviour of illusions and monsters. Tests that need a living unit put it on a Field, while
 * those that just question UnitHelper load the tables themselves. The record id decides which
 * table answers, so one getter can serve characters, heroes or bosses.
 */
#include <gmock/gmock.h>

#include "battle/units/special_units.h"
#include "data/tables/Animation.h"
#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "tests/battle/field.h"

namespace battle {
namespace {

using testing::ThrowsMessage;

constexpr int BlueIllusion = 34, RedIllusion = 35;

TEST(UnitKinds, EveryCharacterAndHeroCanTakeTheField) {
  Field field;
  for (auto [rid, key] : data::CharactersCsvData::RecordIdValue)
    EXPECT_EQ(field.AddUnit(Side::Ai, rid, {50, 50}).UnitTargetType(), EUnitTargetType::Troop) << key;
  for (auto [rid, key] : data::HeroesCsvData::RecordIdValue) {
    const Hero& hero = field.AddHero(Side::Player, rid, {90, 50});
    EXPECT_TRUE(hero.IsHero() && hero.CanCastSkill() && hero.CastTicks.NexusEffect > 0) << key;
  }
  // One step with all of them on the field runs each kind's update too, in a crowd where the
  // characters share one spot and the heroes another.
  field.Step();
}

TEST(UnitKinds, ValuesComeFromTheRightTable) {
  LoadTables();
  constexpr int Wolf = 1004, Monk = 22;
  // A boss draws on two records: its own for the hit points, and that of its type for the radius
  // and the effects.
  const auto& wolfType = data::BossTypeCsvData::At(data::BossCsvData::BossType(Wolf));
  EXPECT_EQ(UnitHelper::GetMaxHitPoint(Wolf), data::BossCsvData::Hitpoints(Wolf));
  EXPECT_EQ(UnitHelper::GetColliderRadius(Wolf), FInt(wolfType.ColliderRadius));
  // Compares addresses, so the getter must hand out the table's own object and not an equal copy.
  EXPECT_EQ(&UnitHelper::GetNormalAttackEffectId(Wolf), &wolfType.EffectNormalAttack);
  EXPECT_EQ(UnitHelper::GetUnitArmyType(Wolf), EArmyType::None);

  const auto& hero = data::HeroesCsvData::At(Field::AnyHero);
  EXPECT_EQ(UnitHelper::GetHeight(Field::AnyHero), hero.Height);
  EXPECT_EQ(UnitHelper::GetAttackAnimationDamageFrame(Field::AnyHero),
            data::AnimationCsvData::AttackFrameArray(hero.Animation));

  EXPECT_EQ(UnitHelper::GetUnitArmyType(chara::MaceKnight), EArmyType::Rider);
  EXPECT_EQ(UnitHelper::GetUnitFlag(chara::Archer), EUnitFlag::Ranged);
  EXPECT_EQ(UnitHelper::GetDamageType(Monk), EDamageType::Magical);
  EXPECT_EQ(UnitHelper::GetDamageType(Field::AnyHero), EDamageType::Physical);
}

TEST(UnitKinds, AnUnknownRecordIsNamedInTheError) {
  LoadTables();
  using Error = std::runtime_error;
  // A plain string given to ThrowsMessage must equal the whole message, so the different wordings
  // are part of what is tested.
  EXPECT_THAT([] { UnitHelper::GetColliderRadius(3); }, ThrowsMessage<Error>("Can not handle rid 3"));
  EXPECT_THAT([] { UnitHelper::GetUnitFlag(0); }, ThrowsMessage<Error>("Can not handle rid value 0"));
  EXPECT_THAT([] { UnitHelper::CreateInstance(0); }, ThrowsMessage<Error>("Can not create unit by rid 0"));
}

TEST(UnitKinds, AnIllusionIgnoresOneTypeOfDamage) {
  Field field;
  Unit& blue = field.AddUnit(Side::Ai, BlueIllusion, {50, 50});
  Unit& red = field.AddUnit(Side::Ai, RedIllusion, {50, 60});
  Unit& attacker = field.AddUnit(Side::Player, chara::Swordman, {60, 50});
  // MadeDamage returns the points that took effect. With the swordsman's own type the blue
  // illusion loses nothing and the red one all 7; once he deals magical damage the two swap.
  EXPECT_EQ(blue.MadeDamage(attacker, 7, true, true), 0);
  EXPECT_EQ(red.MadeDamage(attacker, 7, true, true), 7);
  attacker.DamageType = EDamageType::Magical;
  EXPECT_EQ(blue.MadeDamage(attacker, 7, true, true), 7);
  EXPECT_EQ(red.MadeDamage(attacker, 7, true, true), 0);
}

TEST(UnitKinds, AnIllusionsBlowSplashesOnEnemiesBesideItsTarget) {
  Field field;
  Unit& illusion = field.AddUnit(Side::Ai, BlueIllusion, {48, 50});
  Unit& target = field.AddUnit(Side::Player, chara::Swordman, {50, 50});
  // At 3.5 units from the target he loses as much as the target itself. The one at 5 units is
  // spared, and so is the illusion's comrade, though he stands just 1 unit away.
  Unit& beside = field.AddUnit(Side::Player, chara::Swordman, {50, 53.5_fi});
  Unit& far = field.AddUnit(Side::Player, chara::Swordman, {50, 45});
  Unit& comrade = field.AddUnit(Side::Ai, chara::Swordman, {51, 50});
  illusion.DoAttack(target);
  EXPECT_FALSE(target.IsFullHp());
  EXPECT_EQ(beside.CurHitPoint, target.CurHitPoint);
  EXPECT_TRUE(far.IsFullHp() && comrade.IsFullHp());
}

TEST(UnitKinds, MonstersShowTheirEffectsAheadOfThem) {
  struct Case {
    int rid, attackIndex, effect, distance;
  };
  // The distance belongs to the attack, not to the target: the hero stands 4 units away, yet the
  // effect of record 38 appears 25 units ahead. Record 43 shows a different effect for each of the
  // two attack indices tried.
  const Case cases[] = {
      {chara::SteamTank, 0, 10116, 1}, {38, 0, 10110, 25}, {41, 1, 10111, 10}, {43, 0, 10127, 15}, {43, 1, 10128, 15}};
  for (const Case& c : cases) {
    Field field;
    Unit& monster = field.AddUnit(Side::Ai, c.rid, {50, 50});
    monster.DoAttack(c.attackIndex, field.AddHero(Side::Player, Field::AnyHero, {54, 50}));
    const auto effects = field.Cues<cue::Effect>();
    const auto shown = std::ranges::find(effects, c.effect, &cue::Effect::rid);
    // Must end the test on failure, because the next check reads through the iterator.
    ASSERT_NE(shown, effects.end()) << c.effect;
    EXPECT_EQ(shown->mapPos, monster.MapPos() + monster.Direction * c.distance);
  }
}

}  // namespace
}  // namespace battle
