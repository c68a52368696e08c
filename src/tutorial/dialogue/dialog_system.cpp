/*
 * Opens a dialogue completely or not at all, and takes it away again. Both ways of playing go
 * through PlayInner and differ only in whether the server is told. Both ways of stopping silence
 * the speech first, and the slow one ends in the quick one.
 */
#include "tutorial/dialogue/dialog_system.h"

#include "data/tables/Dialog.h"
#include "engine/base/log.h"
#include "engine/scene/templates.h"
#include "ui/roots.h"
#include "ui/sound/speech_line_manager.h"

namespace tutorial {

// The checks, the reading and the making of the screen come before Init takes the call back, so a
// failure there drops it uncalled.
static Dialogs* PlayInner(int dialogId, Dialogs::Finished onDialogFinished, bool isSyncToServer, bool startBlack) {
  std::vector<DialogData> lines;
  engine::Ref<Dialogs> screen;
  try {
    if (Dialogs::IsExist()) throw std::runtime_error("Exist another dialog, please stop it first");
    if (!data::DialogCsvData::Data.contains(dialogId))
      throw std::runtime_error("invaild dialog id, please check dialog.csv for correct dialog id");
    // Read before the screen is made, so a bad sheet leaves no screen behind.
    lines = DialogData::Read(data::DialogCsvData::DialogDataFile(dialogId));
    screen = &engine::Templates::Make<Dialogs>("UI/Dialog", &ui::Roots::Popups());
  } catch (const std::exception& error) {
    engine::Log::Error("Dialogue {}: {}", dialogId, error.what());
    return nullptr;
  }
  Dialogs& opened = *screen;
  opened.Init(dialogId, std::move(lines), std::move(onDialogFinished), isSyncToServer, startBlack);
  return &opened;
}

Dialogs* DialogSystem::Play(int dialogId, Dialogs::Finished onDialogFinished, bool startBlack) {
  return PlayInner(dialogId, std::move(onDialogFinished), true, startBlack);
}

Dialogs* DialogSystem::PlayOffline(int dialogId, Dialogs::Finished onDialogFinished, bool startBlack) {
  return PlayInner(dialogId, std::move(onDialogFinished), false, startBlack);
}

void DialogSystem::Stop() {
  if (!Dialogs::IsExist()) return;
  ui::SpeechLineManager::Instance().StopAndClean();
  Dialogs::Instance().GetObject().DestroyNow();
}

void DialogSystem::StopByFadeOut() {
  if (!Dialogs::IsExist()) return;
  ui::SpeechLineManager::Instance().StopAndClean();
  // Stop is the fade's call back and checks again whether a dialogue is open.
  Dialogs::Instance().FadeAway(Stop);
}

}  // namespace tutorial
