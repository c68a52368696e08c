/*
 * Fills a column of team rows and bends it along an arc, and sets up the panel for a player
 * without a team around that column. The panel's SetInfo writes the player's own figures, lets the
 * list refill itself, and puts either the chosen team or his strongest heroes on the stage. The
 * list keeps the lobby and its mode in members for later refills and taps, so its SetInfo has to
 * come before RefreshTeamData.
 */
#include "features/guild/team/arc_list.h"

#include <numbers>

#include "features/guild/team/hero_choice.h"
#include "features/guild/team/team_list.h"
#include "features/guild/team/team_panel.h"
#include "features/guild/team/team_stage.h"
#include "features/guild/team/view_guild_team.h"
#include "proto/guild_team.sproto.h"
#include "state/game_data.h"

namespace features {

COMPONENT(features::WidgetGuildTeamList, ui::WidgetPlayTween)
COMPONENT(features::WidgetGuildTeamOut, engine::Component)

void WidgetGuildTeamList::SetInfo(ViewGuildTeam& guildTeam, bool isCreat) {
  mGuildTeam = &guildTeam;
  mIsCreat = isCreat;
  RefreshTeamData();
  // The opening tween starts if the list is hidden; a call on a visible list swaps the rows
  // without replaying it.
  if (!GetObject().Active()) SetInfo(Callback());
}

void WidgetGuildTeamList::RefreshTeamData() {
  auto teams = team::ListCells(team::Data().GuildTeamList(), !mIsCreat);
  std::erase_if(teams, [](const team::Team& cell) { return cell->id == team::EmptyCell; });
  scrollViewGrid->Refill<WidgetGuildTeamListUnit>(teams, [this](WidgetGuildTeamListUnit& row, const team::Team& shown) {
    row.SetInfo(*mGuildTeam, shown, {this, &WidgetGuildTeamList::OnTapGuildTeamUnit});
  });
}

void WidgetGuildTeamList::OnTapGuildTeamUnit(team::Team guildTeam) {
  if (team::Data().HasMyTeam()) mGuildTeam->guildTeamIn->ShowOtherTeam(std::move(guildTeam));
}

// A cell lies inside its row, which the grid places.
void WidgetGuildTeamList::LateUpdate() {
  const float height = scrollViewGrid->view->GetObject().Size().y;
  if (height <= 0) return;
  for (WidgetGuildTeamListUnit* row : scrollViewGrid->Rows<WidgetGuildTeamListUnit>()) {
    // The scrolled container's offset is added to that of the row's parent, so the arc stands
    // still while the rows travel along it.
    const float y = scrollViewGrid->rows->Position().y + row->GetObject().Parent()->Position().y;
    const float share = std::clamp(0.5f - y / height, 0.0f, 1.0f);  // 0 at the upper edge
    // At y = 0 the share is 0.5 and the sine 1, so a bend of -76.5 gives x = -38.25; at both edges
    // the sine is 0 and x is 38.25.
    row->GetObject().SetPosition({(std::sin(share * std::numbers::pi_v<float>) - 0.5f) * bend, 0, 0});
  }
}

void WidgetGuildTeamOut::SetInfo(ViewGuildTeam& guildTeam, team::Team chosen) {
  const team::Catalogue heroes = team::OwnHeroes({});
  int64_t power = 0;
  for (const state::PlayerHeroData& hero : heroes) power += hero.BattlePower;
  labelName->text = state::GameData::Player.Name;
  labelLevel->text = std::to_string(state::GameData::Player.Level);
  labelHeroNum->text = fmt::format("{}/{}", heroes.size(), team::CountOfPlayerHeroes());
  labelBattlePower->text = std::to_string(power);
  guildTeamList->SetInfo(guildTeam, true);
  if (chosen)
    guildTeam.guildHeroSetPos->SetInfo(guildTeam, chosen);
  else
    guildTeam.guildHeroSetPos->SetInfo(team::Strongest(heroes, team::Seats));
  buttonJoinTeam->Show(chosen != nullptr);
  buttonJoinTeam->click.Set(&guildTeam,
                            [lobby = &guildTeam, chosen] { lobby->guildTeamChooseHero->Join(*lobby, chosen); });
}

}  // namespace features
