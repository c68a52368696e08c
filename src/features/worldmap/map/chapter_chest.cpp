#include "features/worldmap/map/chapter_chest.h"

#include "data/tables/MapLevelChest.h"
#include "features/rewards/view_reward_helper.h"
#include "features/rewards/view_rewards.h"
#include "features/worldmap/map/view_map.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

COMPONENT(features::WidgetLevelTreasureGroup, engine::Component)
COMPONENT(features::WidgetLevelTreasure, engine::Component)

using Status = ChapterChest::Status;

static engine::Routine<> ClaimChest(int id) {
  const auto answer = co_await state::Ask<state::wire::ReceiveMapChest>({.chestId = id}, id);
  if (!answer) co_return;
  for (ViewMap* map : ui::ViewManager::GetViews<ViewMap>()) map->UpdateMapTreasures();
  ViewRewardHelper::ShowReward(answer.before, answer->rewards);
}

void WidgetLevelTreasureGroup::Created() { buttonClick->click.Set(this, &WidgetLevelTreasureGroup::OnTapTreasure); }

void WidgetLevelTreasureGroup::UpdateInfo(int chapter, bool isElite) {
  mChest = ChestOf(chapter, isElite);
  Show(mChest.id != 0);
  // An id of 0 means that the page has no chest, so there is no table row to read below.
  if (mChest.id == 0) return;

  const bool claimed = mChest.status == Status::DONE;
  canGetReward->SetActive(mChest.status == Status::TODO);
  alreadyReward->SetActive(claimed);
  spriteChest->name = claimed ? "ui_Crusade_TreasureBox_Large_Open" : "ui_Crusade_TreasureBox_Large_Close";
  labelCurrentNum->text = fmt::format("{}/{}", mChest.stars, mChest.starsNeeded);
  // The share is capped at 1 for stars beyond the goal, and a goal of 0 is divided as 1. With 12
  // of 24 stars it is 0.5.
  spriteProgress->share = std::min(1.0f, float(mChest.stars) / float(std::max(1, mChest.starsNeeded)));

  const data::MapLevelChestRecord& row = data::MapLevelChestCsvData::At(mChest.id);
  const std::pair<int, int> items[] = {{row.Item1, row.Item1Num}, {row.Item2, row.Item2Num}, {row.Item3, row.Item3Num}};
  for (size_t i = 0; i < itemInfos.size(); ++i) {
    // A slot needs one of the three item columns, and that column must be in use.
    const bool filled = i < std::size(items) && items[i].first != 0;
    itemInfos[i]->Show(filled);
    if (filled) itemInfos[i]->SetItemInfo(items[i].first, items[i].second);
  }
}

engine::Routine<> WidgetLevelTreasureGroup::OnTapTreasure() {
  if (mChest.status == Status::TODO) co_await ClaimChest(mChest.id);
}

void WidgetLevelTreasure::SetInfo(int place, int chapter, bool isElite) {
  mPlace = place;
  mChapter = chapter;
  mIsElite = isElite;
  buttonTreasure->click.Set(this, &WidgetLevelTreasure::OnTapTreasurePreView);
  UpdateInfo();
}

void WidgetLevelTreasure::UpdateInfo() {
  // Read anew each time, since a claim changes the status that the tap handler relies on.
  mChest = ChestOf(mChapter, mIsElite, mPlace);
  const bool claimable = mChest.status == Status::TODO, claimed = mChest.status == Status::DONE;
  labelNum->text = std::to_string(mChest.starsNeeded);
  labelNum->Show(!claimed);
  spriteStar->Show(!claimed);
  labelDone->Show(claimed);
  for (const auto& light : higthLight) light->SetActive(claimable);
  spriteFloor->Show(claimable);
  if (claimable) spriteFloor->Play();
}

engine::Routine<> WidgetLevelTreasure::OnTapTreasurePreView() {
  if (mChest.status == Status::NOT) ui::ViewManager::Show<ViewRewardsPreview>().SetChestInfo(mChest.id);
  if (mChest.status != Status::TODO) co_return;
  co_await ClaimChest(mChest.id);
  // ClaimChest does not report a failure, so the chest is read again in either case.
  UpdateInfo();
}

}  // namespace features
