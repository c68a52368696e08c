// What floats over a figure of the home base: its name, and above that a remark or the marker of a present.
#pragma once
#include <string>

#include "engine/widgets/buttons.h"
#include "engine/widgets/label.h"
#include "engine/widgets/play_tween.h"
#include "ui/items/item_slots.h"

namespace features {

class WidgetHomePlayerChat : public engine::Component {
 public:
  PART(engine::PlayTween, namePlate, chat, reward, getReward);  // group 100 opens each, 200 closes it
  PART(engine::Widget, nameLine, chatLine, rewardLine);         // around the name plate, the remark and the present
  PART(engine::Label, labelName, labelChat);
  PART(engine::Button, buttonReward);
  PART(ui::WidgetItemInfo, itemInfo);

  // Makes a bubble on the HUD that stays `height` world units above a figure. The caller must destroy it.
  static WidgetHomePlayerChat& Over(engine::Object& figure, float height);

  void SetInfo(int level, const std::string& heroName);
  void ShowReward(engine::Callback<> tapped);
  void CloseReward();
  void ShowChat(const std::string& text, float seconds);  // real seconds, from when the speaker is clear of all signs
  void PlayRewardByTween(int itemId, int itemCount);

  void Started() override;

 private:
  void GiveWay();
  bool CoversOthers(engine::Widget& part) const;
  engine::Routine<> KeepChat(float seconds);

  engine::RoutineRef mRemark;
};

}  // namespace features
