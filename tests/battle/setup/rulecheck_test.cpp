// The rules of the data build, on the game's data with faults laid over it: each is refused with its place.
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "data/csv/csv_spreadsheet.h"
#include "engine/base/files.h"
#include "engine/base/resources.h"
#include "engine/base/strings.h"

namespace battle {
namespace {

using engine::Resources;
using nlohmann::json;

// Lays a folder of changed files over the game's data and runs the checker on both. The folder is
// the first root, so a file in it hides the one of the same name further down, and the game's own
// files stay as they are. A test makes its changes through SetCell, DrawMap and Write, then calls
// ExpectRefusals once, which runs the program and looks for the errors in its output.
class RuleCheck : public testing::Test {
 protected:
  RuleCheck() { Resources::Roots().insert(Resources::Roots().begin(), mFolder); }
  ~RuleCheck() override {
    // Takes away the front root, which must still be the one that the constructor put there: a
    // test may not insert another before it. The root goes before its folder is deleted, so the
    // list doesn't name a folder that is gone.
    Resources::Roots().erase(Resources::Roots().begin());
    std::filesystem::remove_all(mFolder);
  }

  // Changes the cell `down` rows below a record's first. Returns its place in the words of an error.
  std::string SetCell(std::string_view table, std::string_view record, std::string_view column, std::string_view value,
                      int down = 0) const {
    // Reads through the roots, so a table that was changed before comes from the folder with its
    // earlier changes. That is why several faults can pile up in one table, as they do in Heroes.
    const std::string text = Resources::Text(fmt::format("CSV/{}", table)).value();
    const data::CsvSpreadSheet sheet(text);
    const int row = sheet.GetRecord(record).StartRow + down, index = sheet.GetHeaderRecord(column).Index;
    // The row is cut at its commas without regard to quotes, so a record used here must have no
    // quoted comma before the column. No line is added or taken away, which keeps the places
    // returned by earlier calls valid.
    auto lines = engine::Split(text, "\n"), cells = engine::Split(lines.at(row), ",");
    cells.at(index) = value;
    const std::string line = fmt::format("{}", fmt::join(cells, ","));
    lines[row] = line;
    Write(fmt::format("CSV/{}.csv", table), fmt::format("{}", fmt::join(lines, "\n")));
    // Rows and columns count from 0 here and from 1 in an error: row 4 and index 2 give ":5:3: ".
    // The path begins at /CSV, since the folder before it differs from run to run.
    return fmt::format("/CSV/{}.csv:{}:{}: ", table, row + 1, index + 1);
  }

  // Writes a changed copy of a level's map where maps drawn by hand lie. It replaces the generated one.
  void DrawMap(int level, const std::function<void(json&)>& change) const {
    // The copy starts from whatever map the roots give for the level, so the change has to name
    // just the fields it spoils.
    json map = json::parse(Resources::Text(fmt::format("Map/BattleMap/{}", level)).value());
    change(map);
    Write(fmt::format("Map/BattleMap/{}.json", level), map.dump());
  }

  // One run must report the whole list, so the checker has to go on after its first finding. The
  // order of the errors doesn't matter, and further ones in the output don't fail the test.
  void ExpectRefusals(const std::vector<std::string>& lines) const {
    // RULECHECK is a string literal with the program's path, defined outside the code. The single
    // quotes keep a path with spaces in one piece.
    std::string command = "'" RULECHECK "'", output;
    for (const auto& root : Resources::Roots()) command += fmt::format(" '{}'", root.string());
    // Errors may go to either stream, so stderr is sent into the pipe together with stdout.
    FILE* pipe = popen((command + " 2>&1").c_str(), "r");
    // Reads until nothing more comes, and before pclose: a program with much to say would
    // otherwise wait on a full pipe or be cut off. A read may fill part of the buffer, hence the
    // count in append.
    for (char buffer[4096]; std::size_t count = fread(buffer, 1, sizeof buffer, pipe);) output.append(buffer, count);
    // The output alone isn't enough: a build stops on the exit status, so it must not be zero.
    EXPECT_NE(pclose(pipe), 0);
    for (const std::string& line : lines) EXPECT_THAT(output, testing::HasSubstr(line));
  }

  // Returns void because ASSERT_TRUE needs that. A failed write marks the test as failed but
  // leaves Write alone; the caller goes on.
  void Write(const std::string& name, std::string_view content) const {
    ASSERT_TRUE(engine::Files::WriteWhole(mFolder / name, content));
  }

  // The process id keeps test programs that run at the same time out of each other's folders. As a
  // member it is set before the constructor's body puts it among the roots.
  const std::filesystem::path mFolder = std::filesystem::temp_directory_path() / fmt::format("rulecheck_{}", getpid());
};

TEST_F(RuleCheck, RefusesValuesThatTheCodeCannotWorkWith) {
  // One cell is spoilt per entry, and the cells must differ, because the changes stay in place
  // until the single run at the end. `down` reaches the later rows of a record that spans several:
  // 9 is its tenth row. `says` is what follows the column's name in the error.
  const struct {
    const char *table, *record, *column, *value;
    int down;
    const char* says;
  } faults[] = {
      {"Effects", "EFFECT_WIND_AXE", "LiveTime", "0", 0, "is 0, but must be above 0: nobody stops it"},
      {"Towers", "TOWER_ARROW", "DeadEffect", "EFFECT_STUN", 0, "is EFFECT_STUN, but must be a record of Effects"},
      {"Projectiles", "PROJ_BALISTA_ARROW", "Speed", "70", 0, "is 70, but must be from 1 to 40"},
      {"Characters", "CHARA_ARCHER", "HousingSpace", "", 0, "is empty, but must be above 0"},
      {"Characters", "CHARA_ARCHER", "AttackFrame", "9|22", 0, "is 22, not below 22 in TotalAttackFrame"},
      {"Characters", "CHARA_SWORDMAN", "AttackSpeed", "0.08", 0, "is 0.08, too short for frame 9 of 20"},
      {"Heroes", "HERO_BAREN", "AttackSpeed", "0.04", 0, "is 0.04, too short for frame 11 of 22"},
      {"Towers", "TOWER_CANNON", "AttackSpeed", "0.4", 0, "is 0.4, too short for frame 12 of 30"},
      {"Skill", "SKILL_POISON", "Parameter1", "99", 9, "is 99, but must be from 0 to 95"},
      {"Boss", "BOSS_DRAGON", "HpPotentialFactor", "1|2", 0, "has 2 values, but needs 8: it is read by stars"},
      {"BossType", "BOSS_TYPE_DRAGON", "Projectile", "ITEM_GOLD", 0,
       "is ITEM_GOLD, but must be a record of Projectiles"},
      {"MapLevel", "LEVEL_202", "OutputItem1Percentage", "50", 0, "is 50, but must be from 0 to 1"},
      {"Heroes", "HERO_BAREN", "CharacterType", "ITEM_GOLD", 0, "is ITEM_GOLD, but must be a record of Characters"},
      {"Heroes", "HERO_BAREN", "Rank", "B", 0, "is B, but must be one of A S SS"},
      {"HeroEvolve", "HERO_EVOLVE_BAREN", "HeroStar", "4", 2, "is 4, but must be 3"},
      {"CorpsBreak", "CORPS_BREAK_INFANTRY", "HeroLevel1", "100", 9, "is 100, but must be above 100"},
      {"GuildSign", "SIGN_2", "SignNumber", "0", 0, "is 0 after 0, but must rise"},
      {"DailyQuestReward", "DAILY_QUEST_REWARD_1", "LevelMin", "2", 0, "is 2, but must be 1"},
      {"DropGroup", "DROPGROUD_3001", "ItemMinCount", "999", 0, "is 999, above"},
      {"DropGroup", "DROPGROUD_3001", "ItemDropWeight", "-1", 0, "is -1, but must be at least 0"},
      {"Shop", "SHOP_NORMAL", "DropGroupAndLevel", "1001|1|77|5", 1, "is 77, but must be a record of ShopDropGroup"},
      {"MainQuest", "MAIN_QUEST_3", "ConditionType", "Dance", 0, "is Dance, but must be one of"},
      {"ServerEvents", "SERVER_EVENT_BOUGHT_AT_ONCE", "Goal", "2500", 1, "is 2500, but must be one of 300 3000 20000"},
      {"DailyQuest", "DAILY_QUEST_ARENA_WIN", "AccomplishCondition_Type", "Sing", 0, "is Sing, but must be one of"},
  };
  SetCell("Heroes", "HERO_BAREN", "IsForPlayer", "TRUE");  // as spreadsheet programs write it: his rank still counts
  std::vector<std::string> lines;
  for (const auto& fault : faults) {
    const std::string place = SetCell(fault.table, fault.record, fault.column, fault.value, fault.down);
    // For the projectile's speed this makes the table's path, row and column, then "Speed is 70,
    // but must be from 1 to 40".
    lines.push_back(fmt::format("{}{} {}", place, fault.column, fault.says));
  }
  const std::string talk = Resources::Text("Dialog/chapter_01").value();
  Write("Dialog/chapter_01.csv",
        talk.substr(0, talk.find('\n')) + "\n0,ACTOR_PLAYER,4,好。,好。,Good.,Normal,,,gray,,,\n");
  lines.push_back("/Dialog/chapter_01.csv:2:3: Position is 4, but must be from -1 to 3");
  lines.push_back("/Dialog/chapter_01.csv:2:10: BackgroundColor is gray, but must be one of Gray");
  ExpectRefusals(lines);
}

TEST_F(RuleCheck, RefusesMapsOnWhichNoBattleWouldWork) {
  // Five cells are listed but 27 comes twice, which leaves 4 for 5 heroes. Counting the entries
  // would let this map pass.
  DrawMap(104,
          [](json& map) { map.update({{"avaliable_grids", {21, 22, 26, 27, 27}}, {"max_fighting_hero_num", 5}}); });
  DrawMap(201, [](json& map) { map["avaliable_grids"][0] = 35; });
  // 204 is 25 * 8 + 4, so it fails as a multiple of 8.
  DrawMap(202, [](json& map) { map["width"] = 204; });
  DrawMap(203, [](json& map) { map["waves"] = json::array(); });
  // With 22 as the one open cell and room for one hero, the place of the first troop decides
  // whether he has an enemy before him. At x 116 and y 48 he has not.
  DrawMap(204, [](json& map) {
    map.update({{"avaliable_grids", {22}}, {"max_fighting_hero_num", 1}});
    map["waves"][0]["troop"][0]["slot"].update({{"pos_x", 116}, {"pos_y", 48}});
  });
  DrawMap(205, [](json& map) { map["enemy_army"][0]["hero_hp_factor"] = 0; });
  // The second wave is an exact copy of the first, so nothing in its content can be at fault, just
  // its being there.
  DrawMap(206, [](json& map) { map["waves"].push_back(json(map["waves"][0])); });
  DrawMap(207, [](json& map) { map["enemy_army"][1]["chara_type"] = 5; });  // fog riders
  DrawMap(320, [](json& map) {
    for (json& troop : map["enemy_army"]) troop["hero_break"] = troop["chara_break"] = 50;
  });
  Write("Map/JammingRule/corps_1.json", R"([{"rule": "GroupMaxNumberRule"}])");
  // The misspelt key must be refused by name; passed over in silence, it would leave the land with
  // a default that nobody asked for.
  Write("Lands/Home.json", R"({"use": "Title", "widht": 3})");
  ExpectRefusals({"/104.json: avaliable_grids: 5 heroes may fight, but only 4 cells are open",
                  "/201.json: avaliable_grids[0]: ", "/202.json: width: must be a multiple of 8",
                  "nobody stands on this map", "/204.json: troop 1 doesn't stand in front of cell 22",
                  "/205.json: troop 1 has no life", "/206.json: waves: only the first",
                  "/207.json: troop 2 is of a kind that vanishes",
                  "/320.json: ", "/corps_1.json: ", "/Home.json: land Home: there is no field /widht"});
}

// These faults lie between tables and maps: a single cell may look right while the quest, chest or
// level it leads to can't be reached.
TEST_F(RuleCheck, RefusesAStoryThatCannotBeFinished) {
  // An errand to beat a hero who stands only in a level without stars.
  for (int level = 101; level < 110; ++level)
    DrawMap(level, [&](json& map) { map["enemy_army"][0]["hero_type"] = level == 105 ? 100 : 101; });
  // Makes the errand one of beating a hero; the edit of ConditionParamId further down says which.
  // Among the maps drawn above, hero 100 is left in level 105 alone.
  SetCell("MainQuest", "RANDOM_QUEST_1", "ConditionType", "KillHero");
  // As a Corps level, 10305 drops out of the line it stood in, so 10306 has no level before it
  // whose victory could open it. The last error expected below comes from this.
  SetCell("MapLevel", "LEVEL_10305", "LevelType", "Corps");
  // The SetCell calls inside the list are edits as well. They run while the argument is being
  // built, so the files are changed before the checker starts.
  ExpectRefusals({
      SetCell("MainQuest", "RANDOM_QUEST_1", "ConditionParamId", "HERO_BAREN") +
          "HERO_BAREN stands in no starred level from 101 to 110",
      SetCell("MainQuest", "MAIN_QUEST_4", "ConditionParamId", "ITEM_DIMENSITY") + "ITEM_DIMENSITY drops in no starred",
      SetCell("MainQuest", "MAIN_QUEST_1", "ConditionParamNum1", "3") + "there are only 2 levels from 101 to 102",
      SetCell("MainQuest", "MAIN_QUEST_7", "Parent_Quest", "MAIN_QUEST_9") +
          "the line of quests never comes to MAIN_QUEST_7",
      SetCell("MapLevelChest", "MAP_CHEST_1", "Stars", "99") + "its chapter has only",
      SetCell("Tutorial", "TUTORIAL_LEARN_HERO_UPGRADE", "NextTutorial", "TUTORIAL_BATTLE_LEVEL_1") +
          "TUTORIAL_LEARN_HERO_UPGRADE leads back to itself",
      "no victory opens level 10306: there is no level 10305",
  });
}

}  // namespace
}  // namespace battle
