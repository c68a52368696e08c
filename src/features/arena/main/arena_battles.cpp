/*
 * Starts arena battles: it checks for a ticket, asks the server for a battle token and hands that
 * token to EnterBattle. Challenge and Revenge share the ticket check and the request, while
 * setting the defence goes straight into its level without either.
 */
#include "features/arena/main/arena_battles.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "features/battle/enter_battle.h"
#include "net/errors.h"
#include "proto/arena.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features::arena {

using data::Loc;
using StartCall = state::wire::ArenaStartBattle;
using namespace data::ERId;

// More than a query: it tells the player when there is no ticket, and reports a mission to
// analytics when exactly one is left. Call it once for each attempt.
static bool HasTicket() {
  const int tickets = state::GameData::GetArenaTicketCount();
  if (tickets < 1) ui::ViewManager::RedMessage(Loc::Str(LOC_ARENA_TICKET_COUNT_USEOUT_MSG));
  if (tickets == 1) app::AnalyticsMgr::MissionDone(app::AnalyticsMissionType::ArenaFiveTicket);
  return tickets >= 1;
}

engine::Routine<> Challenge(std::int64_t opponent, engine::Callback<> refresh) {
  if (!HasTicket()) co_return;
  // A changed ranking is the one error handled here, by the box that offers `refresh`. After any
  // failure the token is missing, so no battle is entered.
  const auto answer = co_await state::Ask<StartCall>({.opponentId = opponent}).Expect(net::ARENA_RANK_CHANGE);
  if (answer) EnterBattle({.LevelId = LEVEL_PVP_01, .ArenaBattleToken = answer->battleToken});
  if (answer.ErrorCode() == net::ARENA_RANK_CHANGE)
    ui::ViewManager::ShowMsgBox(Loc::Str(LOC_ARENA_RANK_CHANGE), refresh);
}

engine::Routine<> Revenge(int battle, std::int64_t attacker) {
  if (!HasTicket()) co_return;
  // The battle's id goes to the server with the request and again into the battle, which tells a
  // revenge from a plain challenge.
  if (const auto answer = co_await state::Ask<StartCall>({.opponentId = attacker, .battleId = battle}))
    EnterBattle({.LevelId = LEVEL_PVP_01, .ArenaRevengeBattleId = battle, .ArenaBattleToken = answer->battleToken});
}

void SetDefence() { EnterBattle({.LevelId = LEVEL_PVP_DEFENDER}); }

}  // namespace features::arena
