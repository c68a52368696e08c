/*
 * Shows one quest in full and lets the player accept it or set out for it. SetInfo has to run
 * before OnStart, which draws from the copy of the quest that SetInfo keeps. Accepting leads
 * through a request to ShowAccepted, which copies the quest anew from GameData, redraws the view
 * and plays the stamp. The board behind learns of an accepted quest when this view closes.
 */
#include "features/quests/board/view_quest_board_detail.h"

#include "app/services/analytics.h"
#include "core/save_store.h"
#include "data/tables/MainQuest.h"
#include "features/quests/board/quest_npc.h"
#include "features/quests/board/view_quest_board.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetProgressInfo, engine::Component)
COMPONENT(features::WidgetMainQuestInfo, engine::Component)
VIEW(features::ViewQuestBoardDetail, ui::View, "View/Quests/ViewQuestBoardDetail", (), (OnTapGoto))

// Counts the day's accepted quests, and reports the fifth.
static void CheckRandomMissionTicketNum() {
  using core::VellSave;
  // The count is stored beside the date it belongs to, so a new day needs no reset: with 3 stored,
  // today's date gives 4 and an older date gives 1.
  constexpr std::string_view DayKey = "RandomMissionConsumeTicketData", CountKey = "RandomMissionConsumeTicketNum";
  const std::string today = core::TimeClock::CurrentDateString();
  const int count = VellSave::GetString(DayKey) == today ? VellSave::GetInt(CountKey) + 1 : 1;
  VellSave::SetString(DayKey, today);
  VellSave::SetInt(CountKey, count);
  if (count == 1) VellSave::Save();
  if (count >= 5) app::AnalyticsMgr::MissionDone(app::AnalyticsMissionType::RandomMissionConsumeFive);
}

void WidgetProgressInfo::Init(const std::string& overview, int currentNum, int goalNum, bool isComplete) {
  labelProgressOverview->text = overview;
  labelProgressNum->text = fmt::format("{}/{}", currentNum, goalNum);
  checkObject->SetActive(isComplete);
  uncheckObject->SetActive(!isComplete);
}

// The quest is copied by value, which is why ShowAccepted has to fetch it again. The memo must
// hold a quest.
void ViewQuestBoardDetail::SetInfo(WidgetQuestMemo& memo, ViewQuestBoard& board) {
  mMemo = &memo;
  mQuest = memo.Quest().value();
  mViewQuestBoard = &board;
}

void ViewQuestBoardDetail::OnStart() {
  buttonGoto->click.Set(this, &ViewQuestBoardDetail::OnTapGoto);
  buttonAccept->click.Set(this, &ViewQuestBoardDetail::OnTapAccept);
  acceptedTweenPlayer->Show(mQuest.Accepted);
  UpdateInfo();
  mQuest.SetSeen(state::QuestData::DetailPage);
  if (mMemo) mMemo->DissmisNewIcon();
}

// The giver is made only after the opening tween, so a view closed sooner has no dialog and
// OnClose must test for it.
void ViewQuestBoardDetail::OnStartTweenFinished() {
  mNpcDialog = &npcTemplate.Make<WidgetQuestNPC>(&GetObject());
  mNpcDialog->SetInfo(mQuest);
}

void ViewQuestBoardDetail::OnClose() {
  if (mQuest.Accepted && mViewQuestBoard) mViewQuestBoard->UpdateAfterAcceptQuest(mQuest);
  if (mNpcDialog) mNpcDialog->PlayCloseTween();
}

void ViewQuestBoardDetail::UpdateInfo() {
  const data::MainQuestRecord& row = data::MainQuestCsvData::At(mQuest.Id);
  const bool isMain = mQuest.IsMainQuest();
  labelQuestTitle->text = Loc::Str(isMain ? LOC_TXT_MAIN_QUEST : LOC_TXT_MISSION);
  spriteTitle->colour = *engine::Colour::Parse(isMain ? "#C54B3C" : "#5757BF");
  consumeQuestTick->SetActive(!isMain && !mQuest.Accepted);
  labelTicket->text = fmt::format("-{}", row.CostBadge);
  labelQuestName->text = Loc::Str(row.Name);
  labelQuestDescription->text = Loc::Str(row.Des);
  labelQuestGoal->text = Loc::Str(row.TargetDes);
  labelQuestTips->text = Loc::Str(row.Tips);

  progressRoot->SetActive(mQuest.Accepted);
  // One condition is drawn: the first line is filled and the others are hidden. front() needs at
  // least one line in the list.
  for (const auto& line : progressInfo) line->Show(line == progressInfo.front());
  progressInfo.front()->Init(Loc::Str(row.ConditionName1), mQuest.Progress, mQuest.ProgressTotal, mQuest.Completed());
  FillRewardSlots(rewards, RewardsOf(row));
  buttonAccept->Show(!mQuest.Accepted);
  // An accepted quest that is already complete shows neither button.
  buttonGoto->Show(mQuest.Accepted && !mQuest.Completed());
}

engine::Routine<> ViewQuestBoardDetail::OnTapAccept() {
  // Tested before the request, so a shortage sends nothing: a cost of 3 with 2 tickets ends here,
  // with 3 tickets it goes on. Main quests skip the test.
  if (!mQuest.IsMainQuest() && GameData::GetQuestTicket() < data::MainQuestCsvData::CostBadge(mQuest.Id))
    co_return ViewManager::RedMessage(Loc::Str(LOC_RANOM_QUEST_NO_EMBLEM_TO_ACCEPT_QUEST));
  if (co_await state::Ask<state::wire::MainQuestAccept>({.questId = mQuest.Id}, mQuest)) ShowAccepted();
}

// This response did not come through OnTapAccept, so it is applied to GameData first; ShowAccepted
// reads the held quests from there.
void ViewQuestBoardDetail::AcceptComplete(const state::wire::MainQuestAccept::response& response) {
  GameData::Update(response, mQuest);
  ShowAccepted();
}

void ViewQuestBoardDetail::ShowAccepted() {
  // Must come before UpdateInfo, which picks buttons and progress by mQuest. If no held quest has
  // this Id, the copy stays as it was.
  for (const auto& held : GameData::GetMainQuests())
    if (held->Id == mQuest.Id) mQuest = *held;
  CheckRandomMissionTicketNum();
  UpdateInfo();
  acceptedTweenPlayer->Show(true);
  acceptedTweenPlayer->Play();
  // Nothing is left to do here: the paper shows its chest.
  if (mQuest.Completed()) acceptedTweenPlayer->finished.Once(this, &ui::View::Close);
}

void ViewQuestBoardDetail::OnTapGoto() {
  const auto leave = [this] {
    Close();
    if (mViewQuestBoard) mViewQuestBoard->Close();
  };
  // Both views close only when GoToQuest calls `leave`, not at the tap itself.
  GoToQuest(mQuest, {this, leave});
}

}  // namespace features
