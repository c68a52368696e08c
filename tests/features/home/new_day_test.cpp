// The game stays open over 05:00.
#include "proto/quests.sproto.h"
#include "tests/features/feature_test.h"

namespace features {
namespace {

using namespace std::chrono_literals;
using NewDayAtHome = FeatureTest;

TEST_F(NewDayAtHome, LeadsThroughTheTitleToTheNewGiftsEvenWithACallUnderWay) {
  LogIn();
  const auto signIn = [] { engine::Engine::Run(state::Ask<state::wire::ReceiveLoginRewards>({}).Start()); };
  signIn();
  ASSERT_TRUE(Until([] { return !state::GameData::IsLoginRewardAvailable(); }));
  Tap("buttonDailyQuest");
  Pass(1);

  localserver::MoveClockTo(5h);
  server->Step();  // the push of the new day is on its way, and crosses this call
  signIn();
  ASSERT_TRUE(See("LAB_Content"));
  Pass(1);
  EXPECT_FALSE(engine::InputLock::Locked());
  EXPECT_EQ(CloseBox(), Str(data::ERId::LOC_SERVER_WILL_CLOSE_TO_MAINTAIN));
  GoOnToForm();
  EnterAccount();
  EXPECT_TRUE(state::GameData::IsLoginRewardAvailable());
  EXPECT_EQ(state::GameData::LoginDay(), 2);
}

}  // namespace
}  // namespace features
