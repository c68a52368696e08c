#include "localserver/device_clock.h"

#include <ranges>

#include "localserver/calendar.h"
#include "localserver/player/days.h"
#include "localserver/player/mail.h"

namespace localserver {

namespace {

constexpr size_t GapsKept = 10;
constexpr int64_t DaysOfDoubt = 7;        // of play, in which a wrong clock should be set right
constexpr int64_t LongestAbsence = 1500;  // days; after more of them, the clock has been behind until now

// Times from which on, or up to which, a player waits for something.
std::vector<proto::Integer*> TimesOf(Account& account) {
  Player& player = *account.player;
  std::vector<proto::Integer*> times = {&account.lastSeen,
                                        &account.lastLogin,
                                        &account.joinsGuildFrom,
                                        &account.guildArena->restsUntil,
                                        &player.energyRegenFrom,
                                        &player.dailyInfo->sevenDaysCreateTime,
                                        &player.recordInfo->goldMineInfo->lastUpdateTime,
                                        &player.exploreTreasure->freeTicketTime,
                                        &player.exploreTreasure->expireAt,
                                        &player.arenaInfo->checkNewWeekTime};
  for (const auto& item : player.items) times.push_back(&item->t);
  for (const auto& shop : player.shopsInfo->shops)
    times.insert(times.end(), {&shop->nextRefreshTime, &shop->createTime});
  return times;
}

// Times that are still to come count as come, or somebody might wait for them as long as the clock was ahead.
void EndWaiting(Account& account) {
  for (proto::Integer* time : TimesOf(account))
    if (*time > Now()) *time = Now();
  proto::Integer& start = account.player->dailyInfo->sevenDaysCreateTime;
  start = std::min(+start, StartOfDay(DayOf(Now())));
}

// Gives everything another date, as if no time had passed. Clients have dropped letters that were older than a month.
void MoveWorld(World& world, int64_t days) {
  const int64_t seconds = days * SecondsOfDay;
  world.day += days;
  world.turn += days * TurnsOfDay;
  for (const auto& account : world.accounts) {
    account->day += days;
    for (proto::Integer* time : TimesOf(*account))
      if (*time != 0) *time += seconds;
    for (const auto& mail : account->mails) {
      mail->sendTime += seconds;
      mail->expireTime += seconds;
      if (days > 0) mail->id = ExpiredLetter;
    }
  }
  world.gaps.clear();
  world.leftDays.clear();
}

int64_t DeviceTime(const World& world) { return Now() - world.daysAhead * SecondsOfDay; }

// A day less can be a journey to another time zone: the world waits.
bool IsClockBehind(const World& world) { return DayOf(DeviceTime(world)) < world.day - 1; }

// Some devices begin with the same wrong date each time. To the nearest day, so that the hours are the clock's.
int64_t DaysLost(const World& world) { return (world.turn * SecondsOfTurn - Now() + SecondsOfDay / 2) / SecondsOfDay; }

// The clock has returned to a time through which nobody played, so it was ahead. The world goes back with it. Players
// keep what the wrong days have brought them, and find their own day as they left it.
void SetClockBack(World& world, const SavedGap& gap) {
  const int64_t day = DayOf(gap.from);
  for (const auto& left : gap.days)
    ReturnToWeek(world, *Find(world.accounts, left->id), *left, WeekOf(world.day) > WeekOf(day));
  for (const auto& account : world.accounts) EndWaiting(*account);
  world.leftDays = gap.days;
  for (const auto& guild : world.guilds) guild->keepsEnemyUntil = std::min(+guild->keepsEnemyUntil, Now());
  world.turn = gap.from / SecondsOfTurn;
  world.day = day;
}

// A date under which people have played on seven days is right. Absences since then don't count.
void EndDoubt(World& world) {
  int64_t played = 0, until = world.day;
  for (const auto& gap : std::views::reverse(world.gaps)) {
    played += until - DayOf(gap->to) + 1;
    if (played > DaysOfDoubt) gap->days.clear();
    until = DayOf(gap->from);
  }
}

void SetClockAhead(World& world, int64_t days) { SetDaysAhead(world.daysAhead = days); }

}  // namespace

bool HasClockChanged(const World& world) {
  SetDaysAhead(world.daysAhead);
  const bool isBehind = IsClockBehind(world);
  return isBehind != (world.daysAhead != 0) || (isBehind && DaysLost(world) > 0);
}

// A clock that has been behind for a week is believed: the world began while it was ahead.
void FollowClock(World& world) {
  EndDoubt(world);
  const int64_t device = DeviceTime(world);
  const auto gap = std::ranges::find_if(world.gaps, [&](const auto& each) { return device < each->to; });
  if (!IsClockBehind(world)) {
    SetClockAhead(world, 0);
    if (DayOf(Now()) > world.day + LongestAbsence) MoveWorld(world, DayOf(Now()) - world.day);
  } else if (gap != world.gaps.end() && device >= (*gap)->from - SecondsOfDay) {
    SetClockAhead(world, 0);
    SetClockBack(world, **gap);
    world.gaps.erase(gap, world.gaps.end());
  } else if (world.daysAhead != 0 && world.day > world.behindSince + DaysOfDoubt) {
    MoveWorld(world, -world.daysAhead);
    SetClockAhead(world, 0);
  } else {
    if (world.daysAhead == 0) world.behindSince = world.day;
    SetClockAhead(world, world.daysAhead + std::max<int64_t>(0, DaysLost(world)));
  }
}

void NoteGap(World& world) {
  const auto gap = Make<SavedGap>({.from = world.turn * SecondsOfTurn, .to = Now()});
  for (const auto& account : world.accounts) gap->days.push_back(Make(LeaveDay(world, *account)));
  Append(world.gaps, gap, GapsKept);
}

}  // namespace localserver
