// The VIP ladder, one level a page with its advantages and its gift; and the popup that announces a new level.
#pragma once
#include "engine/widgets/list.h"
#include "features/shops/premium/vip_progress.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

// One advantage of a level. Its template is Widget/Shop/VipLine.
class WidgetVipLiberty : public engine::Component {
 public:
  PART(engine::Label, labelVipNum, labelVipWord);
};

class ViewVip : public ui::View {
 public:
  struct GiftSlot {
    engine::Ref<engine::Object> root, shine;
    engine::Ref<ui::WidgetItemInfo> item;
  };

  PART(WidgetVipProgress, vipProgress);
  PART(engine::Label, labelVipLeftLevel, labelVipRightLevel, labelVipSpark, labelVipRewardValue, noVipLevelReceive);
  PART(engine::Button, buttonRechar, buttonLeft, buttonRight, buttonGetGift);
  PART(engine::PlayTween, page);  // slides away and back: groups 501 and 502 to the next level, 601 and 602 back
  PART(engine::List, gridLeft);
  PART(engine::Object, alreadReceive, vipLightSprite, vipEightValue);
  std::vector<GiftSlot> FIELD(vipGiftBag);

  static std::vector<int> Privileges(int level);  // their texts

  void OnStart() override;

 private:
  void ShowPage(int level);
  void ShowGift();
  void ShowClaim();
  engine::Routine<> TurnPage(int step);
  engine::Routine<> OnTapGetGift();

  int mLevel = 1;
};
RECORD(ViewVip::GiftSlot, (root, shine, item))

class ViewVipLevelUp : public ui::View {
 public:
  PART(engine::Label, labelVipNum, labelTip);

  void SetInfo(int vipnum);
};

}  // namespace features
