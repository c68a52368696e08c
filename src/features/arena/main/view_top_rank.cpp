/*
 * Fills the podium from the arena ranking that the game data already holds. The provider
 * registered for screen::ArenaTopRank shows the view, calls Open and hands the view back. Open
 * deals the players out to the places by index, and each shown place fills itself in SetInfo.
 */
#include "features/arena/main/view_top_rank.h"

#include "features/heroes/models/hero_presenter.h"
#include "features/home/screens.h"
#include "features/profile/player_details.h"
#include "proto/player.sproto.h"
#include "state/arena/arena_top_rank.h"
#include "ui/view_manager.h"

namespace features {

COMPONENT(features::WidgetArenaTopRankPlayer, engine::Component)
VIEW(features::ViewArenaTopRank, ui::View, "View/Arena/ViewArenaTopRank")

[[maybe_unused]] static const bool podiumProvided =
    Screens::Provide<screen::ArenaTopRank>([](const screen::ArenaTopRank&) {
      auto& view = ui::ViewManager::Show<ViewArenaTopRank>();
      view.Open();
      return &view;
    });

void WidgetArenaTopRankPlayer::SetInfo(const state::wire::HomeTopArenaPlayerInfo& player) {
  labelPlayerName->text = player.name;
  labelPlayerLevel->text = PlayerLevelText(player.level);
  labelPlayerBattlePower->text = std::to_string(player.battlePower);
  ShowHeroes(widgetArenaHeroes, player.heroes, player.id);
  if (const auto* hero = CalcPowerestHero(player.heroes)) figure->Present(hero->id);
  // The handler keeps a copy of the id, because `player` is only a reference and need not outlive
  // this call.
  buttonDetail->click.Set(this, [this, id = +player.id] { Run(ViewPlayerDetailsInfo::Open(id)); });
}

void ViewArenaTopRank::Open() {
  const auto& players = state::GameData::GetArenaTopRankData().HeroesData;
  // With two players and three places, places 0 and 1 are filled and place 2 is hidden. Players
  // beyond the last place are left out.
  for (size_t place = 0; place < arenaTopRankPlayer.size(); ++place) {
    arenaTopRankPlayer[place]->Show(place < players.size());
    if (place < players.size()) arenaTopRankPlayer[place]->SetInfo(*players[place]);
  }
}

}  // namespace features
