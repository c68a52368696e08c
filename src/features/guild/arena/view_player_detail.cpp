/*
 * Fills the view of another player's line-ups from one server answer. Open() waits for that answer
 * and shows the view only if there is one and no forced exit from the guild is running. SetInfo()
 * then writes the rank and power and fills the hero cells troop by troop.
 */
#include "features/guild/arena/view_player_detail.h"

#include "features/guild/arena/guild_hero_cell.h"
#include "features/guild/arena/opponent_rows.h"
#include "features/guild/main/guild_errors.h"
#include "proto/guild_arena.sproto.h"
#include "ui/view_manager.h"

COMPONENT(features::WidgetGuildArenaTroop, engine::Component)
VIEW(features::ViewGuildArenaPlayerDetail, ui::View, "View/GuildArena/ViewGuildArenaPlayerDetail")

namespace features {

engine::Routine<> ViewGuildArenaPlayerDetail::Open(int64_t playerId) {
  const auto answer = co_await guild::AskArena<state::wire::GetGuildArenaTroopInfo>({.playerId = playerId});
  if (answer && !guild::IsBeingForcedOut())
    ui::ViewManager::Show<ViewGuildArenaPlayerDetail>().SetInfo(*answer, playerId);
}

void ViewGuildArenaPlayerDetail::SetInfo(const state::wire::GetGuildArenaTroopInfo::response& res, int64_t playerId) {
  if (res.player) captain->SetCaptain(*res.player);
  const guild_arena::Troops troops = guild_arena::EditableTroops(res.fightHeroes);
  labelRank->text = res.rank > 0 ? std::to_string(res.rank) : "--";
  labelBattlePower->text = std::to_string(guild_arena::TotalPower(troops));
  for (size_t i = 0; i < formations.size(); ++i) {
    const auto& troop = *troops.at(i);
    formations[i]->labelPower->text = std::to_string(troop.battlePower);
    for (size_t place = 0; place < formations[i]->widgetHeroes.size(); ++place) {
      WidgetGuildChooseHero& cell = *formations[i]->widgetHeroes[place];
      // Emptying comes first, so a cell stays blank if the troop is shorter or its hero is missing
      // from res.heroes. With three heroes, places 3 and 4 stop at the `continue`.
      cell.SetEmpty();
      cell.EnableViewDetail(playerId);
      if (place >= troop.heroes.size()) continue;
      // The troop supplies only the id here; level and the other values come from the entry with
      // the same id.
      for (const auto& hero : res.heroes)
        if (hero->id == troop.heroes[place]->id) cell.SetInfo(hero->id, hero->lv, hero->brk, hero->evl);
    }
  }
}

}  // namespace features
