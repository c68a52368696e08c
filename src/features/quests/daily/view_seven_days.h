// The targets of the first seven days: for each day two tabs of missions and an offer, and chests for the whole week.
#pragma once
#include "engine/widgets/list.h"
#include "features/quests/daily/daily_rules.h"
#include "features/quests/daily/daily_widgets.h"
#include "ui/view.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

// The toggle of one day.
class WidgetTargetDay : public engine::Component {
 public:
  PART(engine::Toggle, toggle);
  PART(engine::Sprite, plate, IMG_Arrow);
  PART(engine::Label, LAB_Diff);
  PART(engine::Object, todayMark, hint);

  void ShowSelected(bool selected);
};

class ViewSevenDaysTargetReward : public ui::View {
 public:
  PART(engine::Label, labelDateLimit, labelTotalCompleteBoxNum);
  PART(engine::ProgressBar, rewardBoxProgress);
  PART(engine::Button, buttonRules);
  PART(engine::List, missionContent);
  PART(WidgetSevenTargetBuyGold, halfPriceContent);
  PART(ui::WidgetPlayTween, widgetRules);
  std::vector<engine::Ref<WidgetRewardBoxInfo>> FIELD(rewardBoxInfos);
  std::vector<engine::Ref<WidgetTargetDay>> FIELD(toggleDailys);
  std::vector<engine::Ref<engine::Toggle>> FIELD(toggleTargetTypes);
  std::vector<engine::Ref<engine::Label>> FIELD(labelTagNames);
  std::vector<engine::Ref<engine::Object>> FIELD(toggleDailysTypeHints);  // of the two tabs of missions

  void GotoComplete(std::string_view type);  // a mission's condition

  void OnStart() override;
  void UpdateInfo() override;

 private:
  void ShowDates();
  void SelectDay(int day);
  void SelectTab(size_t tab);
  void ShowDay();
  void UpdateTagData();
  void UpdateTreasureBoxData();
  void CheckToggleHint();
  void TapMission(const state::MissionProgressData& mission);
  void OnTapTreasureBox(int boxId);
  engine::Routine<> SentSevenDayQuestReward(int questId);

  int mCurrentDay = 1;       // the one that is shown
  int mCurrentLimitDay = 1;  // today; later days are locked
  size_t mCurrentTag = 0;
  SevenDayPlan mPlan;
  std::vector<engine::Ref<WidgetMissionProgressInfo>> mRows;  // made once, and filled anew for each list
};

}  // namespace features
