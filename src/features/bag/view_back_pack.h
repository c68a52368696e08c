// The bag: what the player holds, on five tabs, and what he can do with the item that he selects.
#pragma once
#include "engine/widgets/list.h"
#include "state/shops/item_data.h"
#include "ui/view.h"

namespace features {

// One place of the bag, with an item or empty. Its template is View/Bag/Cell.
class WidgetBackPackItem : public engine::Component {
 public:
  PART(engine::Toggle, button);  // hidden in an empty place
  PART(engine::Sprite, spriteIcon, spriteColor, spriteRank, spriteTopRight, spriteRedDot);
  PART(engine::Label, labelItemNum);

  void SetInfo(const state::ItemData& item, bool isSelected, engine::Callback<int> onSelect);
};

class ViewBackPack : public ui::View {
 public:
  PART(engine::Toggle, buttonAll, buttonEquipment, buttonBadge, buttonConsumable, buttonOther);
  PART(engine::List, grid);
  PART(engine::PlayTween, tweenDesc);  // on the panel of the selected item; group 500 brings it
  PART(engine::Sprite, spriteItemIcon, spriteItemColor, spriteItemGlow, spriteSellIcon);
  PART(engine::Label, labelItemName, labelItemCount, labelItemDesc, labelSellPrice, labelPrompt);
  PART(engine::Object, sellPrice, prompt);
  PART(engine::Button, buttonOpen, buttonSell, buttonGoto, buttonOpenPick);

  void OnSelectedItem(int itemId);
  void CheckPackageExchange();

  void OnStart() override;
  void OnStartTweenFinished() override { CheckPackageExchange(); }
  void UpdateInfo() override;

 private:
  void OpenTab(state::ItemData::Category category);
  void UpdateList();
  void UpdateItemInfo();
  engine::Routine<> OnTapOpen();

  state::ItemData::Category mCurrentCategory = state::ItemData::Category::None;
  int mSelectedItemId = 0;  // 0: none
};

}  // namespace features
