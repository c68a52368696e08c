// The corners of the mailbox and of the quests.
#include "localserver/player/mail.h"
#include "localserver/player/quests.h"
#include "tests/localserver/realm/realm_test.h"

namespace localserver {
namespace {

struct MailAndQuestsTest : RealmTest {
  void Send(const Letter& letter, int times = 1) {
    realm.store.Change([&](World& world) {
      for (int i = 0; i < times; ++i) Post(*world.accounts.at(0), letter);
    });
  }
};

TEST_F(MailAndQuestsTest, ALetterWithoutAParcelOffersNothingToReceive) {
  Another("anna");
  Send({"Guild", "News", "You have a new master."});
  EXPECT_FALSE(Do<MailFetchNew>().mails.back()->HasAttachments());
}

TEST_F(MailAndQuestsTest, AFullMailboxLosesPlainLettersBeforeParcels) {
  Another("anna");
  Send({"Arena", "Prize", "Well fought.", {{ITEM_CRYSTAL, 7}}});
  const int64_t prize = Do<MailFetchNew>().mails.back()->id;
  Send({"Guild", "News", "You have a new master."}, 150);
  EXPECT_THAT(Do<MailFetchNew>().mails, SizeIs(100));
  EXPECT_EQ(Gain<MailReceiveAttachments>(ITEM_CRYSTAL, {.mailId = prize}), 7);

  Send({"Arena", "Prize", "Well fought.", {{ITEM_CRYSTAL, 7}}}, 150);
  Send({"Guild", "Latest", "The guild is dissolved."});
  const auto mails = Do<MailFetchNew>().mails;
  EXPECT_THAT(mails, SizeIs(100));
  EXPECT_EQ(mails.back()->subject, "Latest");
}

TEST_F(MailAndQuestsTest, PaysBothQuestsThatWereShownAsDoneWithTheSameItems) {
  Another("anna", R"(, "items": {"ITEM_GRAIN": 4})");
  realm.store.Change([](World& world) {
    PinQuest(*world.accounts.at(0)->player, 1009, 2);  // both ask for three sacks of grain
    PinQuest(*world.accounts.at(0)->player, 1018, 3);
  });
  for (const int64_t quest : {1009, 1018}) Do<MainQuestAccept>({.questId = quest});
  EXPECT_EQ(Gain<MainQuestReward>(ITEM_GRAIN, {.questId = 1009}), -3);
  ASSERT_EQ(Look().mainQuests.Find(1018)->progress, 3);
  EXPECT_EQ(Gain<MainQuestReward>(ITEM_GRAIN, {.questId = 1018}), -1);
  Refuse<MainQuestReward>({.questId = 1018});
}

TEST_F(MailAndQuestsTest, ABoughtOfferIsNoTargetForTheChests) {
  Veteran();
  const auto targetsDone = [&] { return +Find(Look().dailyQuestInfo->sevenDayQuests, 90005)->progress; };
  const int64_t before = targetsDone();
  ASSERT_LT(before, 95);
  EXPECT_EQ(Gain<SevenDayQuestReward>(ITEM_CRYSTAL, {.questId = 80001}), -50);
  Refuse<SevenDayQuestReward>({.questId = 80001});
  EXPECT_EQ(targetsDone(), before);
}

}  // namespace
}  // namespace localserver
