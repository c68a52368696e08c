// The person who gives a quest, with what he says about it. A tap on his words leads to his next line.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/play_tween.h"
#include "state/quests/quest_data.h"

namespace features {

// Shows the portrait of a pose of QuestText. A missing one is logged.
bool ShowQuestGiver(engine::Picture& picture, const std::string& pose);

class WidgetQuestNPC : public engine::Component {
 public:
  PART(engine::Picture, spriteGuilder);
  PART(engine::Sprite, spriteGuilderFace);
  PART(engine::Label, labelDialog, labelSpeaker);
  PART(engine::Button, buttonDialogNext);
  PART(engine::Object, moreMark);  // shown while another line follows
  PART(engine::PlayTween, playTween);

  void SetInfo(const state::QuestData& quest);  // his thanks when it is complete, else his request
  void SetInfo(int dialogId);                   // row of QuestText
  void OnTapDialogNext();
  void PlayCloseTween();
  void Close();  // plays the closing tween, and destroys the object afterwards

 private:
  void ShowLine();
  engine::Routine<> ShowDialogWords();

  std::vector<int> mLines;  // texts
  size_t mCurrentDialog = 0;
  engine::RoutineRef mSaying;
};

}  // namespace features
