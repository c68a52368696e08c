/*
 * Checks the readers of a map and of a player's troops, and the writer of a map's overview.
 * SmallMap and SmallPlayer build sound trees, Edited changes one path in them, and the result goes
 * through Read as text, just as a file would. Some tests look at the defaults that fill a gap;
 * others pass a list of edits to ExpectRefused, which first reads the unspoilt tree, so a fault in
 * the samples themselves shows up before an edit is blamed.
 */
#include "battle/setup/files/map_file.h"

#include "battle/setup/battle_database.h"
#include "battle/setup/files/json_reader.h"
#include "data/tables/Heroes.h"
#include "state/heroes/equipment_data.h"
#include "tests/battle/field.h"
#include "tests/battle/setup/errors.h"

namespace battle {
namespace {

using core::JSONObject;

// A hero with spearmen, archers on their own, and a tower.
JSONObject SmallMap() {
  // The tables must be there before anything is read, since the readers check ids such as
  // hero_type against their rows.
  LoadTables();
  BattleMapJsonData map = {.AvaliableGrid = {20, 21, 22, 23, 24}, .Width = 160, .Height = 96, .MaxFightingHeroNum = 2};
  map.EnemyTroopsData = {
      {.Id = 1, .HeroType = 100, .HeroLevel = 10, .HeroStar = 2, .CharacterType = 1, .CharacterNum = 6},
      {.Id = 2, .CharacterType = 2, .CharacterNum = 4, .CharacterLevel = 3, .CharacterStar = 5, .CharacterBreak = 1},
      {.Id = 3, .TowerType = 10001, .TowerLevel = 4, .TowerStar = 1}};
  map.EnemyHeroesCastSkillWeight = {{2, 5}, {1, 7}};
  // The fractions are there for the rounding test: 30.75 and -0.5 must lose them on the way
  // through the file.
  map.WavesData = {{.Enemies = {{1, {{30.75_fi, 40}, {1, -0.5_fi}}}, {3, {{20, 20}, {1, 0}}}}}};
  return map.ToJsonObject();
}

JSONObject SmallPlayer() {
  LoadTables();
  // Hero 3 leaves out nearly everything, to show the defaults. Hero 4 has an equipment level far
  // beyond the usual, to show what evolve level follows from it.
  return JSONObject::Parse(R"({"heroes": [
      {"id": 3, "rid": 100, "level": 5, "formation_type": "Wings"},
      {"id": 4, "rid": 101, "level": 5, "chara_type": 2, "equipment_level": 999, "formation_type": "Cone"}],
    "fighting_heroes": [4, 3]})");
}

TEST(MapFile, HasDefaultsAndRoundsPositions) {
  // Without a value the key is taken away, so a call with a path alone shows the default.
  const auto read = [](std::string_view path, std::string_view value = "") {
    return BattleMapJsonData::Read(Edited(SmallMap(), path, value));
  };
  EXPECT_EQ(read("avaliable_grids").AvaliableGrid.front(), 20);
  EXPECT_EQ(read("avaliable_grids").AvaliableGrid.size(), 15u);
  EXPECT_EQ(read("max_fighting_hero_num").MaxFightingHeroNum, 5);
  // The same key has two defaults: soldiers under a hero take his stars, here 2, and those on
  // their own get 3.
  EXPECT_EQ(read("enemy_army/0/chara_star").EnemyTroopsData[0].CharacterStar, 2) << "the hero's";
  EXPECT_EQ(read("enemy_army/1/chara_star").EnemyTroopsData[1].CharacterStar, 3);
  EXPECT_EQ(read("enemy_army/1/chara_break").EnemyTroopsData[1].CharacterBreak, 0);
  EXPECT_EQ(read("enemy_army/2/tower_star").EnemyTroopsData[2].TowerStar, 3);

  using enum EFormationType;
  // A formation's name counts in any mix of capitals, an unknown name becomes Square, and a number
  // in quotes is taken as the formation's number.
  for (auto [text, formation] : {std::pair{R"("wINGS")", Wings}, {R"("Triangle")", Square}, {R"("3")", Round}})
    EXPECT_EQ(read("enemy_army/1/formation_type", text).EnemyTroopsData[1].FormationType, formation) << text;

  const auto slotWith = [&](const char* y) {
    return read("waves/0/troop/0/slot/pos_y", y).WavesData[0].Enemies[0].Slot;
  };
  // Writing takes the floor, so 30.75 became 30 and -0.5 became -1. Reading 2.5 gives 2 and 3.5
  // gives 4, because a half goes to the even neighbour.
  EXPECT_EQ(slotWith("2.5"), (BattleMapSlot{{30, 2}, {1, -1}})) << "written rounded down, read to the nearest even";
  EXPECT_EQ(slotWith("3.5").StartPosition.Y, 4);
}

TEST(MapFile, NamesWhatIsWrong) {
  // Setting up the database belongs to the trial, so a fault counts as found whether reading or
  // setting up names it.
  const auto setUp = [](const BattleFile& file) {
    BattleDatabase::InitByBattleMapJsonData(BattleMapJsonData::Read(file), Side::Ai);
    BattleDatabase::Clear();
  };
  // An edit breaks one rule at a time where it can. Width 164 is within 112 to 512 but leaves 4
  // when divided by 8; 800000000 is a multiple of 8, so the range alone can refuse it. Of the
  // towers, the first edit gives a hero's troop a tower as well, and the second leaves a troop
  // with nobody in it.
  ExpectRefused(SmallMap(),
                {{"version", "", "version: is missing"},
                 {"width", "164", "width: must be a multiple of 8"},
                 {"width", "800000000", "width: 800000000 is not from 112 to 512"},
                 {"height", "1e99", "height: "},
                 {"height", R"("96")", "height: must be a number"},
                 {"avaliable_grids/1", "35", "avaliable_grids[1]: "},
                 {"enemy_army", "{}", "enemy_army: must be an array"},
                 {"enemy_army/1", "7", "enemy_army[1]: must be an object"},
                 {"enemy_army/1/id", "1", "enemy_army[1].id: 1 comes twice"},
                 {"enemy_army/0/hero_type", "99", "enemy_army[0].hero_type: its table has no row 99"},
                 {"enemy_army/0/hero_star", "0", "enemy_army[0].hero_star: "},
                 {"enemy_army/0/hero_break", "90", "enemy_army[0]"},
                 {"enemy_army/0/chara_type", "1000", "enemy_army[0].chara_type: "},
                 {"enemy_army/0/tower_type", "10001", "enemy_army[0].tower_type: Can not handle"},
                 {"enemy_army/2/tower_type", "0", "enemy_army[2].tower_type: Can not handle"},
                 {"enemy_army/1/chara_num", "2000000000", "enemy_army[1].chara_num: "},
                 {"enemy_army/1/chara_num", "0", "enemy_army[1].chara_num: "},
                 {"enemy_army/1/formation_type", R"("None")", "enemy_army[1].formation_type: "},
                 {"hero_cast_skill_weight/1/id", "2", "hero_cast_skill_weight[1].id: 2 comes twice"},
                 {"waves/0/troop/1/id", "9", "waves[0].troop[1].id: enemy_army has no troop 9"},
                 {"waves/0/troop/1/slot/pos_x", "161", "waves[0].troop[1].slot.pos_x: "},
                 {"waves/0/troop/1/slot/dir_x", "0", "waves[0].troop[1].slot.dir_x: "},
                 {"waves/0/troop/1/slot/dir_y", "900", "waves[0].troop[1].slot.dir_y: "},
                 {"skill_tree/knight", "17", "skill_tree.knight: "}},
                setUp);
  // The text ends right after 16, which might be the start of 160, so the number can't be trusted
  // and the error names its key.
  EXPECT_EQ(ErrorOf([&] { setUp({"test", R"({"version": 1, "width": 16)"}); }),
            "test: width: the file breaks off after this key");
  // Three million open brackets must end in an error. A parser that calls itself for each of them
  // without a limit would run out of stack and take the whole test program down.
  EXPECT_THAT(ErrorOf([&] { setUp({"test", std::string(3'000'000, '[')}); }), testing::HasSubstr("too many"));
}

TEST(PlayerFile, FillsInWhatAHeroLeavesOut) {
  engine::LogCapture log;
  // An id that no hero has is logged and left out, so hero 3 moves up from the third place to
  // index 1.
  const auto player = BattleMapPlayerJsonData::Read(Edited(SmallPlayer(), "fighting_heroes", "[4, 9, 3]"));
  EXPECT_TRUE(log.Contains("Can not find hero id 9"));
  ASSERT_EQ(player.fighting_heroes.size(), 2u);
  const BattleMapPlayerHeroData& plain = player.fighting_heroes[1];
  EXPECT_EQ(std::tuple(plain.Id, plain.Star, plain.Break, plain.EquipmentLv, plain.EquipmentEvolve),
            std::tuple(3, 1, 0, 1, 0));
  // With no chara_type in the file, the soldiers are those that the hero's row in the table gives
  // him.
  EXPECT_EQ(plain.CharacterType, data::HeroesCsvData::CharacterType(100));
  EXPECT_GT(plain.CharacterNum, 0);
  EXPECT_EQ(player.fighting_heroes[0].EquipmentEvolve, state::EquipmentData::GetMaxEvolveLevel());

  // The second argument names the field by which the list finds its heroes. 101 is the rid of the
  // hero with id 4, so he is the one found.
  const BattleFile byRecord = Edited(SmallPlayer(), "fighting_heroes", "[101]");
  EXPECT_EQ(BattleMapPlayerJsonData::Read(byRecord, &BattleMapPlayerHeroData::HeroType).fighting_heroes.at(0).Id, 4);
}

// A hero named twice among the fighters is refused, whereas an unknown one is just logged, as the
// test above shows. A formation must be text here: the bare number 4 won't do.
TEST(PlayerFile, NamesWhatIsWrong) {
  ExpectRefused(SmallPlayer(),
                {{"fighting_heroes", "[3, 3]", "fighting_heroes: Duplicated hero rid 3"},
                 {"fighting_heroes", "", "fighting_heroes: is missing"},
                 {"heroes/1/id", "3", "heroes[1].id: 3 comes twice"},
                 {"heroes/0/rid", "1", "heroes[0].rid: "},
                 {"heroes/1/chara_type", "0", "heroes[1].chara_type: "},
                 {"heroes/0/level", "-4", "heroes[0].level: "},
                 {"heroes/0/formation_type", "4", "heroes[0].formation_type: must be a text"}},
                [](const BattleFile& file) { BattleMapPlayerJsonData::Read(file); });
}

TEST(MapOverview, HasOnlyHeroesForLeaders) {
  BattleMapOverview overview = {.MapId = 101, .overviewObjects = {{.HeroId = 100, .Count = 6}, {.TowerId = 10001}}};
  // The tower has no hero and the overview has no leader yet. These two unset ids must not be
  // taken for a match.
  EXPECT_FALSE(overview.ToJsonObject()["enemy"][1]["leader"].b);
  overview.Leader = 100;
  // Comparing the text, not the values, also pins the order of the keys.
  EXPECT_EQ(overview.ToJsonObject()["enemy"][0].ToString(),
            R"({"hero":100,"level":0,"star":0,"break":0,"leader":true,"character":0,"tower":0,"count":6})");
}

}  // namespace
}  // namespace battle
