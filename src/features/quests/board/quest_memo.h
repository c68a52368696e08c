// One of the three papers on the quest board. It holds a copy of its quest, so it goes on showing a claimed one until
// the board tells it of the change.
#pragma once
#include <optional>

#include "engine/draw/particles.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/play_tween.h"
#include "state/quests/quest_data.h"

namespace features {

using MaybeQuest = std::optional<state::QuestData>;

inline bool IsClaimable(const state::QuestData& quest) { return quest.Accepted && quest.Completed(); }

class WidgetQuestMemo : public engine::Component {
 public:
  PART(engine::Button, memoRoot);  // the paper
  PART(engine::Object, acceptedRoot, newQuest);
  OPTIONAL_PART(engine::Object, rareMark);
  PART(engine::Label, labelQuestName, labelClientName);
  PART(engine::Picture, pictureClient);
  PART(engine::PlayTween, checkmark, treasureBox, widgetTweenPlayer);
  PART(engine::Particles, newQuestParticle);
  engine::Event<> tapped;   // only while CanTap()
  bool isClaiming = false;  // from the call until the paper changes

  const MaybeQuest& Quest() const { return mQuest; }  // after UpdateByCompleted() already the next one
  bool IsGone() const { return !mQuest && !mIsUpdating; }
  bool CanTap() const { return mCanOpenDetailView && !mIsUpdating && !isClaiming; }

  void Init(MaybeQuest quest);
  void UpdateByAccept(const state::QuestData& quest);
  void UpdateByCompleted(MaybeQuest next);  // the paper that hangs there fades out, and the next one in
  void DissmisNewIcon() { newQuest->SetActive(false); }

 private:
  engine::Routine<> StartUpdateInfo();
  engine::Routine<> StartUpdateMemoAfterCompleted(MaybeQuest next);
  void ShowPaper();
  void HideMarks();
  void PlayCompletion();
  void UpdateByNewQuest(const state::QuestData& quest);

  MaybeQuest mQuest;
  bool mCanOpenDetailView = false, mIsUpdating = false;
};

}  // namespace features
