#include "features/worldmap/map/chapter_chest.h"

#include "data/tables/MapLevelChest.h"
#include "features/rewards/view_reward_helper.h"
#include "features/worldmap/map/view_map.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

COMPONENT(features::WidgetLevelTreasureGroup, engine::Component)

void WidgetLevelTreasureGroup::Created() { buttonClick->click.Set(this, &WidgetLevelTreasureGroup::OnTapTreasure); }

void WidgetLevelTreasureGroup::UpdateInfo(int chapter, bool isElite) {
  mChest = ChestOf(chapter, isElite);
  Show(mChest.id != 0);
  if (mChest.id == 0) return;

  const bool claimed = mChest.status == ChapterChest::Status::DONE;
  canGetReward->SetActive(mChest.status == ChapterChest::Status::TODO);
  alreadyReward->SetActive(claimed);
  spriteChest->name = claimed ? "ui_Crusade_TreasureBox_Large_Open" : "ui_Crusade_TreasureBox_Large_Close";
  labelCurrentNum->text = fmt::format("{}/{}", mChest.stars, mChest.starsNeeded);
  spriteProgress->share = std::min(1.0f, float(mChest.stars) / float(std::max(1, mChest.starsNeeded)));

  const data::MapLevelChestRecord& row = data::MapLevelChestCsvData::At(mChest.id);
  const std::pair<int, int> items[] = {{row.Item1, row.Item1Num}, {row.Item2, row.Item2Num}, {row.Item3, row.Item3Num}};
  for (size_t i = 0; i < itemInfos.size(); ++i) {
    const bool filled = i < std::size(items) && items[i].first != 0;
    itemInfos[i]->Show(filled);
    if (filled) itemInfos[i]->SetItemInfo(items[i].first, items[i].second);
  }
}

engine::Routine<> WidgetLevelTreasureGroup::OnTapTreasure() {
  if (mChest.status != ChapterChest::Status::TODO) co_return;
  const auto answer = co_await state::Ask<state::wire::ReceiveMapChest>({.chestId = mChest.id}, mChest.id);
  if (!answer) co_return;
  for (ViewMap* map : ui::ViewManager::GetViews<ViewMap>()) map->UpdateMapTreasures();
  ViewRewardHelper::ShowReward(answer.before, answer->rewards);
}

}  // namespace features
