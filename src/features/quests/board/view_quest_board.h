// The notice board: a paper for the story's quest and two for errands, and the slips that errands cost. A tap on a
// paper opens its detail, or claims its reward when it is complete.
#pragma once
#include "engine/scene/templates.h"
#include "features/quests/board/quest_memo.h"
#include "ui/view.h"

namespace ui {
class MessageBoxGem;
}

namespace features {

class WidgetQuestNPC;

// The quest whose giver comes to say thanks: the first that can be claimed and has not been celebrated yet, else the
// first that can be claimed.
MaybeQuest GetFirstCompleteQuest(const std::vector<state::QuestData>& quests);

class ViewQuestBoard : public ui::View {
 public:
  std::vector<engine::Ref<WidgetQuestMemo>> FIELD(questMemos);  // of the slots 1 to 3
  PART(engine::Button, btnAdd);
  PART(engine::Object, randomQuestLockedInfo, randomQuestUnlockedInfo);
  PART(engine::Object, storyOver);  // hangs in the place of the story's paper after its last quest
  PART(engine::Label, questTicketCount, questTicketMaxCount, questTicketTimer, questTicketFullTip);
  engine::Template FIELD(npcTemplate);

  void OnQuestMemoTap(WidgetQuestMemo& memo);
  void OnTapBuyButton();

  void UpdateAfterAcceptQuest(const state::QuestData& quest);  // the detail calls it when it closes after an accept
  void UpdateAfterReceiveRefreshRandom();                      // changes the papers of both errands

  void OnStart() override;
  void OnStartTweenFinished() override;
  void Update() override;

 private:
  WidgetQuestMemo* MemoOf(int slot) const;       // null: the board has no such slot
  std::vector<state::QuestData> Quests() const;  // as the papers show them
  void OpenDetail(WidgetQuestMemo& memo);
  engine::Routine<> Claim(engine::Ref<WidgetQuestMemo> memo);
  void UpdateAfterRewardViewClosed();
  MaybeQuest ChangeMemo(int slot);  // to the quest that the player now has there, which it returns
  engine::Routine<> WaitAndOpenDetailView(state::QuestData quest);
  void CreateNpcDialog();
  void InviteNpc();  // unless one is there
  engine::Routine<> BuyTicket(engine::Ref<ui::MessageBoxGem> box, int price);

  engine::Ref<WidgetQuestNPC> mNpcDialog;
  MaybeQuest mNpcDialogQuest;
};

}  // namespace features
