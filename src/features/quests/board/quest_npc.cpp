/*
 * Shows a quest's giver and lets him speak line by line. SetInfo() puts up the first line whole;
 * each later one is typed out by a routine whose handle, mSaying, tells a tap whether to finish
 * the line or go on to the next.
 */
#include "features/quests/board/quest_npc.h"

#include "data/tables/QuestText.h"
#include "engine/base/log.h"

namespace features {

using data::Loc;

COMPONENT(features::WidgetQuestNPC, engine::Component)

constexpr int NpcShowGroup = 300, NpcCloseGroup = 400;

bool ShowQuestGiver(engine::Picture& picture, const std::string& pose) {
  if (picture.SetPath("Portrait/" + pose)) return true;
  engine::Log::Error("Can not load portrait at Resources/Portrait/{}", pose);
  return false;
}

void WidgetQuestNPC::SetInfo(const state::QuestData& quest) {
  // A complete quest without a text of thanks falls back to the request.
  SetInfo(quest.Completed() && quest.CompletedDialogId() > 0 ? quest.CompletedDialogId() : quest.OfferDialogId());
}

void WidgetQuestNPC::SetInfo(int dialogId) {
  const data::QuestTextRecord& row = data::QuestTextCsvData::At(dialogId);
  // A line still being typed would otherwise go on changing the label under the new text.
  mSaying.Stop();
  mLines = row.Name;
  mCurrentDialog = 0;
  ShowLine();
  labelSpeaker->text = Loc::Str(row.NPC_Name);
  buttonDialogNext->click.Set(this, &WidgetQuestNPC::OnTapDialogNext);
  // Text and tap are set by now, so a missing portrait skips only the face and the opening tween.
  if (!ShowQuestGiver(*spriteGuilder, row.NPC_Pose)) return;
  spriteGuilderFace->name = row.NPC_Pose + "_Normal";
  playTween->Play(NpcShowGroup);
}

void WidgetQuestNPC::ShowLine() {
  labelDialog->text = Loc::Str(mLines.at(mCurrentDialog));
  // Stands for the whole line; the typing ends with the same value.
  labelDialog->shown = -1;
  moreMark->SetActive(mCurrentDialog + 1 < mLines.size());
}

void WidgetQuestNPC::OnTapDialogNext() {
  // The first tap during typing completes the line, and the next one moves on. After the last line
  // a tap does nothing.
  if (mSaying.Running()) {
    mSaying.Stop();
    ShowLine();
  } else if (mCurrentDialog + 1 < mLines.size()) {
    ++mCurrentDialog;
    mSaying = Run(ShowDialogWords());
  }
}

engine::Routine<> WidgetQuestNPC::ShowDialogWords() {
  ShowLine();
  // Starts with one character, so a Length() of 40 takes 39 waits.
  for (labelDialog->shown = 1; labelDialog->shown < labelDialog->Length(); ++labelDialog->shown)
    co_await engine::Seconds(0.01f);
  labelDialog->shown = -1;
}

void WidgetQuestNPC::PlayCloseTween() {
  // Taps must not start another line while he leaves.
  buttonDialogNext->click.Clear();
  playTween->Play(NpcCloseGroup);
}

void WidgetQuestNPC::Close() {
  PlayCloseTween();
  playTween->finished.Once(this, [this] { GetObject().Destroy(); });
}

}  // namespace features
