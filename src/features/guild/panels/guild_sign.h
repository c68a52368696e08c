// The guild's book, which each member signs once a day. The day's signatures open four boxes for everybody.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/images.h"
#include "state/wire.h"
#include "ui/items/item_slots.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetGuildRewardSignBox : public engine::Component {
 public:
  PART(engine::Label, LabelClass);
  PART(engine::Button, ButtonBox);
  PART(engine::Sprite, TreasureState);
  PART(engine::Object, light, CheckL);

  void SetInfo(int id, engine::Callback<int> onTap);  // `id` from 1 to 4
  void UpdateTreasureState(int currentSignNum, bool isOpen);

 private:
  int mID = 1;
};

class WidgetGuildRewardSign : public ui::WidgetPlayTween {
 public:
  using SignInfo = std::shared_ptr<state::wire::GuildSignInfo>;

  PART(engine::Label, labelSignNum, labelSignature);
  PART(engine::Button, buttonSign);
  PART(engine::Object, buttonDisableSign);
  std::vector<engine::Ref<engine::ProgressBar>> FIELD(sliderBoxs);
  std::vector<engine::Ref<WidgetGuildRewardSignBox>> FIELD(signBoxs);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(widgetItems);

  // `signInfo` is changed in place; `signedIn` runs when the player has signed.
  using WidgetPlayTween::SetInfo;
  void SetInfo(SignInfo signInfo, Callback signedIn);

 private:
  void ShowBoxes();
  void ShowCount();
  engine::Routine<> OnTapSign();
  engine::Routine<> OnTapBox(int id);

  SignInfo mSignInfo;
  Callback mSignedIn;
};

}  // namespace features
