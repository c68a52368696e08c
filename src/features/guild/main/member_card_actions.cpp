/*
 * Turns taps on a member's card into events for the lobby. SetMember() has to run first, since it
 * binds the buttons and stores the team and member that the events carry. Quitting runs from
 * OnTapQuit() to QuitTeam(), which raises quitTeam only after the server has answered.
 */
#include "features/guild/main/member_card_actions.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/guild/main/guild_errors.h"
#include "proto/guild_team.sproto.h"
#include "state/guild/guild_team_data.h"
#include "ui/view_manager.h"

namespace features {

COMPONENT(features::WidgetMemberCardActions, ui::WidgetPlayTween)

void WidgetMemberCardActions::SetMember(Team team, Member member, bool isLeader) {
  mGuildTeamInfo = std::move(team);
  mPlayerInfo = std::move(member);
  mIsLeader = isLeader;
  // The buttons are optional parts, so each is checked before it is bound.
  if (buttonChangeSetting) buttonChangeSetting->click.Set(this, &WidgetMemberCardActions::OnTapChangeSetting);
  if (buttonChangeHero) buttonChangeHero->click.Set(this, &WidgetMemberCardActions::OnTapChangeHero);
  if (buttonQuitTeam) buttonQuitTeam->click.Set(this, &WidgetMemberCardActions::OnTapQuit);
}

void WidgetMemberCardActions::OnTapChangeSetting() {
  if (mGuildTeamInfo) changeSetting.Raise(mGuildTeamInfo->name, int(mGuildTeamInfo->playerLimit));
}

// For an empty place the member is null, and listeners receive it like that.
void WidgetMemberCardActions::OnTapChangeHero() { changeHero.Raise(mGuildTeamInfo, mPlayerInfo, mIsLeader); }

engine::Routine<> WidgetMemberCardActions::OnTapQuit() {
  if (state::GameData::GetGuildCurrentTeamData().Established()) {
    // Declining ends here, before anything is sent.
    if (!co_await ui::Confirm(data::Loc::Str(data::ERId::LOC_PAN_GUILD_TEAM_LEAVE_NOTICE))) co_return;
  }
  co_await QuitTeam();
}

engine::Routine<> WidgetMemberCardActions::QuitTeam() {
  const auto answer = co_await guild::Ask<state::wire::LeaveGuildTeam>({});
  if (answer) quitTeam.Raise();
}

}  // namespace features
