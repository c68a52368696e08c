/*
 * Shows what rushes have brought and lets the player start more from the same popup. SetInfo turns
 * an answer into rows, fills the list and refreshes the views around it. The first rows play in
 * when the popup's own tween has finished. After that TapRushN runs the cycle: it removes the old
 * rows while the request is under way, calls SetInfo with the answer and plays the new rows in.
 * mBusy spans that cycle and is cleared by PlayInTween or by a request without an answer.
 */
#include "features/worldmap/level/view_rush_reward.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_levels.h"
#include "features/battle/enter_battle.h"
#include "features/home/hud/home_hud.h"
#include "features/rewards/view_player_levelup.h"
#include "features/worldmap/level/level_rules.h"
#include "features/worldmap/level/view_level_detail.h"
#include "proto/battles.sproto.h"
#include "state/ask.h"
#include "state/data_helper.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetRushLevelReward, engine::Component)
VIEW(features::ViewRushLevelReward, ui::View, "View/WorldMap/ViewRushLevelReward")

namespace {

constexpr int SweepRowIn = 100, SweepRowOut = 200;  // tween groups

std::vector<WidgetRushLevelReward::Row> RowsOfSweeps(const ViewRushLevelReward::Response& response) {
  std::vector<WidgetRushLevelReward::Row> rows;
  for (const auto& sweep : response.rewards) {
    // The title is made before the row is added, so size() + 1 counts the rushes from 1.
    rows.push_back({Loc::Str(LOC_RUSH_RESULT_MARCH, rows.size() + 1), sweep->playerExp});
    rows.back().items.emplace_back(ITEM_GOLD, sweep->earnGold);
    // Gold comes first as an ordinary item. Ids that the item table does not know are skipped, as
    // the slots could not be filled from it.
    for (const auto& item : sweep->items)
      if (data::ItemCsvData::Data.contains(item->id)) rows.back().items.emplace_back(item->id, item->count);
  }
  rows.push_back({.title = Loc::Str(LOC_SCROLL_CONTENT_RUSHBATTLE_EXTRAREWARD_EXTRAREWARD),
                  .items = {{ITEM_GOLD, response.extraGold}, {ITEM_BATTLE_SOUL, response.extraBattleSoul}}});
  // Extras of 0 are dropped: with no extra gold and 5 souls only the souls remain. The row itself
  // stays, even when it is empty.
  std::erase_if(rows.back().items, [](const auto& item) { return item.second == 0; });
  return rows;
}

void TellTrackedEquipment(const std::vector<WidgetRushLevelReward::Row>& rows) {
  // Counts are summed over all rows, the extras included: 2 in one row and 1 in another make 3.
  // The total is passed on even when it is 0.
  int found = 0;
  for (const auto& row : rows)
    for (const auto& [item, count] : row.items)
      if (item == trackedEquipment.EquipmentId) found += count;
  trackedEquipment.TellFound(found);
}

// A rush may bring the travelling shop.
void TellOfTravelShop() {
  if (HomeHUD* hud = HomeHUD::Find()) hud->TryCheckTravelShop();
}

}  // namespace

void WidgetRushLevelReward::SetInfo(const Row& row) {
  labelNumber->text = row.title;
  // The row of extras carries no experience, and its whole block is hidden; the "+0" written below
  // is then not seen.
  exp->SetActive(row.exp.has_value());
  labelExp->text = fmt::format("+{}", row.exp.value_or(0));
  for (size_t i = 0; i < itemInfo.size(); ++i) {
    itemInfo[i]->Show(i < row.items.size());
    if (i < row.items.size()) itemInfo[i]->SetItemInfo(row.items[i].first, row.items[i].second);
  }
}

void ViewRushLevelReward::SetInfo(int levelId, const Response& response, const state::PlayerData& oldPlayer) {
  mLevelId = levelId;
  // Counts what is left after the answer. With 2 entries left the button offers 2 rushes, and with
  // none it is disabled and says so.
  const int atOnce = SweepsAtOnce(*GameData::Level(levelId));
  buttonRushN->SetEnabled(atOnce > 0);
  labelRushN->text = atOnce > 0 ? Loc::Str(LOC_RUSH_RESULT_TIMES, atOnce) : Loc::Str(LOC_PAN_RUSH_RESULT_CAN_NOT_RUSH);
  const Supplies left = Supplies::OfPlayer();
  labelEnergy->text = std::to_string(left.energy);
  labelTickets->text = std::to_string(left.tickets);

  const auto rows = RowsOfSweeps(response);
  list->Fill<WidgetRushLevelReward>(rows, [](WidgetRushLevelReward& widget, const auto& row) { widget.SetInfo(row); });
  TellTrackedEquipment(rows);
  if (GameData::Player.Level > oldPlayer.Level) ViewManager::Show<ViewPlayerLevelup>().SetInfo(oldPlayer);
  // Both are seen around this popup, which stays open for many rushes.
  if (auto* detail = ViewManager::GetView<ViewLevelDetail>()) detail->UpdateInfo();
  if (HomeHUD* hud = HomeHUD::Find()) hud->CheckHintsAfterRushComplete();
}

void ViewRushLevelReward::OnStart() {
  buttonRush->click.Set(this, [this] { Run(TapRushN(1)); });
  // The count is worked out at the tap and not here, because the entries left change with each
  // answer.
  buttonRushN->click.Set(this, [this] { Run(TapRushN(SweepsAtOnce(*GameData::Level(mLevelId)))); });
  // Covers the rush that opened the popup; TapRushN does the same for later ones.
  TellOfTravelShop();
}

void ViewRushLevelReward::OnStartTweenFinished() { Run(PlayInTween(true)); }

// The rows appear one by one, and the list follows once it is full.
engine::Routine<> ViewRushLevelReward::PlayInTween(bool showButtons) {
  const float window = list->view->GetObject().Size().y;
  for (WidgetRushLevelReward* row : list->Rows<WidgetRushLevelReward>()) {
    row->Get<engine::PlayTween>()->Play(SweepRowIn);
    // Distance from the top of the content to the lower edge of the row, with positions measured
    // upwards from the middle. For content 600 high and a row 120 high at -100 it is 300 + 100 +
    // 60 = 460; a window of 400 then scrolls to 60.
    const float below = list->rows->Size().y / 2 - row->GetObject().Position().y + row->GetObject().Size().y / 2;
    if (below > window) list->view->SpringTo({0, below - window}, 20);
    co_await engine::Seconds(0.15f);
  }
  mBusy = false;
  if (showButtons) buttonTween->Play(showAnim);
}

engine::Routine<> ViewRushLevelReward::TapRushN(int count) {
  // mBusy is tested first, so a tap during the animation is dropped without a message.
  if (mBusy || TellRefusal(SweepAgainRefusal(*GameData::Level(mLevelId), Supplies::OfPlayer(), count))) co_return;
  mBusy = true;
  const engine::RoutineRef leaving = Run(RemoveRows());
  const auto answer =
      co_await state::Ask<state::wire::RushLevel>(state::DataHelper::CreateRushLevelRequest(mLevelId, count), mLevelId);
  // The old rows must be gone before SetInfo fills the list, or RemoveRows would destroy the new
  // ones. A quick answer therefore waits for the tween.
  co_await leaving;
  // The old rows have left by now, so the list stays empty, but the buttons work again.
  if (!answer) {
    mBusy = false;
    co_return;
  }
  SetInfo(mLevelId, *answer, answer.before);
  TellOfTravelShop();
  co_await engine::EndOfFrame(2);  // the new rows are laid out
  co_await PlayInTween(false);
}

engine::Routine<> ViewRushLevelReward::RemoveRows() {
  const auto rows = list->Rows<WidgetRushLevelReward>();
  for (WidgetRushLevelReward* row : rows) row->Get<engine::PlayTween>()->Play(SweepRowOut);
  // The tweens start together, so the last one stands for all. An empty list has no last row to
  // wait for.
  if (!rows.empty()) co_await Next(rows.back()->Get<engine::PlayTween>()->finished);
  list->rows->DestroyChildrenNow();
}

}  // namespace features
