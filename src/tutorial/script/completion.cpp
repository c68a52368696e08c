#include "tutorial/script/completion.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_tutorials.h"
#include "engine/widgets/label.h"
#include "features/guild/main/guild_errors.h"
#include "net/errors.h"
#include "net/game_client.h"
#include "ui/boxes/system_msg_box.h"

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

engine::Routine<state::Answer<Completion>> ReportTutorial(Completion::request request, ApplyCompletion* apply) {
  constexpr int Tries = 3;
  state::Answer<Completion> answer{{}};
  if (!state::GameData::IsLoaded()) co_return answer;
  for (int attempt = 1; attempt <= Tries; ++attempt) {
    co_await engine::Until([] { return !net::GameClient::Instance().IsBusy(); });  // it would drop this call
    answer = co_await features::guild::Ask<Completion>(request, apply, request).Quietly();
    co_await SystemBoxCloses();  // in which the client has told that no answer came
    const bool last = attempt == Tries;
    if (answer || !CanBeSentAgain(answer.ErrorCode()) || (last && !answer.error)) break;
    const std::string why = answer.error ? Loc::Str(LOC_LESSON_REPORT_REFUSED, engine::Text::Escape(answer.error->msg))
                                         : Loc::Str(LOC_LESSON_REPORT_LOST);
    co_await ui::SystemMsgBox::Tell(why, last ? LOC_OK : LOC_PAN_NEW_VERSION_RETRY);
  }
  co_return answer;
}

}  // namespace tutorial
