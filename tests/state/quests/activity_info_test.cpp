#include "state/quests/activity_info.h"

#include <gtest/gtest.h>

#include "proto/quests.sproto.h"
#include "tests/state/scripted_server.h"

namespace state {
namespace {

using proto::Make;

TEST(Activities, HaveARewardThatIsReachedAndNotTaken) {
  wire::ActivityInfo event{.data = 500};
  EXPECT_FALSE(ActivityInfo::CheckHasRewardInActivityInfo(nullptr));
  event.list = {Make<wire::Activity>({.conditionData = 600}),
                Make<wire::Activity>({.conditionData = 400, .isReceived = true})};
  EXPECT_FALSE(ActivityInfo::CheckHasRewardInActivityInfo(&event));
  event.list.push_back(Make<wire::Activity>({.conditionData = 500}));
  EXPECT_TRUE(ActivityInfo::CheckHasRewardInActivityInfo(&event));
  event.list = {Make<wire::Activity>({.conditionData = 900, .isCompleted = true})};
  EXPECT_TRUE(ActivityInfo::CheckHasRewardInActivityInfo(&event));
}

TEST(Activities, AreFetchedUntilThatWorks) {
  ScriptedServer server;
  ActivityInfo activities;
  int completed = 0;
  auto reload = [&] {
    activities.Reload(engine::Unowned([&] { ++completed; }));
    server.Play();
  };

  server.Answer<wire::GetActivities>({.error = Make<wire::Error>({.code = 5})});
  reload();
  EXPECT_TRUE(activities.GetIsDirtyByType(1));

  wire::GetActivities::response answer;
  answer.list = {Make<wire::ActivityInfo>({.type = 77}), Make<wire::ActivityInfo>({.type = 2, .name = "Fair"})};
  server.Answer<wire::GetActivities>(answer);
  reload();
  EXPECT_EQ(activities.GetActivityInfoByType(2)->name, "Fair");
  reload();  // nothing is dirty any more
  EXPECT_EQ(completed, 3);
  EXPECT_EQ(server.calls.size(), 2u);
}

}  // namespace
}  // namespace state
