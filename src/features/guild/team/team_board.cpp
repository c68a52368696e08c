/*
 * Shows the lines of the team's board and sends new ones. UpdateInfo rebuilds the whole text from
 * the shared team data and scrolls to the end if it has changed. OnTapSend checks and masks the
 * input, asks the server, and has the accepted line added to that same data, so the board can be
 * redrawn without a fetch.
 */
#include "features/guild/team/team_board.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/clock.h"
#include "features/chat/view_chat.h"
#include "features/guild/main/guild_errors.h"
#include "features/guild/team/team_rules.h"
#include "proto/guild_team.sproto.h"
#include "ui/ui_helper.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetGuildTeamChat, engine::Component)

void WidgetGuildTeamChat::Created() {
  buttonSend->click.Set(this, &WidgetGuildTeamChat::OnTapSend);
  inputMessage->submitted.Set(this, &WidgetGuildTeamChat::OnTapSend);
  chatShadow->click.Set(
      [] { ViewManager::RedMessage(Loc::Str(LOC_PAN_GUILD_TEAM_CAN_LEAVE_WORDS_AFTER_JIONING_TEAM)); });
}

std::string WidgetGuildTeamChat::GetBoardValue() {
  std::string all;
  for (const std::string& line : team::Data().Board->list) all += team::SafeBoardLine(line) + "\n";
  if (!all.empty()) all.pop_back();
  return all;
}

void WidgetGuildTeamChat::UpdateInfo() {
  chatShadow->Show(!team::Data().HasMyTeam());
  const std::string before = std::exchange(labelText->text, GetBoardValue());
  Show(true);
  // With unchanged text, or while the player drags, the view stays where he has put it.
  if (before == labelText->text || scrollView->Dragging()) return;
  // Ends a scroll that is still running, or two routines would set the position in turn.
  mScrolling.Stop();
  mScrolling = Run(ScrollToEnd());
}

engine::Routine<> WidgetGuildTeamChat::ScrollToEnd() {
  constexpr float Time = 0.1f;  // seconds, for the layout and then for the way
  co_await engine::Seconds(Time);
  const float from = scrollView->Position();
  const double start = engine::Time::now;
  for (float share = 0; share < 1;) {
    co_await engine::Frames();
    // The share follows the clock, not the frame count: after 0.05 s it is 0.5, which takes a
    // start at 0.4 to 0.7. The cap at 1 makes the last step land exactly on the end.
    share = std::min(float(engine::Time::now - start) / Time, 1.0f);
    scrollView->SetPosition(std::lerp(from, 1.0f, share));
  }
}

engine::Routine<> WidgetGuildTeamChat::OnTapSend() {
  const std::string typed = inputMessage->GetText();
  if (ui::UIHelper::IsBlank(typed)) co_return;
  if (typed.find('|') != typed.npos) co_return ViewManager::RedMessage(Loc::Str(LOC_NAME_LIMIT_ILLEGAL));
  const std::string text = MaskForbiddenWords(typed);
  // The masked text stays in the field if the request fails, ready to be sent again.
  inputMessage->SetText(text);
  const auto append = [](const auto&, const std::string& line) { team::Data().UpdateBoardList(line); };
  const std::string line = team::BoardLine(state::GameData::Player.Name, text);
  if (!co_await guild::Ask<team::wire::GuildTeamBoard>({.data = text}, append, line)) co_return;
  inputMessage->SetText("");
  // The board may have been hidden during the wait, and UpdateInfo would show it again.
  if (GetObject().Active()) UpdateInfo();
}

}  // namespace features
