/*
 * Plays a dialogue as coroutines that hand over to each other through a few flags. Init stores the
 * lines and may start at once; Play then asks the server first, starts PlayLine for the next line,
 * or finishes. PlayLine clears mTouchToPlay at its start and sets it at its end, so a tap in
 * between cannot start a second line. OnFinish reports the end once, and FadeAway stops the
 * running routines before it darkens and clears the screen.
 */
#include "tutorial/dialogue/dialogs.h"

#include "app/services/analytics.h"
#include "data/tables/Dialog.h"
#include "data/tables/DialogActor.h"
#include "engine/base/clock.h"
#include "proto/battles.sproto.h"
#include "ui/sound/sound_settings.h"
#include "ui/sound/speech_line_manager.h"

namespace tutorial {

COMPONENT(tutorial::Dialogs, engine::Component, (), (StartFadeToBlack))

using app::AnalyticsMgr;
using Mission = app::AnalyticsMissionType;
using data::ERId::DIALOG_1;
using data::ERId::DIALOG_2;
using engine::Routine;

constexpr float FadeSpeed = 5;       // shares of the remaining way in a second
constexpr float FadeIsOver = 0.02f;  // so near its end, a fade jumps there
constexpr int FramesInTheDark = 3;
constexpr float TintSeconds = 0.15f, ShakeSeconds = 0.5f, ShakeStrength = 20;
constexpr float FlashSeconds[] = {0.13f, 0.08f}, SecondsAfterFlash = 0.05f;
constexpr float SecondsAfterLine = 0.1f;  // in which a tap that was meant for the typing skips nothing

void Dialogs::Created() {
  touchCollider->click.Set(this, &Dialogs::OnTouchCollider);
  skipButton->click.Set(this, &Dialogs::OnFinish);
  audioPlayer->mute = !ui::SoundSettings::SFXEnable();
}

void Dialogs::Init(int dialogId, std::vector<DialogData> lines, Finished onDialogFinished, bool isSyncToServer,
                   bool startBlack) {
  mDialogId = dialogId;
  mLines = std::move(lines);
  mOnDialogFinished = std::move(onDialogFinished);
  SetDarkness(startBlack ? 1 : 0);
  // Analytics run in a chain: finishing DIALOG_1 begins PrologueBattle1, which opening DIALOG_2
  // completes.
  if (dialogId == DIALOG_1) AnalyticsMgr::MissionBegin(Mission::PrologueStory1);
  if (dialogId == DIALOG_2) {
    AnalyticsMgr::MissionCompleted(Mission::PrologueBattle1);
    AnalyticsMgr::MissionBegin(Mission::PrologueStory2);
  }
  mSyncToServer = isSyncToServer;
  mTouchToPlay = true;
  if (PlayAutomatically) Play();
}

Routine<> Dialogs::TellServer() {
  mTouchToPlay = false;
  // The screen darkens while the request is under way. The answer may come first, so the fade is
  // awaited before Play, whose Fade(0) would otherwise cut it short.
  const engine::RoutineRef darkening = Run(Fade(1));
  const auto answer = co_await state::Ask<state::wire::ShowedDialog>({.dialogId = mDialogId}, mDialogId);
  if (!answer) co_return OnFinish();
  mResponse = *answer;
  co_await darkening;
  Play();
}

void Dialogs::Play() {
  // A skip can come while TellServer still waits; its later call of Play must not start a line.
  if (mIsFinish) return;
  // The flag is cleared before the request, so the Play at the end of TellServer goes on to the
  // lines instead of asking again.
  if (std::exchange(mSyncToServer, false)) {
    Run(TellServer());
    return;
  }
  // mNextLine is already past the line on show: with three lines, the Play after the third finds 3
  // == 3 and finishes. An empty list finishes at once.
  if (mNextLine == mLines.size()) return OnFinish();
  Run(PlayLine(mLines[mNextLine++]));
}

void Dialogs::OnTouchCollider() {
  if (mTouchToFinishTween)
    dialogText->CompleteTextTween();
  else if (mTouchToPlay)
    Play();
}

void Dialogs::OnFinish() {
  // FadeAway sets the same flag, so a dialogue taken away early does not run this callback
  // afterwards.
  if (std::exchange(mIsFinish, true)) return;
  skipButton->Show(false);
  Get<engine::Widget>()->depth = 0;  // it lay above a tutorial's overlay; now its opener may show a box over it
  if (mDialogId == DIALOG_1 || mDialogId == DIALOG_2) {
    const bool first = mDialogId == DIALOG_1;
    AnalyticsMgr::MissionCompleted(first ? Mission::PrologueStory1 : Mission::PrologueStory2);
    AnalyticsMgr::MissionBegin(first ? Mission::PrologueBattle1 : Mission::PrologueBattle2);
  }
  // The pointer leads into mResponse and is good only as long as this object lives.
  mOnDialogFinished(mResponse ? &*mResponse : nullptr);
}

Routine<> Dialogs::PlayLine(DialogData line) {
  mTouchToPlay = false;
  if (!line.Background.empty()) {
    co_await Fade(1);
    SetBackground(line.Background);
    co_await engine::EndOfFrame(FramesInTheDark);
  }
  co_await Fade(0);

  const data::DialogActorRecord& speaker = data::DialogActorCsvData::At(line.Actor);
  dialogText->ChangeSkin(speaker.DialogSkinColor);
  if (!dialogText->IsVisible()) co_await dialogText->StartFadeInDialogText();
  if (line.ScreenTween == EDialogScreenTween::Flash) Run(Flash());
  if (line.CameraTween == EDialogCameraTween::Shake)
    engine::Shake(*stage, ShakeSeconds, {ShakeStrength, ShakeStrength, 0}, {.vibrato = 20});
  ColourTo(*backgroupSprite, line.BackgroundColor, TintSeconds);
  PlaceSpeakers(line);

  audioPlayer->loop = line.Speech < 1;
  if (audioPlayer->loop)
    audioPlayer->Play();
  else
    ui::SpeechLineManager::Instance().Play(line.Speech);
  mTouchToFinishTween = true;
  // With four places, positions 0 and 1 put the name on the left, 2 and 3 on the right.
  co_await dialogText->StartChangeWords(data::Loc::Str(speaker.NameKey), line.Text, line.Position >= DialogSlots / 2);
  audioPlayer->loop = false;
  mTouchToFinishTween = false;
  co_await engine::Seconds(SecondsAfterLine);
  mTouchToPlay = true;
}

void Dialogs::PlaceSpeakers(const DialogData& line) {
  for (const auto& slot : actorSprites) slot->CompleteTweens();
  // A negative position empties the stage, and must return before the cast to size_t makes it a
  // huge index.
  if (line.Position < 0) {
    for (const auto& slot : actorSprites) slot->SetActor(0, "");
    return;
  }
  const auto& speaker = actorSprites.at(size_t(line.Position));
  // The speaker's entrance time delays the change of light in every place, so the others dim just
  // as the speaker is lit.
  const float entrance = speaker->SetActor(line.Actor, line.Emotion);
  for (const auto& slot : actorSprites)
    slot->SetFocus(slot == speaker, slot == speaker ? line.PlayTween : EDialogTween::None, entrance);
}

// A new place begins with an empty stage.
void Dialogs::SetBackground(const std::string& fileName) {
  if (backgroupSprite->SetPath("DialogueBG/" + fileName)) backgroupSprite->colour = {};
  dialogText->ClearAndHide();
  for (const auto& slot : actorSprites) slot->Clear();
}

Routine<> Dialogs::Flash() {
  for (const float seconds : FlashSeconds) {
    SetFlash(true);
    co_await engine::Seconds(seconds);
    SetFlash(false);
    co_await engine::Seconds(SecondsAfterFlash);
  }
}

void Dialogs::SetFlash(bool lit) {
  ligthMask->Show(lit);
  for (const auto& slot : actorSprites) slot->SetSilhouette(lit);
}

// The latest fade wins: an older one with another goal sees mFadingTo changed and returns early,
// and whoever awaits it goes on.
Routine<> Dialogs::Fade(float darkness) {
  mFadingTo = darkness;
  while (std::abs(blackMask->alpha - darkness) >= FadeIsOver) {
    co_await engine::Frames();
    if (mFadingTo != darkness) co_return;
    // At 60 frames a second a step covers 5/60, about 8 %, of what remains. The cap at 1 keeps a
    // frame longer than 0.2 seconds from overshooting.
    SetDarkness(engine::Lerp(blackMask->alpha, darkness, std::min(1.0f, FadeSpeed * engine::Time::delta)));
  }
  SetDarkness(darkness);
}

Routine<> Dialogs::FadeInOut() {
  co_await Fade(1);
  co_await Fade(0);
}

Routine<> Dialogs::StartFadeToBlack() { return Fade(1); }

void Dialogs::SetDarkness(float darkness) {
  blackMask->alpha = darkness;
  blackMask->Show(darkness > 0);
}

void Dialogs::FadeAway(engine::Callback<> onClear) {
  if (std::exchange(mIsLeaving, true)) return;
  mIsFinish = true;
  skipButton->Show(false);
  StopRoutines();  // a line's own fade would pull against this one for ever
  // The stopped routines may have been a flash still lit or a line still typing, so their light
  // and looping sound are ended here.
  SetFlash(false);
  audioPlayer->loop = false;
  Run(Leave(std::move(onClear)));
}

Routine<> Dialogs::Leave(engine::Callback<> onClear) {
  co_await Fade(1);
  // Hidden under full black, so the second fade uncovers what lies behind the stage.
  stage->SetActive(false);
  co_await engine::EndOfFrame(FramesInTheDark);
  co_await Fade(0);
  onClear();
}

}  // namespace tutorial
