#include "localserver/device_clock.h"

#include "localserver/calendar.h"
#include "localserver/player/days.h"
#include "localserver/player/mail.h"

namespace localserver {

namespace {

constexpr size_t GapsKept = 10;
constexpr int64_t DaysOfDoubt = 7;        // in which a wrong clock should be set right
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
  const int64_t today = std::max(DayOf(Now()), DayOf(gap.from));
  if (&gap != world.gaps.back().get()) world.leftDays.clear();
  for (const auto& account : world.accounts) {
    ReturnToWeek(world, *account, WeekOf(world.day) > WeekOf(today));
    EndWaiting(*account);
  }
  for (const auto& guild : world.guilds) guild->keepsEnemyUntil = std::min(+guild->keepsEnemyUntil, Now());
  world.turn = Now() / SecondsOfTurn;
  world.day = today;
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
  if (!world.gaps.empty() && world.day > DayOf(world.gaps.back()->to) + DaysOfDoubt) world.leftDays.clear();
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
  Append(world.gaps, Make<SavedGap>({.from = world.turn * SecondsOfTurn, .to = Now()}), GapsKept);
  for (const auto& account : world.accounts) LeaveDay(world, *account);
}

}  // namespace localserver
