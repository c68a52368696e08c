/*
 * Fills two read-only popups with hero cells. The team popup hands one member to each of its rows,
 * while the other shows the heroes of a single player from the server's answer, together with the
 * ids that he has brought into the team. Both put their content in place first and then call the
 * inherited SetInfo, which plays the opening tween.
 */
#include "features/guild/team/line_ups.h"

#include "features/guild/arena/guild_hero_cell.h"
#include "proto/guild_team.sproto.h"
#include "proto/heroes.sproto.h"

namespace features {

COMPONENT(features::WidgetGuildTeamLineUpRow, engine::Component)
COMPONENT(features::WidgetGuildTeamLineUp, ui::WidgetPlayTween)
COMPONENT(features::WidgetGuildPlayerLineUp, ui::WidgetPlayTween)

void WidgetGuildTeamLineUpRow::SetInfo(const team::Member& player) {
  // Stands in for a missing member, so that one path fills both kinds of row: a free seat shows
  // \"--\" as its name and has no hero cells.
  const team::wire::GuildTeamPlayer nobody{.name = "--"};
  const auto& shown = player ? *player : nobody;
  labelPlayerName->text = shown.name;
  labelPlayerLevel->text = std::to_string(+shown.level);
  labelPlayerBattlePower->text = std::to_string(+shown.battlePower);
  // `shown` may refer to the local `nobody`, and the lambda captures it by reference, so it must
  // not be run after this method returns.
  gridPlayerLineUp->Fill<WidgetGuildChooseHero>(
      shown.heroes, [&](WidgetGuildChooseHero& cell, const auto& hero) { cell.SetInfo(+shown.id, *hero); });
}

void WidgetGuildTeamLineUp::SetInfo(const std::vector<team::Member>& players) {
  // Rows without a member are cleared by passing null; with three rows and two members, the third
  // would otherwise keep what an earlier team left in it.
  for (size_t i = 0; i < rows.size(); ++i) rows[i]->SetInfo(i < players.size() ? players[i] : nullptr);
  SetInfo(Callback());
}

void WidgetGuildPlayerLineUp::SetInfo(const team::wire::PlayerAllHeroesInfo::response& data,
                                      const team::wire::GuildTeamPlayer& player) {
  labelName->text = data.playerName;
  labelLevel->text = std::to_string(+data.playerLevel);
  labelBattlePower->text = std::to_string(+data.playerBattlePower);
  labelCurrentNum->text = fmt::format("{}/{}", data.heroes.size(), team::CountOfPlayerHeroes());
  heroIconGrid->Fill<WidgetGuildChooseHero>(team::HeroesOf(data, team::HeroIdsOf(player)),
                                            [&](WidgetGuildChooseHero& cell, const state::PlayerHeroData& hero) {
                                              cell.showDetailView = true;
                                              cell.SetInfo(+player.id, hero);
                                              // These cells only show heroes, so they give no hints about choosing.
                                              for (const auto& hint : {cell.labelIsOff, cell.labelLevelLimitTip})
                                                if (hint) hint->Show(false);
                                            });
  SetInfo(Callback());
}

}  // namespace features
