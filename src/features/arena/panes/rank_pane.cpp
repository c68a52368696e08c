/*
 * Lists the top of the ladder below the player's own bar. Init fills the bar each time and starts
 * DoFetchNew unless a request is running or answered; the answer goes straight into the rows and
 * isn't saved.
 */
#include "features/arena/panes/rank_pane.h"

#include "features/arena/main/arena_popups.h"
#include "proto/leaderboards.sproto.h"
#include "state/ask.h"

namespace features {

COMPONENT(features::WidgetArenaRank, engine::Component)
COMPONENT(features::ContentArenaRank, engine::Component)

void WidgetArenaRank::SetInfo(WidgetArenaDetailTeam& detailTeam, std::shared_ptr<state::wire::ArenaPlayer> player) {
  place->SetInfo(player->arenaRank);
  ShowHeadWithHero(*heroIconInfo, player->heroes, player->head, player->frame);
  labelName->text = player->name;
  labelLevel->text = PlayerLevelText(player->level);
  labelHonorPoint->text = std::to_string(player->arenaPoint);
  // The handler shares the player's record, so the details can still be opened after the answer
  // itself is gone.
  buttonPlayerDes->click.Set(&detailTeam, [&detailTeam, player] { detailTeam.SetInfo(*player); });
}

void ContentArenaRank::Init(WidgetArenaDetailTeam& detailTeam, int rank) {
  // The power of 0 hides that part of the bar.
  widgetPlayer->SetInfo(detailTeam, rank, 0);
  if (!std::exchange(mAsked, true)) Run(DoFetchNew(&detailTeam));
}

engine::Routine<> ContentArenaRank::DoFetchNew(engine::Ref<WidgetArenaDetailTeam> detailTeam) {
  constexpr int AsOfNow = 1;
  const auto answer = co_await state::Ask<state::wire::LeaderboardArena>({.type = AsOfNow});
  // Without an answer the flag falls back to false, so selecting the pane again repeats the
  // request.
  mAsked = bool(answer);
  if (!answer) co_return;
  gridRank->Fill<WidgetArenaRank>(answer->players,
                                  [&](auto& row, const auto& player) { row.SetInfo(*detailTeam, player); });
}

}  // namespace features
