// Opens and removes the story dialogue. There is one at a time, among the views of the running scene.
#pragma once
#include "tutorial/dialogue/dialogs.h"

namespace tutorial {

struct DialogSystem {
  // A row of the table Dialog; the server is told first that the player sees it. Null, with the reason in the log and
  // without a call back, while another one is open and when it cannot be played.
  static Dialogs* Play(int dialogId, Dialogs::Finished onDialogFinished, bool startBlack);
  // The same without the server.
  static Dialogs* PlayOffline(int dialogId, Dialogs::Finished onDialogFinished, bool startBlack);

  // Both do nothing when none is open. While it fades out, for about 1.6 s, it still counts as open.
  static void Stop();
  static void StopByFadeOut();
};

}  // namespace tutorial
