#include "localserver/calendar.h"

#include "data/localisation.h"
#include "data/tables/Tutorial.h"
#include "engine/base/random.h"
#include "localserver/battles/battles.h"
#include "localserver/goods/goods.h"
#include "localserver/guild/guild.h"
#include "localserver/world/rankings.h"

namespace localserver {

namespace {

constexpr int64_t SecondsOfTurn = 600, TurnsOfDay = SecondsOfDay / SecondsOfTurn;
constexpr int64_t MostTurnsPlayed = 7 * TurnsOfDay;  // of a longer absence only the end is played
constexpr double AttackChance = 3.0 / TurnsOfDay;
constexpr int64_t ArenaTicketsOfDay = 5;

void NoteLastRanks(World& world) {
  const Ranking players = RankPlayersByPower(world), members = RankMembersByPoints(world);
  for (const auto& account : world.accounts) {
    account->lastPowerRank = players.RankOf(account->id);
    account->guildArena->lastRank = members.RankOf(account->id);
  }
  const Ranking powers = RankGuildsByPower(world), points = RankGuildsByPoints(world), stars = RankGuildsByStars(world);
  for (const auto& guild : world.guilds) {
    guild->lastPowerRank = powers.RankOf(guild->id);
    guild->lastPointRank = points.RankOf(guild->id);
    guild->lastStarRank = stars.RankOf(guild->id);
  }
}

void EndWeek(World& world, int64_t time) {
  EndArenaWeek(world, time);
  for (const auto& guild : world.guilds)
    for (const auto& member : guild->members) member->points = StartingPoints(member->id);
}

void TurnDay(World& world, int64_t day) {
  const int64_t time = StartOfDay(day);
  if (!world.accounts.empty()) NoteLastRanks(world);
  EndArenaDay(world, time);
  EndTeamsDay(world, time);
  if (WeekOf(day) > WeekOf(world.day)) EndWeek(world, time);
  world.day = day;
  StartNeighboursDay(world, time);
}

// The invented players have lived here since yesterday, so that yesterday's boards have something to show.
void People(World& world) {
  world.luck = engine::Random::Int(0, INT32_MAX);
  world.lastId = 1000;
  world.language = LocalizationMgr::CurrentLanguage();
  world.turn = Now() / SecondsOfTurn;
  for (int64_t number = 1; number <= InventedCount; ++number) world.ladder.push_back(InventedId(number));
  FoundInventedGuilds(world);
  StartNeighboursDay(world, Now());
  TurnDay(world, DayOf(Now()));
}

void PlayTurn(World& world, int64_t time) {
  if (DayOf(time) > world.day) TurnDay(world, DayOf(time));
  PlayNeighboursTurn(world, time);
  for (const auto& account : world.accounts) {
    if (Happens(world, AttackChance)) SufferArenaAttack(world, *account, time);
    if (Happens(world, AttackChance)) SufferGuildAttack(world, *account, time);
  }
}

void StartPlayersDay(World& world, Account& account) {
  Player& player = *account.player;
  DailyInfo& info = *player.dailyInfo;
  info.buyEngery = info.buyGold = info.buyGoldCritProb = info.buyQuestTicket = 0;
  info.claimPromotePlayerRewardCount = info.refreshBuff = 0;
  for (const auto& level : player.levels) level->ent = level->buy = 0;
  player.arenaInfo->dailyBuyTicket = 0;
  player.crusadeChallenge->dailyReset = 0;
  player.sparInfo->sparDrawTimeVipFree = player.sparInfo->sparDrawTimeUsingGold = 0;
  Add(player, {ITEM_ARENA_TICKET, std::max<int64_t>(0, ArenaTicketsOfDay - Held(player, ITEM_ARENA_TICKET))});
  account.hasSigned = false;
  account.signBoxes.clear();

  StartRewardsDay(account, account.day == 0 ? 1 : world.day - account.day);
  StartEventsDay(account, WeekOf(world.day) > WeekOf(account.day));
  StartExploreDay(world, player);
  StartChallengesDay(account);
  StartGuildArenaDay(account);
  if (Has(player.recordInfo->showedTutorial, TUTORIAL_UNLOCK_RANDOM_QUEST)) FillQuestBoard(world, player);
  StartQuestsDay(account);
  account.day = world.day;
}

// Somebody has set the clock right that was ahead for a while. A day less can be a journey to another time zone.
bool WasClockAhead(const World& world) { return DayOf(Now()) < world.day - 1; }

// Nothing is paid: players keep what the wrong days have brought them, and their next day is tomorrow. Times that are
// still to come count as come, or somebody might wait for them as long as the clock was ahead.
void SetClockBack(World& world) {
  const int64_t now = Now(), today = DayOf(now);
  const auto come = [now](proto::Integer& time) {
    if (time > now) time = now;
  };
  for (const auto& account : world.accounts) {
    Player& player = *account->player;
    DailyInfo& info = *player.dailyInfo;
    account->day = std::min(+account->day, today);
    info.sevenDaysCreateTime = std::min(+info.sevenDaysCreateTime, StartOfDay(today));
    for (proto::Integer* time :
         {&account->lastSeen, &account->lastLogin, &account->joinsGuildFrom, &account->guildArena->restsUntil,
          &player.energyRegenFrom, &player.recordInfo->goldMineInfo->lastUpdateTime,
          &player.exploreTreasure->freeTicketTime, &player.exploreTreasure->expireAt})
      come(*time);
    for (const auto& item : player.items) come(item->t);
    for (const auto& shop : player.shopsInfo->shops) come(shop->nextRefreshTime), come(shop->createTime);
  }
  for (const auto& guild : world.guilds) come(guild->keepsEnemyUntil);
  world.turn = now / SecondsOfTurn;
  world.day = today;
}

}  // namespace

// In a few zones the day turns in the middle of a turn.
bool IsTurnDue(const World& world) {
  return world.turn < Now() / SecondsOfTurn || world.day < DayOf(Now()) || WasClockAhead(world);
}

void CatchUp(World& world) {
  if (world.ladder.empty()) People(world);
  if (WasClockAhead(world)) SetClockBack(world);
  const int64_t now = Now() / SecondsOfTurn;
  world.turn = std::max(+world.turn, now - MostTurnsPlayed);
  while (world.turn < now) PlayTurn(world, (world.turn += 1) * SecondsOfTurn);
  if (world.day < DayOf(Now())) TurnDay(world, DayOf(Now()));
}

void BeforeCall(Account& account) {
  account.lastSeen = Now();
  RegrowEnergy(*account.player);
}

void AtLogin(World& world, Account& account) {
  BeforeCall(account);
  EndLateClimb(account);
  FollowTroopsWeekday(account);
  if (account.day < world.day) StartPlayersDay(world, account);
}

}  // namespace localserver
