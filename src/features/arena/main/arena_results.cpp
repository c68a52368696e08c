/*
 * Shows the arena's news as a chain of views. ShowArenaResults first waits for the new week's
 * view, if one is due, then shows the points of the last battle and finally a new best place.
 * Before the next step it waits for the close tween of the week's and the points' views, so these
 * do not lie on each other. What has been shown is marked as seen: the week by a request to the
 * server, the battle by clearing its stored result.
 */
#include "features/arena/main/arena_results.h"

#include "app/services/analytics.h"
#include "data/tables/Item.h"
#include "features/home/hud/home_hud.h"
#include "proto/arena.sproto.h"
#include "state/arena/arena_data.h"
#include "state/ask.h"
#include "state/each.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;
using ui::ViewManager;

VIEW(features::ViewArenaNewWeek, ui::View, "View/Arena/ViewArenaNewWeek")
VIEW(features::ViewArenaHonorUp, ui::View, "View/Arena/ViewArenaHonorUp")
VIEW(features::ViewArenaHistoryRecord, ui::View, "View/Arena/ViewArenaHistoryRecord")

void ViewArenaNewWeek::SetInfo(int lastWeekRank, int lastWeekHonorPoint, int currentWeekInitHonorPoint,
                               int currentHonorPoint) {
  labelLastRank->text = std::to_string(lastWeekRank);
  labelLastPoints->text = std::to_string(lastWeekHonorPoint);
  labelStartPoints->text = std::to_string(currentWeekInitHonorPoint);
  labelAllPoints->text = std::to_string(currentHonorPoint);
}

void ViewArenaHonorUp::SetInfo(int earnHonorPoint, int earnRank, int rank, bool opponentChange) {
  labelEarnPoints->text = std::to_string(earnHonorPoint);
  labelEarnRank->text = std::to_string(earnRank);
  labelRank->text = std::to_string(rank);
  opponentChanged->SetActive(opponentChange);
  opponentUnchanged->SetActive(!opponentChange);
  // The two parts exclude each other: a gain of 1 or more counts as a rise, while 0 and negative
  // numbers show the unchanged part.
  rankUp->SetActive(earnRank > 0);
  rankUnchanged->SetActive(earnRank < 1);
}

void ViewArenaHistoryRecord::SetInfo(int rank, int itemId, int itemNum) {
  labelRank->text = std::to_string(rank);
  // Just the reward is guarded; the rank above is set in either case.
  state::SkipIfInvalid("rewards for a best place", [&] { reward->SetItemInfo(itemId, itemNum); });
}

static engine::Routine<> ShowNewWeek() {
  const auto week = GameData::GetArenaLastWeekInfo();
  const HomeHUD* hud = HomeHUD::Find();
  // A week whose time equals the stored check time has been seen already. Without the home HUD, or
  // during a tutorial on it, the view waits for a later opening.
  if (!week || week->time == GameData::GetArenaData().CheckNewWeekTime || !hud || hud->HasTutorial()) co_return;
  auto& view = ViewManager::Show<ViewArenaNewWeek>();
  view.SetInfo(week->rank, week->point, week->startPoint, GameData::Player.ArenaTotalPoint);
  co_await engine::Next(view.afterCloseTween);
  // The HUD is looked up again because it may have gone while the view was open. It runs the
  // request itself, so the results that follow need not wait for the answer.
  if (auto* home = HomeHUD::Find()) home->Run(state::Ask<state::wire::ArenaCheckedNewWeekRank>({}).Start());
}

static void ShowBestPlace(int rank, const state::wire::Item& reward) {
  ViewManager::Show<ViewArenaHistoryRecord>().SetInfo(rank, reward.id, reward.count);
  // Analytics counts gems alone; other rewards are shown without a report.
  if (reward.id == data::ERId::ITEM_CRYSTAL)
    app::AnalyticsMgr::Reward(double(reward.count), app::GemDealEventType::Reward_ArenaBreakHistoryRank);
}

engine::Routine<> ShowArenaResults(int rank) {
  co_await ShowNewWeek();
  // A copy, not a reference: it is still read after the stored result has been cleared below.
  const auto result = GameData::GetArenaData().EndBattleData;
  if (!result.HasData) co_return;
  if (result.EarnPoint > 0) {
    auto& view = ViewManager::Show<ViewArenaHonorUp>();
    view.SetInfo(result.EarnPoint, result.EarnRank, rank, result.OpponentRankChange);
    co_await engine::Next(view.afterCloseTween);
  }
  // Cleared even when no points were earned, so that the same battle is not told again on the next
  // opening.
  GameData::GetArenaData().EndBattleData.Clear();
  if (result.HasBreakHistoryRecord()) ShowBestPlace(result.NewHighRank, *result.NewHightRankRewards.front());
}

}  // namespace features
