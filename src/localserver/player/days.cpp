#include "localserver/player/days.h"

#include "data/tables/GiftCodes.h"
#include "data/tables/ServerEvents.h"
#include "localserver/guild/guild.h"
#include "localserver/world/rankings.h"
#include "proto/sproto.h"

namespace localserver {

namespace {

// Clients want a number that was never set as a 0.
template <class T>
void CopyField(const proto::Scalar<T>& from, proto::Scalar<T>& to) {
  to = T(from);
}
template <class T>
void CopyField(const T& from, T& to) {
  to = from;
}
template <auto... Fields, class Record>
void CopyFields(const Record& from, Record& to) {
  (CopyField(from.*Fields, to.*Fields), ...);
}

void CopyEvents(const Account& from, Account& to, bool daily) {
  for (const auto& [id, row] : ServerEventsCsvData::Data) {
    if (row.IsDaily != daily) continue;
    Remove(to.events, id);
    if (const auto event = Find(from.events, id)) to.events.push_back(event);
  }
}

void CopyCodes(const Account& from, Account& to) {
  for (const auto& [id, row] : GiftCodesCsvData::Data) {
    if (!row.IsDaily) continue;
    std::erase(to.usedCodes, id);
    if (Has(from.usedCodes, id)) to.usedCodes.push_back(id);
  }
}

// A day that is put aside knows only the levels and drills that were fought in it.
void CopyEntries(const Player& from, Player& to) {
  for (const auto& level : to.levels) level->ent = level->buy = 0;
  for (const auto& level : from.levels) {
    if (level->ent == 0 && level->buy == 0) continue;
    if (!to.levels.Find(level->id)) to.levels.push_back(Make<Level>({.id = level->id}));
    CopyFields<&Level::ent, &Level::buy>(*level, *to.levels.Find(level->id));
  }
  for (const auto& mode : from.troopsChallenge->attacks) {
    Records<TroopsAttack>& modes = to.troopsChallenge->attacks;
    if (!Find(modes, mode->id)) modes.push_back(Make<TroopsAttack>({.id = mode->id}));
    Find(modes, mode->id)->entry = mode->entry;
  }
}

void CopyStreak(const Account& from, Account& to) {
  CopyFields<&ContinuousLogin::totalDays, &ContinuousLogin::continueDays, &ContinuousLogin::stopped>(
      *from.player->dailyInfo->continuousLogin, *to.player->dailyInfo->continuousLogin);
}

Account NoteDay(const Account& account) {
  Account day = BlankDay(account);
  day.id = account.id;
  day.day = account.day;
  day.days = account.days;
  CopyDay(account, day);
  CopyStreak(account, day);
  CopyWeek(account, day);
  return proto::Copy(day);  // the account's own records will change
}

// Attacks on days that are yet to come have cost him places in the Ring.
void RegainPlace(World& world, int64_t player, int64_t rank) {
  const int64_t now = ArenaRankOf(world, player);
  const auto first = world.ladder.begin();
  if (0 < rank && rank < now) std::rotate(first + rank - 1, first + now - 1, first + now);
}

}  // namespace

void CopyDay(const Account& from, Account& to) {
  const Player& a = *from.player;
  Player& b = *to.player;
  const int64_t presents = b.dailyInfo->loginDays - (b.dailyInfo->loginRewardAvailable ? 1 : 0);  // taken so far
  CopyFields<&DailyInfo::buyEngery, &DailyInfo::buyGold, &DailyInfo::buyGoldCritProb, &DailyInfo::buyQuestTicket,
             &DailyInfo::claimPromotePlayerRewardCount, &DailyInfo::refreshBuff, &DailyInfo::receivedFreeEnergyIds,
             &DailyInfo::loveHeroAvailable, &DailyInfo::loginRewardAvailable>(*a.dailyInfo, *b.dailyInfo);
  b.dailyInfo->loginDays = presents + (b.dailyInfo->loginRewardAvailable ? 1 : 0);
  CopyFields<&DailyQuestInfo::dailyQuests, &DailyQuestInfo::dailyQuestsCompleteNum, &DailyQuestInfo::playerLevel>(
      *a.dailyQuestInfo, *b.dailyQuestInfo);
  CopyFields<&ExploreTreasure::dailyBuyTicket, &ExploreTreasure::dailyExplore, &ExploreTreasure::dailyBuySoulbox>(
      *a.exploreTreasure, *b.exploreTreasure);
  CopyFields<&SparInfo::sparDrawTimeVipFree, &SparInfo::sparDrawTimeUsingGold>(*a.sparInfo, *b.sparInfo);
  CopyFields<&ArenaInfo::dailyBuyTicket>(*a.arenaInfo, *b.arenaInfo);
  CopyFields<&CrusadeChallenge::dailyReset>(*a.crusadeChallenge, *b.crusadeChallenge);
  CopyFields<&CorpsChallenge::entry, &CorpsChallenge::dailyBonusAvailable>(*a.corpsChallenge, *b.corpsChallenge);
  CopyFields<&SavedGuildArena::attacks>(*from.guildArena, *to.guildArena);
  CopyFields<&Account::lastLogin, &Account::hasSigned, &Account::signBoxes, &Account::hasCorpsBonus,
             &Account::dailyQuestsDealt>(from, to);
  CopyEntries(a, b);
  CopyEvents(from, to, true);
  CopyCodes(from, to);
}

// A present of the calendar waits until it is taken.
Account BlankDay(const Account& account) {
  const DailyInfo& last = *account.player->dailyInfo;
  return {.player = Make<Player>({.sparInfo = Make<SparInfo>(),
                                  .dailyQuestInfo = Make<DailyQuestInfo>(),
                                  .dailyInfo = Make<DailyInfo>({.loginDays = last.loginDays,
                                                                .loginRewardAvailable = last.loginRewardAvailable,
                                                                .continuousLogin = Make<ContinuousLogin>()}),
                                  .arenaInfo = Make<ArenaInfo>(),
                                  .troopsChallenge = Make<TroopsChallenge>(),
                                  .corpsChallenge = Make<CorpsChallenge>(),
                                  .crusadeChallenge = Make<CrusadeChallenge>(),
                                  .exploreTreasure = Make<ExploreTreasure>()}),
          .arena = Make<SavedArena>(),
          .climb = Make<SavedClimb>(),
          .guildArena = Make<SavedGuildArena>(),
          .lastLogin = account.lastLogin};
}

void CopyWeek(const Account& from, Account& to) {
  CopyEvents(from, to, false);
  to.player->exploreTreasure->soulbox = from.player->exploreTreasure->soulbox;
}

Account LeaveDay(const World& world, const Account& account) {
  // He may have yet to return to the day that he left before.
  const auto awaited = account.day > world.day ? Find(world.leftDays, account.id) : nullptr;
  Account day = awaited ? proto::Copy(*awaited) : NoteDay(account);
  CopyFields<&Player::arenaPoint, &Player::arenaTotalPoint, &Player::arenaLastWeekInfo>(*account.player, *day.player);
  day.arena->prizes = account.arena->prizes;
  day.arena->lastRank = ArenaRankOf(world, account.id);
  day.climb = Make(proto::Copy(*account.climb));
  if (const auto guild = FindGuild(world, account.id))
    day.guildArena->weekPoints = Find(guild->members, account.id)->points;
  return day;
}

void ReturnToWeek(World& world, Account& account, const Account& left, bool hasEnded) {
  account.arena->prizes = left.arena->prizes;
  RegainPlace(world, account.id, left.arena->lastRank);
  if (left.climb->today) {
    account.climb->today = left.climb->today;
    account.climb->wounds = left.climb->wounds;
    account.climb->isPaid = true;
  }
  if (!hasEnded) return;
  Player& player = *account.player;
  const int64_t start = player.arenaLastWeekInfo ? +player.arenaLastWeekInfo->startPoint : 0;
  const int64_t wonSince = std::max<int64_t>(0, player.arenaPoint - start);
  CopyFields<&Player::arenaPoint, &Player::arenaTotalPoint, &Player::arenaLastWeekInfo>(*left.player, player);
  player.arenaPoint += wonSince;
  if (const auto guild = FindGuild(world, account.id))
    Find(guild->members, account.id)->points += left.guildArena->weekPoints;
}

void ReturnToDay(World& world, Account& account) {
  const auto left = Find(world.leftDays, account.id);
  if (!left || left->day > world.day) {
    account.day = world.day;
    return;
  }
  Remove(world.begunDays, account.id);
  world.begunDays.push_back(Make(NoteDay(account)));
  CopyDay(*left, account);
  CopyStreak(*left, account);
  if (WeekOf(account.day) > WeekOf(left->day))
    CopyWeek(WeekOf(world.day) > WeekOf(left->day) ? BlankDay(account) : *left, account);
  // The days between he has spent under other dates.
  account.day = std::max(+left->day, world.day - 1);
  account.days = std::min(+account.days, left->days + account.day - left->day);
}

bool ResumeBegunDay(World& world, Account& account) {
  if (CountDay(account.days, account.daysBegun)) return false;
  CopyDay(*Find(world.begunDays, account.id), account);
  if (account.days == account.daysBegun) Remove(world.begunDays, account.id);
  return true;
}

bool CountDay(proto::Integer& days, proto::Integer& most) {
  days += 1;
  const bool isNew = days > most;
  if (isNew) most = days;
  return isNew;
}

}  // namespace localserver
