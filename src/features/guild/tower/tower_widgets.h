// The panels of the tower's screen.
#pragma once
#include "engine/widgets/label.h"
#include "engine/widgets/list.h"
#include "state/wire.h"
#include "ui/items/item_slots.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

// Where the player stands within ten tours. The tenth has a treasure for the first win.
class WidgetGuildTowerTourProgress : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Sprite>> FIELD(points);  // marks of the first nine tours
  std::vector<engine::Ref<engine::Object>> FIELD(lights);
  PART(engine::Object, treasureLight, reward);
  PART(ui::WidgetItemInfo, itemInfo);

  void SetInfo(int currentTour);
  void ShowReward() { reward->SetActive(mIsShowReward); }
  void HideReward();  // hides it now, and also at the next SetInfo() with a tenth tour

 private:
  bool mIsShowReward = false, mCurrentRewardHideState = false;
};

// Proclaims one kind of fate, and hides again.
class WidgetGuildTowerBonusEffect : public ui::WidgetPlayTween {
 public:
  void Play(Callback played);
};

class WidgetGuildTowerChatBubble : public ui::WidgetPlayTween {
 public:
  PART(engine::Label, labelText);
  PART(engine::Object, body, leftArrow, rightArrow);

  // The tip of its arrow stands at `pos`, a place in the world of the interface.
  void Show(const std::string& des, engine::Vec3 pos, bool isRight);
  void Hide() { Close(); }
};

class WidgetGuildTowerRules : public ui::WidgetPlayTween {
 public:
  void Show() { SetInfo({}); }
};

class WidgetGuildCrusadeRushResultUnit : public engine::Component {
 public:
  PART(engine::Label, labelTour);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(itemInfos);

  void SetInfo(const state::wire::GuildTeamBattleCleanOutReward& swept);
};

// What a rush has brought, a line for each tour.
class WidgetGuildCrusadeRushResult : public ui::WidgetPlayTween {
 public:
  PART(engine::List, gridResult);

  using WidgetPlayTween::SetInfo;
  void SetInfo(const proto::Records<state::wire::GuildTeamBattleCleanOutReward>& rewards);
};

}  // namespace features
