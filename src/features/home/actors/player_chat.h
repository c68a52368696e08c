// What floats over a figure of the home base: its name, and above that a remark or the marker of a present. A present
// passes behind the signs of the buildings. A remark lies above them, and they fade out under it.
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
  PART(engine::Widget, nameLine);                               // around the name plate
  PART(engine::Label, labelName, labelChat);
  PART(engine::Button, buttonReward);
  PART(ui::WidgetItemInfo, itemInfo);

  // Makes a bubble on the HUD that stays `height` world units above a figure. The caller must destroy it.
  static WidgetHomePlayerChat& Over(engine::Object& figure, float height);

  void SetInfo(int level, const std::string& heroName);
  void ShowReward(engine::Callback<> tapped);
  void CloseReward();
  void ShowChat(const std::string& text, float seconds);  // real seconds
  void PlayRewardByTween(int itemId, int itemCount);
  bool IsRemarkNearby() const;  // somebody else's, or one of his own
  // Here, and when the figure has gone that way: nobody speaks there, and no panel of the HUD and no edge is near.
  bool HasRoomForRemark(engine::Vec3 way) const;

  void Started() override;
  void LateUpdate() override;  // lifts the present over remarks, which would hide it

 private:
  void FadeName();  // while it passes a sign, somebody's remark or present, or another name
  bool NameIsInTheWay() const;
  engine::Rect RoomForRemark(engine::Vec3 way) const;
  engine::Routine<> KeepChat(float seconds);

  engine::RoutineRef mRemark;
};

}  // namespace features
