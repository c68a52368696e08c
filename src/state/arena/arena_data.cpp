/*
 * Copies the server's messages about the arena into the player's standing. The player record fills
 * points, tickets and lineups; the start of a battle replaces Battle, and its end replaces
 * EndBattleData. Both are assigned whole, so nothing of an earlier fight remains in them.
 */
#include "state/arena/arena_data.h"

#include "proto/player.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/lineup.h"
#include "state/heroes/opponent_builder.h"

namespace state {

void ArenaData::Update(const wire::Player& player) {
  Point = player.arenaPoint;
  TotalPoint = player.arenaTotalPoint;
  // The points above are taken in any case; without this part, tickets, best rank and lineups keep
  // their old values.
  if (!player.arenaInfo) return;
  const wire::ArenaInfo& info = *player.arenaInfo;
  DailyBuyTicket = info.dailyBuyTicket;
  CheckNewWeekTime = info.checkNewWeekTime;
  HistoryHighRank = info.historyHighRank;
  FightHeroes = ReadLineup(info.fightHeroes);
  DefenderHeroes = ReadLineup(info.defendHeroes);
}

void ArenaData::Update(const wire::ArenaStartBattle::response& res) {
  OpponentBuilder opponent(res.opponentSkillTree, res.opponentSpars);
  constexpr int FrontRow = 10;  // for those without a cell
  const auto heroes = opponent.Build(res.opponentHeroes);
  // The list is copied, not moved, because the next initializer still reads it to filter the
  // defenders.
  Battle = {.heroes = heroes,
            .fightHeroes = PlaceDefenders(OnlyAmong(heroes, ReadLineup(res.opponentDefendHeroes)), FrontRow)};
}

void ArenaData::Update(const wire::ArenaEndBattle::response& res) {
  // Unlike the result below, these two outlast the battle, so a value that was not sent must not
  // overwrite them.
  TakeIfSent(Point, res.arenaPoint);
  TakeIfSent(HistoryHighRank, res.newHighRank);
  EndBattleData = {.HasData = true,
                   .ArenaRank = static_cast<int>(res.arenaRank),
                   .EarnPoint = static_cast<int>(res.earnPoint),
                   .EarnRank = static_cast<int>(res.earnRank),
                   .NewHighRank = static_cast<int>(res.newHighRank),
                   .OpponentRankChange = res.opponentRankChange,
                   .NewHightRankRewards = res.newHighRankRewards};
}

std::string ArenaData::DebugInfo() const {
  return fmt::format("Win End Time {}\nWin Streak: {}\nChallenge Count: {}\nArena Point: {}\n",
                     core::TimeUtility::Format(WinBuffEndTime, "%Y-%m-%d %H:%M:%S"), WinningStreak,
                     GameData::GetArenaTicketCount(), Point);
}

}  // namespace state
