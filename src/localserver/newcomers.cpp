/*
 * Builds the record of a new account and carries it over into each new day. CreatePlayer fills the
 * nested records in place, then deals the seven-day quests and sends the first letters. StartDay
 * follows the pointers to the daily, arena and treasure records without a test, so CreatePlayer
 * must have run before it. The stored genTime tells StartDay whether the day has been dealt with
 * already.
 */
#include "localserver/newcomers.h"

#include "data/localisation.h"
#include "data/record_ids.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Mails.h"
#include "data/tables/PlayerInfo.h"
#include "data/tables/VIP.h"
#include "engine/base/guard.h"
#include "localserver/calls.h"
#include "localserver/persons.h"

namespace localserver {

using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

namespace {

// The lifetime is thirty days in seconds, 2,592,000, and is added to the sending time.
constexpr std::int64_t ArenaTicketsOfDay = 5, MailLifetime = 30 * 86400, MostHearts = 3;

std::shared_ptr<PlayerHeadFrame> FirstPortraits() {
  const auto portraits = proto::Make<PlayerHeadFrame>({.headId = PALYERINFO_1004, .frameId = PALYERINFO_2001});
  // Just the rows marked Default are owned from the start. Whatever is not a HeadPortrait is
  // listed as a frame, so a third type in the table would land there too.
  for (const auto& [id, row] : PlayerInfoCsvData::Data) {
    if (row.UnlockConditionType != "Default") continue;
    if (row.PlayerInfoType == "HeadPortrait")
      portraits->headList.push_back(proto::Make<PlayerHead>({.id = id}));
    else
      portraits->frameList.push_back(proto::Make<PlayerFrame>({.id = id}));
  }
  return portraits;
}

// The fort's people write to everybody who is new.
void SendFirstLetters(Account& account) {
  // A key without a record falls back to None, so a missing text doesn't stop the letter.
  const auto text = [](const std::string& key) { return Loc::Str(FindRecordId(key).value_or(None)); };
  for (const auto& [id, row] : MailsCsvData::Data) {
    // The row's id becomes the letter's id, by which the mail calls find it and compare it with
    // the newest one the client knows.
    const auto mail = proto::Make<Mail>({.id = id,
                                         .subject = text(row.Title),
                                         .body = text(row.Body),
                                         .sender = row.Sender,
                                         .sendTime = Now(),
                                         .expireTime = Now() + MailLifetime,
                                         .readed = false,
                                         .type = 0});
    // A row with 500 gold and zeros for the other two gives one attachment; a row of zeros gives a
    // letter with none.
    for (const Amount& gift :
         {Amount{ITEM_GOLD, row.Gold}, Amount{ITEM_CRYSTAL, row.Gem}, Amount{ITEM_BATTLE_SOUL, row.BattleSoul}})
      if (gift.count > 0) mail->attachments.push_back(proto::Make<Item>({.id = gift.item, .count = gift.count}));
    account.mails.push_back(mail);
  }
}

}  // namespace

void CreatePlayer(Account& account, std::int64_t id) {
  account.player = proto::Make<Player>({.id = id,
                                        .name = NameForPlayer(),
                                        .vip = 0,
                                        .level = 1,
                                        .exp = 0,
                                        .gold = 2000,
                                        .gem = 100,
                                        .battleSoul = 100,
                                        .energy = 61,
                                        .energyRegenFrom = Now(),
                                        .arenaPoint = 0,
                                        .seqNum = 1});
  Player& player = *account.player;
  player.heroes = {NewHero(HERO_BAREN)};
  for (const std::int64_t army : {1, 2, 3})
    player.skillTree.push_back(proto::Make<SkillTree>({.armyType = army, .stage = 1, .attributeLevels = {0, 0, 0, 0}}));
  // The argument 0 is the VIP level given to the player above; the two have to change together.
  player.items = {proto::Make<Item>({.id = ITEM_QUEST_TICKET, .count = VIPCsvData::MaxQuestTicket(0), .t = Now()})};
  player.sparInfo = proto::Make<SparInfo>();
  player.levels = {proto::Make<Level>({.id = 101, .str = 0, .ent = 0, .buy = 0})};
  player.mainQuests = {OfferStoryQuest(0)};
  player.dailyQuestInfo = proto::Make<DailyQuestInfo>();
  // No genTime is given here: StartDay takes 0 for an account that has not had a day yet.
  player.dailyInfo =
      proto::Make<DailyInfo>({.continuousLogin = proto::Make<ContinuousLogin>(), .sevenDaysCreateTime = Now()});
  player.arenaInfo = proto::Make<ArenaInfo>();
  player.arenaLastWeekInfo = proto::Make<ArenaLastWeekInfo>();
  player.recordInfo = proto::Make<RecordInfo>(
      {.needSetName = true,
       .tutorial = 1,
       .showedChapter = 0,
       .goldMineInfo = proto::Make<GoldMineInfo>({.status = 0, .lastUpdateTime = Now(), .maxTime = 7200}),
       .headFrame = FirstPortraits()});
  player.shopsInfo = proto::Make<ShopsInfo>();
  player.exploreTreasure = proto::Make<ExploreTreasure>({.freeTicketTime = Now()});
  DealSevenDayQuests(account);
  engine::Guard("first letters", [&] { SendFirstLetters(account); });  // they need texts, and can do without
}

// Safe to repeat within a day, since the early return leaves counters and quests as they are. It
// works on day numbers, not seconds.
void StartDay(Account& account) {
  Player& player = *account.player;
  DailyInfo& info = *player.dailyInfo;
  const std::int64_t today = Today();
  if (info.genTime == today) return;

  ContinuousLogin& week = *info.continuousLogin;
  // Days since the last one dealt with: from day 100 to day 103 it is 3. A first login counts as
  // 1, and so does a clock set back, since 98 - 100 is raised to 1.
  const std::int64_t away = info.genTime == 0 ? 1 : std::max<std::int64_t>(1, today - info.genTime);
  week.totalDays += away;
  // One missed day stops the streak, and nothing here starts it again: totalDays goes on growing
  // by the days away, while continueDays stays where it was.
  if (away > 1) week.stopped = true;
  if (!week.stopped) week.continueDays += 1;

  info.genTime = today;  // a day, not a second: no client reads it
  info.loginDays += 1;
  info.loginRewardAvailable = true;
  info.loveHeroAvailable = info.loveHeroHeart < MostHearts;
  info.receivedFreeEnergyIds.clear();
  info.buyEngery = info.buyGold = info.buyGoldCritProb = info.buyQuestTicket = info.claimPromotePlayerRewardCount = 0;
  // Entries and purchases count per day, but str is kept, because the leaderboard adds it up as
  // the player's stars.
  for (const auto& level : player.levels) level->ent = level->buy = 0;
  player.arenaInfo->dailyBuyTicket = 0;
  // Tops the tickets up instead of adding five: with 2 left, 3 are given.
  Gain(player, {{ITEM_ARENA_TICKET, ArenaTicketsOfDay - Held(player, ITEM_ARENA_TICKET)}});
  player.exploreTreasure->dailyBuyTicket = player.exploreTreasure->dailyExplore = 0;
  DealDailyQuests(account);
}

}  // namespace localserver
