// Base of the dialogs that ask how many of an item to buy or sell. Their templates use Widget/Shop/CountDialog, with
// the parameters "titleKey", "mostKey", "totalKey" and "confirmKey".
#pragma once
#include "engine/widgets/bars.h"
#include "features/shops/base/shop_rules.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

class ViewItemCount : public ui::View {
 public:
  PART(ui::WidgetItemInfo, itemInfo);
  PART(engine::Label, labelName, labelCount, labelMaxCount, labelChosen, labelPrice);
  PART(engine::Sprite, spriteCoin);
  PART(engine::Slider, sliderCount);
  PART(engine::Button, buttonLess, buttonMore, buttonAll, buttonConfirm);

  int Count() const { return mMost > 1 ? 1 + sliderCount->Step() : 1; }
  int64_t Total() const { return mEach.amount * Count(); }

  void OnCreate() override;

 protected:
  // Offers 1 to `most` lots of `lot` pieces, at `each` a lot.
  void SetOffer(int itemId, int lot, int most, shop_rules::Price each);
  void ShowCount();
  virtual bool IsAffordable() const { return true; }  // false turns the total red
  virtual engine::Routine<> OnTapConfirm() = 0;       // not called once the dialog closes

 private:
  int mMost = 1;
  shop_rules::Price mEach;
};

}  // namespace features
