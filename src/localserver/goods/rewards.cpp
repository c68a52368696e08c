// Rewards that a player only has to claim: for coming back, for his level, for his VIP level.
#include "data/tables/DailyRewards.h"
#include "data/tables/GiftPackages.h"
#include "data/tables/LevelRewards.h"
#include "data/tables/SevenDaysRewards.h"
#include "data/tables/VIP.h"
#include "data/tables/VipReward.h"
#include "localserver/goods/goods.h"
#include "localserver/player/mail.h"
#include "localserver/world/texts.h"
#include "state/game_data.h"
#include "state/terms.h"

namespace localserver {

namespace {

constexpr int64_t DaysOfCalendarPage = 30;
constexpr int64_t EnergyOfMeal = 60;
constexpr int64_t GemsOfMonthCard = 100;  // a day

void SignIn(Caller& me, In<ReceiveLoginRewards>, Out<ReceiveLoginRewards>) {
  DailyInfo& today = *me.player.dailyInfo;
  Allow(today.loginRewardAvailable, LOC_REFUSED_TOMORROW);
  today.loginRewardAvailable = false;
  const DailyRewardsRecord& row = Nth(DailyRewardsCsvData::Data, today.loginDays);
  const bool isDouble = row.Vip > 0 && me.player.vip >= row.Vip;
  me.Give({{row.Reward1, row.RewardNum1 * (isDouble ? 2 : 1)}});
}

void Dine(Caller& me, In<ReceiveFreeEnergy> request, Out<ReceiveFreeEnergy>) {
  const auto& meal = Nth(state::GameData::FREE_ENERGY, request.id);
  Within(SecondOfDay() / SecondsOfHour, meal.startHour, meal.endHour - 1, LOC_REFUSED_KITCHEN);
  TakeOnce(me.player.dailyInfo->receivedFreeEnergyIds, request.id);
  me.Give({{ITEM_ENERGY, EnergyOfMeal}});
}

void CelebrateLevel(Caller& me, In<ReceiveLevelupRewards> request, Out<ReceiveLevelupRewards>) {
  const auto row = std::ranges::find(LevelRewardsCsvData::Data, +request.level, &LevelRewardsRecord::Level);
  Allow(row != LevelRewardsCsvData::Data.end() && me.player.level >= row->Level, LOC_REFUSED_NOT_YET);
  TakeOnce(me.player.recordInfo->rewardedLevel, request.level);
  if (row->Hero != None) me.GiveHero(row->Hero);
  me.Give({{row->Reward1, row->RewardNum1},
           {row->Reward2, row->RewardNum2},
           {row->Reward3, row->RewardNum3},
           {row->Reward4, row->RewardNum4}});
}

void VisitInnkeeper(Caller& me, In<ReceiveLoveHeroHeart>, Out<ReceiveLoveHeroHeart> response) {
  DailyInfo& today = *me.player.dailyInfo;
  Allow(today.loveHeroAvailable, LOC_REFUSED_TOMORROW);
  today.loveHeroAvailable = false;
  response.heart = today.loveHeroHeart += 1;
}

void ThankInnkeeper(Caller& me, In<ReceiveLoveHeroReward>, Out<ReceiveLoveHeroReward>) {
  DailyInfo& today = *me.player.dailyInfo;
  Allow(today.loveHeroRewardHeart < today.loveHeroHeart, "Visit her first.");
  today.loveHeroRewardHeart += 1;
  const Amount price = SummonPrice(HERO_VADIDA);  // the pennants of all hearts together are enough
  me.Give({{price.item, (price.count + state::terms::MostHearts - 1) / state::terms::MostHearts}});
}

void OpenVipPackage(Caller& me, In<ReceiveVIPPackage> request, Out<ReceiveVIPPackage> response) {
  const VipRewardRecord& row =
      Nth(VipRewardCsvData::Data, Within(request.vip, 1, me.player.vip, LOC_REFUSED_NOT_YET) + 1);
  TakeOnce(me.player.recordInfo->receivedVIPPackage, request.vip);
  me.Give(AmountsOf(row.VipReward, row.VipRewardNum));
  response.receivedVIPPackage = me.player.recordInfo->receivedVIPPackage;
}

void OpenGiftPackage(Caller& me, In<ReceiveGiftPackage> request, Out<ReceiveGiftPackage> response) {
  const GiftPackagesRecord& row = Row<GiftPackagesCsvData>(request.id);
  RecordInfo& record = *me.player.recordInfo;
  Allow((request.id == FIRST_PAY ? record.totalPurchasedGem : me.player.dailyInfo->monthCardLastSendTime) > 0,
        LOC_REFUSED_NOT_YET);
  TakeOnce(record.receivedGiftPackage, request.id);
  me.tells.spars = false;
  for (const int hero : row.Hero) me.GiveHero(hero);
  me.Give(AmountsOf(row.Item, row.ItemNum));
  response.receivedGiftPackage = record.receivedGiftPackage;
}

void ThankForFirstPurchase(Caller& me, In<ReceiveFirst50RechargeReward>, Out<ReceiveFirst50RechargeReward>) {
  RecordInfo& record = *me.player.recordInfo;
  Allow(HasLargePurchase(me.player), LOC_REFUSED_NOT_YET);
  Allow(!std::exchange(record.receiveFirst50RechargeReward, true), LOC_REFUSED_TAKEN);
  me.Give({{ITEM_TREASURE_EXCHANGE_TICKET, 3}, {ITEM_FIRST_RECHARGE_PACKAGE, 1}});
}

void TakeWeekReward(Caller& me, In<ReceiveContinousLoginReward>, Out<ReceiveContinousLoginReward> response) {
  ContinuousLogin& week = *me.player.dailyInfo->continuousLogin;
  Allow(week.rewaredDay < week.continueDays, LOC_REFUSED_TOMORROW);
  const auto& row = Nth(SevenDaysRewardsCsvData::Data, week.rewaredDay += 1, "You have taken them all.");
  me.Give({{row.Reward1, row.RewardNum1}});
  response.rewaredDay = week.rewaredDay;
  response.continueDays = week.continueDays;
}

// Today is not a missed day: it counts again as soon as the others are paid for.
void MakeUpMissedDays(Caller& me, In<ReplenishLogin>, Out<ReplenishLogin> response) {
  ContinuousLogin& week = *me.player.dailyInfo->continuousLogin;
  const int64_t days = std::ssize(SevenDaysRewardsCsvData::Data);
  const int64_t missed = std::min(week.totalDays - 1, days) - week.continueDays;
  Allow(missed > 0, "You have missed nothing.");
  me.Pay({{ITEM_HILL_STONE, missed * state::terms::StonesOfMissedDay}});
  response.continueDays = week.continueDays = std::min(+week.totalDays, days);
  week.stopped = false;
}

void SendDailyGifts(Account& account) {
  DailyInfo& info = *account.player->dailyInfo;
  const VIPRecord& vip = Nth(VIPCsvData::Data, account.player->vip + 1);
  const Amounts gifts = Summed({{ITEM_RUSH_TICKET, vip.FreeRushTicket}, {ITEM_SPAR_KEY, vip.SparKey}});
  if (!gifts.empty())
    Post(account, {LOC_MAIL_NAME_MYSTERIOUS, LOC_MAIL_VIP_REWARD_TITLE, LOC_SERVER_PATRON_BODY, gifts});
  if (info.monthCardDays == 0) return;
  info.monthCardDays -= 1;
  info.monthCardLastSendTime = Now();
  Post(account, {LOC_MAIL_NAME_MYSTERIOUS,
                 LOC_MAIL_CARD_REWARD_TITLE,
                 LOC_MAIL_CARD_REWARD_CONTENT,
                 {{ITEM_CRYSTAL, GemsOfMonthCard}}});
}

const Answers RewardAnswers = {On<ReceiveLoginRewards>(SignIn),
                               On<ReceiveFreeEnergy>(Dine),
                               On<ReceiveLevelupRewards>(CelebrateLevel),
                               On<ReceiveLoveHeroHeart>(VisitInnkeeper),
                               On<ReceiveLoveHeroReward>(ThankInnkeeper),
                               On<ReceiveVIPPackage>(OpenVipPackage),
                               On<ReceiveGiftPackage>(OpenGiftPackage),
                               On<ReceiveFirst50RechargeReward>(ThankForFirstPurchase),
                               On<ReceiveContinousLoginReward>(TakeWeekReward),
                               On<ReplenishLogin>(MakeUpMissedDays)};

}  // namespace

// Who was away for more than a month in his first seven days begins their targets anew, and has missed no present. On a
// phone that has started in the year 2000 and then finds a network, the week would be over after the first visit.
void CountSignIn(Account& account, int64_t daysAway) {
  constexpr int64_t LongestAbsence = 30;
  DailyInfo& info = *account.player->dailyInfo;
  if (daysAway > LongestAbsence && account.day < DayOf(info.sevenDaysCreateTime) + state::GameData::SevenDays) {
    info.sevenDaysCreateTime = StartOfDay(account.day + daysAway);
    daysAway = 1;
  }
  ContinuousLogin& week = *info.continuousLogin;
  week.totalDays += daysAway;
  if (daysAway > 1) week.stopped = true;
  if (!week.stopped) week.continueDays += 1;
}

void StartRewardsDay(Account& account) {
  DailyInfo& info = *account.player->dailyInfo;
  // A present of the calendar waits until it is taken. The last page repeats: the count goes back with it, or the
  // client would show every cell as claimed.
  if (!info.loginRewardAvailable) info.loginDays += 1;
  while (info.loginDays > std::ssize(DailyRewardsCsvData::Data)) info.loginDays -= DaysOfCalendarPage;
  info.loginRewardAvailable = true;
  info.loveHeroAvailable = info.loveHeroHeart < state::terms::MostHearts;
  SendDailyGifts(account);
}

}  // namespace localserver
