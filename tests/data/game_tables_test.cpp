// The game's own sheets: what code and other tables rely on, and one load of all of them.
#include <gmock/gmock.h>

#include <set>
#include <sstream>

#include "data/csv_manager.h"
#include "data/record_ids.h"
#include "data/tables/Animation.h"
#include "data/tables/Localization.h"
#include "data/tables/Mails.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"

namespace data {
namespace {

// Name, number of columns and number of keys of every table. More may come, but none may get lost: the server and
// stored saves know the keys. Only gift codes and letters end.
constexpr struct {
  std::string_view name;
  size_t columns, keys;
} Shapes[] = {{"Animation", 9, 35},
              {"ArenaRankReward", 10, 1},
              {"ArenaRobotNameBase", 8, 1},
              {"ArenaTarget", 5, 0},
              {"ArenaWinBuff", 8, 0},
              {"ArmyType", 5, 3},
              {"ArmyTypeSkillTree", 9, 3},
              {"Badge", 9, 30},
              {"BadgeUpgrade", 8, 0},
              {"Banquet", 13, 1},
              {"BattleHint", 4, 51},
              {"BattleText", 4, 14},
              {"BGM", 8, 21},
              {"Boss", 18, 11},
              {"BossSkill", 6, 11},
              {"BossType", 40, 6},
              {"BuffNumber", 6, 11},
              {"Buildings", 17, 5},
              {"Buy", 9, 18},
              {"BuyGold", 6, 0},
              {"BuyGoldLevel", 37, 0},
              {"Characters", 60, 29},
              {"CharacterSkillTree", 11, 6},
              {"CharacterType", 5, 21},
              {"Chat", 15, 0},
              {"ChatData", 5, 3},
              {"CorpsBattle", 33, 48},
              {"CorpsBreak", 39, 3},
              {"CorpsBreakCharacterAttribute", 7, 6},
              {"CorpsBreakHeroAttribute", 8, 3},
              {"CorpsStar", 4, 0},
              {"CrusadeChallenge", 12, 0},
              {"CrusadeChallengeBattleSoul", 14, 0},
              {"CrusadeChallengeGold", 14, 0},
              {"Cutscene", 3, 6},
              {"DailyQuest", 16, 145},
              {"DailyQuestReward", 7, 3},
              {"DailyRewards", 4, 0},
              {"DetailUnit", 7, 14},
              {"Dialog", 7, 53},
              {"DialogActor", 5, 38},
              {"DropGroup", 8, 93},
              {"Effects", 14, 159},
              {"Equipment", 20, 24},
              {"EquipmentEvolve", 8, 0},
              {"EquipmentMaster", 10, 3},
              {"EquipmentUpgrade", 2, 0},
              {"Exp", 5, 0},
              {"Feature", 9, 29},
              {"FeatureTips", 9, 18},
              {"FightPower", 34, 1},
              {"Formation", 16, 5},
              {"GiftCodes", 7, 0},
              {"GiftPackages", 6, 2},
              {"GoldMine", 11, 26},
              {"GuildAthletic", 6, 31},
              {"GuildHeadportrait", 3, 40},
              {"GuildRole", 3, 2},
              {"GuildSign", 5, 5},
              {"HeroBadge", 4, 35},
              {"Heroes", 69, 61},
              {"HeroEvolve", 9, 35},
              {"HomePatrolHeroDialog", 3, 2},
              {"Item", 22, 309},
              {"ItemPackage", 4, 29},
              {"LevelRewards", 12, 0},
              {"LevelUpPrice", 3, 0},
              {"Loading", 6, 60},
              {"LoadingText", 6, 5},
              {"LocalizationServer", 6, 94},
              {"Mails", 8, 0},
              {"MainQuest", 35, 337},
              {"MapLevel", 36, 430},
              {"MapLevelChest", 11, 26},
              {"MonsterDialog", 2, 0},
              {"NameBase_CN", 11, 1},
              {"NameBase_CNT", 11, 1},
              {"PassiveSkill", 17, 114},
              {"PlayerInfo", 9, 60},
              {"PlayModeAttackOn", 56, 3},
              {"Projectiles", 16, 22},
              {"QuestText", 5, 340},
              {"RechargeProduct", 4, 0},
              {"RunePrice", 9, 12},
              {"RunHorseLight", 13, 0},
              {"RunHorseLightData", 7, 0},
              {"ServerEvents", 10, 6},
              {"SevenDaysRewards", 3, 0},
              {"Sfx", 8, 137},
              {"Shop", 14, 7},
              {"ShopDropGroup", 7, 136},
              {"Skill", 30, 56},
              {"Spar", 16, 76},
              {"SparDraw", 18, 5},
              {"SparSuit", 9, 8},
              {"SparUnloading", 6, 2},
              {"SparUpgrade", 7, 4},
              {"Speech", 4, 55},
              {"StoryMap", 4, 13},
              {"TeamBuff", 8, 7},
              {"TeamTournamen", 26, 41},
              {"TeamTournamenParam", 6, 5},
              {"Towers", 31, 3},
              {"Treasure", 10, 4},
              {"TreasureDrop", 15, 2},
              {"TreasurePseudo", 9, 17},
              {"TreasurePseudoDropGroup", 10, 15},
              {"TreasurePseudoHeroDrop", 8, 6},
              {"Tutorial", 12, 40},
              {"TutorialText", 8, 83},
              {"UnitType", 5, 49},
              {"VIP", 17, 0},
              {"VipReward", 5, 0}};

TEST(GameTables, LoseNoColumnsAndNoKeys) {
  std::map<std::string_view, const TableInfo*> tables;
  for (const TableInfo* table : LoadedTables()) tables[table->name] = table;
  for (const auto& [name, columns, keys] : Shapes) {
    SCOPED_TRACE(name);
    const TableInfo& table = *tables.at(name);
    EXPECT_GE(table.fields.size(), columns);
    EXPECT_GE(table.keys.keys.size(), keys);
  }
  // The shared texts. Those from id 10000 up belong to single features and come with them.
  int shared = 0;
  for (int id = 0; id < 10000; ++id) shared += LocalizationCsvData::RecordIdValue.contains(id);
  EXPECT_GE(shared, 7398);
}

// Saved worlds and the server hold the ids of rows, and letters in them the keys of texts. So each has its line in the
// file, and keeps the name and the id that stand there.
TEST(GameTables, RowsKeepTheirIds) {
  const std::string file = "tests/data/fixtures/ids.txt";
  std::istringstream lines(engine::Files::Read(file).value());
  std::set<std::string, std::less<>> guarded;
  int id = 0;
  for (std::string name; lines >> name >> id; guarded.insert(name))
    EXPECT_EQ(FindRecordId(name), id) << "Saved worlds may hold " << name
                                      << ": keep its row. If it is a gift code or a letter that has ended, delete its "
                                      << "line in " << file
                                      << ", give its number to no other, and see where else it is named. The texts of "
                                      << "a letter stay, as it may lie unopened";

  CsvManager::Init();
  std::set<std::string_view> names;
  for (const TableInfo* table : LoadedTables())
    for (const Key& key : table->keys.keys) names.insert(key.name);
  for (const auto& [key, letter] : MailsCsvData::Data) names.insert({letter.Title, letter.Body, letter.Sender});
  for (const std::string_view name : names)
    EXPECT_TRUE(guarded.contains(name)) << "Add this line to " << file << ": " << name << " "
                                        << FindRecordId(name).value_or(0);
}

class Loading : public testing::Test {
 protected:
  // Reads all sheets once and writes their binary forms to a folder of the test.
  static void SetUpTestSuite() {
    CsvManager::Init();
    for (const TableInfo* table : LoadedTables()) table->Serialize(Binary(*table));
  }
  static void TearDownTestSuite() { std::filesystem::remove_all(Folder); }
  Loading() {
    CsvManager::isInit = false;
    engine::Resources::Roots() = {Folder};
  }
  ~Loading() override { engine::Resources::Roots() = RootsBefore; }

  static std::string Binary(const TableInfo& table) { return Folder / fmt::format("CsvBin/{}.bytes", table.name); }
  static inline const std::filesystem::path Folder =
      std::filesystem::temp_directory_path() / fmt::format("game_tables_test_{}", getpid());
  static inline const std::vector<std::filesystem::path> RootsBefore = engine::Resources::Roots();
};

TEST_F(Loading, TakesOneTableAStepAndGivesWhatTheSheetsSay) {
  auto loading = CsvManager::ForeachDeserialize();
  for (std::size_t step = 0; step < LoadedTables().size(); ++step) {
    ASSERT_TRUE(loading.Step());
    EXPECT_FALSE(CsvManager::isInit);
  }
  EXPECT_FALSE(loading.Step());
  EXPECT_TRUE(CsvManager::isInit);
  for (const TableInfo* table : LoadedTables()) {
    table->Serialize(Folder / "again");
    EXPECT_TRUE(engine::Files::Read(Folder / "again") == engine::Files::Read(Binary(*table))) << table->name;
  }
  engine::Resources::Roots() = {};
  CsvManager::Init();  // has nothing to do
}

TEST_F(Loading, EndsAtATableThatFails) {
  const TableInfo& third = *LoadedTables()[2];
  std::filesystem::rename(Binary(third), Folder / "away");
  auto loading = CsvManager::ForeachDeserialize();
  EXPECT_TRUE(loading.Step() && loading.Step());
  EXPECT_THAT([&] { loading.Step(); }, testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(third.name)));
  EXPECT_FALSE(loading.Step());
  EXPECT_FALSE(CsvManager::isInit);
  std::filesystem::rename(Folder / "away", Binary(third));
}

}  // namespace
}  // namespace data
