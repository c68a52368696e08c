// The quests' rules and pictures, without a server.
#include <gmock/gmock.h>

#include "data/tables/Item.h"
#include "features/quests/board/view_quest_board.h"
#include "features/quests/board/view_quest_board_detail.h"
#include "features/quests/daily/view_daily_quest.h"
#include "features/quests/daily/view_seven_days.h"
#include "tests/features/quests/give_quests.h"
#include "tests/features/worldmap/progress.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using state::GameData;
using state::QuestData;
using testing::ElementsAre;
using namespace std::chrono_literals;

void OpenDetailSample(ViewQuestBoardDetail& view, int id, bool accepted) {
  auto& board = ui::ViewManager::Show<ViewQuestBoard>();
  board.questMemos[0]->Init(QuestData{.Id = id, .Accepted = accepted, .Slot = 1, .Progress = 1, .ProgressTotal = 3});
  view.SetInfo(*board.questMemos[0], board);
  board.GetObject().DestroyNow();
}

SAMPLE(ViewQuestBoard, ErrandsLocked) { GiveBoardQuest(1, 1, 0, 2, true); }
SAMPLE(ViewQuestBoard, Full) {
  WinLevels(2, false, 5);
  GiveBoardQuest(4, 1, 1, 3, true);
  GiveBoardQuest(1230, 2, 0, 10, false);
  GiveBoardQuest(1231, 3, 1, 1, true);
  GiveBoardQuest(1232, 7, 1, 1, true);  // in no slot of the board
}
SAMPLE(ViewQuestBoardDetail, Accepted) { OpenDetailSample(view, 4, true); }
SAMPLE(ViewQuestBoardDetail, Offered) { OpenDetailSample(view, 1230, false); }
SAMPLE(ViewDailyQuest, AllDone) {}
SAMPLE(ViewDailyQuest, Busy) {
  GameData::Player.VIP = 6;
  for (const int id : {1, 3, 5, 16, 17, 22}) GiveDailyQuest(id, id % 2 ? 1 : 3, 3);
  GiveDailyQuest(19, 4, 4);
  GiveDailyQuest(20, 4, 6);
  GiveDailyQuest(21, 4, 9);
}
SAMPLE(ViewSevenDaysTargetReward, WeekIsOver) {
  GiveDailyQuest(10102, 5, 5);
  GiveDailyQuest(90001, 15, 15, true);
  GiveDailyQuest(90002, 35, 35);
  GiveDailyQuest(90005, 40, 95);
}

class QuestRules : public ui::UiTest {
 protected:
  QuestRules() { GameData::Init(); }
  static DailyPlan Plan(int level = 1) { return DailyPlan::Of(GameData::GetDailyQuests(), level); }
  static std::vector<int> Rows() {
    std::vector<int> ids;
    for (const auto& quest : Plan().rows) ids.push_back(quest->Id);
    return ids;
  }
};

TEST_F(QuestRules, LevelsBeyondTheLastChapterAreOutOfReach) {
  for (const int level : {0, 101, 1400, 10000, 11400, 20000, 51401}) EXPECT_FALSE(IsBeyondLastChapter(level)) << level;
  for (const int level : {1401, 9999, 11401, 19999}) EXPECT_TRUE(IsBeyondLastChapter(level)) << level;
}

TEST_F(QuestRules, ThanksComeFirstForAQuestThatWasNotCelebratedYet) {
  const std::vector<QuestData> quests = {{.Id = 1}, {.Id = 1230, .Accepted = true}, {.Id = 1231, .Accepted = true}};
  for (const QuestData& quest : quests) quest.ForgetSeen();
  EXPECT_FALSE(GetFirstCompleteQuest({quests[0]}));
  EXPECT_EQ(GetFirstCompleteQuest(quests)->Id, 1230);
  quests[1].SetSeen(QuestData::CompleteAnim);
  EXPECT_EQ(GetFirstCompleteQuest(quests)->Id, 1231);
  quests[2].SetSeen(QuestData::CompleteAnim);
  EXPECT_EQ(GetFirstCompleteQuest(quests)->Id, 1230);
}

TEST_F(QuestRules, TheDayListsWhatThePlayerCanDoWithCompletedQuestsFirst) {
  GameData::Player.Level = 1;
  GameData::Player.VIP = 5;
  GiveDailyQuest(18, 0, 2);
  EXPECT_TRUE(Plan().allDone);
  for (const int locked : {4, 9, 13, 14, 15, 17}) GiveDailyQuest(locked, 0, 1);
  EXPECT_FALSE(Plan().allDone);
  EXPECT_THAT(Rows(), testing::IsEmpty());
  GiveDailyQuest(1, 0, 3);
  GiveDailyQuest(3, 0, 5);
  GiveDailyQuest(16, 1, 1);
  EXPECT_THAT(Rows(), ElementsAre(16, 1, 3));
}

TEST_F(QuestRules, EachBoxEndsAQuarterOfTheBar) {
  EXPECT_EQ(Plan().BarShare(), 1);
  EXPECT_THAT(Plan(9999).thresholds, ElementsAre(0, 0, 0, 0));
  const std::array totals = {2, 4, 6, 9};
  ASSERT_EQ(Plan().thresholds, totals);
  for (const auto& [done, share] : {std::pair{0, 0.0}, {1, 0.125}, {2, 0.25}, {5, 0.625}, {7, 0.8333}, {9, 1.0}}) {
    for (int box = 0; box < 4; ++box) GiveDailyQuest(18 + box, done, totals[size_t(box)]);
    EXPECT_NEAR(Plan().BarShare(), share, 0.001) << done;
  }
}

TEST_F(QuestRules, EveryRewardHasItsSmallIcon) {
  for (const auto& [id, item] : data::ItemCsvData::Data)
    EXPECT_TRUE(engine::Sprites::Has(GetItemSpriteName(id))) << GetItemSpriteName(id);
}

TEST_F(QuestRules, MissionsStandClaimableFirstAndClaimedLast) {
  GiveDailyQuest(10101, 3, 3, true);
  GiveDailyQuest(10105, 3, 3);
  const SevenDayPlan plan = SevenDayPlan::Of(1);
  EXPECT_EQ(plan.missions[0].front().Id, 10105);
  EXPECT_EQ(plan.missions[0][1].Id, 10102);
  EXPECT_EQ(plan.missions[0][1].ProgressTotal, 5);
  EXPECT_EQ(plan.missions[0].back().Id, 10101);
  for (int day = 1; day <= 7; ++day) EXPECT_EQ(SevenDayPlan::Of(day).offer, 80000 + day);
}

}  // namespace
}  // namespace features
