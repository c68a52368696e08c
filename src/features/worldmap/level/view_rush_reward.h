// What rushes through a level have brought, a row for each and one for the extras. The player can go on from here.
#pragma once
#include "engine/widgets/list.h"
#include "state/player_data.h"
#include "state/wire.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

class WidgetRushLevelReward : public engine::Component {
 public:
  PART(engine::Label, labelNumber, labelExp);
  PART(engine::Object, exp);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(itemInfo);

  struct Row {
    std::string title;
    std::optional<std::int64_t> exp;
    std::vector<std::pair<int, int>> items;  // id and count
  };
  void SetInfo(const Row& row);
};

class ViewRushLevelReward : public ui::View {
 public:
  using Response = state::wire::RushLevel::response;

  PART(engine::List, list);
  PART(engine::Button, buttonRush, buttonRushN);
  PART(engine::Label, labelRushN, labelEnergy, labelTickets);
  PART(engine::PlayTween, buttonTween);

  // Call it after GameData has taken the answer. `oldPlayer` is the player as he was before that.
  void SetInfo(int levelId, const Response& response, const state::PlayerData& oldPlayer);
  void OnStart() override;
  void OnStartTweenFinished() override;

 private:
  engine::Routine<> PlayInTween(bool showButtons);
  engine::Routine<> TapRushN(int count);
  engine::Routine<> RemoveRows();

  int mLevelId = 0;
  bool mBusy = true;  // rows come or go, and taps are ignored
};

}  // namespace features
