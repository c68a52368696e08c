// Weeks in the life of a player.
#include "data/tables/DailyQuest.h"
#include "data/tables/MapLevel.h"
#include "localserver/world/clock.h"
#include "state/game_data.h"
#include "tests/localserver/realm/daily_player.h"
#include "tests/localserver/server_test.h"

namespace localserver {
namespace {

using state::GameData, testing::Contains;

struct LongLifeTest : WorldTest {
  DailyPlayer anna{*this};
};

TEST_F(LongLifeTest, ANewcomersFirstMonthWithTwoAbsences) {
  anna.Prepare(R"({"account": "anna", "tutorialsDone": "all"})");
  anna.Live(9);
  Pass(2 * SecondsOfDay);
  anna.Live(2);
  Pass(17 * SecondsOfDay);
  anna.Live(2);
  EXPECT_THAT(anna.calls, Contains(RushLevel::request::Type.name));
  EXPECT_THAT(anna.calls, Contains(ArenaCheckedNewWeekRank::request::Type.name));
}

TEST_F(LongLifeTest, AWeekendWithEverythingOpen) {
  anna.Prepare(R"({"account": "anna", "tutorialsDone": "all", "level": 45, "levelsWon": "LEVEL_710",
              "heroes": {"all": {"level": 40}}})");
  anna.Live(4);
  for (const std::string_view call :
       {CrusadeChallengeReward::request::Type.name, GuildTeamBattleCleanOut::request::Type.name,
        GuildArenaEndBattle::request::Type.name, SparEmbed::request::Type.name})
    EXPECT_THAT(anna.calls, Contains(call));
}

// The balance report's player is a model of this one: on day 100 he is in chapter 11, at level 65, and has neither
// waited long for a new level nor hoarded gold. Luck moves a single life by half a chapter, and a wait by days, so the
// middle one of five counts. `./check battles` runs this.
TEST_F(LongLifeTest, DISABLED_AHundredDaysGoAsTheBalanceReportSays) {
  constexpr size_t Lives = 5;
  std::vector<int> chapters, levels, waits, hoards;
  while (levels.size() < Lives) {
    Pass(12 * SecondsOfHour);  // until midnight, from where the next one lets the clock run to noon
    DailyPlayer player(*this);
    player.Prepare(R"({"account": "anna", "tutorialsDone": "all"})");
    int lastWin = 0, wait = 0, hoard = 0;
    for (int day = 1; day <= 100; ++day) {
      const int before = GameData::GetCurrentLevel();
      player.Live(1);
      wait = std::max(wait, day - lastWin);
      hoard = std::max(hoard, int(GameData::Player.Gold));
      if (GameData::GetCurrentLevel() != before) lastWin = day;
    }
    chapters.push_back(GameData::GetMapId(GameData::GetCurrentLevel()));
    levels.push_back(GameData::Player.Level);
    waits.push_back(wait);
    hoards.push_back(hoard);
  }
  const auto middle = [](std::vector<int> values) {
    std::ranges::sort(values);
    return values.at(Lives / 2);
  };
  EXPECT_EQ(middle(chapters), 11) << testing::PrintToString(chapters);
  EXPECT_NEAR(middle(levels), 65, 4) << testing::PrintToString(levels);
  EXPECT_LE(middle(waits), 5) << testing::PrintToString(waits);
  EXPECT_LT(middle(hoards), 2'000'000) << testing::PrintToString(hoards);
}

// The player may miss the targets that ask him to change gems for gold, and those of the corps trials, which he enters
// later than he could.
TEST_F(LongLifeTest, TheTargetsOfTheSevenDaysAreWithinReach) {
  anna.Prepare(R"({"account": "anna", "tutorialsDone": "all"})");
  anna.Live(GameData::SevenDays);
  std::set<std::string> missed;
  const Player player = anna.Look();
  for (const auto& target : player.dailyQuestInfo->sevenDayQuests)
    if (target->progress < target->progressTotal)
      missed.insert(DailyQuestCsvData::At(int(target->id)).AccomplishCondition_Type);
  EXPECT_THAT(missed, testing::IsSubsetOf({"Discount", "BuyGoldNum", "CorpsBattleChapter"}));
}

}  // namespace
}  // namespace localserver
