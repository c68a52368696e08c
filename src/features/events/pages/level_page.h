// A present for every fifth level of the player.
#pragma once
#include "engine/widgets/list.h"
#include "ui/items/item_slots.h"

namespace data {
struct LevelRewardsRecord;
}

namespace features {

// Its template is Widget/Events/LevelRow.
class WidgetLevelRewardItem : public engine::Component {
 public:
  PART(engine::Sprite, spriteBG);
  PART(engine::Label, labelLevel);
  PART(engine::Button, buttonReceive);
  PART(engine::Object, received, ahead);
  // The first slot holds the hero in rows that have one, so there must be at least one slot.
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(items);

  void SetInfo(const data::LevelRewardsRecord& row);

 private:
  // Reads GameData afresh, so it can be called whenever the level or the claims have changed.
  void UpdateState();
  engine::Routine<> OnTapReceive();

  // Also the key that a claim sends; set by SetInfo, which must come first.
  int mLevel = 0;
};

class WidgetPageLevelReward : public engine::Component {
 public:
  PART(engine::List, grid);

  void Started() override { Run(Build()); }

 private:
  engine::Routine<> Build();
};

}  // namespace features
