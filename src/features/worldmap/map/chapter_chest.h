// The chest of one page of the world map. It opens for the stars won there.
#pragma once
#include "engine/widgets/images.h"
#include "features/worldmap/map/map_rules.h"
#include "ui/items/item_slots.h"

namespace features {

class WidgetLevelTreasureGroup : public engine::Component {
 public:
  PART(engine::Label, labelCurrentNum);
  PART(engine::Sprite, spriteChest, spriteProgress);
  PART(engine::Button, buttonClick);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(itemInfos);
  PART(engine::Object, canGetReward, alreadyReward);

  void UpdateInfo(int chapter, bool isElite);  // hides it on a page without a chest
  void Created() override;

 private:
  engine::Routine<> OnTapTreasure();

  ChapterChest mChest;
};

}  // namespace features
