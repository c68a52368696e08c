/*
 * Runs the screen of the first seven days: a day and a tab are chosen, and missions or the day's
 * offer are shown for them. ShowDates sets the current day and the last open day, ShowDay builds
 * mPlan from the day, and UpdateTagData draws the chosen tab of that plan. Missions, boxes and
 * offers are all claimed through SentSevenDayQuestReward, which redraws everything after a
 * successful answer.
 */
#include "features/quests/daily/view_seven_days.h"

#include "data/tables/DailyQuest.h"
#include "features/home/hud/home_hud.h"
#include "features/rewards/view_reward_helper.h"
#include "features/rewards/view_rewards.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

using data::DailyQuestCsvData;
using state::GameData;
using ui::ViewManager;

COMPONENT(features::WidgetTargetDay, engine::Component)
VIEW(features::ViewSevenDaysTargetReward, ui::View, "View/Quests/ViewSevenDaysTargetReward")

[[maybe_unused]] static const bool sevenDaysProvided = Screens::Provide<screen::SevenDaysTarget>(
    [](const screen::SevenDaysTarget&) { return &ViewManager::Show<ViewSevenDaysTargetReward>(); });

// Sets out for the first main quest held; without one, nothing happens.
static void MainMissionGotoLevel() {
  for (const auto& quest : GameData::GetMainQuests())
    if (quest->IsMainQuest()) return GoToQuest(*quest);
}

void WidgetTargetDay::ShowSelected(bool selected) {
  plate->name = selected ? "btn_Gray_Selected" : "btn_Gray_Normal";
  LAB_Diff->colour = *engine::Colour::Parse(selected ? "#524644" : "#FFFFFF");
  IMG_Arrow->colour = LAB_Diff->colour;
}

void ViewSevenDaysTargetReward::OnStart() {
  // Must come before UpdateInfo, which needs the current day and the last open day.
  ShowDates();
  UpdateInfo();
  for (int day = 1; const auto& widget : toggleDailys) {
    // Switched on before the handler is attached, so this first change does not run SelectDay;
    // UpdateInfo has drawn the day already.
    widget->toggle->SetOn(day == mCurrentDay);
    widget->toggle->changed.Set(this, [this, widget, day](bool on) {
      widget->ShowSelected(on);
      if (on) SelectDay(day);
    });
    ++day;
  }
  toggleTargetTypes.front()->SetOn(true);
  for (size_t tab = 0; tab < toggleTargetTypes.size(); ++tab)
    toggleTargetTypes[tab]->changed.Set(this, [this, tab](bool on) {
      if (on) SelectTab(tab);
    });
  buttonRules->click.Set(this, [this] { widgetRules->SetInfo({}); });
}

void ViewSevenDaysTargetReward::ShowDates() {
  const core::DateTime start = core::TimeClock::OnWall(GameData::GetSevenTargetTime());
  const int today = GameData::DayOfTargets();
  // Once the days are over the screen starts at day 1, while mCurrentLimitDay keeps the real
  // number. With today at SevenDays + 1, every day is open and none carries the mark of today.
  mCurrentDay = today > GameData::SevenDays ? 1 : today;
  mCurrentLimitDay = today;
  for (int day = 1; const auto& widget : toggleDailys) widget->todayMark->SetActive(day++ == today);
  const auto written = [](core::DateTime time) { return core::TimeUtility::Format(time, "%Y.%m.%d %H:%M"); };
  labelDateLimit->text = written(start) + " - " + written(start + std::chrono::days(GameData::SevenDays));
}

void ViewSevenDaysTargetReward::UpdateInfo() {
  UpdateTreasureBoxData();
  ShowDay();
}

void ViewSevenDaysTargetReward::SelectDay(int day) {
  // exchange stores the new day and returns the old one, so choosing the same day again redraws
  // nothing and keeps the scroll position.
  if (std::exchange(mCurrentDay, day) == day) return;
  // Set before the toggle is switched: its handler calls SelectTab(0), which then finds no change
  // and returns. Otherwise it would draw the old day's plan before ShowDay builds the new one.
  mCurrentTag = 0;
  toggleTargetTypes.front()->SetOn(true);
  ShowDay();
  missionContent->view->Reset();
}

void ViewSevenDaysTargetReward::SelectTab(size_t tab) {
  if (std::exchange(mCurrentTag, tab) == tab) return;
  UpdateTagData();
  // The list goes back to its start only on a change of day or tab, so a claim, which redraws
  // through UpdateInfo, leaves it in place.
  missionContent->view->Reset();
}

void ViewSevenDaysTargetReward::ShowDay() {
  // Replaces the whole plan, so UpdateTagData has to follow. A tab with an empty name keeps its
  // earlier label.
  mPlan = SevenDayPlan::Of(mCurrentDay);
  for (size_t tab = 0; tab < SevenDayPlan::Tabs; ++tab)
    if (!mPlan.tabNames[tab].empty()) labelTagNames.at(tab)->text = mPlan.tabNames[tab];
  UpdateTagData();
  CheckToggleHint();
}

void ViewSevenDaysTargetReward::UpdateTagData() {
  // Tabs 0 and 1 index the missions, so tab 2 is the offer. On a day without an offer that tab
  // shows neither content.
  const bool isOpen = mCurrentDay <= mCurrentLimitDay, isOffer = mCurrentTag >= mPlan.missions.size();
  missionContent->Show(!isOffer);
  halfPriceContent->Show(isOffer && mPlan.offer != 0);
  if (isOffer) {
    const auto buy = [this, offer = mPlan.offer] { return SentSevenDayQuestReward(offer); };
    if (mPlan.offer != 0) halfPriceContent->SetInfo(mPlan.offer, {this, buy}, isOpen);
    return;
  }
  const auto& missions = mPlan.missions[mCurrentTag];
  // Rows are made when needed and then reused. With 5 rows and 3 missions, rows 3 and 4 are hidden
  // and wait for a longer day.
  while (mRows.size() < missions.size())
    mRows.push_back(&missionContent->row.Make<WidgetMissionProgressInfo>(missionContent->rows.Get()));
  for (size_t i = 0; i < mRows.size(); ++i) mRows[i]->Show(i < missions.size());
  // Each handler holds its own copy of the mission, because the next ShowDay replaces mPlan and a
  // reference into it would dangle.
  for (size_t i = 0; i < missions.size(); ++i)
    mRows[i]->SetInfo(missions[i], {this, [this, mission = missions[i]] { TapMission(mission); }}, isOpen);
}

void ViewSevenDaysTargetReward::UpdateTreasureBoxData() {
  using enum TreasureBoxState;
  const std::vector<int> ids = SevenDayBoxes();
  for (size_t i = 0; i < std::min(ids.size(), rewardBoxInfos.size()); ++i) {
    const auto held = HeldMission(ids[i]);
    // A box not held counts as not reached. Once reached, Accepted tells an opened box from one
    // still to be claimed.
    const bool reached = held && held->CompleteState() != state::MissionCompleteState::NOTCOMPLETE;
    const TreasureBoxState state = !reached ? NOTOPEN : held->Accepted ? OPENED : CANOPEN;
    rewardBoxInfos[i]->SetInfo(DailyQuestCsvData::Condition_Factor_1(ids[i]), i + 1 == ids.size(), state,
                               {this, [this, id = ids[i]] { OnTapTreasureBox(id); }});
  }
  const int completed = GameData::GetSevenTargetMissionCompleteNum();
  labelTotalCompleteBoxNum->text = std::to_string(completed);
  // The last box's goal is the full bar: 15 completed with a last goal of 60 fills a quarter.
  if (!ids.empty()) rewardBoxProgress->SetPart(completed, DailyQuestCsvData::Condition_Factor_1(ids.back()));
}

void ViewSevenDaysTargetReward::CheckToggleHint() {
  // Each list has one entry per day, from index 0, so day 1 reads entry 0. A day is marked if
  // either mission tab has a reward waiting, a tab only for the chosen day.
  const std::vector<bool> waiting[] = {GameData::IsCanGetSevenRewardType1(), GameData::IsCanGetSevenRewardType2()};
  for (size_t day = 0; day < toggleDailys.size(); ++day)
    toggleDailys[day]->hint->SetActive(waiting[0].at(day) || waiting[1].at(day));
  for (size_t tab = 0; tab < std::size(waiting); ++tab)
    toggleDailysTypeHints.at(tab)->SetActive(waiting[tab].at(size_t(mCurrentDay - 1)));
}

// A mission already rewarded falls through both tests, so its tap does nothing.
void ViewSevenDaysTargetReward::TapMission(const state::MissionProgressData& mission) {
  if (mission.CanReward())
    Run(SentSevenDayQuestReward(mission.Id));
  else if (mission.CompleteState() == state::MissionCompleteState::NOTCOMPLETE)
    GotoComplete(mission.AccomplishConditionType);
}

void ViewSevenDaysTargetReward::GotoComplete(std::string_view type) {
  const auto leave = [this] {
    GetObject().Destroy();
    HomeHUD::Instance().CheckHints();  // the screen goes without closing, and may have taken what a red dot stood for
  };
  if (type != "MapLevelOccupy") return HomeHUD::Instance().GotoForMission(type, {this, leave});
  // Nothing of this view is used after it is destroyed; MainMissionGotoLevel is a free function
  // that reads only GameData.
  leave();
  MainMissionGotoLevel();
}

void ViewSevenDaysTargetReward::OnTapTreasureBox(int boxId) {
  const data::DailyQuestRecord& box = DailyQuestCsvData::At(boxId);
  // Compares the count at the time of the tap with the box's goal: enough sends the claim, too few
  // shows what the box holds.
  if (GameData::GetSevenTargetMissionCompleteNum() >= box.Condition_Factor_1)
    Run(SentSevenDayQuestReward(boxId));
  else
    ViewManager::Show<ViewRewardsPreview>().SetInfo(RewardsOf(box));
}

engine::Routine<> ViewSevenDaysTargetReward::SentSevenDayQuestReward(int questId) {
  const auto answer = co_await state::Ask<state::wire::SevenDayQuestReward>({.questId = questId});
  if (!answer) co_return;
  // Redrawn before the popup, and also when the answer brings no rewards to show.
  UpdateInfo();
  if (answer->HasRewards()) ViewRewardHelper::ShowReward(answer.before, answer->rewards);
}

}  // namespace features
