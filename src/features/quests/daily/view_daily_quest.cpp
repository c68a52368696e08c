/*
 * Runs the screen of the day's quests: it draws rows, boxes and renown from GameData and sends the
 * claims. ShowQuests builds a new DailyPlan each time, and its buttons lead to Claim or GoTo. Both
 * claims wait for the server's answer and end in ProcessRewards, which shows the rewards, redraws
 * the quests and lets the exp count up from the player's earlier state.
 */
#include "features/quests/daily/view_daily_quest.h"

#include "data/tables/DailyQuest.h"
#include "engine/widgets/input_lock.h"
#include "features/home/hud/home_hud.h"
#include "features/rewards/view_player_levelup.h"
#include "features/rewards/view_reward_helper.h"
#include "features/rewards/view_rewards.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;
using state::PlayerData;
using ui::ViewManager;

VIEW(features::ViewDailyQuest, ui::View, "View/Quests/ViewDailyQuest")

[[maybe_unused]] static const bool dailyQuestProvided = Screens::Provide<screen::DailyQuest>(
    [](const screen::DailyQuest&) { return &ViewManager::Show<ViewDailyQuest>(); });

// Takes the player by value because the coroutine outlives its caller's reference across the wait.
// The lock lives until the routine ends, so input stays blocked for the half second before the
// level-up view appears.
static engine::Routine<> CelebrateLevel(PlayerData oldPlayer) {
  const engine::InputLock lock;
  co_await engine::Seconds(0.5f);
  ViewManager::Show<ViewPlayerLevelup>().SetInfo(oldPlayer);
}

void ViewDailyQuest::OnStart() {
  buttonClaimAll->click.Set(this, &ViewDailyQuest::ClaimAll);
  UpdateInfo();
}

void ViewDailyQuest::UpdateInfo() {
  ShowQuests();
  // A refresh during the roll leaves the exp alone, or the bar would jump to its end and back.
  if (!mExpRoll.Playing()) ShowExp(GameData::Player.Level, GameData::Player.Exp, GameData::Player.FullExp());
}

void ViewDailyQuest::ShowQuests() {
  const DailyPlan plan = DailyPlan::Of(GameData::GetDailyQuests(), GameData::DailyQuestsLevel());
  int number = 0;
  list->FillInPlace<WidgetDailyQuestInfo>(plan.rows, [&](WidgetDailyQuestInfo& row, const DailyPlan::Quest& quest) {
    row.SetInfo(++number, *quest);
    // The captured pointer keeps this quest alive for the tap, even after the plan is gone.
    row.buttonClaim->click.Set(this, [this, quest] { return Claim(quest); });
    row.buttonGoto->click.Set(this, [this, quest] { GoTo(quest->Id); });
  });
  list->Show(!plan.rows.empty());
  questsCompleteAll->SetActive(plan.allDone);
  labelQuestNumCompleted->text = std::to_string(std::max(0, GameData::DailyQuestsCompleteNum()));
  sliderReward->SetValue(plan.BarShare());
  for (size_t i = 0; i < DailyPlan::Boxes; ++i) ShowBox(i, plan);
  buttonClaimAll->SetEnabled(GameData::HasCompletedDailyQuests());
}

void ViewDailyQuest::ShowBox(size_t index, const DailyPlan& plan) {
  using enum TreasureBoxState;
  const DailyPlan::Quest quest = plan.boxes[index];
  const bool isBig = index + 1 == DailyPlan::Boxes;
  // A claimed box has no quest to read its goal from, so the number comes from the level band.
  if (!quest) return boxes.at(index)->SetInfo(plan.thresholds[index], isBig, OPENED, {});
  // Completion is read at the tap, not at drawing: a finished box is claimed, an unfinished one
  // shows a preview of its rewards.
  const auto tap = [this, quest, index] {
    if (quest->Completed())
      Run(Claim(quest));
    else
      ViewManager::Show<ViewRewardsPreview>().SetDialyQuestRewardInfo(GameData::DailyQuestsLevel(), int(index));
  };
  boxes.at(index)->SetInfo(quest->ProgressTotal, isBig, quest->Completed() ? CANOPEN : NOTOPEN, {this, tap});
}

void ViewDailyQuest::ShowExp(int level, int exp, int fullExp) {
  labelPlayerLevel->text = std::to_string(level);
  labelPlayerExp->text = fmt::format("{}/{}", exp, fullExp);
  sliderExp->SetPart(exp, fullExp);
}

void ViewDailyQuest::GoTo(int questId) {
  // The screen goes without closing, so the base is woken here: the destination may yet fail to open.
  const auto leave = [this] {
    GetObject().Destroy();
    HomeHUD::Instance().RefreshHomehud(true);
  };
  if (HomeHUD* hud = HomeHUD::Find())
    hud->GotoForDailyQuest(data::DailyQuestCsvData::AccomplishCondition_Type(questId), {this, leave});
}

engine::Routine<> ViewDailyQuest::Claim(DailyPlan::Quest quest) {
  // A failed request gives an empty answer and changes nothing here. `before` is the player ahead
  // of the reward, needed to roll the exp.
  if (const auto answer = co_await state::Ask<state::wire::DailyQuestReward>({.questId = quest->Id}, quest))
    ProcessRewards(answer.before, answer->rewards);
}

engine::Routine<> ViewDailyQuest::ClaimAll() {
  const auto answer = co_await state::Ask<state::wire::DailyQuestRewardAll>({});
  if (!answer) co_return;
  ProcessRewards(answer.before, answer->rewards);
  Close();
}

void ViewDailyQuest::ProcessRewards(const PlayerData& oldPlayer, const ViewRewardHelper::Rewards& rewards) {
  ViewRewardHelper::ShowRewardPopup(oldPlayer, rewards);
  // Not UpdateInfo, which would show the new exp at once, before the roll has started from the old
  // one.
  ShowQuests();
  UpdatePlayerLevelAndExp(oldPlayer);
}

void ViewDailyQuest::UpdatePlayerLevelAndExp(const PlayerData& oldPlayer) {
  constexpr float ExpPerSecond = 60;
  const PlayerData& player = GameData::Player;
  const bool rose = oldPlayer.Level < player.Level;
  if (rose) ViewManager::Instance().Run(CelebrateLevel(oldPlayer));  // the screen may close meanwhile

  // From level 4 with 80 of 100 exp to level 5 with 30, the count runs 80 to 130 in 50 / 60 = 0.83
  // seconds. Below 100 it shows the old level, from 100 on the new one, starting at 0. Levels
  // skipped in between are not shown. Without a rise oldLevelEnd is 0, so every value belongs to
  // the current level.
  const int begin = oldPlayer.Exp, oldLevelEnd = rose ? oldPlayer.FullExp() : 0, end = oldLevelEnd + player.Exp;
  // No gain means no roll, and one already running goes on.
  if (end <= begin) return;
  const auto show = [this, oldLevelEnd, oldLevel = oldPlayer.Level](int exp) {
    if (exp < oldLevelEnd)
      ShowExp(oldLevel, exp, oldLevelEnd);
    else
      ShowExp(GameData::Player.Level, exp - oldLevelEnd, GameData::Player.FullExp());
  };
  // Two rolls would write to the same labels and bar.
  mExpRoll.Kill();
  mExpRoll = engine::CountTo(this, begin, end, float(end - begin) / ExpPerSecond, show);
}

}  // namespace features
