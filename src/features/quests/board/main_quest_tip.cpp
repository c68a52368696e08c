/*
 * Shows one quest with its progress and reward, and decides what a tap does: a quest still open
 * leads to where it is played, a complete one is claimed. Look and tap are chosen together in
 * SetInfo(), so it has to be called again when the quest moves on. After a claim the HUD, the
 * owner's callback and an open map are told in turn.
 */
#include "features/quests/board/main_quest_tip.h"

#include "data/tables/MainQuest.h"
#include "features/home/hud/home_hud.h"
#include "features/quests/quest_common.h"
#include "features/rewards/view_reward_helper.h"
#include "features/worldmap/map/view_map.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;

COMPONENT(features::WidgetMapMainQuestTips, features::MainQuestTip, (), (OnTapGotoLevel))

void WidgetMapMainQuestTips::SetInfo(std::shared_ptr<state::QuestData> quest, engine::Callback<> claimed) {
  using namespace ui::UIHelper;
  mQuest = quest;
  mClaimed = claimed;
  const data::MainQuestRecord& row = data::MainQuestCsvData::At(quest->Id);
  const bool done = quest->Completed();
  labelMissionName->text = Loc::Str(row.Name);
  labelMissionDes->text = fmt::format("{}({}/{})", Loc::Str(row.ConditionName1), quest->Progress, quest->ProgressTotal);
  labelMissionDes->colour = done ? MAP_MAIN_MISSION_GREEN_COLOR : MAP_MAIN_MISSION_WHITE_COLOR;
  // The marks and the preview exclude each other: both slots are filled with the same reward, but
  // only one state is shown.
  for (const auto& mark : {spriteFlag, spriteReward, canReward}) mark->SetActive(done);
  previewReward->SetActive(!done);
  for (const auto& slot : {widgetCanReward, widgetpreviewReward}) slot->SetItemInfo(row.Reward1, row.RewardNum1);
  buttonTips->click.Set(this, done ? &WidgetMapMainQuestTips::OnTapGetReward : &WidgetMapMainQuestTips::OnTapGotoLevel);
}

// Looked up at every update, since the map can open or close while the tip stays in place.
void WidgetMapMainQuestTips::Update() {
  Get<engine::Widget>()->anchor.bottom = ui::ViewManager::GetView<ViewMap>() ? bottomOnMap : bottomAtHome;
}

void WidgetMapMainQuestTips::OnTapGotoLevel() {
  if (mQuest) GoToQuest(*mQuest);
}

engine::Routine<> WidgetMapMainQuestTips::Claim() {
  if (!mQuest) co_return;
  const auto answer = co_await state::Ask<state::wire::MainQuestReward>({.questId = mQuest->Id}, mQuest);
  // Without an answer nothing has changed here, and the tip can be tapped again.
  if (!answer) co_return;
  // The copy also keeps the callback alive while it runs, should it call SetInfo() and so replace
  // the member.
  const engine::Callback<> claimed = mClaimed;  // the HUD sets it anew
  if (HomeHUD* hud = HomeHUD::Find()) hud->CheckHintsAfterRushComplete();
  ViewRewardHelper::ShowReward(answer.before, answer->rewards);
  claimed();
  if (auto* map = ui::ViewManager::GetView<ViewMap>()) {
    map->HideMainMissionTip();
    map->CheckMainMissionLevelId();
  }
}

}  // namespace features
