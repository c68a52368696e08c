/*
 * Draws teams as cells, either in the full list or in a popup, with one cell type for real teams
 * and for the places that offer a new team or stay empty. The panel chooses the frame, lets
 * CreatWidget bring its cells in line with the team data, and then decides whether to play the
 * opening tween. Cells are kept between calls and filled anew, so whatever a cell shows has to be
 * set or hidden on each call.
 */
#include "features/guild/team/team_list.h"

#include "features/guild/team/team_creation.h"
#include "features/guild/team/view_guild_team.h"
#include "features/profile/player_details.h"
#include "proto/guild_team.sproto.h"
#include "ui/items/icons.h"

namespace features {

COMPONENT(features::WidgetTeamPlayer, engine::Component)
COMPONENT(features::WidgetGuildTeamListUnit, engine::Component)
COMPONENT(features::WidgetGuildTeamListPanel, ui::WidgetPlayTween)

void WidgetTeamPlayer::SetInfo(team::Member player) {
  Show(player != nullptr);
  if (!player) return;
  spriteHead->name = ui::UIHelper::GetPlayerHead(int(player->head));
  spriteFrame->name = ui::UIHelper::GetPlayerFrame(int(player->frame));
  labelName->text = player->name;
  labelLevel->text = std::to_string(+player->level);
  button->click.Set(this, [player] { return ViewPlayerDetailsInfo::Open(player->id, team::HeroIdsOf(*player)); });
}

void WidgetGuildTeamListUnit::SetInfo(ViewGuildTeam& viewTeam, const team::Team& shown,
                                      engine::Callback<team::Team> onEnter) {
  // The two special cells are told apart from teams by reserved ids. They return below before the
  // labels are written, so those keep old text inside the hidden teamDetail.
  const bool isTeam = shown->id != team::CreateCell && shown->id != team::EmptyCell;
  teamDetail->SetActive(isTeam);
  teamCreat->SetActive(shown->id == team::CreateCell);
  teamEmpty->SetActive(shown->id == team::EmptyCell);
  buttonCreat->click.Set(&viewTeam, [lobby = &viewTeam] { lobby->guildTeamCreat->SetInfo(*lobby); });
  if (!isTeam) return;

  labelTeamName->text = shown->name;
  labelCurrentNum->text = fmt::format("{}/{}", +shown->playerCount, team::Seats);
  labelTeamLevelLimit->text = fmt::format("{}+", +shown->levelLimit);
  labelTeamBattlePowerLimit->text = fmt::format("{}+", +shown->battleLimit);
  myTeamFlag->SetActive(team::IsOwn(*shown));
  // An empty callback means that this team cannot be entered from here, so its button is hidden.
  buttonEnterTeam->Show(bool(onEnter));
  buttonEnterTeam->click.Set(this, [onEnter, shown] { onEnter(shown); });
  const auto members = team::LeaderFirst(*shown);
  // The slots after the last member get null and hide themselves, which clears members of the team
  // shown before.
  for (size_t i = 0; i < teamPlayers.size(); ++i) teamPlayers[i]->SetInfo(i < members.size() ? members[i] : nullptr);
}

void WidgetGuildTeamListPanel::SetInfo(ViewGuildTeam& viewTeam, bool isFull, Callback eventClose, bool isTween) {
  fullComponent->SetActive(isFull);
  popupComponent->SetActive(!isFull);
  buttonFullHelp->click.Set(&viewTeam, &ViewGuildTeam::ShowRules);
  buttonFullClose->click.Set(eventClose);
  buttonPopupClose->click.Set(eventClose);
  // Comes before the early return, so a visible panel gets new data even when no tween is asked
  // for and its scroll position is kept.
  CreatWidget(viewTeam, isFull);
  // The popup may be fading out just now, or have faded: the tween brings it back.
  if (!isTween && GetObject().Active() && !playTween->Playing()) return;
  scrollView->Reset();
  SetInfo(Callback());
}

void WidgetGuildTeamListPanel::CreatWidget(ViewGuildTeam& viewTeam, bool isFull) {
  const auto teams = team::ListCells(team::Data().GuildTeamList(), team::Data().HasMyTeam());
  // The pool grows and does not shrink. With five cells and three teams none is made, and the loop
  // below hides the last two.
  while (mCells.size() < teams.size()) {
    auto& made = cell.Make<WidgetGuildTeamListUnit>(teamGrid.Get());
    made.GetObject().name = fmt::format("cell_{}", mCells.size());
    mCells.emplace_back(&made);
  }
  // Needs at least one cell from ListCells. The pointer is reset to null when the list does not
  // begin with the offer to create a team.
  WidgetCreatTeam = teams.front()->id == team::CreateCell ? mCells.front() : nullptr;
  const engine::Callback<team::Team> enter(&viewTeam, &ViewGuildTeam::EnterOhterTeam);
  for (size_t i = 0; i < mCells.size(); ++i) {
    mCells[i]->Show(i < teams.size());
    // Other teams can be entered from the full list alone; in the popup, and for the player's own
    // team, the callback is empty.
    if (i < teams.size()) mCells[i]->SetInfo(viewTeam, teams[i], isFull && !team::IsOwn(*teams[i]) ? enter : nullptr);
  }
}

}  // namespace features
