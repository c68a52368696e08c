/*
 * Follows a troop's record from its making to a replay and back. Records are built from heroes,
 * soldiers, bosses and towers, either directly or from a map's entry through OfMap, which also
 * applies the map's factors and skill trees. Replay puts such records into a whole replay, which
 * is written as JSON, read again and compared, and then spoilt in one place after another. The
 * tables are loaded by the fixture's constructor, because both the builders and the readers look
 * up their rows.
 */
#include "battle/setup/battle_database.h"
#include "battle/setup/files/map_file.h"
#include "battle/setup/files/record_json.h"
#include "battle/setup/replay_data.h"
#include "battle/setup/troop_builders.h"
#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "state/heroes/hero_data.h"
#include "tests/battle/field.h"
#include "tests/battle/setup/errors.h"

namespace battle {
namespace {

class TroopRecords : public testing::Test {
 protected:
  static constexpr int Hero = 100, Boss = 1000, ArrowTower = 10001;
  // The pieces have the levels 11 to 14, so a mix-up between two of them shows. The soldiers' own
  // level of 1 differs from the hero's 30, to tell which of them counts.
  static constexpr BattleMapJsonTroopData Captain = {.Id = 7,
                                                     .HeroType = Hero,
                                                     .HeroLevel = 30,
                                                     .HeroStar = 3,
                                                     .HeroBreak = 2,
                                                     .HeroArmorLevel = 11,
                                                     .HeroArmorEvolve = 1,
                                                     .HeroHelmetLevel = 12,
                                                     .HeroWeaponLevel = 13,
                                                     .HeroBootsLevel = 14,
                                                     .CharacterType = chara::Archer,
                                                     .CharacterNum = 9,
                                                     .CharacterLevel = 1};

  TroopRecords() { LoadTables(); }
  static BattleTroopParam OfMap(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map = {}) {
    return CreateTroopDataByGameData(entry, map).Param;
  }

  // The ids 1 and 2 run on across both teams, since a group's id may not come twice in a replay.
  // Positions with fractions and a negative one put the number format to the test.
  static ReplayJsonData Replay() {
    ReplayJsonData replay = {.Seed = 512, .MapWidth = 160, .MapHeight = 96, .HeroCastOrder = {4}};
    replay.Team1GroupData = {{1, OfMap(Captain), {120.3_fi, -0.5_fi}, {-1, 0}, 2, {{90, 40.1_fi}, {70, 40}}}};
    replay.Team2GroupData = {
        {2, OfMap({.TowerType = ArrowTower, .TowerLevel = 9, .TowerHpFactor = 150}), {30, 40}, {1, 0}}};
    // Frame 80 goes in before 20, and the text has it first too: the last test turns the second
    // entry's frame into 80 to get a duplicate. Of its two operators the second has no param,
    // which is written as null.
    replay.OperatorDic[80] = {{BattleOperator::EKind::CastHeroSkill, 9, 80}, {.Frame = 80}};
    replay.OperatorDic[20] = {{BattleOperator::EKind::SetAutomaticBattle, 1, 20}};
    replay.Terms = {.Ai = {.StartManaPoint = 9, .StartManaPointPercentage = 40, .SkillPointAddRate = 1.5_fi},
                    .EnemyHeroCastSkillWeight = {{7, 3}},
                    .Rules = BattleRules::Read(
                        JsonReader(BattleFile{"rules", R"([{"rule": "WinBattleSurviveRule", "factor": 30}])"}))};
    return replay;
  }
};

TEST_F(TroopRecords, TakeTheirShapeFromWhoIsInThem) {
  // The constructor is asked for 5 soldiers, but with none to be had the number becomes 0. The
  // troop then moves at the hero's speed and can't charge.
  const BattleTroopParam lone(BattleHeroParam(Hero), {}, {}, 5, EFormationType::Cone);
  EXPECT_EQ(std::tuple(lone.CharacterNum, lone.CharacterType, lone.HeroType), std::tuple(0, 0, Hero));
  EXPECT_EQ(lone.ChargeMaxSpeed, 0);
  EXPECT_EQ(lone.MoveSpeed, lone.HeroParam->MoveSpeed);

  // As soon as there are soldiers they set the pace, and the hero rides along at their speed.
  const BattleTroopParam riders(BattleHeroParam(Hero), BattleUnitParam(chara::MaceKnight), {}, 5, EFormationType::Cone);
  EXPECT_EQ(riders.ArmyType, EArmyType::Rider);
  EXPECT_EQ(riders.MoveSpeed, riders.CharacterParam->MoveSpeed);
  EXPECT_GT(riders.ChargeMaxSpeed, riders.MoveSpeed);

  const BattleTroopParam boss = OfMap({.CharacterType = Boss, .CharacterNum = 1, .CharacterLevel = 5});
  EXPECT_TRUE(boss.IsBoss);
  // A boss has its charge speed from the row of its type, which is found through its own row.
  EXPECT_EQ(boss.ChargeMaxSpeed, FInt(data::BossTypeCsvData::ChargeMaxSpeed(data::BossCsvData::BossType(Boss))));

  const BattleTowerParam tower(ArrowTower, 1, 1);
  // A tower overrules what it is given: the 5 soldiers become 0 and Square becomes None.
  const BattleTroopParam standing({}, {}, tower, 5, EFormationType::Square);
  EXPECT_EQ(std::pair(standing.CharacterNum, standing.FormationType), std::pair(0, EFormationType::None));
  // A hero and a tower in one troop are refused, and so is a hero's id where a soldier's or a
  // boss's is needed.
  EXPECT_EQ(ErrorOf([&] { BattleTroopParam(BattleHeroParam(Hero), {}, tower, 0, {}); }), "Can not handle");
  EXPECT_EQ(ErrorOf([&] { BattleDatabase::GetTroopParamByCsvCharacterInfo(Hero, 3, {}); }), "Can not handle");
}

TEST_F(TroopRecords, TowersGrowFromLevelZero) {
  // The row has 1170 hit points and 18 damage, which grow by 90 and 1.7109; the second star makes that 1.25 times.
  const BattleTowerParam base(ArrowTower, 0, 8);
  // Stars multiply the growth, not the base. At level 0 nothing has grown, so even 8 stars leave
  // the row's own values.
  EXPECT_EQ(std::pair(base.HitPoint, base.Damage), std::pair(1170, FInt(18)));
  const BattleTowerParam grown(ArrowTower, 3, 2);
  // Level 3 adds 3 * 90 * 1.25 = 337.5 to 1170, and 1507.5 is cut to 1507. The damage is 18 + 3 *
  // 1.7109 * 1.25 = 24.4, cut to 24.
  EXPECT_EQ(std::pair(grown.HitPoint, grown.Damage), std::pair(1507, FInt(24)));
  EXPECT_THROW(BattleTowerParam(ArrowTower, 1, 0), std::runtime_error);
}

TEST_F(TroopRecords, AMapsHeroWearsHisPiecesAndLeadsSoldiersOfHisOwnRank) {
  const BattleTroopParam troop = OfMap(Captain);
  const BattleHeroParam& hero = *troop.HeroParam;
  EXPECT_EQ(std::tuple(hero.ArmorLevel, hero.ArmorEvolve, hero.HelmetLevel, hero.WeaponLevel, hero.BootsLevel),
            std::tuple(11, 1, 12, 13, 14));
  // The entry's Id becomes the hero's DId. His army type comes from the archers he leads here.
  EXPECT_EQ(std::tuple(hero.DId, hero.SkillLevel, hero.ArmyType), std::tuple(7, 3, EArmyType::Ranged));
  // The soldiers have the hero's level 30 and his 2 breaks; the level 1 in their own entry is
  // passed over.
  EXPECT_EQ(std::pair(troop.CharacterParam->Level, troop.CharacterParam->BreakCount), std::pair(30, 2));

  // A skill tree helps its own kind: the archers' tree raises their hit points, while the other
  // two leave the troop equal to the one without any.
  EXPECT_GT(OfMap(Captain, {.SkillTreeArcher = 8}).CharacterParam->HitPoint, troop.CharacterParam->HitPoint);
  EXPECT_EQ(OfMap(Captain, {.SkillTreeInfantry = 8, .SkillTreeKnight = 8}), troop);

  BattleMapJsonTroopData alone = Captain;
  alone.CharacterType = 0;
  EXPECT_FALSE(OfMap(alone).CharacterParam);
  // With no soldiers to go by, the army type falls back to the kind that the hero's row names.
  EXPECT_EQ(OfMap(alone).ArmyType, UnitHelper::GetUnitArmyType(data::HeroesCsvData::CharacterType(Hero)));
}

TEST_F(TroopRecords, AMapsFactorsScaleButNeverBelowNothing) {
  const BattleTroopParam plain = OfMap(Captain);
  BattleMapJsonTroopData entry = Captain;
  // Factors are percentages: 150 makes one and a half times the value and 200 doubles it. A
  // negative one is allowed in the entry and must end at 0, not turn a blow into healing.
  entry.HeroHpFactor = 150;
  entry.HeroMagicFactor = 200;
  entry.HeroDamageFactor = -50;
  entry.CharacterHpFactor = 0;
  entry.CharacterArmorFactor = 50;
  const BattleTroopParam scaled = OfMap(entry);
  EXPECT_EQ(scaled.HeroParam->HitPoint, plain.HeroParam->HitPoint * 3 / 2);
  EXPECT_EQ(scaled.HeroParam->MagicDamage, plain.HeroParam->MagicDamage * 2);
  EXPECT_EQ(scaled.HeroParam->Damage, 0);
  // No factor was set for the hero's armour, and the soldiers' factor of 50 must not reach it.
  EXPECT_EQ(scaled.HeroParam->Armor, plain.HeroParam->Armor);
  // Hit points stop at 1 even with a factor of 0, whereas damage may fall to 0.
  EXPECT_EQ(scaled.CharacterParam->HitPoint, 1);
  EXPECT_EQ(scaled.CharacterParam->Armor, plain.CharacterParam->Armor / 2);
}

TEST_F(TroopRecords, HeroesCompareByBreaksBeforeLevels) {
  const auto troopOf = [](int id, int level, int breaks) {
    // The ids run against the expected results: in the first check the troop with id 9 must come
    // out lower than id 1, in the second id 1 higher than id 9. An order by id would fail both.
    return BattleTroopData{id, BattleTroopParam(state::HeroData({.id = Hero, .level = level, .breakLevel = breaks}))};
  };
  EXPECT_LT(CompareTo(troopOf(9, 50, 0), troopOf(1, 10, 1)), 0);
  EXPECT_GT(CompareTo(troopOf(1, 50, 1), troopOf(9, 10, 1)), 0);
  // A tower has no breaks or levels of a hero to compare, so the ids decide: 9 is above 1.
  EXPECT_GT(CompareTo(troopOf(9, 1, 0), {1, OfMap({.TowerType = ArrowTower})}), 0) << "by id";
}

TEST_F(TroopRecords, HaveTheirKeysInAFixedOrder) {
  const core::JSONObject troop = ToJsonObject(OfMap(Captain));
  EXPECT_EQ(fmt::to_string(fmt::join(troop.keys, " ")),
            "hero_param character_param passive_skill character_num formation_type formation_space_x "
            "formation_space_y move_speed move_speed_accele charge_max_speed charge_accele army_type is_ranged "
            "attack_radius character_type hero_type is_boss is_hero_dead is_troop_dead dead_character_num");
  // The counts catch a field that was added to or dropped from the record without a change to this
  // test.
  EXPECT_EQ(troop["character_param"].Count(), 29);
  EXPECT_EQ(troop["hero_param"].Count(), 49);
  // A hero's record without its did is still read, and -1 marks that he has none.
  EXPECT_EQ(FromJsonObject<BattleTroopParam>(JsonReader(Edited(troop, "hero_param/did", ""))).HeroParam->DId, -1);
}

TEST_F(TroopRecords, ComeBackFromAReplayReadyToFight) {
  const ReplayJsonData written = Replay();
  const std::string text = written.ToJsonObject().ToString();
  // This is the start position's y of -0.5: -32768 parts of 65536, with a high part of -1 that
  // carries the sign.
  EXPECT_THAT(text, testing::HasSubstr(R"("yh":-1,"yl":-32768})"));
  EXPECT_THAT(text, testing::HasSubstr(R"({"kind":0,"param":null,"frame":80})"));
  ReplayJsonData read = ReplayJsonData::Read({"test", text});
  // Writing again what was read must give the same text to the letter, which covers the fields
  // that the comparisons below pass over.
  EXPECT_EQ(read.ToJsonObject().ToString(), text);

  // The factors by which the records were scaled are not written, so they don't compare equal.
  read.Team1GroupData[0].TroopParam.HeroParam->ResetFactors();
  read.Team1GroupData[0].TroopParam.CharacterParam->ResetFactors();
  // The tower was made with a factor of 150 percent, so 1.5 is what the read record lacks.
  read.Team2GroupData[0].TroopParam.TowerParam->HPFactor = 1.5_fi;
  EXPECT_EQ(read.Team1GroupData, written.Team1GroupData);
  EXPECT_EQ(read.Team2GroupData, written.Team2GroupData);
}

TEST_F(TroopRecords, TheReadersBoundsAdmitEveryRealFighter) {
  // Writes a troop and reads it back, expecting no error. A failure prints the entry, so the row
  // at fault can be found in the loops below.
  const auto expectAdmitted = [](const BattleMapJsonTroopData& entry) {
    const JsonReader json(ToJsonObject(OfMap(entry)), "test");
    EXPECT_EQ(ErrorOf([&] { FromJsonObject<BattleTroopParam>(json); }), "") << entry.ToJsonObject().ToString();
  };
  // Goes through the table itself, so a new row is covered without a change here. High levels,
  // full stars and ten times the hit points push the values up to where a bound set too tight
  // would refuse them.
  for (const auto& [id, row] : data::HeroesCsvData::Data)
    expectAdmitted({.HeroType = id, .HeroLevel = 150, .HeroStar = 8, .HeroBreak = 9, .HeroHpFactor = 1000});
  for (const auto& [id, row] : data::CharactersCsvData::Data)
    expectAdmitted({.CharacterType = id, .CharacterNum = 50, .CharacterLevel = 150, .CharacterStar = 8});
  for (const auto& [id, row] : data::BossCsvData::Data)
    expectAdmitted(
        {.CharacterType = id, .CharacterNum = 1, .CharacterLevel = 150, .CharacterStar = 8, .CharacterHpFactor = 1000});
}

TEST_F(TroopRecords, AReplayNamesWhatIsWrong) {
  // Id 1 is taken by the first team, so giving it to a group of the second is a duplicate. Without
  // its hero_param the first group still names a hero_type, and the error points there, at the
  // value that has nothing behind it. The null param is refused because the operator is
  // CastHeroSkill; the one after it has null in the sound replay.
  ExpectRefused(
      Replay().ToJsonObject(),
      {{"map_width", "1000000", "map_width: "},
       {"map_height", "90", "map_height: must be a multiple of 8"},
       {"team2_group_data/0/id", "1", "team2_group_data[0].id: 1 comes twice"},
       {"team2_group_data/0/id", "0", "team2_group_data[0].id: 0 is not from 1"},
       {"team2_group_data/0/troop_param/tower_param", "", "team2_group_data[0].troop_param: "},
       {"team2_group_data/0/troop_param/tower_param/stars", "9", "team2_group_data[0].troop_param.tower_param.stars: "},
       {"team1_group_data/0/start_position/xh", "70000", "team1_group_data[0].start_position: "},
       {"team1_group_data/0/way_points/1/yl", "4294967295", "team1_group_data[0].way_points[1].yl: "},
       {"team1_group_data/0/troop_param/character_num", "99999999", "team1_group_data[0].troop_param.character_num: "},
       {"team1_group_data/0/troop_param/hero_param", "", "team1_group_data[0].troop_param.hero_type: "},
       {"team1_group_data/0/troop_param/hero_param/rid", "2", "team1_group_data[0].troop_param.hero_param.rid: "},
       {"team1_group_data/0/troop_param/hero_param/attack_speed/l", "0",
        "team1_group_data[0].troop_param.hero_param.attack_speed: "},
       {"team1_group_data/0/troop_param/hero_param/attack_animation_damage_frame", "[]",
        "team1_group_data[0].troop_param.hero_param.attack_animation_damage_frame: "},
       {"battle_operators/1/frame", "80", "battle_operators[1].frame: 80 comes twice"},
       {"terms/ai/start_mana_point", "99999999", "terms.ai.start_mana_point: "},
       {"terms/rules/0/factor", "0", "terms.rules[0].factor: "},
       {"battle_operators/0/operators/0/param", "null", "battle_operators[0].operators[0].param: "}},
      ReplayJsonData::Read);
}

}  // namespace
}  // namespace battle
