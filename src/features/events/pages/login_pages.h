// The presents for coming back: a calendar of 30 days, and the first seven days in a row.
#pragma once
#include "engine/widgets/list.h"
#include "engine/widgets/play_tween.h"
#include "features/events/event_rules.h"
#include "ui/items/item_slots.h"

namespace features {

// One day of either page. Its template is Widget/Events/Day.
class WidgetDailyRewardItem : public engine::Component {
 public:
  PART(ui::WidgetItemInfo, item);
  PART(engine::Object, greenOutline, received, redCross, imgVip, Light);
  PART(engine::Label, labelName, labelDayth, labelVipDouble);

  // `vip`: the level from which the present is doubled; 0: none.
  void SetInfo(int day, int itemId, int count, events::DayState state, int vip = 0);
};

// What both pages have: someone who speaks, and the button to claim.
class LoginPage : public engine::Component {
 public:
  PART(engine::PlayTween, playTweenPose);
  PART(engine::Label, labelDialog);
  PART(engine::Button, buttonReceive);
  PART(engine::Object, received);
};

class WidgetPageDailyReward : public LoginPage {
 public:
  PART(engine::List, gridItem);

  void Started() override;

 private:
  void UpdateInfo();
  engine::Routine<> ScrollToToday();
  engine::Routine<> OnTapReceive();
};

class WidgetPageSevenReward : public LoginPage {
 public:
  std::vector<engine::Ref<WidgetDailyRewardItem>> FIELD(items);
  PART(engine::Object, signture);  // makes up for missed days
  PART(engine::Button, buttonSignture);
  PART(engine::Label, labelSignturePrice);

  void Started() override;
  void Shown() override { UpdateInfo(); }

 private:
  void UpdateInfo();
  void UpdateSigntureInfo();
  template <class Call>
  engine::Routine<> Claim();
  engine::Routine<> OnTapSignture();
};

}  // namespace features
