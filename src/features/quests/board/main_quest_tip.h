// Keeps the story's quest in sight on the home HUD. A tap leads to where it is played, or claims it when it is
// complete.
#pragma once
#include "features/home/hud/hud_widgets.h"
#include "ui/items/item_slots.h"

namespace features {

class WidgetMapMainQuestTips : public MainQuestTip {
 public:
  PART(engine::Label, labelMissionName, labelMissionDes);
  PART(engine::Object, spriteFlag, spriteReward, canReward, previewReward);
  PART(engine::Button, buttonTips);
  PART(ui::WidgetItemInfo, widgetCanReward, widgetpreviewReward);
  float FIELD(bottomAtHome, 76),
      FIELD(bottomOnMap, 8);  // at home it stands above the chat; on the map, clear of levels

  void SetInfo(std::shared_ptr<state::QuestData> quest, engine::Callback<> claimed) override;
  void OnTapGetReward() { Run(Claim()); }
  void OnTapGotoLevel();

  void Update() override;

 private:
  engine::Routine<> Claim();

  std::shared_ptr<state::QuestData> mQuest;
  engine::Callback<> mClaimed;
};

}  // namespace features
