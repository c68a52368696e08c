/*
 * Runs the life of one paper: it appears, takes its marks, and gives way to the next quest. The
 * timed changes are routines, and mIsUpdating and mCanOpenDetailView hold back taps while they
 * run. Init() comes first, since it attaches the tap; after that the board reports an accept or a
 * claim, and the paper changes its copy of the quest to suit.
 */
#include "features/quests/board/quest_memo.h"

#include "data/tables/MainQuest.h"
#include "data/tables/QuestText.h"
#include "data/tables/Sfx.h"
#include "features/quests/board/quest_npc.h"
#include "ui/sound/sfx_manager.h"

namespace features {

using data::Loc;
using engine::Seconds;
using state::QuestData;
using namespace data::ERId;

COMPONENT(features::WidgetQuestMemo, engine::Component)

constexpr int MemoFadeOut = 300, MemoFadeIn = 301;  // tween groups

void WidgetQuestMemo::Init(MaybeQuest quest) {
  mQuest = quest;
  memoRoot->click.Set(this, [this] {
    if (CanTap()) tapped.Raise();
  });
  // An empty slot stays like this, hidden, until UpdateByCompleted() brings it a quest.
  memoRoot->Show(false);
  if (mQuest) Run(StartUpdateInfo());
}

engine::Routine<> WidgetQuestMemo::StartUpdateInfo() {
  mIsUpdating = true;
  ShowPaper();
  acceptedRoot->SetActive(mQuest->Accepted && !mQuest->Completed());
  // The new mark needs both: the quest cannot be claimed yet, and its detail has not been opened.
  newQuest->SetActive(!IsClaimable(*mQuest) && !mQuest->HaveSeenDetailPage());
  co_await Seconds(0.2f);
  if (IsClaimable(*mQuest)) {
    PlayCompletion();
    mQuest->SetSeen(QuestData::CompleteAnim);
    co_await Seconds(0.2f);
  }
  mCanOpenDetailView = true;
  mIsUpdating = false;
}

void WidgetQuestMemo::ShowPaper() {
  const data::MainQuestRecord& row = data::MainQuestCsvData::At(mQuest->Id);
  const data::QuestTextRecord& offer = data::QuestTextCsvData::At(row.NPC_Offer_Text);
  HideMarks();
  memoRoot->Show(true);
  labelQuestName->text = Loc::Str(row.Name);
  labelClientName->text = Loc::Str(offer.NPC_Name);
  ShowQuestGiver(*pictureClient, offer.NPC_Pose);
  if (rareMark) rareMark->SetActive(row.QuestTips == 1);
}

void WidgetQuestMemo::HideMarks() {
  acceptedRoot->SetActive(false);
  newQuest->SetActive(false);
  checkmark->Show(false);
  treasureBox->Show(false);
}

void WidgetQuestMemo::PlayCompletion() {
  for (const auto& mark : {checkmark, treasureBox}) {
    mark->Show(true);
    mark->Play();
  }
}

void WidgetQuestMemo::UpdateByAccept(const QuestData& quest) {
  mQuest = quest;
  // A quest may already be complete when it is accepted. It then goes straight to the marks of
  // completion, without the accepted one.
  if (IsClaimable(quest))
    PlayCompletion();
  else
    acceptedRoot->SetActive(quest.Accepted);
}

void WidgetQuestMemo::UpdateByCompleted(MaybeQuest next) { Run(StartUpdateMemoAfterCompleted(next)); }

engine::Routine<> WidgetQuestMemo::StartUpdateMemoAfterCompleted(MaybeQuest next) {
  mIsUpdating = true;
  isClaiming = false;
  // Swapped before the first wait, so that Quest() gives the next quest at once, while the old
  // paper is still on view. The old value only tells whether there is a paper to fade out.
  const bool wasEmpty = !std::exchange(mQuest, next);
  co_await Seconds(0.5f);
  if (!wasEmpty) {
    ui::SFXManager::Instance().Play(SFX_MISSION_DISAPPEAR);
    HideMarks();
    widgetTweenPlayer->Play(MemoFadeOut);
    mCanOpenDetailView = false;
  }
  if (next) {
    // The delay grows with the slot, so papers that change together appear one after another:
    // after a fade, slot 2 waits 0.6 + 0.2 = 0.8 s and slot 3 waits 0.9 s. An empty place has
    // nothing to fade and waits 0.1 s.
    co_await Seconds(wasEmpty ? 0.1f : 0.6f + 0.1f * float(next->Slot));
    ui::SFXManager::Instance().Play(SFX_MISSION_APPEAR);
    UpdateByNewQuest(*next);
  }
  mIsUpdating = false;
}

void WidgetQuestMemo::UpdateByNewQuest(const QuestData& quest) {
  mQuest = quest;
  ShowPaper();
  if (quest.Completed()) {
    PlayCompletion();
    quest.SetSeen(QuestData::CompleteAnim);
  } else {
    newQuest->SetActive(true);
  }
  // The routine clears mIsUpdating as soon as this method returns, so this flag alone holds back
  // taps until the fade-in has finished.
  mCanOpenDetailView = false;
  widgetTweenPlayer->Play(MemoFadeIn);
  widgetTweenPlayer->finished.Once(this, [this] { mCanOpenDetailView = true; });
  newQuestParticle->Play();
}

}  // namespace features
