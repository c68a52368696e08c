// The device's clock may be wrong for a while: a phone starts in the year 2000 until it finds a network, or a month
// ahead after a flat battery. Once it is right again, the player is where he would be without that.
#include "data/tables/ServerEvents.h"
#include "tests/localserver/realm/realm_test.h"
#include "tests/state/client_state.h"

namespace localserver {
namespace {

using state::GameData;

struct ClockTest : RealmTest {
  ClockTest() { GameData::Init(); }
  ~ClockTest() override { GameData::Init(); }

  // What the client holds after a login.
  std::set<std::string> LogInClient() {
    Player received;
    proto::Decode(proto::Encode(Look()), received);
    GameData::Update(received, Now(), 0, {}, true);
    return state::ClientState();
  }
  // Logs in while the clock is wrong by so many days, and does something.
  void Visit(int64_t days, const std::function<void()>& act = [] {}) {
    SCOPED_TRACE(fmt::format("{} days", days));
    Pass(days * SecondsOfDay);
    Look();
    act();
    Pass(-days * SecondsOfDay);
  }
  // Uses up something of most kinds that a day brings.
  void UseDay() {
    Do<ReceiveLoginRewards>();
    Do<ReceiveContinousLoginReward>();
    Do<ReceiveFreeEnergy>({.id = 1});
    Do<ReceiveLoveHeroHeart>();
    Do<RedeemCode>({.code = "HOARD"});
    Do<BuyGold>();
    Do<ArenaBuyTicket>();
    Do<LevelEndBattle>({.levelId = 101, .star = 3, .fightHeroes = Lineup()});
    Do<DailyQuestRewardAll>();
  }
  size_t PrizesOfRing() {
    return size_t(std::ranges::count(Do<MailFetchNew>().mails, "Prize of the Ring",
                                     [](const auto& mail) { return std::string_view(mail->subject); }));
  }
  std::multiset<std::string> Parcels() {
    std::multiset<std::string> parcels;
    for (const auto& mail : Do<MailFetchNew>().mails)
      if (mail->subject != "Prize of the Ring")
        parcels.insert(proto::ToJson(Mail{.subject = mail->subject, .attachments = mail->attachments}));
    return parcels;
  }
};

constexpr int64_t Year2000 = 10'957 - 20'000;

TEST_F(ClockTest, AWrongClockLeavesNoTrace) {
  const std::vector<int64_t> visits[] = {{Year2000, -2, -40}, {9}, {60, 60, 1100}, {45, -2, Year2000, 46}};
  for (int64_t number = 0; const auto& days : visits) {
    const std::string name = fmt::format("anna{}", ++number);
    SCOPED_TRACE(name);
    Another(name, R"(, "vip": 5, "levelsWon": "LEVEL_110", "arenaRank": 900)");
    UseDay();
    const std::set<std::string> before = LogInClient();
    const std::multiset<std::string> parcels = Parcels();
    for (const int64_t day : days) {
      Visit(day);
      EXPECT_THAT(state::Differences(before, LogInClient()), IsEmpty()) << "after " << day;
    }
    EXPECT_THAT(Parcels(), testing::IsSupersetOf(parcels));
    Refuse<ReceiveLoginRewards>();
    Refuse<RedeemCode>({.code = "HOARD"}, net::REDEEM_CODE_RECEIVED);
    LogInTomorrow();
    EXPECT_EQ(Look().dailyInfo->continuousLogin->continueDays, 2);
    EXPECT_EQ(Look().dailyInfo->loginDays, 2);
    UseDay();
  }
}

// The day that began ahead of its time is his next one.
TEST_F(ClockTest, APresentTakenAheadOfItsTimeIsNotGivenAgain) {
  Another("anna", R"(, "arenaRank": 900)");
  UseDay();
  for (const int64_t days : {60, 60, 45}) {
    Pass(days * SecondsOfDay);
    Look();
    if (Look().dailyInfo->loginRewardAvailable) Do<ReceiveLoginRewards>();
    Pass(-days * SecondsOfDay);
    Refuse<ReceiveLoginRewards>();
    EXPECT_EQ(Look().dailyInfo->loginDays, 2);
  }
  LogInTomorrow();
  Refuse<ReceiveLoginRewards>();
  EXPECT_EQ(Look().dailyInfo->loginDays, 2);
  LogInTomorrow();
  UseDay();
  EXPECT_EQ(Look().dailyInfo->loginDays, 3);
}

// Without a network the clock may stay in the year 2000 for days, and begin there again each time.
TEST_F(ClockTest, LifeGoesOnWhileTheClockIsBehind) {
  Another("anna");
  UseDay();
  Pass(Year2000 * SecondsOfDay);
  Look();
  for (int day = 2; day <= 4; ++day) {
    LogInTomorrow();
    Do<ReceiveLoginRewards>();
    EXPECT_EQ(Look().dailyInfo->loginDays, day);
    Pass(-SecondsOfDay);
    Refuse<ReceiveLoginRewards>();
  }
  Pass(-Year2000 * SecondsOfDay + 3 * SecondsOfDay);
  EXPECT_EQ(Look().dailyInfo->continuousLogin->continueDays, 4);
  Refuse<ReceiveLoginRewards>();
  LogInTomorrow();
  Do<ReceiveLoginRewards>();
}

TEST_F(ClockTest, ANewcomersClockMayBeWrongFromTheStart) {
  for (const int64_t days : {Year2000, int64_t{400}}) {
    SCOPED_TRACE(days);
    realm.store.Change([](World& world) { world = {.version = world.version}; });
    Pass(days * SecondsOfDay);
    Another("anna");
    UseDay();
    const size_t letters = Do<MailFetchNew>().mails.size();
    Pass(-days * SecondsOfDay);
    Refuse<ReceiveLoginRewards>();
    EXPECT_THAT(Do<MailFetchNew>().mails, SizeIs(letters));
    for (int day = 2; day <= 12; ++day) {
      LogInTomorrow();
      Do<ReceiveLoginRewards>();
      EXPECT_EQ(Look().dailyInfo->loginDays, day);
      EXPECT_EQ((Now() - Look().dailyInfo->sevenDaysCreateTime) / SecondsOfDay, day - 1);
    }
    EXPECT_EQ(Now() / SecondsOfDay, 20'011 + (days > 0 ? 11 : 0));
  }
}

TEST_F(ClockTest, TheWeeksPointsAndPrizesOfTheRingAreCountedOnce) {
  const int64_t anna = Another("anna", R"(, "arenaRank": 30)");  // more than she can defend for long
  const int64_t rank = Do<ArenaRefreshOpponents>().arenaRank;
  OpenMail();
  realm.store.Change([&](World& world) { Find(world.accounts, anna)->player->arenaPoint = 500; });
  for (int times = 0; times < 3; ++times) Visit(40, [&] { EXPECT_LT(Look().arenaPoint, 500); });
  EXPECT_EQ(Look().arenaPoint, 500);
  EXPECT_EQ(Do<ArenaRefreshOpponents>().arenaRank, rank);
  const size_t early = PrizesOfRing();
  EXPECT_EQ(early, 30u);
  for (int day = 0; day < 40; ++day) LogInTomorrow();
  EXPECT_EQ(realm.FindAccount("anna")->lastMailId - 3, 40);  // the first three are the fort's
}

// Each of these days begins blank once. What came ahead of its time does not come again in the days that follow.
TEST_F(ClockTest, SeveralStepsAheadWithoutAReturnPayNothingTwice) {
  const int64_t anna = Another("anna", R"(, "arenaRank": 900)");
  realm.store.Change([&](World& world) { Find(world.accounts, anna)->player->arenaPoint = 500; });
  int presents = 0;
  size_t prizes = 0;
  const auto take = [&] {
    presents += !Try<ReceiveLoginRewards>().error;
    prizes += PrizesOfRing();
    OpenMail();
  };
  take();
  for (int times = 0; times < 2; ++times) {
    Pass(3 * SecondsOfDay);
    Look();
    take();
    Visit(9, take);
    Pass(-3 * SecondsOfDay);
    EXPECT_EQ(Look().arenaPoint, 500);
  }
  EXPECT_EQ(presents, 3);
  for (int day = 1; day <= 15; ++day) {
    LogInTomorrow();
    take();
  }
  EXPECT_EQ(presents, 16);
  EXPECT_EQ(prizes, 15u);
}

// A week has ended before the clock is right again, and other players have gone on meanwhile.
TEST_F(ClockTest, TheDaysUntilTheClockIsRightPassAsUsual) {
  const int64_t anna = Another("anna", R"(, "arenaRank": 900)");
  Do<RedeemCode>({.code = "HOARD"});
  realm.store.Change([&](World& world) { Find(world.accounts, anna)->player->arenaPoint = 500; });
  Visit(60);
  Another("bert");
  for (int day = 0; day < 4; ++day) LogInTomorrow();
  me = anna;
  EXPECT_EQ(Look().arenaPoint, 50);
  EXPECT_EQ(Find(realm.FindAccount("anna")->events, SERVER_EVENT_BOUGHT)->progress, 0);
  Do<RedeemCode>({.code = "HOARD"});
}

TEST_F(ClockTest, AnAbsenceIsPaidForAsLongAsLettersAreKept) {
  Another("anna", R"(, "arenaRank": 900)");
  Pass(20 * SecondsOfDay);
  EXPECT_EQ(PrizesOfRing(), 20u);
  Pass(70 * SecondsOfDay);
  EXPECT_EQ(PrizesOfRing(), 30u);
}

// The client has dropped them and asks only for later numbers.
TEST_F(ClockTest, ParcelsComeAgainUnderNewNumbers) {
  Another("anna");
  const auto first = Do<MailFetchNew>().mails;
  Do<MailReceiveAttachments>({.mailId = first.at(1)->id});
  Visit(60, [&] {
    EXPECT_THAT(Do<MailFetchNew>().mails, IsEmpty());
    Refuse<MailReceiveAttachments>({.mailId = first.at(0)->id}, net::MAIL_NOT_EXISTS);
    Refuse<MailReceiveAttachments>({.mailId = 0}, net::MAIL_NOT_EXISTS);
  });
  EXPECT_TRUE(Do<Synchronize>({.maxMailId = first.back()->id}).hasNewMail);
  const auto again = Do<MailFetchNew>({.maxMailId = first.back()->id}).mails;
  ASSERT_THAT(again, SizeIs(first.size() - 1));
  EXPECT_EQ(again.at(0)->subject, first.at(0)->subject);
  for (const auto& mail : again) Do<MailReceiveAttachments>({.mailId = mail->id});
  Pass(-31 * SecondsOfDay);
  EXPECT_THAT(Do<MailFetchNew>().mails, IsEmpty());
}

}  // namespace
}  // namespace localserver
