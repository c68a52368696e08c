#include "tutorial/script/completion.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Tutorial.h"
#include "data/tables/texts_tutorials.h"
#include "engine/widgets/input_lock.h"
#include "engine/widgets/label.h"
#include "features/guild/main/guild_errors.h"
#include "net/errors.h"
#include "net/game_client.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/boxes/workable.h"

namespace tutorial {

using data::Loc;
using namespace data::ERId;

void ApplyToGameData(const Completion::response& response, const Completion::request& request) {
  state::GameData::Update(response, int(request.tutorialId));
}

static engine::Routine<> SystemBoxCloses() {
  co_await engine::Until([] { return !ui::SystemMsgBox::IsExist(); });
}

// The listed errors are dealt with elsewhere. CLIENT_EXCEPTION means that the server has accepted the report, but
// GameData could not take the answer.
static bool CanBeSentAgain(int64_t error) {
  constexpr int64_t Final[] = {net::PLAYER_KICKOFF, net::CLIENT_EXCEPTION, net::NOT_IN_GUILD, net::GUILD_TEAM_NOT_OPEN};
  return std::ranges::find(Final, error) == std::end(Final);
}

// A connection that has just failed would fail at once again, and all tries would be over in some seconds.
static engine::Routine<> RestBeforeNextTry() {
  const engine::InputLock lock;
  ui::BusySign busy;
  busy.Show();
  co_await engine::Seconds(2);
}

engine::Routine<state::Answer<Completion>> ReportTutorial(Completion::request request, ApplyCompletion* apply) {
  constexpr int Tries = 3;
  state::Answer<Completion> answer{{}};
  if (!state::GameData::IsLoaded()) co_return answer;
  // Without the rest of the guided start a new player has neither heroes nor a name.
  const bool isGuidedStart = request.tutorialId < TUTORIAL_END_POINT;
  for (int attempt = 1;; ++attempt) {
    co_await engine::Until([] { return !net::GameClient::Instance().IsBusy(); });  // it would drop this call
    answer = co_await features::guild::Ask<Completion>(request, apply, request).Quietly();
    co_await SystemBoxCloses();  // in which the client has told that no answer came
    const bool isLost = !answer && !answer.error;
    const bool last = attempt >= Tries && !(isLost && isGuidedStart);
    if (answer || !CanBeSentAgain(answer.ErrorCode()) || (last && isLost)) break;
    const std::string why = answer.error ? Loc::Str(LOC_LESSON_REPORT_REFUSED, engine::Text::Escape(answer.error->msg))
                                         : Loc::Str(LOC_LESSON_REPORT_LOST);
    co_await ui::SystemMsgBox::Tell(why, last ? LOC_OK : LOC_PAN_NEW_VERSION_RETRY);
    if (last) break;
    co_await RestBeforeNextTry();
  }
  co_return answer;
}

}  // namespace tutorial
