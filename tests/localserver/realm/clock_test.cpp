// Whatever the device's clock has shown for a while, the real days that follow are ordinary days.
#include "data/tables/DailyQuest.h"
#include "tests/localserver/realm/realm_test.h"

namespace localserver {
namespace {

// A clock without a battery: it begins there at each start of the phone, mostly just before the game's. In the evening
// the phone has been on for six hours.
constexpr int64_t Year2000 = INT64_MIN;
constexpr int64_t YearsBehind = -4'166 * 24;

struct ClockTest : RealmTest {
  void SetClock(int64_t day, int64_t hour, int64_t hoursAhead) {
    const int64_t hours =
        hoursAhead == Year2000 ? 10'957 * 24 + (hour == 20 ? 6 : 0) : (FirstDay + day) * 24 + hour + hoursAhead;
    ticks = engine::Time::UnixEpochTicks + hours * SecondsOfHour * engine::Time::TicksPerSecond;
  }
  // The player comes at this hour of a real day, while his clock is ahead by so many hours.
  void Come(int64_t day, int64_t hour, int64_t hoursAhead) {
    const int64_t before = Now();
    SetClock(day, hour, hoursAhead);
    Look();
    ASSERT_GE(Now(), before);
  }
  // What waits goes on at once, and he takes what the day brings.
  void Play() {
    presents += !Try<ReceiveLoginRewards>().error;
    meals += !Try<ReceiveFreeEnergy>({.id = 1}).error;
    realm.store.Change([](World& world) { world.accounts.at(0)->player->energy = 0; });
    Do<StartGoldMine>({.heroes = Five, .maxTime = 900});
    for (int times = 0; times < 3; ++times) {
      Pass(300);
      realm.PassTime();
    }
    Do<ReceiveGoldMine>();
    EXPECT_GT(Look().energy, 0);
  }

  int presents = 0, meals = 0;
};

TEST_F(ClockTest, TheNextDaysAreOrdinaryDays) {
  struct Case {
    std::string_view clock;
    std::vector<int64_t> hoursAhead;  // at the visits before it is right: three on each day
    int64_t atStart = 0;              // the same at each start, also later, until the phone finds a network
    int presents = 6, meals = 6;      // in the next six days
    bool isRare = false;              // then he comes once a day
    int64_t forGood = 0;              // hours ahead in the six days, too
  };
  const Case cases[] = {
      {"right", {}},
      {"ten hours ahead", {10, 10, 10}, 0, 5},  // the first of them he has had the evening before
      {"half a day ahead", {12, 12, 12}, 0, 5},
      {"half a day ahead at one visit", {12}},
      {"a day ahead", {24, 24, 24}},
      {"two days ahead", {48, 48, 48}},
      {"a week and some hours ahead", {173, 173, 173}},
      {"two months ahead at one visit", {1440}},
      {"two months ahead on two days", {1440, 1440, 1440, 0, 0, 0, 1440, 1440, 1440}},
      {"three years and some hours ahead", {26'287, 26'287, 26'287}},
      {"years ahead, then months", {9600, 9600, 9600, 1440, 1440, 1440}},
      {"ten hours behind", {-10, -10, -10}},
      {"a day behind", {-24, -24, -24}},
      {"two months behind", {-1440, -1440, -1440}},
      {"in the year 2000 for two days", {Year2000, Year2000, Year2000, Year2000, Year2000, Year2000}},
      {"in the year 2000 at each start", {}, Year2000},
      {"the same, and once two months ahead", {1440}, Year2000},
      {"the same, and once years ahead", {26'287}, Year2000},
      {"the same, and the player comes once a day", {26'287}, Year2000, 6, 6, true},
      {"two hours ahead at each start", {}, 2, 6, 0},
      {"years behind at each start, and once two hours ahead", {2, 2, 2}, YearsBehind},
      {"years behind for a week", std::vector<int64_t>(21, YearsBehind)},
      {"years behind for good", {}, 0, 5, 6, false, YearsBehind},  // without that of the first day
      {"the same, and once two months ahead", {1440}, 0, 6, 6, false, YearsBehind},
      {"in the year 2000 for good", {}, 0, 5, 6, false, -265'080},
  };
  const int64_t summer = ticks + 100 * SecondsOfDay * engine::Time::TicksPerSecond;
  engine::Time::deviceZone = [summer](int64_t utc) { return utc < summer ? 0 : 3600; };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.clock);
    realm.store.Change([](World& world) { world = {.version = world.version}; });
    SetClock(0, 8, 0);
    Another("anna");
    Play();
    const int64_t wrongVisits = std::ssize(one.hoursAhead), firstDay = 1 + (wrongVisits + 2) / 3;
    for (int64_t visit = 0; visit < (firstDay + 5) * 3; ++visit) {
      const bool isWrong = visit < wrongVisits;
      const int64_t day = 1 + visit / 3, hour = std::array{8, 13, 20}[size_t(visit % 3)];
      if (day == firstDay && visit % 3 == 0) presents = meals = 0;
      if (one.isRare && !isWrong && visit % 3 != 1) continue;
      if (one.atStart != 0) Come(day, hour, one.atStart);
      Come(day, hour, isWrong ? one.hoursAhead[size_t(visit)] : one.forGood);
      Play();
    }
    EXPECT_EQ(presents, one.presents);
    EXPECT_EQ(meals, one.meals);
  }
}

// Days turn by the local clock, and time goes by the world's.
TEST_F(ClockTest, AJourneyCostsNoDay) {
  Another("anna");
  Do<ReceiveLoginRewards>();
  for (const int64_t zone : {-9, 9, 0, 12, -10}) {
    const int64_t noon = (DayOf(Now()) + 1) * SecondsOfDay + (12 - zone) * SecondsOfHour;
    engine::Time::deviceZone = [zone](int64_t) { return int(zone * SecondsOfHour); };
    Pass(noon - Now());
    Look();
    Do<ReceiveLoginRewards>();
  }
}

// So parcels wait, and the first week goes on.
TEST_F(ClockTest, ADateThatWasAheadIsAnAbsence) {
  Another("anna");
  const auto letters = Do<MailFetchNew>().mails;
  LogInTomorrow();
  Pass(60 * SecondsOfDay);
  EXPECT_TRUE(Do<Synchronize>({.maxMailId = letters.back()->id}).hasNewMail);
  const auto again = Do<MailFetchNew>({.maxMailId = letters.back()->id}).mails;  // clients have dropped the others
  ASSERT_THAT(again, SizeIs(letters.size()));
  for (const auto& mail : again) Do<MailReceiveAttachments>({.mailId = mail->id});

  Pass(-60 * SecondsOfDay);
  for (int day = 3; day <= 7; ++day) LogInTomorrow();
  for (int present = 0; present < 7; ++present) Do<ReceiveContinousLoginReward>();
}

// A phone that has not found a network yet.
TEST_F(ClockTest, ANewcomerMayBeginInTheYear2000) {
  SetClock(0, 8, Year2000);
  Another("anna");
  SetClock(0, 9, 0);
  for (int day = 1; day <= 7; ++day) {
    const int64_t start = Look().dailyInfo->sevenDaysCreateTime;
    EXPECT_EQ((Now() - start) / SecondsOfDay, day - 1) << "the targets of this day";
    Do<ReceiveLoginRewards>();
    Do<ReceiveContinousLoginReward>();
    LogInTomorrow();
  }
}

// Each of the seven days begins when the clock on the wall shows the hour of the first again.
TEST_F(ClockTest, TheSevenDaysGoByTheClockOnTheWall) {
  struct Case {
    std::string_view change;
    int64_t before, after;  // zones, in hours
    bool isJourney = false;
  };
  const Case cases[] = {{"summer time begins", 0, 1},
                        {"summer time ends", 1, 0},
                        {"from Shanghai to Los Angeles", 8, -8, true},
                        {"from Los Angeles to Shanghai", -8, 8, true}};
  for (const Case& one : cases) {
    for (const int64_t hoursAhead : {int64_t{0}, YearsBehind}) {
      SCOPED_TRACE(fmt::format("{}, {} hours ahead", one.change, hoursAhead));
      engine::Time::deviceZone = [=](int64_t) { return int(one.before * SecondsOfHour); };
      SetClock(0, 8 - one.before, hoursAhead);
      realm.store.Change([](World& world) { world = {.version = world.version}; });
      Another("anna");
      const int64_t change = ticks + SecondsOfDay / 2 * engine::Time::TicksPerSecond;
      engine::Time::deviceZone = [=](int64_t utc) {
        return int((utc < change && !one.isJourney ? one.before : one.after) * SecondsOfHour);
      };
      const auto latest = [&] {
        const Player player = Look();
        int day = 0;
        for (const auto& target : player.dailyQuestInfo->sevenDayQuests)
          day = std::max(day, Row<DailyQuestCsvData>(target->id).Type_Factor_1);
        return day;
      };
      for (int day = 1; day <= 7; ++day) {
        SetClock(day, 5 - (one.isJourney ? one.before : one.after), hoursAhead);
        Pass(-60);
        EXPECT_EQ(latest(), day);
        if (day == 7) Do<SevenDayQuestReward>({.questId = 80001});
        Pass(60);
        if (day < 7) EXPECT_EQ(latest(), day + 1);
      }
      Look();
      Refuse<SevenDayQuestReward>({.questId = 80002});
    }
  }
}

// His login in the morning could not tell them.
TEST_F(ClockTest, ATravellerHearsOfTheDaysTargetsWhenTheyBegin) {
  engine::Time::deviceZone = [](int64_t) { return int(8 * SecondsOfHour); };
  Veteran();
  engine::Time::deviceZone = [](int64_t) { return int(-8 * SecondsOfHour); };
  const auto told = [this] {
    int day = 0;
    for (const auto& quest : Do<BuyGold>().updatedDailyQuests)
      if (DailyQuestCsvData::Type(quest->id) == "Sevenday")
        day = std::max(day, DailyQuestCsvData::Type_Factor_1(quest->id));
    return day;
  };
  SetClock(1, 20, 0);
  Look();
  EXPECT_EQ(told(), 2);
  SetClock(1, 21, 0);
  EXPECT_EQ(told(), 3);
}

TEST_F(ClockTest, AnAbsenceIsPaidForAMonth) {
  Another("anna", R"(, "arenaRank": 900)");
  const auto prizes = [&] {
    return std::ranges::count(Do<MailFetchNew>().mails, Text(LOC_ARENA_DAILYREWARD_MAIL_TITLE),
                              [](const auto& mail) { return std::string(mail->subject); });
  };
  Pass(20 * SecondsOfDay);
  EXPECT_EQ(prizes(), 20);
  Pass(70 * SecondsOfDay);
  EXPECT_EQ(prizes(), 50);
  Pass(-70 * SecondsOfDay);
  EXPECT_EQ(prizes(), 50);
  Pass(32 * SecondsOfDay);
  EXPECT_EQ(prizes(), 80);
}

// An older game made these files with other rules for wrong clocks: one while the device's was two months ahead, and
// one after it had been set right.
TEST_F(ClockTest, OlderWorldsGoOn) {
  for (const std::string name : {"ahead", "aside"}) {
    SCOPED_TRACE(name);
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file(FIXTURES "/world_" + name + ".bin", folder / (name + ".bin"));
    Realm found(folder / (name + ".bin"));
    const int64_t anna = found.FindAccount("anna")->id;
    found.Snapshot(anna);
    for (int day = 1; day <= 3; ++day) {
      Pass(SecondsOfDay);
      const Player player = found.Snapshot(anna);
      EXPECT_TRUE(player.dailyInfo->loginRewardAvailable);
      found.Answer(anna, ReceiveLoginRewards::Tag, proto::Encode(ReceiveLoginRewards::request{}));
    }
  }
}

}  // namespace
}  // namespace localserver
