// The chests of one page of the world map. They open for the stars won there.
#pragma once
#include "engine/widgets/interface_tween.h"
#include "features/worldmap/map/map_rules.h"
#include "ui/items/item_slots.h"

namespace features {

// The page's only chest, with what lies in it.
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

// One of several chests, with the stars that it asks for. Template: View/WorldMap/LevelTreasure.
class WidgetLevelTreasure : public engine::Component {
 public:
  PART(engine::Sprite, spriteTreasure, spriteStar);
  PART(engine::TweenAlpha, spriteFloor);  // glows below a chest that can be claimed
  PART(engine::Label, labelNum, labelDone);
  PART(engine::Button, buttonTreasure);
  std::vector<engine::Ref<engine::Object>> FIELD(higthLight);  // shown while it can be claimed

  void SetInfo(int place, int chapter, bool isElite);  // the place among the page's chests, from 0

 private:
  engine::Routine<> OnTapTreasurePreView();  // claims it, or shows what it will hold
  void UpdateInfo();

  int mPlace = 0, mChapter = 0;
  bool mIsElite = false;
  ChapterChest mChest;
};

}  // namespace features
