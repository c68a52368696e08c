/*
 * Reports a finished tutorial to the server, either once or with retries that the player confirms.
 * Both ways wait until the system's message boxes are closed, so the caller's next step does not
 * run beneath one.
 */
#include "tutorial/battle/completion.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_battle.h"
#include "engine/widgets/label.h"
#include "net/errors.h"
#include "ui/boxes/system_msg_box.h"

namespace tutorial {

using data::Loc;
using namespace data::ERId;

static engine::Routine<> SystemBoxCloses() {
  co_await engine::Until([] { return !ui::SystemMsgBox::IsExist(); });
}

engine::Routine<> ReportTutorial(int id) {
  if (!state::GameData::IsLoaded()) co_return;
  co_await state::Ask<Completion>({.tutorialId = id}, id);
  co_await SystemBoxCloses();
}

engine::Routine<state::Answer<Completion>> ReportTutorialWithRetries(Completion::request request,
                                                                     void (*apply)(const Completion::response&,
                                                                                   const Completion::request&)) {
  // Counts the first attempt too, so the player is offered a retry twice.
  constexpr int Tries = 3;
  for (int attempt = 1;; ++attempt) {
    const auto answer = co_await state::Ask<Completion>(request, apply, request).Quietly();
    co_await SystemBoxCloses();
    // A kicked player gets no box and no retry from here; the caller receives the failed answer.
    if (answer || answer.ErrorCode() == net::PLAYER_KICKOFF) co_return answer;
    // An answer that the state could not take has been counted by the server.
    const bool again = attempt < Tries && answer.ErrorCode() != net::CLIENT_EXCEPTION;
    // A refusal shows the server's own message. Without one, the text depends on whether another
    // attempt follows, as does the button below.
    const std::string why = answer.error ? Loc::Str(LOC_BATTLE_REPORT_REFUSED, engine::Text::Escape(answer.error->msg))
                                         : Loc::Str(again ? LOC_BATTLE_REPORT_LOST : LOC_NETWORK_TIMEOUT);
    co_await ui::SystemMsgBox::Tell(why, again ? LOC_PAN_NEW_VERSION_RETRY : LOC_OK);
    // After the last attempt the failed answer is returned, so the caller must still test it.
    if (!again) co_return answer;
  }
}

}  // namespace tutorial
