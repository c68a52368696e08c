/*
 * Runs the quest board: it hands each paper the quest of its slot, reacts to taps, sells tickets
 * and brings in the giver of a complete quest. The papers hold copies, so GameData may be ahead of
 * what they show; the board compares the two and changes the papers when the reward view has
 * closed. A claim thus goes from the tap through the server and the reward view to the new papers,
 * then to the detail of the first new quest. One giver at most is present, held in mNpcDialog, and
 * mNpcDialogQuest is the quest he speaks of.
 */
#include "features/quests/board/view_quest_board.h"

#include "app/services/analytics.h"
#include "data/tables/Buy.h"
#include "data/tables/Feature.h"
#include "data/tables/Item.h"
#include "engine/widgets/input_lock.h"
#include "features/home/screens.h"
#include "features/quests/board/quest_npc.h"
#include "features/quests/board/view_quest_board_detail.h"
#include "features/rewards/view_reward_helper.h"
#include "features/shops/base/purchase.h"
#include "features/worldmap/map/view_map.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "state/data_helper.h"
#include "ui/boxes/message_box.h"
#include "ui/view_manager.h"
#include "ui/widgets/clock_text.h"

namespace features {

using data::Loc;
using state::GameData;
using state::QuestData;
using ui::ViewManager;
using namespace data::ERId;

VIEW(features::ViewQuestBoard, ui::View, "View/Quests/ViewQuestBoard")

namespace {

[[maybe_unused]] const bool questBoardProvided = Screens::Provide<screen::QuestBoard>(
    [](const screen::QuestBoard&) { return &ViewManager::Show<ViewQuestBoard>(); });

// Gives a copy of the quest that GameData holds for the slot now, or nothing, whatever the paper
// there still shows.
MaybeQuest HeldInSlot(int slot) {
  for (const auto& quest : GameData::GetMainQuests())
    if (quest->Slot == slot) return *quest;
  return {};
}

bool AreTicketsFull() { return GameData::GetQuestTicket() >= GameData::GetMaxQuestTicketCount(); }
void TellTicketsFull() {
  ViewManager::RedMessage(Loc::Str(LOC_RANOM_QUEST_BUY_EMBLEM_FAILED_MAX_EMBLEM_NUMBER_REACHED));
}

}  // namespace

MaybeQuest GetFirstCompleteQuest(const std::vector<QuestData>& quests) {
  MaybeQuest first;
  for (const QuestData& quest : quests) {
    if (!IsClaimable(quest)) continue;
    // An uncelebrated quest wins at once, even behind a celebrated one. If the first claimable
    // quest has been celebrated and the second has not, the first is only remembered and the
    // second is returned.
    if (!quest.HaveSeenCompleteAnim()) return quest;
    if (!first) first = quest;
  }
  return first;
}

void ViewQuestBoard::OnStart() {
  // Slots count from 1, and MemoOf() gives null after the last paper, which ends the loop.
  for (int slot = 1; WidgetQuestMemo* memo = MemoOf(slot); ++slot) {
    memo->Init(HeldInSlot(slot));
    memo->tapped.Add(this, [this, memo] { OnQuestMemoTap(*memo); });
  }
  mNpcDialogQuest = GetFirstCompleteQuest(Quests());  // the papers will soon mark theirs as celebrated
  const bool errands = GameData::IsPassLevel(data::FeatureCsvData::IdParam(FEATURE_UNLOCK_RANDOM_QUEST));
  randomQuestUnlockedInfo->SetActive(errands);
  randomQuestLockedInfo->SetActive(!errands);
  btnAdd->click.Set(this, &ViewQuestBoard::OnTapBuyButton);
}

// The giver waits until the board's opening tween is over, though his quest was chosen in
// OnStart().
void ViewQuestBoard::OnStartTweenFinished() { CreateNpcDialog(); }

void ViewQuestBoard::Update() {
  const bool full = AreTicketsFull();
  const auto seconds = std::chrono::floor<std::chrono::seconds>(GameData::GetNextQuestTicketSeconds()).count();
  questTicketCount->text = std::to_string(GameData::GetQuestTicket());
  questTicketMaxCount->text = std::to_string(GameData::GetMaxQuestTicketCount());
  questTicketTimer->text = full ? "" : ui::MinutesText(seconds);
  questTicketFullTip->Show(full);
  // Both tests are needed: the place must have no quest in GameData, and the last paper must have
  // finished its fade.
  storyOver->SetActive(MemoOf(1)->IsGone() && !HeldInSlot(1));
}

WidgetQuestMemo* ViewQuestBoard::MemoOf(int slot) const {
  // Slot 1 is index 0. Slots outside the list give null, which the loops use as their end.
  return slot >= 1 && slot <= std::ssize(questMemos) ? questMemos[size_t(slot - 1)].Get() : nullptr;
}

std::vector<QuestData> ViewQuestBoard::Quests() const {
  std::vector<QuestData> quests;
  for (const auto& memo : questMemos)
    if (memo->Quest()) quests.push_back(*memo->Quest());
  return quests;
}

void ViewQuestBoard::OnQuestMemoTap(WidgetQuestMemo& memo) {
  // This method is public, so it checks for an empty or claiming paper itself and does not rely on
  // the paper's own test.
  if (!memo.Quest() || memo.isClaiming) return;
  if (IsClaimable(*memo.Quest()))
    Run(Claim(&memo));
  else
    OpenDetail(memo);
}

void ViewQuestBoard::OpenDetail(WidgetQuestMemo& memo) {
  auto& detail = ViewManager::Show<ViewQuestBoardDetail>();
  detail.SetInfo(memo, *this);
  // Closing the detail may leave a quest that can be claimed, so the board then looks for a giver
  // again.
  detail.afterClose.Add(this, &ViewQuestBoard::InviteNpc);
}

engine::Routine<> ViewQuestBoard::Claim(engine::Ref<WidgetQuestMemo> memo) {
  // A copy, because the paper may take another quest during the wait.
  const QuestData quest = *memo->Quest();
  // The member is emptied before he closes, so that InviteNpc() can bring the next giver while
  // this one still plays his closing tween. A giver exists only with a quest set, so the quest can
  // be read here.
  if (mNpcDialog && mNpcDialogQuest->Id == quest.Id) std::exchange(mNpcDialog, {})->Close();
  // Blocks a second claim during the request. A failure clears it below; after a success it stays
  // set, which is how UpdateAfterRewardViewClosed() knows this paper, until the paper's own change
  // clears it.
  memo->isClaiming = true;
  const auto answer = co_await state::Ask<state::wire::MainQuestReward>({.questId = quest.Id}, quest);
  if (!answer) {
    memo->isClaiming = false;
    co_return;
  }
  ViewRewardHelper::ShowReward(answer.before, answer->rewards, {},
                               {this, &ViewQuestBoard::UpdateAfterRewardViewClosed});
  if (auto* map = ViewManager::GetView<ViewMap>()) map->CheckMainMissionLevelId();
}

// A claimed paper changes also when the server has dealt the same errand again.
void ViewQuestBoard::UpdateAfterRewardViewClosed() {
  // An empty slot counts as 0. A paper without a quest whose slot now holds quest 15 compares 0
  // with 15 and changes, although nothing was claimed there.
  const auto idOf = [](const MaybeQuest& quest) { return quest ? quest->Id : 0; };
  MaybeQuest firstNew;
  for (int slot = 1; WidgetQuestMemo* memo = MemoOf(slot); ++slot) {
    if (!memo->isClaiming && idOf(memo->Quest()) == idOf(HeldInSlot(slot))) continue;
    const MaybeQuest next = ChangeMemo(slot);
    // Keeps the quest of the lowest changed slot that has one; only its detail opens by itself.
    if (!firstNew) firstNew = next;
  }
  if (firstNew) Run(WaitAndOpenDetailView(*firstNew));
  // The papers already return their next quests here, so the claimed one can be chosen again only
  // if it was dealt anew.
  InviteNpc();
}

void ViewQuestBoard::UpdateAfterReceiveRefreshRandom() {
  // Starts at 2, since slot 1 belongs to the story.
  for (int slot = 2; MemoOf(slot); ++slot) ChangeMemo(slot);
}

MaybeQuest ViewQuestBoard::ChangeMemo(int slot) {
  const MaybeQuest next = HeldInSlot(slot);
  MemoOf(slot)->UpdateByCompleted(next);
  return next;
}

// Takes the quest by value, because the routine outlives the caller's local variable.
engine::Routine<> ViewQuestBoard::WaitAndOpenDetailView(QuestData quest) {
  const engine::InputLock lock;
  while (!MemoOf(quest.Slot)->CanTap()) co_await engine::Seconds(0.1f);
  // A quest that is already complete opens no detail.
  if (!quest.Completed()) OpenDetail(*MemoOf(quest.Slot));
  // The input lock lasts until the routine ends, so this keeps taps out for another half second.
  co_await engine::Seconds(0.5f);
}

void ViewQuestBoard::UpdateAfterAcceptQuest(const QuestData& quest) {
  if (WidgetQuestMemo* memo = MemoOf(quest.Slot)) memo->UpdateByAccept(quest);
}

void ViewQuestBoard::CreateNpcDialog() {
  // Without a text of thanks nobody comes, even though SetInfo() could fall back to the request.
  if (!mNpcDialogQuest || mNpcDialogQuest->CompletedDialogId() <= 0) return;
  mNpcDialog = &npcTemplate.Make<WidgetQuestNPC>(&GetObject());
  mNpcDialog->SetInfo(*mNpcDialogQuest);
}

void ViewQuestBoard::InviteNpc() {
  // The detail can close together with the board, and a closing board must not get a new giver.
  if (mNpcDialog || IsClosing()) return;
  mNpcDialogQuest = GetFirstCompleteQuest(Quests());
  CreateNpcDialog();
}

void ViewQuestBoard::OnTapBuyButton() {
  if (AreTicketsFull()) return TellTicketsFull();
  const int bought = GameData::GetQuestEverBugCount();
  // Looks up the next purchase: after 2 bought tickets it asks for the terms of the third.
  const auto deal = state::DataHelper::FindBuyInfoBuyData(BUY_QUEST_TICKET, bought + 1);
  // The reference goes into the callback, so that BuyTicket() can still test after its wait
  // whether the box exists.
  const engine::Ref box = &ViewManager::Show<ui::MessageBoxGem>();
  box->SetInfo(deal.Price, deal.Count, ITEM_CRYSTAL, ITEM_QUEST_TICKET,
               Loc::Str(LOC_VIP_BUY_NUM, bought, GameData::Player.VIP, GameData::GetMaxQuestAvailableBuyCount()),
               {this, [this, box, price = deal.Price] { return BuyTicket(box, price); }}, {});
}

engine::Routine<> ViewQuestBoard::BuyTicket(engine::Ref<ui::MessageBoxGem> box, int price) {
  // The limits are tested here again, because the counts may have changed while the box was open.
  // Too few crystals close the box, while a reached limit only shows a message and leaves it open.
  if (!purchase::Affords({ITEM_CRYSTAL, price})) co_return box->Close();
  if (GameData::GetQuestEverBugCount() >= GameData::GetMaxQuestAvailableBuyCount())
    co_return ViewManager::RedMessage(Loc::Str(LOC_RANOM_QUEST_BUY_EMBLEM_FAILED_MAX_BUY_NUMBER_REACHED));
  if (AreTicketsFull()) co_return TellTicketsFull();
  const auto answer = co_await state::Ask<state::wire::MainQuestBuyTicket>({});
  if (!answer) co_return;
  app::AnalyticsMgr::ItemPurchase(app::GemDealEventType::Consume_BuyMissionEmblem, 1, price);
  // The box may have been closed while the server was answering.
  if (box) box->Close();
}

}  // namespace features
