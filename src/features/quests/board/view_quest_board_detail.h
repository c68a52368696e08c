// One quest of the board in full, with its giver beside it. Here the player accepts it, and sets out for it.
#pragma once
#include "engine/scene/templates.h"
#include "engine/widgets/bars.h"
#include "features/quests/quest_common.h"
#include "state/wire.h"
#include "ui/view.h"

namespace features {

class ViewQuestBoard;
class WidgetQuestMemo;
class WidgetQuestNPC;

// How far one condition of a quest has come.
class WidgetProgressInfo : public engine::Component {
 public:
  PART(engine::Label, labelProgressOverview, labelProgressNum);
  PART(engine::Object, checkObject, uncheckObject);

  void Init(const std::string& overview, int currentNum, int goalNum, bool isComplete);
};

class ViewQuestBoardDetail : public ui::View {
 public:
  PART(engine::Label, labelQuestTitle, labelQuestName, labelQuestDescription, labelQuestGoal, labelQuestTips,
       labelTicket);
  PART(engine::Sprite, spriteTitle);
  PART(engine::Button, buttonGoto, buttonAccept);
  PART(engine::Object, progressRoot, consumeQuestTick);
  PART(engine::PlayTween, acceptedTweenPlayer);  // the stamp
  std::vector<engine::Ref<WidgetProgressInfo>> FIELD(progressInfo);
  RewardSlots FIELD(rewards);
  engine::Template FIELD(npcTemplate);

  void SetInfo(WidgetQuestMemo& memo, ViewQuestBoard& board);
  engine::Routine<> OnTapAccept();
  void AcceptComplete(const state::wire::MainQuestAccept::response& response);  // for a tutorial's own answer
  void OnTapGoto();

  void OnStart() override;
  void OnStartTweenFinished() override;
  void OnClose() override;
  void UpdateInfo() override;

 private:
  void ShowAccepted();

  state::QuestData mQuest;
  engine::Ref<WidgetQuestMemo> mMemo;
  engine::Ref<ViewQuestBoard> mViewQuestBoard;
  engine::Ref<WidgetQuestNPC> mNpcDialog;
};

// The parts of a row that lists a quest of the story. No screen has such a list.
class WidgetMainQuestInfo : public engine::Component {
 public:
  PART(engine::Label, labelNumber, labelQuestName, labelQuestDesc, labelProgress, labelTarget);
  PART(engine::Object, questProgress, questComplete, questClaim, questClaimed, rewardsRoot, newMark);
  PART(engine::Button, buttonExpand, buttonClaim, buttonGoto);
  engine::Colour FIELD(colorQuestNameDisable);
  RewardSlots FIELD(rewards);
};

}  // namespace features
