/*
 * Fills the card, then runs a single routine that waits, speaks, reports and closes, each step
 * starting when the one before has ended. SetInfo has to come before OnStart, because OnStart and
 * the routine read the chapter it stores.
 */
#include "features/worldmap/map/view_chapter.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_levels.h"
#include "features/worldmap/map/diorama.h"
#include "features/worldmap/map/map_rules.h"
#include "proto/battles.sproto.h"
#include "state/ask.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/ports/guide_port.h"
#include "ui/sound/sound_settings.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

VIEW(features::ViewChapter, ui::View, "View/WorldMap/ViewChapter")

void ViewChapter::SetInfo(int chapter) {
  mChapter = chapter;
  // Only the texts and the landscape use the clamped number. The dialogue and the report keep the
  // chapter as it was given.
  const int shown = std::clamp(chapter, 0, GameData::MAX_CHAPTER);
  labelChapter->text = Loc::Str(LOC_PAN_CHAPTER_CHAPTER_0 + shown);
  labelName->text = Loc::Str(LOC_PAN_CHAPTER_NAME_0 + shown);
  scenery->DestroyChildrenNow();
  // Chapter 3 takes "Map/Card03". The approach is given one second more than the card waits.
  engine::Templates::Make<Diorama>(fmt::format("Map/Card{:02}", shown), scenery.Get()).ApproachLandmark(duration + 1);
}

void ViewChapter::OnStart() {
  if (mChapter == 0) ui::SoundSettings::ResetSound();
  if (mChapter == 1) app::AnalyticsMgr::MissionDone(app::AnalyticsMissionType::FirstChapter);
  Run(Announce());
}

engine::Routine<> ViewChapter::Announce() {
  co_await engine::Seconds(duration);
  if (mChapter != 0) {
    const int dialog = OpeningDialogOf(mChapter);
    const bool speaks = dialog != 0 && ui::GuidePort::instance->HasDialog(dialog);
    if (speaks) co_await ShowDialog(dialog);
    // The report comes before StopDialog, so the dialogue is not taken down until the server has
    // answered or the player has given up.
    co_await EndChapter();
    if (speaks) ui::GuidePort::instance->StopDialog();
  }
  Close();
}

// The card fades behind the dialogue, so nothing of it is left to fade when it closes.
engine::Routine<> ViewChapter::ShowDialog(int dialog) {
  std::exchange(playTween, {})->Play(hideAnim);
  // The routine sleeps until the port calls `finished`.
  co_await engine::Await<>([dialog](engine::Callback<> finished) {
    ui::GuidePort::instance->PlayDialog({.id = dialog, .tellServer = false, .startBlack = true}, std::move(finished));
  });
}

// A player who gives up goes on all the same, and sees the card again when he next comes home.
engine::Routine<> ViewChapter::EndChapter() {
  while (!co_await state::Ask<state::wire::ShowedChapter>({.chapterId = mChapter}, mChapter)) {
    // Another message box may be open after the failure; the question waits until it has gone.
    co_await engine::Until([] { return !ui::SystemMsgBox::IsExist(); });
    if (!co_await ui::Confirm(Loc::Str(LOC_CHAPTER_REPORT_LOST))) co_return;
  }
}

}  // namespace features
