// The screen that plays one story dialogue, a line for each tap. DialogSystem opens and removes it. After the last
// line, or the skip button, it runs the callback once and stays on the screen.
#pragma once
#include "engine/audio/audio.h"
#include "engine/scene/singleton.h"
#include "engine/widgets/buttons.h"
#include "proto/battles.sproto.h"
#include "state/ask.h"
#include "tutorial/dialogue/dialog_widgets.h"

namespace tutorial {

class Dialogs : public engine::SceneSingleton<Dialogs> {
 public:
  using Response = state::wire::ShowedDialog::response;
  using Finished = engine::Callback<const Response*>;  // null when the server was not told, or did not accept it

  std::vector<engine::Ref<DialogActor>> FIELD(actorSprites);  // from the left
  PART(DialogText, dialogText);
  PART(engine::Object, stage);  // all that is seen but the mask and the skip button
  PART(engine::Picture, backgroupSprite);
  PART(engine::Widget, blackMask, ligthMask);
  PART(engine::Listener, touchCollider);
  PART(engine::Button, skipButton);
  PART(engine::AudioSource, audioPlayer);  // the sound of typing
  bool FIELD(PlayAutomatically, true);     // without it, the first line waits for a tap too

  // Starts at once. With `isSyncToServer` the server hears of it first; when that fails, the dialogue is finished.
  void Init(int dialogId, std::vector<DialogData> lines, Finished onDialogFinished, bool isSyncToServer,
            bool startBlack);
  bool IsFinish() const { return mIsFinish; }
  bool WaitsForTap() const { return mTouchToPlay && !mIsFinish; }
  bool IsAtLastLine() const { return mNextLine == mLines.size(); }

  // Ends whatever plays, darkens the screen, hides the stage, clears the screen again, and calls back.
  void FadeAway(engine::Callback<> onClear);
  engine::Routine<> FadeInOut();         // to black and back; nothing else changes
  engine::Routine<> StartFadeToBlack();  // the next line clears the screen again
  void OnTouchCollider();                // a tap: ends the typing, or plays the next line

  void Created() override;

 private:
  void Play();
  void OnFinish();

  engine::Routine<> TellServer();
  engine::Routine<> PlayLine(DialogData line);
  void PlaceSpeakers(const DialogData& line);
  void SetBackground(const std::string& fileName);
  engine::Routine<> Flash();
  void SetFlash(bool lit);
  engine::Routine<> Fade(float darkness);
  void SetDarkness(float darkness);
  engine::Routine<> Leave(engine::Callback<> onClear);

  int mDialogId = 0;
  std::vector<DialogData> mLines;
  size_t mNextLine = 0;
  bool mIsFinish = false, mIsLeaving = false;
  bool mSyncToServer = false;  // the server is still to be told
  float mFadingTo = 0;         // the darkness at the end of the latest fade, which stops any other
  bool mTouchToPlay = false, mTouchToFinishTween = false;
  std::optional<Response> mResponse;
  Finished mOnDialogFinished;
};

}  // namespace tutorial
