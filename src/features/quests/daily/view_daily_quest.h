// The day's quests, the four chests that their number opens, and the player's renown, which they raise.
#pragma once
#include "engine/widgets/list.h"
#include "features/quests/daily/daily_rules.h"
#include "features/quests/daily/daily_widgets.h"
#include "state/player_data.h"
#include "ui/view.h"

namespace features {

// Claims redraw the quests through ShowQuests and the exp through mExpRoll, so the two parts can
// change at different times.
class ViewDailyQuest : public ui::View {
 public:
  PART(engine::List, list);
  PART(engine::Button, buttonClaimAll);
  PART(engine::Object, questsCompleteAll);
  PART(engine::ProgressBar, sliderExp, sliderReward);
  PART(engine::Label, labelPlayerExp, labelPlayerLevel, labelQuestNumCompleted);
  // In the order of DailyPlan::boxes, the big one last; ShowBox needs one entry for each of them.
  std::vector<engine::Ref<WidgetRewardBoxInfo>> FIELD(boxes);

  void OnStart() override;
  void UpdateInfo() override;

 private:
  void ShowQuests();
  void ShowBox(size_t index, const DailyPlan& plan);
  void ShowExp(int level, int exp, int fullExp);
  void GoTo(int questId);
  // By value, so the routine holds the quest while it waits for the answer.
  engine::Routine<> Claim(DailyPlan::Quest quest);
  engine::Routine<> ClaimAll();
  void ProcessRewards(const state::PlayerData& oldPlayer, const proto::Records<state::wire::Reward>& rewards);
  void UpdatePlayerLevelAndExp(const state::PlayerData& oldPlayer);

  // While it plays, UpdateInfo leaves level and exp to it.
  engine::Tween mExpRoll;
};

}  // namespace features
