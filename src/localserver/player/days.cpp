#include "localserver/player/days.h"

#include "data/tables/GiftCodes.h"
#include "data/tables/ServerEvents.h"
#include "localserver/guild/guild.h"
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
  CopyDay(account, day);
  return day;
}

std::shared_ptr<Account> Take(Records<Account>& days, int64_t player) {
  const auto day = Find(days, player);
  Remove(days, player);
  return day;
}

void PutAside(Records<Account>& days, const Account& day) {
  Remove(days, day.id);
  days.push_back(Make(proto::Copy(day)));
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
          .climb = Make<SavedClimb>(),
          .guildArena = Make<SavedGuildArena>(),
          .lastLogin = account.lastLogin};
}

void CopyWeek(const Account& from, Account& to) {
  CopyEvents(from, to, false);
  to.player->exploreTreasure->soulbox = from.player->exploreTreasure->soulbox;
}

void LeaveDay(World& world, const Account& account) {
  if (account.day > world.day) return;  // he has yet to return to the day that he left before
  Account day = NoteDay(account);
  CopyStreak(account, day);
  CopyWeek(account, day);
  CopyFields<&Player::arenaPoint, &Player::arenaTotalPoint, &Player::arenaLastWeekInfo>(*account.player, *day.player);
  day.climb = account.climb;
  if (const auto guild = FindGuild(world, account.id))
    day.guildArena->weekPoints = Find(guild->members, account.id)->points;
  PutAside(world.leftDays, day);
}

void ReturnToWeek(const World& world, Account& account, bool hasEnded) {
  const auto left = Find(world.leftDays, account.id);
  if (!left) return;
  if (left->climb->today) {
    account.climb->today = left->climb->today;
    account.climb->wounds = left->climb->wounds;
    account.climb->isPaid = true;
  }
  if (!hasEnded) return;
  Player& player = *account.player;
  const int64_t start = player.arenaLastWeekInfo ? +player.arenaLastWeekInfo->startPoint : 0;
  const int64_t wonSince = std::max<int64_t>(0, player.arenaPoint - start);
  CopyFields<&Player::arenaPoint, &Player::arenaTotalPoint, &Player::arenaLastWeekInfo>(*left->player, player);
  player.arenaPoint += wonSince;
  if (const auto guild = FindGuild(world, account.id))
    Find(guild->members, account.id)->points += left->guildArena->weekPoints;
}

void ReturnToDay(World& world, Account& account) {
  const auto left = Take(world.leftDays, account.id);
  if (left && left->day <= world.day) {
    PutAside(world.begunDays, NoteDay(account));
    CopyDay(*left, account);
    CopyStreak(*left, account);
    if (WeekOf(account.day) > WeekOf(left->day)) CopyWeek(*left, account);
    account.day = std::max(+left->day, world.day - 1);  // the days between he has spent under other dates
  } else {
    account.day = world.day;
  }
}

std::shared_ptr<Account> TakeBegunDay(World& world, int64_t player) { return Take(world.begunDays, player); }

}  // namespace localserver
