// The page that the server's five events share: presents for gems that were bought or spent.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/list.h"
#include "state/wire.h"
#include "ui/items/item_slots.h"

namespace features {

// One goal. Its template is Widget/Events/GoalRow.
class WidgetRechargeConsumeRewardItem : public engine::Component {
 public:
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(items);
  PART(engine::Sprite, spriteBG);
  PART(engine::Label, labelProgress, labelNum, labelInfo);
  PART(engine::ProgressBar, progress);
  PART(engine::Button, btn_receive, btn_goto);
  PART(engine::Object, lab_gotten);

  void Init(const state::wire::ActivityInfo& event, const state::wire::Activity& act);
};

class WidgetPageRechargeConsumeReward : public engine::Component {
 public:
  enum Type { RechargeDaily = 1, RechargeAll, ConsumeDaily, ConsumeAll, SingleRecharge };

  PART(engine::List, grid);
  PART(engine::Label, labelTitle, labelStartTime, labelEndTime);
  PART(engine::Picture, pose);

  void InitPage(int type);  // shows the event as GameData has it, scrolled to its start
  void Started() override;

 private:
  void Init();
  void RefreshPage();  // fetches the event again
  void RefreshIfDirty();
  bool TellIfOutDate();
  void OnTapGoto();
  engine::Routine<> OnTapReceiveReward(int64_t activityId);

  int mType = RechargeDaily;
};

}  // namespace features
